/*
 * Checks how the counters for coins, stars and a level's purse reach their numbers. Counters is a
 * garden with a coin panel of its own on the overlay canvas, set to 1000 so that sums are easy to
 * follow. The tests hand a panel its changes, step some frames and read the text under "Amount",
 * that is, what the player sees and not a stored balance.
 */
#include "engine/Button.h"
#include "engine/Text.h"
#include "engine/Widget.h"
#include "game/Garden.h"
#include "library/AmountText.h"
#include "player/CreditsPanel.h"
#include "player/CurrencyDisplayerUIConnector.h"
#include "player/CurrencyManager.h"
#include "player/Purse.h"
#include "player/StarsPanel.h"
#include "screens/CanvasManager.h"
#include "screens/StateMachineManager.h"

namespace {

// A counter on the screen, above the garden.
struct Counters : Garden {
  Counters() {
    app.Play(0.1);
    panel.creditsPanelInstance().SetCurrency(1000);
  }
  // It is static because it makes the value of a member while the object is still being built.
  // Anchor and template are set here, before anyone asks the connector for its panel.
  static CurrencyDisplayerUIConnector& MakeHost() {
    SceneObject& host = SceneObject::Create("Host", &CanvasOf());
    host.Add<Widget>();
    auto& connector = host.Add<CurrencyDisplayerUIConnector>();
    connector.creditsPanelAnchor = host;
    connector.creditsPanelTemplate = App::State<Content>().Get<Template>("hub/CreditsPanel");
    return connector;
  }
  static SceneObject& CanvasOf() {
    return Manager::Get<CanvasManager>()->GetCanvasTransform(UIStateCanvas::OverlayCanvas);
  }
  std::string Shown() {
    return panel.creditsPanelInstance().Owner().At("Amount")->Get<Text>().GetText();
  }

  CurrencyDisplayerUIConnector& panel = MakeHost();
};

}  // namespace

TEST_CASE(
    "changes of the balance are counted one after the other, and the server has the last word") {
  Counters counters;
  counters.panel.OnCurrencyChange(100, 0.5f, false);
  counters.panel.OnCurrencyChange(-30, 0.5f, true);
  // This arrives while both counts are still waiting or running. It must not cut them short, but
  // it decides the last number.
  counters.panel.creditsPanelInstance().SetCurrency(1234);

  std::string steps;
  for (int frame = 0; frame < 12; ++frame) {
    steps += counters.Shown() + " ";
    counters.app.Step(1 / 60.0);
  }
  // Each count shows five steps of a tenth of its change: 1,010 to 1,050 for +100, then from its
  // end at 1,100 down by 3 to 1,085 for -30. It would end at 1,070, but the server's 1,234 takes
  // over. The first step shows before any frame has passed.
  CHECK(steps == "1,010 1,020 1,030 1,040 1,050 1,097 1,094 1,091 1,088 1,085 1,234 1,234 ");
}

TEST_CASE("a count that is hidden is over, and the next one runs") {
  Counters counters;
  CreditsPanel& panel = counters.panel.creditsPanelInstance();
  panel.OnCurrencyChange(100, 1, false);
  panel.OnCurrencyChange(50, 1, false);
  counters.app.Play(0.05);

  // Hiding the panel settles the running count and the waiting one at once: 1000 + 100 + 50. If
  // the first still counted as running, the change of -150 below would never get its turn.
  panel.Owner().SetActive(false);
  CHECK(counters.Shown() == "1,150");
  panel.Owner().SetActive(true);
  panel.OnCurrencyChange(-150, 1, false);
  counters.app.Play(1);
  CHECK(counters.Shown() == "1,000");
}

TEST_CASE("stars that are still to fly in are not counted yet") {
  Counters counters;
  SceneObject& made =
      App::State<Content>().Get<Template>("hub/Stars").Instantiate(&Counters::CanvasOf());
  StarsPanel& stars = made.Get<StarsPanel>();
  const auto shown = [&] { return made.At("Amount")->Get<Text>().GetText(); };

  // The second number is what is still to fly in: 10 - 2 shows 8. More flying than owned, as with
  // 5 and 8 below, shows 0 and nothing negative.
  stars.InitPanel(10, 2);
  CHECK(shown() == "8");
  stars.InitPanel(5, 8);
  CHECK(shown() == "0");

  CurrencyManager& currency = *Manager::Get<CurrencyManager>();
  currency.starsAdded = 2;
  stars.UpdatePanel(10);
  CHECK(shown() == "10");
  // The update shows the whole sum, so the stars noted as added are cleared and can't be held back
  // again.
  CHECK(currency.starsAdded == 0);
}

TEST_CASE("the garden counts the stars that the server has booked") {
  Garden garden;
  garden.app.Play(0.2);
  Manager::Get<PlayerDataManager>()->SaveStars(3);
  // The panel follows the server's answer, so some time has to pass after saving.
  garden.app.Play(0.2);
  const Ref<StarsPanel> stars = Manager::Get<CurrencyManager>()->starsPanel;
  CHECK(stars->Owner().At("Amount")->Get<Text>().GetText() == "3");
}

TEST_CASE("a tap on the coins leads to the shop, and from there back to the garden") {
  Garden garden;
  garden.app.Play(0.2);

  FindInWorld<CreditsPanel>()->Get<Button>().Press();
  garden.app.Play(0.5);
  REQUIRE(TheScreens().currentState()->GetType().name == "ShopState");

  // The cast is to a reference: a state that can't be closed this way would throw and fail the
  // test.
  dynamic_cast<IClosableUIState&>(*TheScreens().currentState()).CloseStateOnSystemButton();
  garden.app.Play(1);
  CHECK(TheScreens().currentState()->GetType().name == "MainHubState");
}

TEST_CASE("the purse of a level counts up step by step, and down at once") {
  Garden garden;
  Purse& purse = App::State<Content>()
                     .Get<Template>("level/Purse")
                     .Instantiate(&Counters::CanvasOf())
                     .Get<Purse>();
  purse.Init();
  purse.AddItems(10);
  const auto shown = [&] { return purse.Owner().At("Amount")->Get<Text>().GetText(); };
  garden.app.Play(0.3, 0.05);
  const int early = std::stoi(shown());
  // Only a number strictly between start and end is asked for, so the pace of the count may change
  // without breaking this.
  CHECK(early > 0);
  CHECK(early < 10);
  garden.app.Play(0.5);
  CHECK(shown() == "10");
  purse.AddItems(-4);
  // No frame is played after the loss, so 10 - 4 must show immediately.
  CHECK(shown() == "6");
}
