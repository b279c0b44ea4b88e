/*
 * Shows, hides or cuts a vine by setting off its animator's clips. Cutting is final: the object
 * leaves its parent, and DestroyObj, called by a clip, removes it.
 */
#include "mechanics/Vine.h"

#include <stdexcept>

#include "engine/Animator.h"
#include "game/MinigameManager.h"
#include "sound/AudioManager.h"

DESCRIBE(Vine, vineAppearObj, vineCutObj, vineCutLineObj, DestroyObj)

void Vine::Validate() const {
  if (!vineAppearObj || !vineCutObj || !vineCutLineObj) {
    throw std::runtime_error("A part of the vine is not assigned");
  }
  Get<Animator>().NeedsTriggers({"Show", "Hide", "Cut", "CutInstant"});
  Get<Animator>().NeedsCalls({"DestroyObj"});
}

void Vine::ShowVine() { Get<Animator>().Trigger("Show"); }
void Vine::HideVine() { Get<Animator>().Trigger("Hide"); }

void Vine::CutVine() {
  Manager::Get<AudioManager>()->PlaySound("game_scard_vine_cut");
  vineAppearObj->SetActive(false);
  vineCutLineObj->SetActive(true);
  vineCutObj->SetActive(true);
  // Detached with its world place kept, so the pieces neither move with the card nor vanish with
  // it.
  Owner().SetParent(nullptr, SceneObject::Placement::KeepWorld);
  Get<Animator>().Trigger(TheLevel().gameFinished() ? "CutInstant" : "Cut");
}

void Vine::DestroyObj() { Owner().Destroy(); }
