#include "mechanics/CardMechanicsController.h"

#include "game/BoardCard.h"
#include "game/MinigameManager.h"

DESCRIBE(CardMechanicsController, cardGlow)

void CardMechanicsController::OnReset() {
  isUnderVine = isWeeded = false;
  DisableBoosters();
  HideHint();
}

void CardMechanicsController::CutCard(Vec3, Vec3) {
  Manager::Get<MinigameManager>()->DestroyBoardCard(Get<BoardCard>());
}

void CardMechanicsController::ShowHint() {
  if (cardGlow) cardGlow->SetActive(true);
}
void CardMechanicsController::HideHint() {
  if (cardGlow) cardGlow->SetActive(false);
}
