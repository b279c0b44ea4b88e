/*
 * Checks that the help screen builds its list from numbered entries in model and texts. The
 * visitor starts with these entries, opens the screen, and the children of the list are compared
 * with what should be shown.
 */
#include "engine/Image.h"
#include "engine/Picture.h"
#include "engine/Text.h"
#include "engine/Widget.h"
#include "game/Visitor.h"

TEST_CASE("the help shows what model and texts hold, also after a gap") {
  // Slot 1 has a title but no description and is left out; slots 3 and 20 are found in spite of
  // the gaps. With the label of the group that makes three children.
  Visitor visitor({{"model/other.json", R"({ "help.group.amount": 1,
      "help.group.1.slot.3.icon": "help/draw", "help.group.1.slot.20.icon": "../secret" })"},
      {"texts/en.json", R"({ "help.group.1.title": "Cards",
        "help.group.1.slot.1.title": "Nobody has described this one",
        "help.group.1.slot.3.title": "Deck", "help.group.1.slot.3.description": "Draw.",
        "help.group.1.slot.20.title": "Ducks", "help.group.1.slot.20.description":
          "They swim.\nThey swim.\nThey swim.\nThey swim.\nThey swim.\nThey swim.\nThey swim." })"}});
  SceneObject& list = visitor.Open("HelpState").At("Panel/List/Window/Content");
  REQUIRE(list.ChildCount() == 3);
  CHECK(list.Child(0).At("Label")->Get<Text>().GetText() == "Cards");

  SceneObject &deck = list.Child(1), &ducks = list.Child(2);
  CHECK(deck.At("Words/Title")->Get<Text>().GetText() == "Deck");
  const auto picture = [](SceneObject& slot) { return slot.At("Picture")->Get<Image>().picture; };
  CHECK(picture(deck) == Ref(App::State<Content>().Get<Picture>("help/draw")));
  CHECK(picture(ducks) != picture(deck));

  const float height = deck.Get<Widget>().Size().y;
  // Seven lines against one: the slot has to grow with its description, which must still fit
  // inside.
  CHECK(ducks.Get<Widget>().Size().y > height);
  CHECK(ducks.At("Words/Description")->Get<Widget>().Size().y < ducks.Get<Widget>().Size().y);
}

TEST_CASE("a mistaken model doesn't fill the help without end") {
  // The model claims two billion groups, so the count can't be followed blindly; the list must
  // stay under 1000 children.
  Visitor visitor({{"model/other.json", R"({ "help.group.amount": 2000000000 })"}});
  CHECK(visitor.Open("HelpState").At("Panel/List/Window/Content").ChildCount() < 1000);
}
