/*
 * Declares the popup for people who are away from the stage, and the three kinds of contact it can
 * show. One of the Init methods opens it, and Hide with the matching kind closes it.
 */
#pragma once

#include <string>

#include "engine/Component.h"
#include "engine/Timer.h"

class Image;
class Picture;
class Template;
class Text;

// Hide uses these values as indices into its triggers, so a new kind or another order has to be
// followed there.
enum class CommunicatorType { telephone, messenger, email };

// A call, a conversation or an e-mail from somebody who is not here.
class ComunicatorPopup : public Component {
  COMPONENT(ComunicatorPopup, Component)

 public:
  void InitTelephone(const std::string& characterKey, const Ref<Picture>& characterSprite);
  void InitEmailPopup(const Ref<Picture>& sprite, const std::string& from, const std::string& title,
      const std::string& text);
  void InitMessengerPopup(const Ref<Picture>& sprite, const std::string& from);
  void ShowMessengerMessage(const std::string& message, const Ref<Picture>& sprite);
  void Hide(Action callback, CommunicatorType type);  // calls back when it has gone

 private:
  void Validate() const override;
  void Show(const char* trigger);

  Ref<Image> telephoneImage, emailImage, messengerImage;
  Ref<Text> telephoneDescriptionText, telephoneNametext;
  Ref<Text> emailFromText, emailtitleText, emailMessageText, emailDateText;
  Ref<Text> messengerFromText;
  Ref<Template> messengerIncommingMessageTemplate, messengerOutgoingMessageTemplate;
  // Bubbles of both templates become children of this object.
  Ref<SceneObject> messagesContainer;
  // Runs from Hide until the popup is switched off; Show cancels it.
  Timer away;
};
