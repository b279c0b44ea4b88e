#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/MinigameController.h"
#include "levels/deal/IMinigameProvider.h"
#include "levels/deal/LevelScenario.h"

class BoardCard;
class LevelScenarioController;
class MinigameManager;
struct AdhocConfigWrapper;

// Connects the card game with the deal that chooses faces by plan (docs/deal.md): it chooses the
// level's seed, tells the deal what happens, shows the faces that it chose, and answers its
// questions about the table. Without the deal the calls that set faces do nothing.
class AdhocMinigameController : public MinigameController, public IMinigameProvider {
  COMPONENT(AdhocMinigameController, MinigameController)

 public:
  void SetReferences(MinigameManager& manager, LevelScenarioController& scenarioController);

  // ---- A level begins, in this order
  void InitDynamicSystemData(AdhocConfigWrapper config, const std::string& levelName);
  void EnableDynamicSystem();  // decides whether the deal chooses the faces of this game
  void InitDeck();
  void GenerateScenario();  // the talon gets its length
  void SetStartingCards();
  void GenerateSeed(const std::string& levelName);

  // ---- While it is played
  void AddCardToCurrentlyRevealingCard(BoardCard& card);  // it lies free and waits for a face
  void SetNewRevealedBoardCards();  // a step of the plan: all that wait get their faces
  void SetNewRevealingTalonCard(BoardCard& topTalonCard);
  void AddCardToUsedMap(const Card& card);
  void AddCardsRemovedByBoosterToDynamicSystem(int count);
  void AddNewTalonCardsChangeToWinrate();
  int GetLongestAvaliableStreak();

  // ---- The deal asks
  int GetTalonCardsCount() override;
  std::vector<Card> GetTalonSpecialCards() override;
  int GetBoardCardsCount() override;
  std::vector<Card> GetRevealedNormalBoardCards() override;
  std::vector<Card> GetRevealedBoardCards() override;
  std::vector<SpecialBoardCard> GetSpecialBoardCards() override;
  std::vector<Card> TryToRestrictCards(
      std::vector<Card> candidates, const std::vector<Card>& alreadyRevealed) override;
  int ChangeNextMatchPropability() override;
  float GetGlobalMechanicsBoardCardsModificatior() override;
  int GetCurrentStreakValue() override;
  int GetMaxStreak() override;
  bool isBoosterInUse() override;
  void AdjustTalon(int requiredTalonCards) override;
  void AddRewardsToProvider(const std::vector<OutcomeRewardWrapper>& rewards) override;
  bool CheckIfPlayerPickedWrongStack() override;
  int WhichCardInrRowIsPlayerTakingFromSameStack() override;
  void ResetVariables() override;

  bool useDynamicSystem = false;
  int currentSeed = 0;  // of the running game
  int debugSeed = 0;    // set by a developer: every game has it; 0 for none
  // The same for what plans are drawn from, as long as he is in developer mode.
  std::optional<LevelAdhocData> debugDeal;

 private:
  int GetBoardCardsModificatorOnStart();

  Ref<MinigameManager> minigameManager;
  bool isLevelEntered = false;  // the data of the game that comes next are there
  LevelScenarioController* levelScenarioController = nullptr;  // the manager's, which outlives this
  std::vector<Ref<BoardCard>> newRevealedBoardCards;           // free, and still without a face
  Ref<BoardCard> lastRevealedSingleCard;  // the one card that the last move uncovered
  int stackCardsInARow = 0;               // taken from one stack
};
