/*
 * Lets the player change the look of one garden element outside a dialogue. Fill offers the looks
 * in the tray, SelectDecoration previews them in the garden, and the accept and cancel buttons
 * both close the state through Finish. FinishState then sets the element to
 * initialDecorationElement, so accepting works by making the new look the initial one.
 */
#include "story/garden/DecorationState.h"

#include "sound/AudioManager.h"
#include "story/GardenManager.h"
#include "story/StoryManager.h"
#include "story/garden/DecorationTray.h"
#include "story/garden/RuntimeGardenElement.h"

DESCRIBE(DecorationStateConnector, tray)
DESCRIBE(DecorationState, AcceptChoice, CancelChoice)

static void PlayArticleSound(const char* key) { Manager::Get<AudioManager>()->PlaySound(key); }

void DecorationState::Fill(DecorationStateConnector& ui) {
  runtimeGardenElement = startParam->runtimeGardenElement;
  // Must be read before the first preview, as it is the look to go back to.
  initialDecorationElement = runtimeGardenElement->currentElement;
  ui.tray->Offer(*runtimeGardenElement, runtimeGardenElement->LooksOf("decoration"),
      initialDecorationElement, Do(&DecorationState::SelectDecoration));
  runtimeGardenElement->GlowDecoration(true, true);
  // FinishState shows the hub again, so the two calls have to stay a pair.
  StoryManager::ShowMainHub(false);
  PlayArticleSound("general_article_in");
}

void DecorationState::SelectDecoration(int look) {
  // A preview: neither SetDecoration nor Save is called until the player accepts.
  runtimeGardenElement->ChangeVisualization(look, AppearanceType::instant, 0);
  PlayArticleSound("general_article_switch");
}

void DecorationState::AcceptChoice() {
  GardenManager& garden = *Manager::Get<GardenManager>();
  garden.SetDecoration(runtimeGardenElement->id, runtimeGardenElement->currentElement, true);
  garden.Save();
  // FinishState would otherwise undo the choice. If look 1 stood there and 2 is accepted, this
  // becomes 2 and 2 is set again; after a cancel it is still 1, and 1 comes back.
  initialDecorationElement = runtimeGardenElement->currentElement;
  runtimeGardenElement->Celebrate();
  Finish();
}

// The old look isn't restored here but in FinishState, which also covers closing by other ways.
void DecorationState::CancelChoice() { Finish(); }

void DecorationState::Finish() {
  connector()->tray->StopOffering();
  PlayArticleSound("general_article_use");
  Close();
}

// However it closes: what was not accepted goes back.
void DecorationState::FinishState() {
  // The element is missing if the state ends without having been filled; the hub must come back
  // even then.
  if (runtimeGardenElement) {
    runtimeGardenElement->GlowDecoration(false, true);
    runtimeGardenElement->ChangeVisualization(initialDecorationElement, AppearanceType::instant, 0);
  }
  StoryManager::ShowMainHub(true);
  SolitaireState::FinishState();
}

StartParameterPtr DecorationState::Sample() {
  GardenManager& garden = *Manager::Get<GardenManager>();
  // Needs a garden that has an element "bench", as the result is used unchecked. Setting look 0
  // gives the sample a known start.
  RuntimeGardenElement* bench = garden.GetRuntimeElement("bench");
  bench->ChangeVisualization(0, AppearanceType::instant, 0);
  return std::make_shared<DecorationStateParam>(bench);
}
