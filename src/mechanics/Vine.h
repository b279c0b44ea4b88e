#pragma once

#include "engine/Component.h"

// The vine on a card, as it is seen. Whether there is one the card's mechanics know.
class Vine : public Component {
  COMPONENT(Vine, Component)

 public:
  void ShowVine();
  void HideVine();
  void CutVine();  // it stays where it is, falls apart and is gone
  void DestroyObj();

 private:
  void Validate() const override;

  Ref<SceneObject> vineAppearObj, vineCutObj, vineCutLineObj;  // grown, in pieces, the cut
};
