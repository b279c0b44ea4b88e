#include "mechanics/CardMechanicsController.h"

#include "engine/App.h"
#include "game/BoardCard.h"
#include "game/CutCard.h"
#include "game/MinigameManager.h"

DESCRIBE(CardMechanicsController, cardGlow, cutCardTemplate)

void CardMechanicsController::OnReset() {
  isUnderVine = isWeeded = false;
  DisableBoosters();
  HideHint();
}

void CardMechanicsController::CutCard(Vec3 startPoint, Vec3 endPoint) {
  BoardCard& card = Get<BoardCard>();
  if (!isUnderVine && !App::Current().instant) {
    SceneObject& halves = cutCardTemplate->Instantiate(Owner().Parent());
    halves.SetWorldPosition(card.visualization->WorldPosition());
    halves.SetWorldRotation(Owner().WorldRotation());
    halves.scale = Owner().scale;
    halves.Get<::CutCard>().Cut(endPoint - startPoint, Owner().WorldPosition(), card);
  }
  TheLevel().DestroyBoardCard(card);
}

void CardMechanicsController::ShowHint() {
  if (cardGlow) cardGlow->SetActive(true);
}
void CardMechanicsController::HideHint() {
  if (cardGlow) cardGlow->SetActive(false);
}
