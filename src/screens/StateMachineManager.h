#pragma once

#include <deque>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "framework/Manager.h"
#include "screens/State.h"

// The stack of screens: the top one is played, those below are frozen. Requests wait in a queue and
// are applied at the start of the next frame.
//
// A popup that has to wait until a certain screen is on top (in practice the garden hub) is parked:
// EnqueueState runs it, one at a time and the highest priority first, when its host is current.
class StateMachineManager : public Manager {
  COMPONENT(StateMachineManager, Manager)

 public:
  void Init() override;

  // ---- Requests
  template <class T>
  void SetState(StartParameterPtr startParameter = nullptr) {
    SetState(StateType(T::type), std::move(startParameter));
  }
  template <class T>
  void PushState(StartParameterPtr startParameter = nullptr) {
    PushState(StateType(T::type), std::move(startParameter));
  }
  template <class T>
  void PopStatesUntil() {
    PopStatesUntil(StateType::Of<T>());
  }
  // In the place of a screen that may have popups above it: they close as well.
  template <class Former, class T>
  void ReplaceState(StartParameterPtr startParameter = nullptr) {
    if (!blockStateMachine) PopStatesUntil<Former>();
    SetState<T>(std::move(startParameter));
  }
  // SetState opens a screen in the place of the top one, PushState above it.
  virtual void SetState(const StateType& stateType, StartParameterPtr startParameter = nullptr);
  virtual void PushState(const StateType& stateType, StartParameterPtr startParameter = nullptr);
  virtual void PopState();
  void Close(State& state);  // this one alone, also below others; nothing when it is closed by then
  virtual void PopStatesUntil(const StateType& stateType);  // also while the machine is blocked

  // ---- Parked popups
  void EnqueueState(const StateType& host, Action act, int priority = 0);
  void TryToDequeueState(const StateType& host);  // the host's call, whenever it comes to the top

  // ---- Questions. All screens answer, with `active` those that are open. GetStateInstances knows
  // one exception: when there is a screen of exactly that type, it returns this one alone, open or
  // not.
  State* currentState() const { return _currentState.Get(); }
  template <class T>
  bool IsCurrentStateA() const {
    return _currentState && StateType::Of<T>().Matches(*_currentState);
  }
  State* GetStateInstance(const StateType& stateType, bool active = false) const;
  std::vector<Ref<State>> GetStateInstances(const StateType& stateType, bool active = false) const;
  template <class T>
  T* GetStateInstance(bool active = false) const {
    return dynamic_cast<T*>(GetStateInstance(StateType::Of<T>(), active));
  }
  template <class T>
  std::vector<Ref<T>> GetStateInstances(bool active = false) const {
    std::vector<Ref<T>> instances;
    for (const Ref<State>& state : GetStateInstances(StateType::Of<T>(), active)) {
      instances.push_back(dynamic_cast<T*>(state.Get()));
    }
    return instances;
  }
  template <class T>
  bool ContainsState() const {
    return ContainsState(StateType::Of<T>());
  }
  bool ContainsState(const StateType& stateType) const { return GetStateInstance(stateType); }
  bool IsStateInStack(const StateType& stateType) const;

  bool IsChanging() const { return !transitions.empty(); }  // a request waits for the next frame

  // Names one opening of a popup in the server's statistics.
  std::string GetPopupStringId(const std::string& popupName, double startTimeStamp) const;

  void Reset();
  void UnloadUnusedAssets();  // pictures that nobody sees leave the graphics memory

  Ref<State> startingState;  // opens by itself, if there is one
  Ref<State> homeState;      // opens when a screen has failed and nothing else is there
  bool prepareStates = false;
  bool unloadUnusedAssets = true;  // once, at the start
  bool blockStateMachine = false;  // after a final popup, whose button quits or restarts the game

 private:
  void OnQuit() override;

  enum class Mode { POP, PUSH, CLOSE };
  struct Transition {
    Mode mode;
    std::shared_ptr<const StateType> targetType;  // POP without one closes the top screen
    StartParameterPtr startParameter;
    Ref<State> closing = nullptr;  // by CLOSE
  };
  struct QueuedPopupSetup {
    int priority;
    Action action;
    bool isRunning = false;
  };
  using ParkedPopups = std::vector<std::shared_ptr<QueuedPopupSetup>>;

  void Update() override;
  void Apply(const Transition& transition);
  void Push(const StateType& type, StartParameterPtr startParameter);
  void Pop(const StateType* until);
  void CloseOne(Ref<State> state);
  void Finish(const Ref<State>& state);
  State& InstanceToOpen(State& registered);
  void Release(State& state);
  void MakeTopCurrent();
  bool IsInStack(const State& state) const;

  std::vector<Ref<State>> statesDictionary;  // in the order of their registration, one a type
  std::vector<Ref<State>> stackedStates;     // the last one is on top
  std::map<const Type*, ParkedPopups> parkedPopups;  // by host
  bool isQueuedActionInMotion = false;
  Ref<State> _currentState;
  std::deque<Transition> transitions;
};

inline StateMachineManager& TheScreens() { return *Manager::Get<StateMachineManager>(); }
