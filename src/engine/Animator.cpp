/*
 * Plays the states of a controller, layer by layer. Animators::Step drives each running animator
 * once a frame: StepLayer asks TakeChange for a state that is due, Enter begins it, and Advance
 * moves its clip on, writes its tracks and collects the events it passes. The events run after the
 * last layer has moved, so that what they call finds the whole frame written. Layers share the
 * triggers and flags, but each keeps its own state and time. Layers point into the controller's
 * states, so Restart has to follow a change of controller.
 */
#include "engine/Animator.h"

#include <algorithm>
#include <stdexcept>

#include "engine/AnimatorController.h"
#include "engine/App.h"
#include "engine/Log.h"

DESCRIBE(Animator, controller, speed, realTime, Trigger, ResetTrigger)

// A track of the clip that plays.
struct Animator::Moving {
  const AnimatorTrack* track;
  Ref<SceneObject> target;
  Vec4 start;            // what the clip found there
  Rest* rest = nullptr;  // of those that are seen from where the object stood
};

struct Animator::Layer {
  int number = 0;
  const AnimatorStates* states = nullptr;
  const AnimatorState* state = nullptr;
  float time = 0;  // seconds of its clip
  int rounds = 0;
  size_t nextEvent = 0;
  bool justPlayed = false;  // by Play: its first frame shows its beginning
  bool hasBegun = false;    // its tracks know where they start
  bool isWritten = false;   // it has ended, and the last values stand
  std::vector<Moving> moving;

  // A looping clip doesn't end; one without length has ended as soon as it is entered.
  bool HasEnded() const { return !state->loop && time >= state->seconds; }
  StateInfo Info() const {
    // The last number counts whole rounds plus the part of this one: 0.5 seconds into the third
    // round of a 2 second clip gives 2.25. At speed 2 its length is told as 1 second.
    const float part = state->seconds > 0 ? time / state->seconds : 1;
    return {state->name, state->seconds / (state->speed > 0 ? state->speed : 1), state->speed,
        static_cast<float>(rounds) + part};
  }
};

struct Animator::Receiver {
  Component* component;
  const Entry* operation;
};

Animator::Animator() = default;
Animator::~Animator() = default;

// ---- What others call

void Animator::Trigger(std::string_view name) {
  if (!Knows(name)) return;
  // The value holds one bit for each layer that has followed the trigger. Setting it anew clears
  // them, so that each layer may follow once more.
  triggers_[std::string(name)] = 0;
  if (App::Current().instant) PlayToEnd();
}

void Animator::ResetTrigger(std::string_view name) {
  if (const auto set = triggers_.find(name); set != triggers_.end()) triggers_.erase(set);
}

void Animator::Set(std::string_view flag, bool value) { Set(flag, value ? 1 : 0); }
void Animator::Set(std::string_view flag, int value) {
  if (Knows(flag)) flags_[std::string(flag)] = value;
}

bool Animator::Knows(std::string_view parameter) const {
  if (controller && controller->Asks(parameter)) return true;
  LogWarning(Name() + " has no trigger or flag '" + std::string(parameter) + "'");
  return false;
}

void Animator::Play(std::string_view name, int number, float normalisedTime) {
  Layer* layer = FindLayer(number);
  const AnimatorState* state = layer ? layer->states->Find(name) : nullptr;
  if (!state) return LogWarning(Name() + " has no state '" + std::string(name) + "'");
  Enter(*layer, *state, normalisedTime * state->seconds);
  layer->justPlayed = true;
  if (App::Current().instant) PlayToEnd();
}

void Animator::Jump(float normalisedTime, int number) {
  // Unlike Play this stays in the state: no behaviour hears of it, and the rounds and the places
  // where the tracks began are kept.
  if (Layer* layer = FindLayer(number)) SetTime(*layer, normalisedTime * layer->state->seconds);
}

StateInfo Animator::State(int number) const {
  const Layer* layer = const_cast<Animator*>(this)->FindLayer(number);
  return layer ? layer->Info() : StateInfo();
}

float Animator::FirstClipLength() const {
  for (const auto& state : GetController().Layers()[0]->list) {
    if (state->seconds > 0) return state->seconds;
  }
  return 0;
}

void Animator::SetController(AnimatorController& another) {
  controller = another;
  Restart();
}

void Animator::Restart() {
  // Prepare does nothing while there are layers, so they must go first. rests_ is kept, so
  // relative clips still know where their objects stood.
  layers_.clear();
  behaviours_.clear();
  triggers_.clear();
  flags_.clear();
  Prepare();
}

