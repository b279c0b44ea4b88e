/*
 * Declares the prompt panel, whose content is set anew with each ShowPrompt and whose visibility
 * is left to its Animator.
 */
#pragma once

#include <string>

#include "engine/Component.h"
#include "engine/Picture.h"

class Image;
class Text;

// Says what a chosen booster waits for.
class BoosterCardPanel : public Component {
  COMPONENT(BoosterCardPanel, Component)

 public:
  void ShowPrompt(const std::string& title, const std::string& text, Ref<Picture> picture);  // keys
  void HidePrompt();

 private:
  void Validate() const override;

  // All three are required: Validate throws if one is unassigned.
  Ref<Text> titleText, descriptionText;
  Ref<Image> boosterImage;
};
