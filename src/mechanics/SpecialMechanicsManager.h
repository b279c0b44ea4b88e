#pragma once

#include <string>
#include <vector>

#include "framework/Manager.h"
#include "levels/deal/Card.h"

class Blanket;
class BoardCard;
class Butterfly;
class CardSymbolBlocker;
class ClamCracker;
class ISpecialMechanicsItem;
class Rope;
class Vector3Variable;

enum class GameMechanic {
  Weed,
  Butterfly,
  Vine,
  ScCard,
  Cookie,
  Blanket,
  ExtraCard,
  MorphingCard,
  ChangerCard,
  ClamCracker,
  Rope,
  Wild
};

// Knows which special mechanics a level has, by its name ("t155_weed_b30"), and which pieces lie on
// the board. It tells them what happens, and helps the deal and the bot so that blockers can open.
class SpecialMechanicsManager : public Manager {
  COMPONENT(SpecialMechanicsManager, Manager)

 public:
  void Init() override {}

  // ---- The level's name
  void CheckUsedMechanics(const std::string& levelName);  // "": the level that is loaded
  bool HasMechanic(GameMechanic mechanic) const;
  bool IsLevelVanilla() const { return levelMechanics.empty(); }
  bool AreMechanicsImpementedInDynamicSystem() const { return true; }

  // ---- The level's life
  void ClearLists();    // a level begins; ropes stay until the game is over
  void StartGame();     // the cards are dealt: parts those that a piece holds from the others
  void GameOver();      // also when a game is begun anew
  void SetPositions();  // publishes where the level's mechanic is to be seen, each turn anew

  // ---- What the pieces hear
  void OnBoardCardTaken();
  void OnTaloonCardTaken();
  void OnGameLost();
  void CheckAllRopes();                        // a card has left the board, or come back
  void FadePieces(float grey, float seconds);  // like the cards that a tool can't be used on

  // ---- For the deal
  // Those that a blocker still needs, when no more cards are left than it needs.
  std::vector<Card> TryToRestrictCards(
      std::vector<Card> candidates, const std::vector<Card>& alreadyRevealed) const;
  int ChangeNextMatchPropability() const;  // 100 when a clam needs all cards that are left, or -1
  float GetGlobalMechanicsBoardCardsModificatior() const;  // a rope takes two cards at once

  // ---- For the bot
  bool CheckIfCanPlayFurther() const;
  void OnWeedCardSpawned();

  std::vector<Ref<Blanket>> blankets;
  std::vector<Ref<CardSymbolBlocker>> cookies;
  std::vector<Ref<Butterfly>> butterflies;
  std::vector<Ref<ClamCracker>> clamCrackers;
  std::vector<Ref<Rope>> ropes;
  std::vector<Ref<BoardCard>> cardsNotBlockedByMechanics, cardsBlockedByMechanics;  // at the start
  std::vector<GameMechanic> levelMechanics;  // in the order of the name
  bool wasWeedTaken = false;
  int weedCardsTaken = 0;  // that have grown in this game

  // Seconds in which the pile's card flies to a vine, and then whirls away.
  float VineCutCardTime = 0.5f, VineTakeOffTime = 0.5f;

 private:
  void Validate() const override;
  std::vector<Ref<ISpecialMechanicsItem>> AllItems() const;

  Ref<Vector3Variable> specialMechanicsPosition;
};
