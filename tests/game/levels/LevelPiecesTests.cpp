// What a level lays on the board beside its cards.

#include "game/Garden.h"
#include "game/HastyPlayer.h"
#include "levels/LevelSetup.h"
#include "mechanics/Blanket.h"
#include "mechanics/ClamCracker.h"
#include "mechanics/Rope.h"

TEST_CASE("pieces come to their places and hold the cards below them") {
  // A piece is found in steps: the list names the kinds, a kind names its template, and the
  // template carries the component that is looked for below. The rope names no kind in the level
  // and gets "Rope Item" by default, so a kind of that name must be in the list.
  Garden garden({
      {"assets/kinds/All.json", R"({ "BoardItemsList": { "items":
          ["kinds/Card Normal", "kinds/Cookie", "kinds/Clam", "kinds/Rope Item", "kinds/Picnic"] } })"},
      {"assets/kinds/Cookie.json", R"({ "CardBlockerItem": { "templateObject": "Cookie" } })"},
      {"assets/kinds/Clam.json", R"({ "ClamCrackerItem": { "templateObject": "Clam" } })"},
      {"assets/kinds/Rope Item.json", R"({ "RopeItem": { "templateObject": "Rope" } })"},
      {"assets/kinds/Picnic.json", R"({ "BlanketItem": { "templateObject": "Picnic" } })"},
      {"templates/Cookie.json", R"({ "CardSymbolBlocker": {} })"},
      {"templates/Clam.json", R"({ "ClamCracker": {} })"},
      {"templates/Rope.json", R"({ "Rope": {} })"},
      {"templates/Picnic.json", R"({ "Blanket": {} })"},
      {"levels/t_blanky_noCheater.json", R"({ "levelNodes": [
          { "$type": "CardElement", "id": 0, "card": "Card Normal", "position": { "x": -4, "y": 0, "z": 1 } },
          { "$type": "CardElement", "id": 1, "card": "Card Normal", "position": { "x": -2, "y": 0, "z": 1 },
            "nodesAboveIds": [4] },
          { "$type": "CardElement", "id": 2, "card": "Card Normal", "position": { "x": 0, "y": 0, "z": 1 },
            "blanketIndex": 0 },
          { "$type": "BlockerElement", "id": 3, "blocker": "Cookie", "position": { "x": -4, "y": 0.5, "z": 0 },
            "cards": [{ "value": 3, "color": 4 }], "blockedElementsIDs": [0] },
          { "$type": "ClamCrackerElement", "id": 4, "blocker": "Clam", "requiredStreak": 4,
            "position": { "x": -2, "y": 0.5, "z": 0 } },
          { "$type": "RopeElement", "id": 5, "firstCardId": 0, "secondCardId": 2, "colorHex": "#00FF00" },
          { "$type": "BlanketElement", "id": 6, "blanketName": "Picnic", "scale": { "x": 2, "y": 1.5, "z": 1 },
            "position": { "x": 0, "y": 0, "z": 2 } },
          { "$type": "TalonCardElement", "id": 7, "card": "Card Normal" }] })"},
  });
  const HastyPlayer player(garden.app, "t_blanky_noCheater");
  CHECK(player.game.state() == GameState::Playing);

  // The cookie lists the cards it holds in its own blockedElementsIDs. Its place is compared as a
  // target, which is where it is to come to rest.
  const Ref<CardSymbolBlocker> cookie = FindInWorld<CardSymbolBlocker>();
  CHECK(cookie->targetPosition == Vec3(-4, 0.5f, 0));
  // The symbol's value 3 in the file stands for the Jack.
  CHECK(cookie->cards.at(0).value == CardValue::Jack);
  CHECK(cookie->blockedCards.at(0)->GetElementId() == 0);
  CHECK(cookie->blockedCards[0]->IsBlocked());

  const Ref<ClamCracker> clam = FindInWorld<ClamCracker>();
  CHECK(clam->requiredStreak == 4);
  // The clam's element names no card. Card 1 is held because its nodesAboveIds has the clam's id
  // 4.
  CHECK(clam->blockedCards.at(0)->GetElementId() == 1);

  const Ref<Rope> rope = FindInWorld<Rope>();
  CHECK(rope->card2->GetElementId() == 2);
  // Six hex digits give red, green and blue as parts of one, and the alpha is filled up with 1.
  CHECK(rope->color == Color{0, 1, 0, 1});

  const Ref<Blanket> blanket = FindInWorld<Blanket>();
  // The file puts the blanket at z 2, yet it ends at z 1, while x, y and the scale stay as they
  // are written. Card 2 refers to it with blanketIndex 0, which counts blankets and is not the id
  // 6.
  CHECK(blanket->Owner().WorldPosition() == Vec3(0, 0, 1));
  CHECK(blanket->Owner().scale == Vec3(2, 1.5f, 1));
}
