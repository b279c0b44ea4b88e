/*
 * Keeps the player's gardens: which one is current, what stands in each, and the scene that shows
 * it. SetGarden reads the stored data, OnInit finds the config for its current id, and ShowGarden
 * builds the scene when it is first wanted, fetching the layout if need be. Dialogues then change,
 * focus and shake that scene through calls that report back by onFinish. Placed things live in
 * gardensToId, apart from the scene, and reach the server through Save.
 */
#include "story/GardenManager.h"

#include <algorithm>
#include <stdexcept>

#include "engine/Animator.h"
#include "engine/App.h"
#include "engine/Canvas.h"
#include "engine/Distinct.h"
#include "engine/Log.h"
#include "engine/Random.h"
#include "engine/Widget.h"
#include "net/IConnectionDisplay.h"
#include "net/NetworkManager.h"
#include "net/ResourcesManager.h"
#include "player/CurrencyManager.h"
#include "player/InitialData.h"
#include "player/SolitaireEventsSender.h"
#include "protocol/Messages.h"
#include "screens/CanvasManager.h"
#include "screens/StateMachineManager.h"
#include "story/NotebookManager.h"
#include "story/StoryManager.h"
#include "story/dialogue/Character.h"
#include "story/garden/GardenConfig.h"
#include "story/garden/GardenScene.h"
#include "story/garden/RuntimeGardenElement.h"

DESCRIBE(GardenManager, firstGarden, allGardens, defaultCharacters, SetGarden, OnInit, HideGarden)

void GardenManager::Validate() const {
  if (allGardens.empty()) throw std::runtime_error("there is a garden missing in gardens list");
  if (std::ranges::count(defaultCharacters, nullptr)) {
    throw std::runtime_error("there is a characet missing in default characetrs list");
  }
  // FindConfig returns the first match, so a second garden with the same id could never be
  // reached.
  NeedDistinct(allGardens, &GardenConfig::id);
  // SetGarden and OnInit fall back on this garden without checking it again.
  if (!FindConfig(firstGarden)) throw std::runtime_error("No such garden as " + firstGarden);
}

GardenConfig* GardenManager::FindConfig(const std::string& id) const {
  for (const Ref<GardenConfig>& config : allGardens) {
    if (config->id == id) return config.Get();
  }
  return nullptr;
}

// ---- At the start of the game

void GardenManager::SetGarden(InitialData& data) {
  currentGarden = data->currentgarden();
  currnetBackgroundIndex = data->currentgardenbgindex();
  const bool isNew = data->gardensdata().empty();
  // Empty data means a new player and gets a fresh dictionary, so only data that fails to be read
  // leaves gardensToId without a value.
  gardensToId = isNew ? RuntimeGardenDataDictionary()
                      : RuntimeGardenDataDictionary::Read(data->gardensdata());
  isUnreadable = !gardensToId;
  // An empty dictionary lets the game go on, while isUnreadable keeps Save from sending it over
  // the data that the server still holds.
  if (isUnreadable) gardensToId.emplace();
  if (isNew || currentGarden.empty()) {  // the server hears of it when a dialogue has ended
    currentGarden = firstGarden;
    currnetBackgroundIndex = 0;
  }
  // The bare index is here for its side effect: a garden that the stored data doesn't know gets an
  // entry of its own.
  for (const Ref<GardenConfig>& config : allGardens) (*gardensToId)[config->id];
  Save();
}

void GardenManager::OnInit() {
  gardenConfig = FindConfig(currentGarden);
  if (gardenConfig) return;
  LogError("No such garden as " + currentGarden);
  currentGarden = firstGarden;
  gardenConfig = FindConfig(firstGarden);
}

// ---- The garden as it is seen

void GardenManager::InitGarden(const Template& layout) {
  SceneObject& canvas = Get<CanvasManager>()->gardenCanvas().Owner();
  SceneObject& scene = layout.Instantiate(&canvas);
  scene.SetSiblingIndex(0);
  garden = scene.Get<GardenScene>();
  garden->InitGarden(ActiveElements(), currnetBackgroundIndex);
  DownloadPoses();
}