AnimatorController& Animator::GetController() const {
  if (!controller) throw std::logic_error("The animator has no controller");
  return *controller;
}

Animator::Layer* Animator::FindLayer(int number) {
  Prepare();
  return number >= 0 && number < static_cast<int>(layers_.size()) ? layers_[number].get() : nullptr;
}

// May be asked before the object has woken for the first time.
void Animator::Prepare() {
  if (!layers_.empty() || !controller) return;
  for (const AnimatorStates* states : controller->Layers()) {
    auto& layer = layers_.emplace_back(std::make_unique<Layer>());
    layer->number = static_cast<int>(layers_.size()) - 1;
    layer->states = states;
    for (const auto& state : states->list) {
      for (const auto& behaviour : state->behaviours) {
        // The controller may serve several animators, so each gets behaviours of its own. state_
        // ties the copy to its state, by which TellBehaviours finds it.
        auto own = CopyOwned(behaviour.get());
        behaviours_.emplace_back(static_cast<StateBehaviour*>(own.release()))->state_ = state.get();
      }
    }
  }
  // States are entered once the layers and behaviours are complete, because OnStateEnter may
  // already ask for another layer.
  for (size_t i = 0; i < layers_.size(); ++i) {
    Enter(*layers_[i], *layers_[i]->states->list[0], 0);
    layers_[i]->justPlayed = true;
  }
}

void Animator::OnEnable() { App::State<Animators>().running_.push_back(this); }
void Animator::OnDisable() {
  // The place is emptied, not erased, because Animators::Step may be walking the list by index; it
  // clears the gaps at the end.
  std::ranges::replace(App::State<Animators>().running_, this, static_cast<Animator*>(nullptr));
}

// ---- The frame

void Animators::Step(float gameSeconds, float realSeconds) {
  // Events may switch animators on and off.
  const auto step = [this](size_t first, size_t end, float game, float real) {
    for (size_t i = first; i < end; ++i) {
      Animator* animator = running_[i];
      if (!animator) continue;
      Guarded(*animator, [&] { animator->Step(animator->realTime ? real : game); });
    }
  };
  // Animators that events switch on during the first pass get a step of no length in the second.
  // Those that come during the second wait for the next frame.
  const size_t known = running_.size();
  step(0, known, gameSeconds, realSeconds);
  step(known, running_.size(), 0, 0);  // new ones are seen as their clips begin
  std::erase(running_, nullptr);
}

void Animator::Step(float seconds) {
  for (size_t i = 0; i < layers_.size(); ++i) StepLayer(*layers_[i], seconds);
  // Spent triggers go after the last layer has had its turn, or only the first could follow them.
  // One that no layer has followed stays set for later frames.
  std::erase_if(triggers_, [](const auto& trigger) { return trigger.second != 0; });

  // The list is taken out first: an event may set a trigger, which in instant mode steps this
  // animator again and collects new events.
  for (const AnimatorEvent* event : std::exchange(passedEvents_, {})) {
    if (!Alive()) return;  // one of them has destroyed the object
    // A failed search is logged under the animator, a failure inside the call under the component
    // that was called.
    Guarded(*this, [&] {
      const Receiver receiver = FindReceiver(*event);
      Guarded(*receiver.component, [&] {
        receiver.operation->call(
            static_cast<Object*>(receiver.component), {nullptr, event->constant});
      });
    });
  }
}

void Animator::PlayToEnd() {
  constexpr int mostClips = 20;
  if (!IsRunning()) return;
  // A step of no length takes up the new trigger or state, so that SecondsLeft measures the right
  // clip. Each round below then plays the longest clip that is left, as its end may lead to the
  // next.
  Step(0);
  for (int clips = 0; clips < mostClips && Alive() && IsRunning(); ++clips) {
    const float left = SecondsLeft();
    if (left <= 0) return;
    Step(left);
  }
}

float Animator::SecondsLeft() const {
  float left = 0;
  for (const auto& layer : layers_) {
    // With 1.5 seconds of a clip left and a pace of 2, this gives 0.751 seconds. Clips that loop
    // or stand still don't count, since waiting for their end would lead nowhere.
    const float pace = speed * layer->state->speed;
    if (pace <= 0 || layer->state->loop || layer->HasEnded()) continue;
    // A little more, so that rounding can't leave a rest.
    left = std::max(left, (layer->state->seconds - layer->time) / pace + 1e-3f);
  }
  return left;
}

