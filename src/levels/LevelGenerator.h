#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/Content.h"
#include "engine/Routine.h"

class BoardCard;
struct Card;
class CardElement;
class GameEvent;
class LevelElement;
class LevelSetup;
class MinigameManager;
class TaloonSetup;
class Vector3ArrayVariable;
class Vector3Variable;

// Fetches the level that is about to be played, and lays it out: board cards, the talon, and when
// the cards have landed, what lies on them.
//
// The level is loaded before the scene "Gameplay", in which this component lives; so what concerns
// loading works without one. Each game plays a copy of its own.
class LevelGenerator : public Component {
  COMPONENT(LevelGenerator, Component)

 public:
  // ---- Loading
  static const std::string& levelName();  // of the level loaded last, or to be loaded
  static void AssignLevelName(const std::string& name);  // "": the next of the player's progress

  // One of the two is called, perhaps within this call. A level that is missing, empty or unfit is
  // not loaded, and the log says why. The bot has levels of its own, and asks for one by its
  // number.
  static void LoadLevel(Action OnLevelLoaded, int botLevelConfig, Action OnFailed = {});

  void InitGradedCardsCount();  // tells the grading how many cards the level has

  // ---- Laying it out
  void GenerateLevel();
  void GenerateSpecials();  // when the cards lie on the board; ends the deal
  void GenerateBlanket(int index);
  Routine GenerateBlanketsCO(int index);
  void RaiseGameStartEvent();

  // A card that comes while the level is played: by a weed, or out of a clam. It is on the board at
  // once, at its start and still face down, and shows `face` unless the level says its own.
  BoardCard& BringCard(CardElement& element, const Card& face, Vec3 start);
  static Vec3 BoardPlace(const CardElement& element);  // in the world

  std::shared_ptr<LevelSetup> levelSetup;  // of this game; null until a level is loaded

  Ref<Vector3Variable> taloonPosition;
  Ref<TaloonSetup> taloonSetup;
  Ref<Template> boardCardTemplate;  // its tag names the pool of the talon's cards
  Ref<Vector3ArrayVariable> spawnPositions, spawnRotations;  // of the board cards, in their order
  Ref<GameEvent> levelGeneratedEvent;
  Ref<SceneObject> leftUpperDetector, rightLowerDetector;  // corners of the board

 private:
  void OnCreate() override;
  void Validate() const override;
  void TakeLoadedLevel();

  static Vec3 BoardPoint(Vec3 levelPosition);  // in the world
  bool CheckCardIfOutsideTheBoard(Vec3 position) const;
  void GenerateBoard();
  void LayCard(CardElement& element, int index);
  BoardCard& MakeCard(CardElement& element, const Card& face);
  void GenerateTaloon();

  void GenerateClamCrackers();
  void GenerateBlockers();
  void GenerateRopes();
  template <class Piece>
  Piece& LayPiece(const LevelElement& element, const std::string& itemName, const Quat& rotation);
  Vec3 GetBlockerStartPos() const;
  std::vector<Ref<BoardCard>> HoldCards(const std::vector<CardElement*>& elements) const;
  Ref<BoardCard> FindCorrespondingBoardCard(const CardElement* element) const;

  Ref<MinigameManager> minigameManager;
};
