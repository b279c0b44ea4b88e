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

// What the deal asks of the running game, and the little that it tells it. The answers given here
// are those of a plain table: normal cards only, no mechanics, no booster, no streak near its end.
class IMinigameProvider {
 public:
  virtual ~IMinigameProvider() = default;

  virtual int GetTalonCardsCount() = 0;
  virtual void AdjustTalon(int requiredTalonCards) = 0;  // afterwards it holds exactly so many
  virtual int GetBoardCardsCount() = 0;                  // face up and face down
  virtual std::vector<Card> GetRevealedBoardCards() = 0;

  // What the completed streaks of this level pay, in this order.
  virtual void AddRewardsToProvider(const std::vector<OutcomeRewardWrapper>&) {}

  // Special cards are of any kind but the normal one.
  virtual std::vector<Card> GetTalonSpecialCards() { return {}; }
  virtual std::vector<Card> GetRevealedNormalBoardCards() { return GetRevealedBoardCards(); }
  virtual std::vector<SpecialBoardCard> GetSpecialBoardCards() { return {}; }  // in board order

  virtual bool isBoosterInUse() { return false; }

  // One card is missing for a streak when its value is one below the maximum.
  virtual int GetCurrentStreakValue() { return 0; }
  virtual int GetMaxStreak() { return 0; }

  // About the card that was just taken from the board. The second is asked once for each board
  // move, and counts by that; ResetVariables sets its count back.
  virtual bool CheckIfPlayerPickedWrongStack() { return false; }
  virtual int WhichCardInrRowIsPlayerTakingFromSameStack() { return 0; }
  virtual void ResetVariables() {}

  // What the special mechanics on the board have to say.
  virtual std::vector<Card> TryToRestrictCards(
      std::vector<Card> candidates, const std::vector<Card>& /*alreadyRevealed*/) {
    return candidates;
  }
  virtual int ChangeNextMatchPropability() { return -1; }  // percent; -1 leaves it as it is
  virtual float GetGlobalMechanicsBoardCardsModificatior() { return 0; }
};
