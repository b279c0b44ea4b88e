/*
 * Posts the player's text as "mail_content", on top of the basic form's fields, to one of two
 * addresses below homeURL; the variant with a mail address adds it as "mail", and `then` goes
 * straight to the request.
 */
#include "net/web/Feedback.h"

#include "engine/Log.h"
#include "net/downloads/SimpleRequestMaker.h"

void Feedback::SendFeedback(const std::string& feedback, const Action& then) const {
  WebForm form = FormFactory::CreateBasicForm();
  form.AddField("mail_content", feedback);
  SimpleRequestMaker::MakePost(homeURL + "feedback/sendFeedback", form, then);
}

void Feedback::SendFeedbackWithMail(
    const std::string& mail, const std::string& feedback, const Action& then) const {
  Log("sending feedback with mail: " + mail + " " + feedback);
  WebForm form = FormFactory::CreateBasicForm();
  form.AddField("mail", mail);
  form.AddField("mail_content", feedback);
  SimpleRequestMaker::MakePost(homeURL + "feedback/sendFeedbackWithMail", form, then);
}
