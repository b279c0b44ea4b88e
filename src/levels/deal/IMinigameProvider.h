#pragma once

#include <string>
#include <vector>

#include "levels/deal/Card.h"

struct OutcomeRewardWrapper;

// A board card that counts for more or fewer than one card still to be taken.
struct SpecialBoardCard {
  std::string cardId;
  float value = 0;
};

// What the deal asks of the running game, and the little that it tells it.
class IMinigameProvider {
 public:
  virtual ~IMinigameProvider() = default;

  virtual int GetTalonCardsCount() = 0;
  virtual std::vector<Card> GetTalonSpecialCards() = 0;  // of any kind but the normal one
  virtual int GetBoardCardsCount() = 0;                  // face up and face down
  virtual std::vector<Card> GetRevealedBoardCards() = 0;
  virtual std::vector<Card> GetRevealedNormalBoardCards() = 0;

  // One card is missing for a streak when the value is one below the maximum.
  virtual int GetCurrentStreakValue() = 0;
  virtual int GetMaxStreak() = 0;
  virtual bool isBoosterInUse() = 0;

  // About the card that was just taken from the board. The second is asked once a board move, and
  // counts by that; ResetVariables sets its count back.
  virtual bool CheckIfPlayerPickedWrongStack() = 0;
  virtual int WhichCardInrRowIsPlayerTakingFromSameStack() = 0;
  virtual void ResetVariables() = 0;

  // What the special mechanics on the board have to say; a board without any says nothing.
  virtual std::vector<Card> TryToRestrictCards(
      std::vector<Card> candidates, const std::vector<Card>& /*alreadyRevealed*/) {
    return candidates;
  }
  virtual int ChangeNextMatchPropability() { return -1; }  // percent; -1 leaves it as it is
  virtual float GetGlobalMechanicsBoardCardsModificatior() { return 0; }
  virtual std::vector<SpecialBoardCard> GetSpecialBoardCards() { return {}; }  // in board order

  virtual void AdjustTalon(int requiredTalonCards) = 0;  // afterwards it holds exactly so many

  // What the completed streaks of this level pay, in this order.
  virtual void AddRewardsToProvider(const std::vector<OutcomeRewardWrapper>& rewards) = 0;
};
