#pragma once

#include "story/saga/SagaMap.h"

class SagaUnlockedMapElementIcon;
class Vector3ArrayVariable;

// The map beside a level that was just won: the new stars fly to it, the way behind it opens, and
// the player goes on.
class SagaWinMap : public SagaMap {
  COMPONENT(SagaWinMap, SagaMap)

 public:
  void InstantiateSagaStars();  // called by the layout when it has shown the level's stars
  std::optional<SagaNode> GetNode(int place) const override;

 private:
  void OnStart() override;
  void OnDisable() override;
  Routine ShowWinCO();
  SagaUnlockedMapElementIcon& WonLevel() const;
  void FlyStars();
  void LandStar(int star);

  std::vector<Ref<SceneObject>> winStarAnchors;
  Ref<Vector3ArrayVariable> sagaStarsPositions;  // in the icon of the level
  int wonPlace = 0, openedPlace = 0;             // what lies between was opened by this win
  int landedStars = 0;
  bool isWayOpen = false;  // to be seen
};
