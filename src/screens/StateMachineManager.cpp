/*
 * Opens and closes screens by working off a queue of requests. The public calls append a request;
 * Update takes each one out, and Apply turns it into Push, Pop or CloseOne, which change
 * stackedStates and _currentState together and tell the screens concerned. Init has to come first,
 * since it registers the screens that requests and questions look up in statesDictionary. Popups
 * parked for a host lie in lists of their own, which the host works off through TryToDequeueState.
 */
#include "screens/StateMachineManager.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

#include "engine/Log.h"
#include "engine/Picture.h"
#include "framework/PlayerId.h"
#include "net/NetworkManager.h"
#include "screens/ButtonExtension.h"

DESCRIBE(State)
DESCRIBE(StateMachineManager, startingState, homeState, prepareStates, unloadUnusedAssets)
OPTIONAL(StateMachineManager, startingState)

void StateMachineManager::Init() {
  statesDictionary.clear();
  for (const Ref<State>& state : Owner().FindAllBelow<State>()) {
    const auto sameType = [&](const Ref<State>& other) {
      return &other->GetType() == &state->GetType();
    };
    if (std::ranges::any_of(statesDictionary, sameType)) {
      throw std::runtime_error("Duplicated state of type " + std::string(state->GetType().name) +
                               " was found inside the state manager hierarchy!");
    }
    statesDictionary.push_back(state);
    if (prepareStates) state->PrepareState();
  }
  // The queue is emptied before startingState is pushed, or its request would be lost. That screen
  // opens with the next Update, not in here.
  stackedStates.clear();
  transitions.clear();
  if (unloadUnusedAssets) UnloadUnusedAssets();
  if (startingState) PushState(startingState->GetType());
}

// ---- Requests

void StateMachineManager::SetState(const StateType& stateType, StartParameterPtr startParameter) {
  PopState();
  PushState(stateType, std::move(startParameter));
}

void StateMachineManager::PushState(const StateType& stateType, StartParameterPtr startParameter) {
  if (blockStateMachine) return;
  transitions.push_back(
      {Mode::PUSH, std::make_shared<StateType>(stateType), std::move(startParameter)});
}

void StateMachineManager::PopState() {
  if (!blockStateMachine) transitions.push_back({Mode::POP, nullptr, nullptr});
}

void StateMachineManager::Close(State& state) {
  // The request holds the screen itself, not its type: of two open instances of one type, the
  // right one closes.
  if (!blockStateMachine) transitions.push_back({Mode::CLOSE, nullptr, nullptr, state});
}

void StateMachineManager::PopStatesUntil(const StateType& stateType) {
  transitions.push_back({Mode::POP, std::make_shared<StateType>(stateType), nullptr});
}

// What goes wrong in one screen doesn't stop the others.
static void Tell(const Ref<State>& state, void (State::*step)()) {
  if (state) Guarded(*state, [&] { (state.Get()->*step)(); });
}

void StateMachineManager::Update() {
  // Screens that open and close may ask for more: that happens in the same frame.
  while (!transitions.empty()) {
    // Taken out before it is applied, because a screen that opens may append to the queue, and
    // Reset would clear it.
    const Transition transition = std::move(transitions.front());
    transitions.pop_front();
    Guarded(*this, [&] { Apply(transition); });
  }
  Tell(_currentState, &State::UpdateState);
}

void StateMachineManager::Apply(const Transition& transition) {
  switch (transition.mode) {
    case Mode::PUSH: return Push(*transition.targetType, transition.startParameter);
    case Mode::POP: return Pop(transition.targetType.get());
    case Mode::CLOSE:
      // Two Close requests for one screen can wait together. The first takes it off the stack, the
      // second finds it missing and does nothing.
      if (transition.closing && IsInStack(*transition.closing)) CloseOne(transition.closing);
  }
}

