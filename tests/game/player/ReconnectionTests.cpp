#include "engine/Text.h"
#include "game/Visitor.h"
#include "net/NetworkManager.h"
#include "screens/GenericPopupState.h"

TEST_CASE("a lost line tells so above whatever is open, and leads to a new start") {
  Visitor visitor({{"model/other.json", R"({ "use.restart.reconnection": 1 })"},
      {"texts/en.json", R"({ "reconnection.generic.popup.title": "Lost" })"}});
  GenericPopupStateParameter::Builder("question", "description").SetAcceptButton("yes").Push();
  visitor.Wait();
  const Ref<State> question = Manager::Get<StateMachineManager>()->currentState();

  visitor.server.Stop();
  Manager::Get<NetworkManager>()->GetWateringTime({});
  visitor.Wait(5);
  visitor.server.Start();  // it doesn't know the old session any more
  visitor.Wait(60);
  CHECK(Manager::Get<StateMachineManager>()->currentState() != question.Get());
  CHECK(visitor.Layout().At("Panel/Sign/Label")->Get<Text>().GetText() == "Lost");

  CHECK_FALSE(visitor.app.ended);
  visitor.Press("Panel/Buttons/Accept");
  CHECK(visitor.app.ended);
  CHECK_FALSE(visitor.app.quits);
}