// Calls shown once the garden is up, or at once if no config is known yet. If the layout must be
// fetched first, the call waits for it, and is dropped when the download brings nothing or the
// garden is left meanwhile.
void GardenManager::ShowGarden(Action shown) {
  // Must be read before the Cancel. A garden on its way out is still active, and without this flag
  // it would pass for shown and never get its "Arrive".
  const bool isLeaving = hiding.IsRunning();
  hiding.Cancel();
  isWanted = true;
  if (garden && garden->Owner().IsActive() && !isLeaving) return shown();
  if (!gardenConfig) return shown();  // the player is not known yet
  if (!garden) {
    const Ref<Template> layout = gardenConfig->GetTemplate();
    if (!layout) return FetchGarden(shown);
    InitGarden(*layout);
  }
  garden->Owner().SetActive(true);
  garden->Get<Animator>().Trigger("Arrive");
  shown();
}

// A story waits for its garden: what the player builds there would be lost without it.
void GardenManager::FetchGarden(const Action& shown) {
  // Kept for the callback, so that the throbber is hidden exactly if it was shown, even if the
  // story's state changes during the download.
  const bool isStoryWaiting = Get<StoryManager>()->isStoryPlaying;
  if (isStoryWaiting) Get<IConnectionDisplay>()->ShowThrobberWindow();
  Get<ResourcesManager>()->DownloadGarden(currentGarden, Do([this, shown, isStoryWaiting] {
    if (isStoryWaiting) Get<IConnectionDisplay>()->HideThrobberWindow();
    if (!gardenConfig->GetTemplate()) {
      LogError("The garden " + currentGarden + " has not come");
      if (isStoryWaiting) Get<IConnectionDisplay>()->ShowReconnectionPopup();
    } else if (isWanted) {
      // Goes through ShowGarden afresh, which now finds the template. After a LeaveGarden or
      // HideGarden in between, isWanted is false and the garden stays away.
      ShowGarden(shown);
    }
  }));
}

void GardenManager::LeaveGarden() {
  constexpr double secondsToLeave = 0.6;
  // Cleared before the early return, so that a download still under way is given up too.
  isWanted = false;
  if (!garden || !garden->Owner().IsActive()) return;
  garden->Get<Animator>().Trigger("Leave");
  // The object stays active for 0.6 s to let the "Leave" animation play; ShowGarden can still call
  // this off.
  hiding = After(secondsToLeave, Do(&GardenManager::HideGarden));
}

void GardenManager::HideGarden() {
  hiding.Cancel();
  isWanted = false;
  if (garden) garden->Owner().SetActive(false);
}

RuntimeGardenElement* GardenManager::GetRuntimeElement(const std::string& id) {
  return garden ? garden->GetElement(id) : nullptr;
}

void GardenManager::EnableAllButtons(bool enabled) {
  if (garden) garden->EnableAllButton(enabled);
}

bool GardenManager::IsOnTop() {
  const State* screen = TheScreens().currentState();
  return screen && StateType("MainHubState").IsExactly(*screen);
}

bool GardenManager::TakesPresses() const {
  return IsOnTop() && !TheScreens().IsChanging() && !IsBusy();
}

bool GardenManager::IsBusy() const {
  return !comingNext.IsFree() || Get<StoryManager>()->isStoryPlaying;
}

// ---- What stands in it

GardenElement* GardenManager::GetElement(const std::string& id) {
  const auto found = std::ranges::find(ActiveElements(), id, &GardenElement::id);
  // Points into the garden's own list; don't hold it across calls that add or remove elements.
  return found == ActiveElements().end() ? nullptr : &*found;
}

void GardenManager::SetDecoration(const std::string& id, int look, bool sendStat) {
  GardenElement* placed = GetElement(id);
  if (sendStat) {
    // Has to come before the new look is stored, as it compares with the old one. A thing not yet
    // placed counts as look 0: choosing 0 for it is a first choice, choosing 2 is not.
    const bool isFirstChoice = look == (placed ? placed->decorationIndex : 0);
    Get<SolitaireEventsSender>()->SendDecorationPlacedStat(id + "_" + std::to_string(look),
        Get<NotebookManager>()->currentEpisode, isFirstChoice, Get<CurrencyManager>()->coinsAmount,
        0);
  }
  if (!placed) placed = &ActiveElements().emplace_back(id);
  placed->decorationIndex = look;
}

void GardenManager::DeactivateDecoration(const std::string& id) {
  const auto isIt = [&id](const GardenElement& element) { return element.id == id; };
  if (std::erase_if(ActiveElements(), isIt) == 0) LogError(id);
}