void Animator::StepLayer(Layer& layer, float seconds) {
  constexpr int mostChanges = 20;
  if (std::exchange(layer.justPlayed, false)) seconds = 0;
  float left = seconds;
  bool hasAdvanced = false;
  for (int changes = 0; changes < mostChanges; ++changes) {
    // A change before the clip has moved comes from a trigger or flag, and the new state starts at
    // 0. After that, the rest of the frame carries over: a clip with 0.1 seconds left in a step of
    // 0.25 hands 0.15 to the next, at pace 1.
    if (const AnimatorState* next = TakeChange(layer)) {
      Enter(layer, *next, 0);
      if (!hasAdvanced) left = 0;  // what was set just now begins just now
    } else if (hasAdvanced) {
      return;
    }
    left = Advance(layer, left);
    hasAdvanced = true;
  }
  // So many changes in one frame mean that the states would go on for ever. Guarded in
  // Animators::Step logs this, and the other animators go on.
  throw std::logic_error("Its states lead round in circles from " + layer.state->name);
}

// The state that is due, if any. Each layer may follow a trigger once; then it is spent.
const AnimatorState* Animator::TakeChange(Layer& layer) {
  const unsigned bit = 1u << layer.number;
  const auto findTrigger = [&](const AnimatorCondition& condition) {
    const auto trigger = triggers_.find(condition.name);
    return trigger == triggers_.end() || (trigger->second & bit) ? triggers_.end() : trigger;
  };
  // A flag that was never set counts as 0. Triggers answer to IsSet and IsNotSet; the comparisons
  // read the number of a flag.
  const auto holds = [&](const AnimatorCondition& condition) {
    const auto flag = flags_.find(condition.name);
    const int value = flag == flags_.end() ? 0 : flag->second;
    const bool isSet = value != 0 || findTrigger(condition) != triggers_.end();
    switch (condition.test) {
      case AnimatorCondition::Test::IsSet: return isSet;
      case AnimatorCondition::Test::IsNotSet: return !isSet;
      case AnimatorCondition::Test::Equals: return value == condition.number;
      case AnimatorCondition::Test::IsAbove: return value > condition.number;
      case AnimatorCondition::Test::IsBelow: return value < condition.number;
      case AnimatorCondition::Test::HasEnded: return layer.HasEnded();
    }
    return false;
  };
  // Called once all conditions hold, so that a trigger isn't spent on a change that doesn't
  // happen. The result says whether a trigger took part.
  const auto follow = [&](const std::vector<AnimatorCondition>& conditions) {
    bool triggered = false;
    for (const AnimatorCondition& condition : conditions) {
      const auto trigger = findTrigger(condition);
      if (trigger == triggers_.end()) continue;
      trigger->second |= bit;
      triggered = true;
    }
    return triggered;
  };

  // Ways into a state go before the ways out of the current one, and earlier entries in the list
  // before later ones. An empty list of origins admits every state.
  for (const auto& state : layer.states->list) {
    const auto& from = state->from;
    if (!from.empty() && std::ranges::find(from, layer.state->name) == from.end()) continue;
    if (!std::ranges::all_of(state->entry, holds)) continue;
    // A trigger begins a clip anew; a flag that stays set doesn't.
    if (follow(state->entry) || state.get() != layer.state) return state.get();
  }
  for (const AnimatorState::Change& change : layer.state->changes) {
    if (!std::ranges::all_of(change.conditions, holds)) continue;
    follow(change.conditions);
    return change.to;
  }
  return nullptr;
}

void Animator::Enter(Layer& layer, const AnimatorState& state, float time) {
  // The old state is told while layer.state still names it, with the time it had reached.
  if (layer.state) TellBehaviours(layer, &StateBehaviour::OnStateExit);
  layer.state = &state;
  layer.rounds = 0;
  layer.hasBegun = false;
  SetTime(layer, time);
  TellBehaviours(layer, &StateBehaviour::OnStateEnter);
}

void Animator::SetTime(Layer& layer, float time) {
  const auto& events = layer.state->events;
  layer.time = time;
  // Events before this time are skipped, one exactly at it still runs: with events at 0, 0.5 and
  // 1, a jump to 0.5 goes on with the second. The events must be in order of time.
  layer.nextEvent =
      std::ranges::lower_bound(events, time, {}, &AnimatorEvent::time) - events.begin();
  layer.isWritten = false;
}

