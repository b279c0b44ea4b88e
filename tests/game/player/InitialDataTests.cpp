/*
 * Checks how the player's data reach the managers after the login. The order of the steps is read
 * from the template's text, since it is set there and not in code. What the steps do is tried by
 * raising the event with a made-up answer and looking at two of the managers.
 */
#include "game/Garden.h"
#include "player/InitialData.h"
#include "protocol/Messages.h"
#include "story/NotebookManager.h"
#include "story/SagaManager.h"

TEST_CASE("the player's data are handed out so that nobody asks who doesn't know yet") {
  const std::string list =
      Folder(PROJECT_FOLDER "/content").Read("templates/managers/InitialData.json").value();
  size_t place = 0;
  // Each search begins where the last step was found, so a step that has moved ahead of its
  // predecessor is no longer found. Other steps may stand between these without harm.
  for (const char* step : {"CanvasManager.OnLogin", "DifficultyManager.OnInitialProgress",
           "MinigameManager.OnInitialData", "SolitaireEventsSender.OnPlayerInitialization",
           "NotebookManager.SetNotebook", "DifficultyManager.OnInitialData",
           "GardenManager.SetGarden", "GardenManager.OnInit", "TutorialManager.OnInit",
           "TutorialManager.ReceiveFinishedTutorials", "NotebookManager.OnInit",
           "OneSignalManager.OnInit", "NetworkManager.OnInitData", "AppsFlyerManager.OnInit",
           "OfferpackManager.SetNewOfferpack", "ModelValidationManager.OnInit",
           "PlayerDataManager.SetFirstSession", "ResourcesManager.PrepareLevels",
           "ResourcesManager.OnLogin", "SagaManager.AssignWheelLevels", "SagaManager.AskForSaga",
           "HelpshiftManager.SetPayer", "DeepLinkManager.ProcessDeeplink",
           "SocialPlatformManager.AuthenticateSilently"}) {
    CAPTURE(step);
    const size_t next = list.find(step, place);
    REQUIRE(next != std::string::npos);
    place = next;
  }
}

TEST_CASE("each manager takes its part of the player's data") {
  Garden garden;
  messages::InitResponse answer;
  answer.add_availabletasks("play");
  // Level 4 comes twice and must be kept once, so 4, 9, 4 becomes 4, 9.
  for (const int level : {4, 9, 4}) answer.add_wheelslevels(level);
  // The event is raised by hand and no frame is played, so the managers must have taken their
  // parts when Raise returns.
  App::State<Content>().Get<InitialData>("events/InitialData").Raise(answer);
  CHECK(Manager::Get<NotebookManager>()->IsTaskAvaliable("play"));
  CHECK(Manager::Get<SagaManager>()->wheelLevels == std::vector{4, 9});
}
