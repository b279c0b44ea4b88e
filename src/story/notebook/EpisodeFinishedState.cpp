/*
 * Celebrates a finished episode, pays its rewards and leads on in the story. Fill sets texts and
 * sound and lets ShowRewards load the rewards, which ClaimRewards later pays from the same list.
 * After a pause the main hub is shown and the screen leaves; then GoOn closes it and opens either
 * the closing dialogue or the notebook.
 */
#include "story/notebook/EpisodeFinishedState.h"

#include "engine/Image.h"
#include "engine/Text.h"
#include "engine/Timer.h"
#include "framework/PositionVariables.h"
#include "library/AmountText.h"
#include "mechanics/CurrencyReward.h"
#include "model/TranslationsManager.h"
#include "player/CurrencyManager.h"
#include "player/SolitaireEventsSender.h"
#include "screens/StateMachineManager.h"
#include "sound/AudioManager.h"
#include "story/NotebookManager.h"
#include "story/StoryManager.h"
#include "story/notebook/NotebookState.h"

DESCRIBE(EpisodeFinishedStateConnector, titleText, descriptionText, claimText, creditsPanel,
    rewardObjects, coinsSpawnPosition, rewardShowTime)
DESCRIBE(EpisodeFinishedState, ClaimRewards)

void EpisodeFinishedState::Fill(EpisodeFinishedStateConnector& ui) {
  // The screen object may be filled again, and a claim from last time must not block the new one.
  isClaimed = false;
  ui.titleText->SetText(Translate("episode.finished.title"));
  ui.descriptionText->SetText(Translate("episode.finished.description"));
  ui.claimText->SetText(Translate("claim.button"));
  AudioManager& audio = *Manager::Get<AudioManager>();
  audio.PlaySound("general_garden_finish_jingle");
  audio.PlayProperMusic(MusicType::Garden_Finished);
  Manager::Get<NotebookManager>()->ResetStoryProgress();
  ShowRewards(ui);
}

void EpisodeFinishedState::ShowRewards(EpisodeFinishedStateConnector& ui) {
  rewards = Manager::Get<NotebookManager>()->RewardsOf(startParam->episodeId);
  for (size_t i = 0; i < ui.rewardObjects.size(); ++i) {
    SceneObject& object = *ui.rewardObjects[i];
    // Spare objects are switched off: with three objects and two rewards the third is hidden. With
    // five rewards just the first three are seen, yet ClaimRewards pays the others as well.
    object.SetActive(i < rewards.size());
    if (i >= rewards.size()) continue;
    object.At("Image")->Get<Image>().SetPicture(rewards[i].reward->sprite);
    object.At("Counter")->Get<Text>().SetText("+" + AmountText(rewards[i].amount));
  }
}

void EpisodeFinishedState::ClaimRewards() {
  // The exchange sets the flag and gives back its old value, so a second tap during the pause ends
  // here and nothing is paid twice.
  if (std::exchange(isClaimed, true)) return;
  Manager::Get<NotebookManager>()->OnPresentCollected();
  constexpr bool isRevertable = false;
  const auto& shown = connector()->rewardObjects;
  for (size_t i = 0; i < rewards.size(); ++i) {
    const auto& [amount, reward] = rewards[i];
    // The position is set before the reward is claimed, so that coins start from its own picture.
    // Rewards without an object keep the last position: with three objects, the fourth starts
    // where the third did.
    if (i < shown.size()) connector()->coinsSpawnPosition->value = shown[i]->WorldPosition();
    reward->ClaimReward(amount, isRevertable);
  }
  // The first reward decides whether the event is sent, and its amount is the one reported. The
  // player's coins are read after the loop above has claimed the rewards.
  if (!rewards.empty() && rewards[0].reward->GetType().Is(CurrencyStreakReward::type)) {
    Manager::Get<SolitaireEventsSender>()->SendEpisodeFinishedStat(
        startParam->episodeId, Manager::Get<CurrencyManager>()->coinsAmount, rewards[0].amount);
  }
  // The pause leaves time to see the rewards arrive. The hub is put up before this screen leaves,
  // and GoOn waits until it has left.
  After(connector()->rewardShowTime, Do([this] {
    StoryManager::ShowMainHub(false);
    Leave(Do(&EpisodeFinishedState::GoOn));
  }));
}

// The closing dialogue, if the episode has one, leads on to the next; else the notebook does.
void EpisodeFinishedState::GoOn() {
  // Closed first, so the notebook or the dialogue doesn't open on top of this screen.
  TheScreens().Close(*this);
  Manager::Get<AudioManager>()->PlayProperMusic(MusicType::MainHub);
  NotebookManager& notebook = *Manager::Get<NotebookManager>();
  if (!notebook.IsAutoDialogueAvaliable()) return TheScreens().PushState<NotebookState>();
  notebook.PlayClosingDialogue();
}