void Animator::TellBehaviours(
    const Layer& layer, void (StateBehaviour::*hook)(Animator&, const StateInfo&, int)) {
  // Kept aside, because a hook may call Play and change layer.state while other behaviours of this
  // state are still to be told.
  const AnimatorState* state = layer.state;
  for (size_t i = 0; i < behaviours_.size(); ++i) {
    StateBehaviour& behaviour = *behaviours_[i];
    if (behaviour.state_ != state) continue;
    Guarded(*this, [&] { (behaviour.*hook)(*this, layer.Info(), layer.number); });
  }
}

// Goes on with the clip and returns the seconds that are left after its end.
float Animator::Advance(Layer& layer, float seconds) {
  const AnimatorState& state = *layer.state;
  const float pace = std::max(speed * state.speed, 0.0f);
  const auto moveTo = [&](float time) {
    layer.time = std::min(time, state.seconds);
    for (; layer.nextEvent < state.events.size(); ++layer.nextEvent) {
      const AnimatorEvent& event = state.events[layer.nextEvent];
      if (event.time > layer.time) break;
      passedEvents_.push_back(&event);
    }
  };

  // How far the step goes past the end, in seconds of the clip. It is worked out before moveTo
  // changes layer.time.
  float left = layer.time + seconds * pace - state.seconds;
  moveTo(layer.time + seconds * pace);
  // From 1.5 seconds in a loop of 2, a step of 3 at pace 1 leaves 2.5. The first round takes 2 of
  // them, the second stops at 0.5, and events are collected in each round passed.
  while (state.loop && state.seconds > 0 && left > 0) {
    ++layer.rounds;
    layer.nextEvent = 0;
    moveTo(left);
    left -= state.seconds;
  }

  if (!layer.hasBegun) BeginTracks(layer);
  // The last values of an ended clip are written once. After that others may change the object
  // without the clip undoing it.
  if (!layer.isWritten) {
    for (Moving& moving : layer.moving) Write(moving, layer.time);
  }
  layer.isWritten = layer.HasEnded();
  TellBehaviours(layer, &StateBehaviour::OnStateUpdate);
  // Seconds of the clip become seconds of the frame again: at pace 2, a rest of 0.5 is 0.25.
  return pace > 0 ? std::max(left, 0.0f) / pace : 0;
}

// ---- What clips change

static void WriteStep(SceneObject& target, const AnimatorTrack& track, float time) {
  const auto& keys = track.parts[0].Keys();
  // The last key at or before this time counts, so a key takes effect exactly at its own time.
  const auto next = std::ranges::upper_bound(keys, time, {}, &Curve::Key::time);
  if (next == keys.begin()) return;  // nothing changes yet
  const float value = next[-1].value;
  if (track.property == AnimatedProperty::picture) {
    SetPicture(target, track.pictures[static_cast<size_t>(value)]);
  } else {
    SetValue(target, track.property, Vec4(value));
  }
}

void Animator::BeginTracks(Layer& layer) {
  layer.hasBegun = true;
  layer.moving.clear();
  for (const AnimatorTrack& track : layer.state->tracks) {
    const Ref target = Owner().At(track.path);
    if (!target) continue;  // lent to somebody: Validate finds what is never there
    Moving moving{&track, *target, GetValue(*target, track.property)};
    if (IsRelative(track.property)) {
      // An earlier clip may have left it shifted. Then the place before that still counts, unless
      // somebody has placed it anew.
      const auto [rest, isNew] = rests_.try_emplace(track.name);
      constexpr float rounding = 1e-3f;  // a widget's place changes by that when its parent grows
      // An object at x 100, left at 120 by a shift of 20, still has 100 as its rest. If it is
      // found at 300 instead, somebody has moved it, and 300 becomes the rest.
      if (isNew || glm::distance(rest->second.written, moving.start) > rounding) {
        rest->second.value = moving.start;
      }
      moving.rest = &rest->second;
    }
    layer.moving.push_back(moving);
  }
}

static Vec4 ValueAt(const AnimatorTrack& track, float time) {
  Vec4 value(0);
  for (int i = 0; i < static_cast<int>(track.parts.size()); ++i) value[i] = track.parts[i].At(time);
  return value;
}