void StateMachineManager::Push(const StateType& type, StartParameterPtr startParameter) {
  State* registered = GetStateInstance(type);
  if (!registered) return LogError("There is no such Ui state as " + type.Name());

  const Ref<State> state = InstanceToOpen(*registered);
  // The new screen is current while it starts, but reaches the stack only once StartState has
  // returned. Until then IsInStack denies it.
  const Ref<State> former = std::exchange(_currentState, state);
  Tell(former, &State::FreezeState);
  try {
    state->StartState(std::move(startParameter));
    stackedStates.push_back(state);
  } catch (...) {
    // What can't open is taken away again, and the player goes on where he was.
    ReportException(state.GetObject());
    Finish(state);
    _currentState = former;
    Tell(former, &State::UnfreezeState);
    // SetState has closed the former screen already: without this the player would be nowhere.
    const bool isNowhere = stackedStates.empty() && homeState;
    // Stack [A], SetState(B), and B fails: A is closed and former is null, so homeState opens. If
    // homeState fails as well, its own type matches and the recursion ends.
    if (isNowhere && !type.Matches(*homeState)) Push(homeState->GetType(), nullptr);
  }
}

void StateMachineManager::Pop(const StateType* until) {
  if (!until) {
    if (!stackedStates.empty()) CloseOne(stackedStates.back());
    return;
  }
  // With [A, B, C] and A as the target, C closes, then B, and A stays. B is unfrozen for a moment
  // before it finishes, since CloseOne makes each new top current.
  while (!stackedStates.empty() && !until->Matches(*stackedStates.back())) {
    CloseOne(stackedStates.back());
  }
  if (stackedStates.empty()) LogWarning("Popped, but couldn't get to " + until->Name() + "!");
}

// Takes the reference by value: callers pass stackedStates.back(), which the erase would change
// under it. The stack must not be empty. Closing a screen below the top leaves the current one as
// it is.
void StateMachineManager::CloseOne(Ref<State> state) {
  const bool wasOnTop = stackedStates.back() == state;
  std::erase(stackedStates, state);
  Finish(state);
  if (wasOnTop) MakeTopCurrent();
}

void StateMachineManager::Finish(const Ref<State>& state) {
  // Two separately guarded steps, so that RemoveLayout still runs when FinishState throws.
  Tell(state, &State::FinishState);
  Tell(state, &State::RemoveLayout);
  if (state) Release(*state);
}

void StateMachineManager::MakeTopCurrent() {
  _currentState = stackedStates.empty() ? nullptr : stackedStates.back();
  if (!_currentState) {
    isQueuedActionInMotion = false;
    return;
  }
  // An emptied list means that the host's last popup is through, so the next EnqueueState may try
  // to run its action at once.
  const auto parked = parkedPopups.find(&_currentState->GetType());
  if (parked != parkedPopups.end() && parked->second.empty()) isQueuedActionInMotion = false;
  Tell(_currentState, &State::UnfreezeState);
}

// A screen that is open already is opened a second time as a copy, with its own layout. The copy
// goes when it closes; questions keep finding the registered one.
State& StateMachineManager::InstanceToOpen(State& registered) {
  if (!IsInStack(registered)) return registered;
  // The copy gets the same parent but no entry in statesDictionary, which is how Release tells it
  // from a registered screen.
  SceneObject& copy = registered.Owner().Instantiate(registered.Owner().Parent());
  return copy.Get<State>();
}

void StateMachineManager::Release(State& state) {
  if (std::ranges::find(statesDictionary, Ref(state)) == statesDictionary.end()) {
    state.Owner().Destroy();
  }
}

void StateMachineManager::Reset() {
  // Closes from the top down without unfreezing what lies below. The queue is cleared last, which
  // also drops what the closing screens have asked for.
  _currentState = nullptr;
  while (!stackedStates.empty()) {
    const Ref<State> state = stackedStates.back();
    stackedStates.pop_back();
    Finish(state);
  }
  transitions.clear();
}

void StateMachineManager::UnloadUnusedAssets() {
  // A player who looks into the shop and back shall not wait for the garden's pictures.
  constexpr double seconds = 60;
  Picture::UnloadUnused(seconds);
}

