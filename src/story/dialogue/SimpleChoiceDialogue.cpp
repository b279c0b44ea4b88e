/*
 * Builds one button for each answer and reports the place of the clicked one, counted from 0. Each
 * set of answers replaces the one before, and a click clears them and switches the whole panel
 * off.
 */
#include "story/dialogue/SimpleChoiceDialogue.h"

#include "engine/Button.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "screens/ButtonExtension.h"

DESCRIBE(SimpleChoiceDialogue, choiceTemplate, choicesParent)

void SimpleChoiceDialogue::SpawnChoices(
    const std::vector<std::string>& choices, Callback<int> onClick) {
  // Clear also switches the owner off, so it has to come before SetActive(true).
  Clear();
  Owner().SetActive(true);
  for (int place = 0; place < static_cast<int>(choices.size()); ++place) {
    SceneObject& choice = choiceTemplate->Instantiate(choicesParent.Get());
    choice.SetActive(true);
    choice.FindBelow<Text>()->SetText(choices[place]);
    const auto choose = [this, onClick, place] {
      onClick(place);
      // This runs after onClick, so answers spawned directly inside onClick would be removed
      // again. ChoiceAction therefore puts off its completion.
      Clear();
    };
    ButtonExtension::AddClickListener(choice.FindBelow<Button>(), Do(choose), true);
  }
}

void SimpleChoiceDialogue::Clear() {
  for (const auto& choice : choicesParent->Children()) choice->Destroy();
  Owner().SetActive(false);
}
