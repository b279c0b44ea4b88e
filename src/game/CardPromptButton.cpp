/*
 * Turns one card of a choice into a button. OnCreate connects the click to Select, and Init
 * supplies the picture and the callback, so Init has to run before the first click.
 */
#include "game/CardPromptButton.h"

#include "engine/Button.h"
#include "engine/Image.h"
#include "game/MinigameManager.h"
#include "screens/ButtonExtension.h"

DESCRIBE(CardPromptButton)

void CardPromptButton::OnCreate() {
  image = Get<Image>();
  ButtonExtension::AddClickListener(Get<Button>(), Do(&CardPromptButton::Select), true);
}

void CardPromptButton::Init(const Card& shown, Action chosen) {
  MinigameManager& game = TheLevel();
  image->SetPicture(shown.value == CardValue::None
                        ? game.GetCardSuitSprite(shown.color)
                        : game.GetCardFaceSprite(shown.value, shown.color));
  card = shown;
  callback = std::move(chosen);
}
