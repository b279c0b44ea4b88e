/*
 * Shows who speaks and what he says, revealing the text letter by letter. ShowText opens the
 * bubble if needed, turns on the corner and name of the speaking side and starts the reveal.
 * isShown keeps repeated calls of Show and Hide from replaying sounds and animations, and
 * firstText decides whether a change of text is heard.
 */
#include "story/dialogue/SpeechBubble.h"

#include "engine/Animator.h"
#include "engine/CanvasGroup.h"
#include "engine/Text.h"
#include "framework/Manager.h"
#include "model/TranslationsManager.h"
#include "sound/AudioManager.h"

DESCRIBE_RECORD(SpeechBubble::CharacterReferences, corner, nameObj, nameText)
DESCRIBE(SpeechBubble, charLeft1, charLeft2, charRight1, charRight2, textSpeed, mainText)

static void PlaySound(const char* key) { Manager::Get<AudioManager>()->PlaySound(key); }

// Matches isShown, which begins as false.
void SpeechBubble::OnCreate() { Get<CanvasGroup>().alpha = 0; }
void SpeechBubble::Validate() const { Get<Animator>().NeedsTriggers({"Show", "Hide"}); }

void SpeechBubble::Show() {
  if (std::exchange(isShown, true)) return;
  PlaySound("general_dialogue_in");
  // An opposite trigger still waiting would otherwise play after this one and hide the bubble
  // again.
  Get<Animator>().ResetTrigger("Hide");
  Get<Animator>().Trigger("Show");
}

void SpeechBubble::Hide() {
  if (!std::exchange(isShown, false)) return;
  // The next text will come with the opening sound, so it must not count as a switch.
  firstText = true;
  PlaySound("general_dialogue_out");
  Get<Animator>().ResetTrigger("Show");
  Get<Animator>().Trigger("Hide");
}

void SpeechBubble::ShowText(
    const std::string& who, DialogueEngine::Side side, const std::string& what) {
  // Show has its own sound for an opening bubble; the switch is heard from the second text on.
  if (!std::exchange(firstText, false)) PlaySound("general_dialogue_switch");
  Show();

  for (CharacterReferences* other : {&charLeft1, &charLeft2, &charRight1, &charRight2}) {
    // Addresses are compared, so exactly one of the four sides stays on.
    const bool speaks = other == &ReferencesOf(side);
    other->corner->SetActive(speaks);
    other->nameObj->SetActive(speaks);
  }
  // For "anna" the key is "anna.name".
  const std::string nameKey = who + ".name";
  ReferencesOf(side).nameText->SetText(Translate(nameKey, nameKey));
  AnimateText(what);
}

SpeechBubble::CharacterReferences& SpeechBubble::ReferencesOf(DialogueEngine::Side side) {
  switch (side) {
    case DialogueEngine::Side::Left1: return charLeft1;
    case DialogueEngine::Side::Right1: return charRight1;
    case DialogueEngine::Side::Left2: return charLeft2;
    case DialogueEngine::Side::Right2: return charRight2;
  }
  // A value outside the four sides falls back to the first left one.
  return charLeft1;
}

// All of it is set at once, so that no word jumps to another line while it appears.
void SpeechBubble::AnimateText(const std::string& text) {
  // An old reveal still running would go on writing its own letter count over the new text.
  reveal.Cancel();
  mainText->SetText(text);
  // Must follow SetText, so that the letters of the new text are counted.
  const auto length = static_cast<float>(mainText->Layout().CharacterCount());
  // The time is the same for short and long texts. With 40 letters and 0.5 s, the easing shows 5
  // after 0.125 s and 20 after 0.25 s. The end lifts the limit altogether.
  reveal = ChangeValue(*this, 0, length,
      Do([this](float letters) { mainText->visibleCharacters = static_cast<int>(letters); }),
      {.seconds = textSpeed, .ease = TweenEaseType::easeInOutQuad},
      Do([this] { mainText->visibleCharacters = INT32_MAX; }));
}