void GardenManager::Save() const {
  if (!isUnreadable) Get<NetworkManager>()->SaveGardensData(GetGardensJson());
}

std::string GardenManager::GetGardensJson() const {
  return isUnreadable || !gardensToId ? "" : gardensToId->Write();
}

// ---- Who lives there

using DialogueEngine::Character;

static void AddCharacters(
    const std::vector<Ref<Template>>& templates, std::vector<Ref<Character>>& characters) {
  // These are the characters in the templates themselves, not copies made for a scene.
  for (const Ref<Template>& one : templates) characters.push_back(one->tree->Get<Character>());
}

void GardenManager::DownloadPoses() const {
  std::vector<Ref<Character>> present;
  // Only the current garden's own characters; the default ones are left out. Needs gardenConfig to
  // be set.
  AddCharacters(gardenConfig->characters, present);
  for (const Ref<Character>& character : present) character->DownloadPoses();
}

std::vector<Ref<Character>> GardenManager::Inhabitants() const {
  std::vector<Ref<Character>> all;
  AddCharacters(defaultCharacters, all);
  // Takes in every garden, not just the current one, so a dialogue can name someone who lives
  // elsewhere. The default characters come first and so win in GetCharacter if a name occurs
  // twice.
  for (const Ref<GardenConfig>& config : allGardens) AddCharacters(config->characters, all);
  return all;
}

Ref<Character> GardenManager::GetCharacter(const std::string& name) const {
  for (const Ref<Character>& character : Inhabitants()) {
    if (character->characterName == name) return character;
  }
  LogError("There is no character with name: " + name);
  return nullptr;
}

std::vector<Ref<Character>> GardenManager::GetAllCharacters() const {
  std::vector<Ref<Character>> all = Inhabitants();
  // Sorts from Z to A; characters of the same name keep the order of Inhabitants.
  std::ranges::stable_sort(all, std::greater(),
      [](const Ref<Character>& character) { return character->characterName; });
  return all;
}

// ---- For dialogues

void GardenManager::ChangeGarden(const std::string& gardenId, Callback<int> onFinish) {
  GardenConfig* config = FindConfig(gardenId);
  if (!config) {
    LogError("No such garden as " + gardenId);
    // Reports back even on failure, so that whoever waits for the change can go on.
    return onFinish(0);
  }
  gardenConfig = config;
  currentGarden = gardenId;
  currnetBackgroundIndex = 0;
  shouldChangeGarden = true;
  // With garden null, ShowGarden must build the new scene. The former one stays until that scene
  // is up, and only then does the callback destroy it, so there is no gap between them.
  const Ref<GardenScene> former = std::exchange(garden, nullptr);
  ShowGarden(Do([this, former, onFinish] {
    if (former) former->Owner().Destroy();
    EnableAllButtons(false);
    onFinish(0);
  }));
}

void GardenManager::ChangeBackground(const std::string& id, AppearanceType appearance, float time) {
  // The -1 also covers having no garden, so the lines below may use it unchecked.
  const int setup = garden ? garden->FindSetup(id) : -1;
  if (setup < 0) return LogError("The garden has no setup " + id);
  currnetBackgroundIndex = setup;
  garden->ChangeBackground(setup, appearance, time);
}

void GardenManager::TryToChangeGarden() {
  // Read and cleared in one step, so one ChangeGarden counts for a single report.
  const bool isOther = std::exchange(shouldChangeGarden, false);
  if (!gardenConfig) return;
  Get<NetworkManager>()->SetCurrentGarden(gardenConfig->id, isOther ? 0 : currnetBackgroundIndex);
}

void GardenManager::MoveView(
    Vec2 place, float scale, TweenEaseType type, float time, Callback<int> onFinish) {
  const Timing timing{.seconds = time, .ease = type};
  // Both tweens of an earlier call end first, or they would pull the same view towards another
  // place and size.
  moving.Cancel();
  scaling.Cancel();
  scaling = ScaleTo(garden->view, Vec3(scale, scale, 1), timing);
  // Only the move carries onFinish; the scaling has the same timing and so needs no callback of
  // its own.
  moving =
      MoveAnchoredTo(garden->view->Get<Widget>(), place, timing, Do([onFinish] { onFinish(0); }));
}

