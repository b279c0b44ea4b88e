#pragma once

#include <memory>
#include <string>

#include "game/BoardCard.h"
#include "game/BoardItem.h"

class TweenConfig;

// A kind of card, with its rules of play: which cards fit on it, what a tap does, what happens when
// it turns face up. All cards of a kind share one asset; what belongs to a single card lies on that
// card.
class BoardCardItem : public BoardItem {
  COMPONENT(BoardCardItem, BoardItem)

 public:
  enum class ForceMatchType { None, Match, NotMatch };

  // Weights for the bot and for how deep a stack counts.
  struct CardBotConfig {
    RECORD(CardBotConfig)
    float stackValue = 1, streakValue = 1, cardPriority = 1;
  };

  virtual void Init(MonoCard& card, int amount);     // it has been dealt
  virtual void Play(BoardCard& card, bool addMove);  // a tap; here what all kinds have in common
  virtual void Reveal(BoardCard& card);              // it turns face up
  virtual bool CheckMatch(BoardCard& topCard, BoardCard& card) = 0;  // does `card` fit on top?
  virtual void OnTalonCardTaken(BoardCard& card) {}  // all that lie on the board are told
  virtual void OnBoardCardTaken(BoardCard& card) {}
  virtual void OnCardHidden(BoardCard& card) {}
  virtual ForceMatchType GetForcedMatchType() const { return ForceMatchType::None; }
  virtual float GetBoardValueForDynamicSystem(BoardCard& card) { return 0; }

  const std::string& PaidAs() const { return paidAs.empty() ? id : paidAs; }

  Color editorTint;
  Ref<TweenConfig> revealMoveConfig;   // turns the card over; without it the card's animator does
  Ref<TweenConfig> revealColorConfig;  // runs on face and back meanwhile
  bool isRevealable = true;            // it has a face
  bool isShuffable = true;
  bool autoCollect = false;  // fits on any normal card; the bot plays it by itself
  bool isFillingStreak = true;
  bool reveableUnderBlocker = false;
  bool isAffectedByWind = true;
  bool doesntRequireCollectingToWin = false;
  bool suggestInteraction = false;  // it asks to be tapped
  bool omitWeed = false;
  bool setValuesInAdhoc = true;  // the deal chooses its face when it is uncovered
  CardBotConfig botConfig;
  std::string paidAs;  // id of the kind whose price a card left in the talon pays; "": its own
  std::string soundWhenReceived;  // as a reward

 protected:
  static void FadeInAfterReward();  // the cards were dimmed while a reward card lay on the pile
};
