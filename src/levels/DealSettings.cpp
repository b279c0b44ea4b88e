/*
 * Turns the deal's settings from a protocol message into an AdhocConfigWrapper. Single numbers go
 * through a table of names and member pointers, read by protobuf reflection, and the four lists
 * are copied one by one. Settings from the server and those from deal.json take this same path, so
 * a new setting has to be added only once.
 */
#include "levels/DealSettings.h"

#include <utility>

#include "engine/App.h"
#include "protocol/DealSettings.h"

namespace {

// Both sides use the same names.
#define SETTING(name) \
  { #name, &AdhocConfigWrapper::name }
// SETTING makes the message's field name and the member pointer from one word, so the two can't
// drift apart. A word that the wrapper lacks doesn't compile, but one that the message lacks shows
// only at run time, when the field is looked up. Each entry must be an int in the wrapper and an
// int32 in the message.
constexpr std::pair<const char*, int AdhocConfigWrapper::*> numbers[] = {
    SETTING(winRate),
    SETTING(minTalonLengthFor1BoardCardsToChangeMatchProbability),
    SETTING(minTalonLengthFor2BoardCardsToChangeMatchProbability),
    SETTING(probabilityChangeFor1BoardCardsWithLongTalon),
    SETTING(probabilityChangeFor2BoardCardsWithLongTalon),
    SETTING(probabilityFor3StackedCard),
    SETTING(probabilityFor4StackedCard),
    SETTING(probabilityFor5StackedCard),
    SETTING(probabilityFor6StackedCard),
    SETTING(probabilityFor7StackedCard),
    SETTING(missedMatchMistakeWinRateDelta),
    SETTING(wrongStackMistakeWinRateDelta),
    SETTING(probabilityForStreak5Match),
    SETTING(probabilityForStreak6Match),
    SETTING(probabilityForStreak7Match),
    SETTING(probabilityAfterWrongStackMistake),
    SETTING(prc5OfBoardRemovedByBoosterWinrateDelta),
    SETTING(prc10OfBoardRemovedByBoosterWinrateDelta),
    SETTING(prc15OfBoardRemovedByBoosterWinrateDelta),
    SETTING(prc20OfBoardRemovedByBoosterWinrateDelta),
    SETTING(prc25OfBoardRemovedByBoosterWinrateDelta),
    SETTING(prc30OfBoardRemovedByBoosterWinrateDelta),
    SETTING(prc35OfBoardRemovedByBoosterWinrateDelta),
    SETTING(prc40OfBoardRemovedByBoosterWinrateDelta),
    SETTING(prc45OfBoardRemovedByBoosterWinrateDelta),
    SETTING(prc50OfBoardRemovedByBoosterWinrateDelta),
    SETTING(prc55OfBoardRemovedByBoosterWinrateDelta),
    SETTING(prc60OfBoardRemovedByBoosterWinrateDelta),
    SETTING(prc65OfBoardRemovedByBoosterWinrateDelta),
    SETTING(prc70OfBoardRemovedByBoosterWinrateDelta),
    SETTING(prc75OfBoardRemovedByBoosterWinrateDelta),
    SETTING(prc80OfBoardRemovedByBoosterWinrateDelta),
    SETTING(prc85OfBoardRemovedByBoosterWinrateDelta),
    SETTING(prc90OfBoardRemovedByBoosterWinrateDelta),
    SETTING(prc95OfBoardRemovedByBoosterWinrateDelta),
    SETTING(extraTalonFor1CardsLeftOnBoardWinrate),
    SETTING(extraTalonFor2CardsLeftOnBoardWinrate),
    SETTING(extraTalonFor3CardsLeftOnBoardWinrate),
    SETTING(extraTalonFor4CardsLeftOnBoardWinrate),
    SETTING(extraTalonFor5CardsLeftOnBoardWinrate),
    SETTING(extraTalonFor6CardsLeftOnBoardWinrate),
    SETTING(extraTalonFor7CardsLeftOnBoardWinrate),
    SETTING(extraTalonFor8CardsLeftOnBoardWinrate),
    SETTING(minTalonCards),
    SETTING(cardWildTalonToBoardRatio),
    SETTING(cardWindTalonToBoardRatio),
};
#undef SETTING

// The copy owns its numbers, so the settings may outlive the message.
std::vector<int> ListOf(const google::protobuf::RepeatedField<int>& numbers) {
  return {numbers.begin(), numbers.end()};
}

}  // namespace

AdhocConfigWrapper DealSettingsFrom(const messages::AdHocConfig& sent) {
  AdhocConfigWrapper settings;
  const auto& fields = *messages::AdHocConfig::descriptor();
  for (const auto& [name, setting] : numbers) {
    // A field that the message leaves unset arrives as the protocol's default and replaces the
    // value that the wrapper started with.
    settings.*setting = sent.GetReflection()->GetInt32(sent, fields.FindFieldByName(name));
  }
  settings.talonWeight = ListOf(sent.talonweight());
  settings.boardWeight = ListOf(sent.boardweight());
  settings.streakConfig = ListOf(sent.streakconfig());
  settings.rewardsConfig = ListOf(sent.rewardsconfig());
  return settings;
}

AdhocConfigWrapper OwnDealSettings(int levelsWon) {
  // Without the file the deal runs on the wrapper's own defaults, and levelsWon has no effect.
  const std::optional<std::string> text = App::Current().files.Read("deal.json");
  return text ? DealSettingsFrom(ReadDealSettings(*text, levelsWon)) : AdhocConfigWrapper();
}