// The last clicks that were not counted yet.
void StateMachineManager::OnQuit() {
  if (NetworkManager* network = Manager::Get<NetworkManager>()) {
    ButtonExtension::SendButtons(*network, false);
  }
}

// ---- Parked popups

void StateMachineManager::EnqueueState(const StateType& host, Action act, int priority) {
  ParkedPopups& parked = parkedPopups[host.Exact()];
  if (std::ranges::any_of(parked, [&](const auto& popup) { return popup->action == act; })) return;

  Log("Enqueue: " + (act.Owner() ? act.Owner()->Name() : "nothing"));
  parked.push_back(std::make_shared<QueuedPopupSetup>(QueuedPopupSetup{priority, std::move(act)}));
  // Equal priorities keep their order of arrival: with 5 and 0 parked, a new 5 lands between them.
  std::ranges::stable_sort(
      parked, [](const auto& a, const auto& b) { return a->priority > b->priority; });

  if (isQueuedActionInMotion) return;
  // What is about to open would lie below the popup, and might hide it.
  const bool isOpening = std::ranges::count(transitions, Mode::PUSH, &Transition::mode);
  if (!isOpening) TryToDequeueState(host);
  isQueuedActionInMotion = true;
}

void StateMachineManager::TryToDequeueState(const StateType& host) {
  const auto waiting = parkedPopups.find(host.Exact());
  if (!_currentState || !host.IsExactly(*_currentState) || waiting == parkedPopups.end()) return;

  ParkedPopups& parked = waiting->second;
  std::erase_if(parked,
      [](const auto& popup) { return !popup->isRunning && !popup->action; });  // the owner has gone
  if (parked.empty()) {
    isQueuedActionInMotion = false;
    return;
  }
  // An action that parks another one comes by here again: it goes on alone, the new one waits.
  const std::shared_ptr<QueuedPopupSetup> next = parked.front();
  if (std::ranges::any_of(parked, [](const auto& popup) { return popup->isRunning; })) return;
  // Marked first, so that a nested call stops at the check above. The action may extend and sort
  // the list, hence the shared pointer and the erase by value afterwards.
  next->isRunning = true;
  next->action();
  std::erase(parkedPopups[host.Exact()], next);
}

// ---- Questions

State* StateMachineManager::GetStateInstance(const StateType& stateType, bool active) const {
  // Asks without active and filters here. A closed screen of exactly this type then gives null,
  // where GetStateInstances with active would return it.
  for (const Ref<State>& state : GetStateInstances(stateType)) {
    if (!active || IsInStack(*state)) return state.Get();
  }
  return nullptr;
}

std::vector<Ref<State>> StateMachineManager::GetStateInstances(
    const StateType& stateType, bool active) const {
  std::vector<Ref<State>> instances;
  for (const Ref<State>& state : statesDictionary) {
    if (!state || !stateType.Matches(*state)) continue;
    // This also drops the subclasses gathered so far.
    if (stateType.IsExactly(*state)) return {state};
    if (!active || IsInStack(*state)) instances.push_back(state);
  }
  return instances;
}

bool StateMachineManager::IsInStack(const State& state) const {
  return std::ranges::any_of(
      stackedStates, [&](const Ref<State>& stacked) { return stacked.Get() == &state; });
}

bool StateMachineManager::IsStateInStack(const StateType& stateType) const {
  const State* state = GetStateInstance(stateType);
  return state && IsInStack(*state);
}

std::string StateMachineManager::GetPopupStringId(
    const std::string& popupName, double startTimeStamp) const {
  // Fifteen digits leave five decimals of a present-day timestamp: 1700000000.123456 becomes
  // 1700000000.12346. Both ends of one opening must pass the same startTimeStamp to get the same
  // id.
  return fmt::format("{}.{}.{:.15g}", PlayerId::GetId(), popupName, startTimeStamp);
}
