/*
 * Moves both bars to one common height. A call for the height already aimed at changes nothing;
 * another one cancels the running change and starts from the present height, so the bars don't
 * jump.
 */
#include "story/dialogue/DialogueBackground.h"

#include "engine/Widget.h"

DESCRIBE(DialogueBackground, topBar, bottomBar)

void DialogueBackground::Show(float height) {
  if (std::exchange(target, height) == height) return;  // it stands there, or is on its way
  change.Cancel();
  change = ChangeValue(*this, topBar->Size().y, height, Do(&DialogueBackground::SetBarHeight),
      {.seconds = 0.5f, .ease = TweenEaseType::easeInOutQuad});
}

void DialogueBackground::SetBarHeight(float height) {
  for (const Ref<Widget>& bar : {topBar, bottomBar}) bar->SetSize({topBar->Size().x, height});
}