// The thing comes to the middle, as far as there is garden beyond it.
void GardenManager::FocusOnElement(
    const std::string& id, TweenEaseType type, float time, float amount, Callback<int> onFinish) {
  const RuntimeGardenElement* element = GetRuntimeElement(id);
  if (!element) return onFinish(0);
  const Vec2 size = garden->view->Get<Widget>().Size();
  // How far the view may shift before the garden's edge shows: a reach of 2000 at amount 1.5 in a
  // view of 1000 leaves (3000 - 1000) / 2 = 1000 to each side. The floor of 0 keeps a small garden
  // centred and the clamp's bounds in order.
  const Vec2 room = glm::max((garden->Reach() * amount - size) / 2.0f, Vec2(0));
  // The view moves against the element: one at x = 800 with amount 1.5 asks for -1200, which a
  // room of 1000 cuts to -1000.
  const Vec2 target = Vec2(garden->view->ToLocal(element->Middle())) * -amount;
  MoveView(glm::clamp(target, -room, room), amount, type, time, std::move(onFinish));
}

void GardenManager::Unfocus(TweenEaseType type, float time, Callback<int> onFinish) {
  if (!garden) return onFinish(0);
  MoveView(Vec2(0), 1, type, time, std::move(onFinish));
}

void GardenManager::Shake(float duration, float maxOffsetX, float maxOffsetY, float frequency,
    bool smoothing, bool fadeOut, TweenEaseType type, bool deviceVibrations,
    Callback<int> onFinish) {
  if (!garden) return onFinish(0);
  if (deviceVibrations) Log("The device vibrates");
  // Seconds between two jolts: a frequency of 25 gives 0.04. Frequencies from 0 to 1 all end at 1
  // s, since dividing by 0 gives infinity, which the clamp cuts down.
  const float period = std::clamp(1 / frequency, 0.0f, 1.0f);
  shake = ShakeRoutine(
      {duration, {maxOffsetX, maxOffsetY}, period, smoothing, fadeOut, type}, std::move(onFinish))
              .Life();
}

Routine GardenManager::ShakeRoutine(Shaking shaking, Callback<int> onFinish) {
  constexpr float shortestGlide = 0.02f;  // seconds; faster ones jump
  Random& random = App::State<Random>();
  // Tested again on each round, because the scene can go during a shake, as when ChangeGarden
  // destroys the former one.
  const Ref<SceneObject> view = garden->view;
  const Vec3 home = view->position;
  // Starts with a full period behind it, so that the first frame already picks a goal.
  float elapsed = 0, inPeriod = shaking.period;
  Vec3 start = home, goal = home;
  while (view && elapsed < shaking.duration) {
    if (inPeriod >= shaking.period) {
      const float done = elapsed / shaking.duration;
      // Shrinks the reach as the shake goes on: where the ease stands at 0.25, jolts have 0.75 of
      // their full reach.
      const float fade = shaking.fadeOut ? 1 - Eased(shaking.ease, done) : 1;
      const Vec3 chance(random.Between(-1, 1), random.Between(-1, 1), 0);
      // Each glide sets out from where the view is now, while its goal is measured from home, so
      // the jolts don't add up to a drift.
      start = view->position;
      goal = home + chance * Vec3(shaking.reach, 0) * fade;
      inPeriod = 0;
    }
    // With a period shorter than a frame, inPeriod would be back at 0 every time, way would stay 0
    // and the view would never move. Such short ones therefore jump straight to the goal.
    const bool glides = shaking.smoothing && shaking.period > shortestGlide;
    const float way = glides ? std::min(inPeriod / shaking.period, 1.0f) : 1;
    view->position = glm::mix(start, goal, way);
    elapsed += App::Current().frameTime;
    inPeriod += App::Current().frameTime;
    co_await NextFrame();
  }
  // The last jolt may end anywhere within reach, so the view is put back exactly.
  if (view) view->position = home;
  onFinish(0);
}

void GardenManager::OnDialogueEnd() {
  constexpr float seconds = 0.4f;
  // Stopped first, since a running shake would write the view's position against the tween below.
  // It doesn't get to its own step home, so Unfocus brings the view back to the middle at scale 1.
  if (shake) shake->Stop();
  Unfocus(TweenEaseType::easeInOutQuad, seconds, {});
}
