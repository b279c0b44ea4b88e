/*
 * Wires buttons so that a click plays a sound, records the button's name and then runs the
 * screen's action. The names gather in one list in the App's state, from which SendButtons passes
 * them to the NetworkManager.
 */
#include "screens/ButtonExtension.h"

#include "engine/App.h"
#include "engine/Button.h"
#include "net/NetworkManager.h"
#include "sound/AudioManager.h"

namespace {

constexpr size_t batchSize = 10;

struct ClickedButtons {
  std::vector<std::string> names;
};

}  // namespace

void ButtonExtension::AddClickListener(Ref<Button> button, Action action, bool clearListeners) {
  if (!button) return;
  if (clearListeners) button->ClearListeners();
  button->AddListener(button->Do([button, action] {
    if (AudioManager* audio = Manager::Get<AudioManager>()) audio->PlaySound("general_ui_button");
    // The name is read before the action, which may take the button away along with its screen.
    AddToClickedButtons(button->Owner().name);
    action();
  }));
}

void ButtonExtension::RemoveAllListeners(Ref<Button> button) { button->ClearListeners(); }

void ButtonExtension::AddToClickedButtons(const std::string& buttonName) {
  if (buttonName.empty()) return;
  App::State<ClickedButtons>().names.push_back(buttonName);
  if (NetworkManager* network = Manager::Get<NetworkManager>()) SendButtons(*network, true);
}

void ButtonExtension::SendButtons(NetworkManager& networkManager, bool checkBuffer) {
  std::vector<std::string>& names = App::State<ClickedButtons>().names;
  // With checkBuffer, nine names wait and the tenth sends them all.
  if (checkBuffer && names.size() != batchSize) return;
  networkManager.SendUIUsageDataPileEvent(names);
  if (checkBuffer) names.clear();
}
