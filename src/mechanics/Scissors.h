#pragma once

#include <vector>

#include "engine/Hold.h"
#include "engine/Routine.h"

class BoardCard;
class Template;
class TweenIntervalsConfig;

// Cuts a row of cards, from right to left. They go to the pile, whatever lies there.
class Scissors : public Component {
  COMPONENT(Scissors, Component)

 public:
  void Init(std::vector<Ref<BoardCard>> cardsToCut);
  void CutCard();  // called by the clip

 private:
  void OnDestroy() override;
  void Validate() const override;
  Routine CutAllCO(std::vector<Ref<BoardCard>> cardsToCut);

  Ref<Template> lineTemplate;
  Ref<TweenIntervalsConfig> intervals;
  Vec3 offsetToCard{0};

  Ref<SceneObject> lineInstance;
  Ref<BoardCard> currentCard;
  bool isCut = false;
  Hold running;
};
