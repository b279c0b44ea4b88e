/*
 * Drives surveys from the server's side through the screens and back to what the server hears.
 * Survey() builds a message, Asked pushes it to player 1 and collects the answers from the
 * server's log, and the taps go to the screen in between. The last test pushes none: it changes
 * the server's settings and lets the surveys come by themselves, one at each start.
 */
#include "engine/Log.h"
#include "engine/Text.h"
#include "game/economy/Purchases.h"
#include "liveops/SurveyManager.h"
#include "protocol/Messages.h"

namespace {

messages::SurveyToDisplay Survey(
    const std::string& name, const std::string& layout, const std::vector<std::string>& options) {
  messages::SurveyToDisplay survey;
  survey.set_name(name);
  survey.set_questiontext(name);
  survey.set_layout(layout);
  survey.mutable_options()->Assign(options.begin(), options.end());
  return survey;
}

// A player whom the server asks, and who can say what it hears.
struct Asked : Visitor {
  Asked() {
    server.log = [this](const std::string& line) {
      // The marker is 21 characters long, so only the JSON after it is kept. Lines are appended: a
      // second answer would make `heard` longer and fail the comparison.
      const size_t at = line.find("> SurveyNotification ");
      if (at != line.npos) heard += line.substr(at + 21);
    };
  }

  Asked& Push(const messages::SurveyToDisplay& survey) {
    server.server().Push(1, survey);
    Wait();
    return *this;
  }
  std::string Label(const std::string& option) {
    return At("Panel/Options/" + option + "/Label/Label").Get<Text>().GetText();
  }

  std::string heard;
};

const messages::SurveyToDisplay build = Survey("build", "Two", {"treehouse", "glasshouse"});

}  // namespace

TEST_CASE("an answer is told once, with what lay beside it, and the survey never comes again") {
  Asked player;
  player.Push(build);
  REQUIRE(player.Place() == "SurveyState");
  // The two options may stand in either order, so the label in place 1 tells which one to expect
  // on the left.
  const bool hasSwapped = player.Label("1") == "A glass house";
  // Place 2 is picked; the tap on place 1 comes too late to change or repeat the answer.
  player.Tap("Panel/Options/2").Tap("Panel/Options/1").Wait(3);
  CHECK(player.Place() == "MainHubState");
  const std::string left = hasSwapped ? "glasshouse" : "treehouse";
  const std::string right = hasSwapped ? "treehouse" : "glasshouse";
  CHECK(player.heard == R"({"question":"build","left":")" + left + R"(","right":")" + right +
                            R"(","picked":")" + right + "\"}");

  player.Push(build);
  CHECK(player.Place() == "MainHubState");
}

TEST_CASE("a survey whose pictures don't come holds up no other one, and isn't lost") {
  Asked player;
  player.Push(Survey("build", "Two", {"treehouse", "castle"}));
  CHECK(player.app.logger->TakeErrors().size() == 1);
  CHECK(player.Place() == "MainHubState");

  player.Push(Survey("guest", "Three", {"frog", "duck", "hedgehog"}));  // its layout is in a bundle
  REQUIRE(player.Place() == "SurveyState");
  player.Press("Panel/Close");
  CHECK(player.Place() == "MainHubState");
  CHECK(player.heard.empty());

  // This has the same name as the survey whose pictures failed: that one doesn't count as asked.
  player.Push(build);
  CHECK(player.Place() == "SurveyState");
}

TEST_CASE("who has closed a survey is asked the next one at another start") {
  GardenLoop garden(ServerThat([](nlohmann::json& settings) {
    for (nlohmann::json& survey : settings["surveys"]) survey["fromLevel"] = 0;
  }));
  for (const char* title : {"What shall we build next?", "Who shall visit us?"}) {
    garden.Play(2);
    REQUIRE(garden.Place() == "SurveyState");
    CHECK(garden.Screen().instantiatedTemplate->At("Panel/Sign/Label")->Get<Text>().GetText() ==
          title);
    garden.Restart();
  }
  // Both surveys have been shown by now, so the third start stays in the hub.
  garden.Play(2);
  CHECK(garden.Place() == "MainHubState");
}
