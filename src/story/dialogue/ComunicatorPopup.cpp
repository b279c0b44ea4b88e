/*
 * Fills one popup with a phone call, an e-mail or a messenger conversation and lets its Animator
 * bring it in and out. The Init methods first go through Show, which activates the object and
 * fires the trigger, and then set texts and picture. Messenger bubbles are added one by one after
 * that. Hide fires the opposite trigger, but switches the object off and calls back only when its
 * timer ends.
 */
#include "story/dialogue/ComunicatorPopup.h"

#include <clocale>
#include <ctime>

#include "engine/Animator.h"
#include "engine/Content.h"
#include "engine/Image.h"
#include "engine/Text.h"
#include "model/TranslationsManager.h"

DESCRIBE(ComunicatorPopup, telephoneImage, emailImage, messengerImage, telephoneDescriptionText,
    telephoneNametext, emailFromText, emailtitleText, emailMessageText, emailDateText,
    messengerFromText, messengerIncommingMessageTemplate, messengerOutgoingMessageTemplate,
    messagesContainer)

namespace {

std::string NameOfPerson(const std::string& who) { return Translate(who + ".name", who); }

std::string LocalDateAndTime() {  // as the device writes it
  const std::time_t now = std::time(nullptr);
  std::tm date{};
  localtime_r(&now, &date);
  locale_t own = newlocale(LC_TIME_MASK, "", nullptr);
  // newlocale gives null when it can't build the locale asked for. strftime_l needs a real one, so
  // the C locale takes its place.
  if (!own) own = newlocale(LC_TIME_MASK, "C", nullptr);
  char text[64];
  strftime_l(text, sizeof text, "%x %H:%M", &date, own);
  freelocale(own);
  return text;
}

}  // namespace

void ComunicatorPopup::Validate() const {
  Get<Animator>().NeedsTriggers({"ShowTelephone", "HideTelephone", "ShowMessenger", "HideMessenger",
      "ShowEmail", "HideEmail"});
}

void ComunicatorPopup::Show(const char* trigger) {
  // The timer of an earlier Hide may still run. Left alone, it would switch the popup off in the
  // middle of the new showing.
  away.Cancel();
  Owner().SetActive(true);
  Get<Animator>().Trigger(trigger);
}

void ComunicatorPopup::InitTelephone(
    const std::string& characterKey, const Ref<Picture>& characterSprite) {
  Show("ShowTelephone");
  telephoneDescriptionText->SetText(Translate("calling", "calling"));
  telephoneNametext->SetText(NameOfPerson(characterKey));
  telephoneImage->SetPicture(characterSprite);
}

void ComunicatorPopup::InitEmailPopup(const Ref<Picture>& sprite, const std::string& from,
    const std::string& title, const std::string& text) {
  Show("ShowEmail");
  // The sender goes in as given, while the call and the messenger look up the name by its key.
  emailFromText->SetText(from);
  emailtitleText->SetText(title);
  emailMessageText->SetText(text);
  emailDateText->SetText(LocalDateAndTime());
  emailImage->SetPicture(sprite);
}

void ComunicatorPopup::InitMessengerPopup(const Ref<Picture>& sprite, const std::string& from) {
  Show("ShowMessenger");
  messengerFromText->SetText(NameOfPerson(from));
  messengerImage->SetPicture(sprite);
}

// "P:" comes before what the other one writes, two other letters before one's own words.
void ComunicatorPopup::ShowMessengerMessage(
    const std::string& message, const Ref<Picture>& sprite) {
  constexpr size_t tagLength = 2;
  const bool isIncoming = message.starts_with('P');
  const Ref<Template> bubble =
      isIncoming ? messengerIncommingMessageTemplate : messengerOutgoingMessageTemplate;
  SceneObject& shown = bubble->Instantiate(messagesContainer.Get());
  // The tag is cut off: "P:Hello" shows "Hello". substr throws when it starts past the end, so a
  // message of one letter starts at 1 and gives an empty bubble.
  shown.FindBelow<Text>()->SetText(message.substr(std::min(tagLength, message.size())));
  // The face goes on the second Image below the bubble, so the incoming template needs at least
  // two.
  if (isIncoming) shown.FindAllBelow<Image>().at(1)->SetPicture(sprite);
}

void ComunicatorPopup::Hide(Action callback, CommunicatorType type) {
  constexpr double secondsToHide = 1.25;
  // The type is the index here, so the order must be that of CommunicatorType: messenger is 1 and
  // fires "HideMessenger".
  constexpr const char* triggers[] = {"HideTelephone", "HideMessenger", "HideEmail"};
  Get<Animator>().Trigger(triggers[static_cast<int>(type)]);
  away = After(secondsToHide, Do([this, callback] {
    // Off before the callback runs, so that a callback which shows the popup again is not undone.
    Owner().SetActive(false);
    callback();
  }));
}
