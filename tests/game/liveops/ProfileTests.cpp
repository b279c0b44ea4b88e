/*
 * Checks which names are accepted and how a chosen name and picture reach the server. The first
 * case calls the rule directly with a word list of its own, the second works the avatar panel and
 * counts notifications in the server's log.
 */
#include "engine/InputField.h"
#include "framework/PlayerId.h"
#include "game/Visitor.h"
#include "liveops/NameRules.h"

TEST_CASE("names that others can't be shown are refused") {
  Visitor visitor({{"profanity.txt", "Blast\r\n\r\n  \nSCHEIBENKLEISTER"}});
  // The blank lines of the list must not become words, since an empty one would be found in every
  // name. Case is ignored, but ś isn't s.
  const std::pair<std::string, bool> cases[] = {{"Anna", true}, {"", false}, {"a@b", false},
      {std::string(256, 'a'), true}, {std::string(257, 'a'), false}, {"sandBLASTer", false},
      {"ścheibenkleister", true}, {"Scheibenkleister!", false}, {"Zażółć gęślą jaźń", true}};
  for (const auto& [name, isValid] : cases) {
    CAPTURE(name);
    CHECK(CheckIfNameIsValid(name) == isValid);
  }
}

TEST_CASE("a player chooses a name and a picture, and the server hears of it once") {
  Visitor visitor;
  std::vector<std::string> heard;
  visitor.server.log = [&](const std::string& line) {
    if (line.find("SetNameNotification") != line.npos) heard.push_back(line);
  };
  const auto write = [&](const std::string& name) {
    visitor.At("Panel/Card/Name").Get<InputField>().SetText(name);
  };

  visitor.Open("PlayerAvatarState");
  write("a@b");
  visitor.Press("Panel/Accept");
  CHECK(visitor.Place() == "PlayerAvatarState");
  CHECK(visitor.At("Panel/Card/Name").Get<InputField>().GetText() == "");

  write("Ewa");
  // Accepting twice must still send one notification.
  visitor.Press("Panel/Avatars/AvatarSlot").Tap("Panel/Accept").Press("Panel/Accept");
  CHECK(visitor.Place() == "MainHubState");
  CHECK(PlayerId::GetName() == "Ewa@alice");
  REQUIRE(heard.size() == 1);
  CHECK(heard[0].find("Ewa@alice") != heard[0].npos);
}
