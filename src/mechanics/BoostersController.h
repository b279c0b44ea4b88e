#pragma once

#include <vector>

#include "engine/Routine.h"
#include "game/LayeredBoardObject.h"

class BoardCard;

// Mixes the cards of the board: each takes the place where another one lay.
class BoostersController : public Component {
  COMPONENT(BoostersController, Component)

 public:
  void ShuffleCards();  // nothing while they are still on their way

 private:
  Routine ShuffleCO(std::vector<Ref<BoardCard>> cards, std::vector<BoardPlace> places);

  bool isShuffling = false;
};