void Animator::Write(Moving& moving, float time) {
  const AnimatorTrack& track = *moving.track;
  if (!moving.target) moving.target = Owner().At(track.path);  // it lives anew, out of its pool
  if (!moving.target) return;
  if (IsStepped(track.property)) return WriteStep(*moving.target, track, time);

  Vec4 value = ValueAt(track, time);
  // A zoom of 1.5 makes a scale of 2 into 3, while a shift of 20 takes x from 100 to 120.
  if (track.property == AnimatedProperty::zoom) {
    value *= moving.rest->value;
  } else if (moving.rest) {
    value += moving.rest->value;
  }

  // Before its first key it is on its way there, from where the clip found it.
  const Curve::Key& first = track.parts[0].Keys()[0];
  // With its first key at 0.5 seconds, a track that starts at 4 and heads for 10 is at 7 after
  // 0.25 seconds if the ease is linear. A first key at 0 skips this, so there is no division by
  // zero.
  if (time < first.time) {
    const bool isSmooth = first.ease == TweenEaseType::notUsed;
    const float part =
        Eased(isSmooth ? TweenEaseType::easeInOutSine : first.ease, time / first.time);
    const Vec4 start = moving.start;
    Vec4 way = value - start;
    // Plain subtraction would turn from 350 to 10 degrees back through 340, so turns take their
    // way from ShortestTurn.
    if (IsTurn(track.property)) {
      for (int i = 0; i < 3; ++i) way[i] = ShortestTurn(start[i], value[i]);
    }
    value = start + way * part;
  }

  SetValue(*moving.target, track.property, value);
  // Read back from the object, since BeginTracks compares it with what the object reports, which
  // may differ from what was set.
  if (moving.rest) moving.rest->written = GetValue(*moving.target, track.property);
}

// ---- What clips call

Animator::Receiver Animator::FindReceiver(const AnimatorEvent& event) const {
  // Without a type any component will do. An unknown type matches none and ends in the error
  // below.
  const Type* type = event.type.empty() ? &Component::type : Type::ByName(event.type);
  Receiver found{};
  for (const auto& component : Owner().Components()) {
    if (!component->Alive() || !type || !component->GetType().Is(*type)) continue;
    const Entry* operation = component->GetType().Find(event.operation);
    if (!operation || !operation->call) continue;
    if (found.component) {
      throw std::logic_error("Two components have the operation '" + event.Text() +
                             "' of a clip: write Type.Operation");
    }
    found = {component.get(), operation};
  }
  if (!found.component) {
    throw std::logic_error("No component beside the animator has the operation '" + event.Text() +
                           "', which a clip calls");
  }
  // An operation that doesn't say what it accepts can be called only without a constant.
  const auto accepts = found.operation->accepts;
  if (found.operation->event || (accepts ? !accepts(event.constant) : !event.constant.empty())) {
    throw std::logic_error("A clip can't call '" + event.Text() + "' like this");
  }
  return found;
}

// ---- What content must have

void Animator::Validate() const {
  for (const AnimatorStates* layer : GetController().Layers()) {
    for (const auto& state : layer->list) {
      // The search that runs when an event is due is made here in advance, for its exceptions
      // alone.
      for (const AnimatorEvent& event : state->events) FindReceiver(event);
      for (const AnimatorTrack& track : state->tracks) {
        const Ref target = Owner().At(track.path);
        const std::string place = "its clip " + state->name + " moves '" + track.name + "', but ";
        if (!target) throw std::runtime_error(place + "there is no such object");
        if (!Has(*target, track.property)) {
          throw std::runtime_error(
              place + "there is no picture or text there, nor a CanvasGroup to fade");
        }
      }
    }
  }
}

template <class F>
static void NeedsAll(
    std::initializer_list<std::string_view> names, const std::string& missing, F has) {
  for (const std::string_view name : names) {
    if (!has(name)) throw std::runtime_error(missing + " '" + std::string(name) + "'");
  }
}

void Animator::NeedsTriggers(std::initializer_list<std::string_view> names) const {
  // GetController throws when there is no controller, so the lambda can use it unchecked.
  NeedsAll(names, GetController().name + " has no trigger",
      [this](std::string_view name) { return controller->Asks(name); });
}

void Animator::NeedsStates(std::initializer_list<std::string_view> names) const {
  NeedsAll(names, GetController().name + " has no state",
      [this](std::string_view name) { return controller->HasState(name); });
}

void Animator::NeedsCalls(std::initializer_list<std::string_view> operations) const {
  // This asks whether some clip makes the call; whether a component can answer it is for Validate
  // to find.
  NeedsAll(operations, GetController().name + " has no clip that calls",
      [this](std::string_view name) { return controller->Calls(name); });
}
