/*
 * Turns the hand-written text of a controller into states whose clips and conditions can be
 * played, and answers questions about them. Reading goes inwards: a layer's names become states, a
 * state's keys become fields or tracks, and a track's keys are split into one curve for each part.
 * Conditions and the names of other states stay text until OnLoad, because a state may name one
 * that is read after it. Asks therefore needs OnLoad to have run.
 */
#include "engine/AnimatorController.h"

#include <algorithm>
#include <charconv>
#include <ranges>
#include <stdexcept>

#include "engine/Picture.h"

DESCRIBE(StateBehaviour)
DESCRIBE(AnimatorController, states, layers)
DESCRIBE_RECORD(AnimatorState, events, loop, seconds, speed, on, from, next, go, behaviours)

static std::string_view Trimmed(std::string_view text) {
  while (text.starts_with(' ')) text.remove_prefix(1);
  while (text.ends_with(' ')) text.remove_suffix(1);
  return text;
}

// ---- Tracks

namespace {

// How the values of a property are written: as one text, one number for all, or a list.
int PartCount(AnimatedProperty property) {
  // Must agree with what ReadValue fills in, as ReadTrack makes one curve for each part counted
  // here.
  switch (property) {
    case AnimatedProperty::color: return 4;
    case AnimatedProperty::alpha:
    case AnimatedProperty::active:
    case AnimatedProperty::picture: return 1;
    default: return 3;
  }
}

struct TrackKey {
  AnimatorTrack* track;
  float time = 0;
  Vec4 value{0};
  TweenEaseType ease = TweenEaseType::notUsed;
};

void ReadValue(Reader& reader, void* to) {
  TrackKey& key = *static_cast<TrackKey*>(to);
  const AnimatedProperty property = key.track->property;
  const bool isSize = property == AnimatedProperty::scale || property == AnimatedProperty::zoom;
  const bool isTurn = IsTurn(property);
  if (property == AnimatedProperty::picture) {
    Ref<Picture> picture;
    Read(reader, picture);
    // The number is taken before the picture joins the list, so the first key gets 0 and the
    // second 1. A picture used twice is listed twice.
    key.value.x = static_cast<float>(key.track->pictures.size());
    key.track->pictures.push_back(picture);
  } else if (property == AnimatedProperty::active) {
    bool active = false;
    Read(reader, active);
    key.value.x = active;
  } else if (property == AnimatedProperty::color) {
    Color color;
    Read(reader, color);
    key.value = {color.r, color.g, color.b, color.a};
  } else if (IsList(reader)) {
    // Sizes begin at 1 and all else at 0, so that a part which Read leaves alone does not flatten
    // the object.
    Vec3 vector(isSize ? 1.0f : 0.0f);
    Read(reader, vector);
    key.value = Vec4(vector, 0);
  } else if (isSize || isTurn || property == AnimatedProperty::alpha) {
    float number = 0;
    Read(reader, number);
    // A single number turns about z only, so 90 becomes (0, 0, 90, 0), but it goes to all axes of
    // a size, so 2 scales evenly.
    key.value = isTurn ? Vec4(0, 0, number, 0) : Vec4(number);
  } else {
    Fail(reader, "needs a place like [0, 20]");
  }
}

void ReadTrackKey(Reader& reader, void* to) {
  TrackKey& key = *static_cast<TrackKey*>(to);
  const size_t size = ListSize(reader);
  if (size < 2 || size > 3) Fail(reader, "needs the form [time, value] or [time, value, \"ease\"]");
  ReadItem(reader, 0, &key.time,
      [](Reader& item, void* time) { Read(item, *static_cast<float*>(time)); });
  ReadItem(reader, 1, &key, ReadValue);
  if (size < 3) return;
  ReadItem(reader, 2, &key.ease,
      [](Reader& item, void* ease) { Read(item, *static_cast<TweenEaseType*>(ease)); });
}

void ReadTrack(Reader& reader, void* to) {
  AnimatorTrack& track = *static_cast<AnimatorTrack*>(to);
  // Sized once and not grown after that, since ReadItem is given the addresses of its elements.
  std::vector<TrackKey> keys(ListSize(reader), TrackKey{&track});
  if (keys.empty()) Fail(reader, "has no keys");
  for (size_t i = 0; i < keys.size(); ++i) ReadItem(reader, i, &keys[i], ReadTrackKey);
  if (!std::ranges::is_sorted(keys, {}, &TrackKey::time)) {
    Fail(reader, "its keys are not in the order of their times");
  }
  for (int part = 0; part < PartCount(track.property); ++part) {
    std::vector<Curve::Key> partKeys;
    for (const TrackKey& key : keys) partKeys.push_back({key.time, key.value[part], key.ease});
    track.parts.emplace_back(std::move(partKeys));
  }
}

// ---- States

void ReadState(Reader& reader, void* to) {
  AnimatorState& state = *static_cast<AnimatorState*>(to);
  for (const std::string& key : Keys(reader)) {
    if (const Entry* field = AnimatorState::type.Find(key)) {
      ReadMember(reader, key, field->at(&state), field->kind->read);
      continue;
    }
    // Cut at the last dot, so that a path may hold dots itself: "Body/Label.alpha" gives the path
    // "Body/Label" and the property alpha. A key without a dot is all property and means the
    // animator's own object.
    const size_t dot = key.rfind('.');
    const std::string_view name = std::string_view(key).substr(dot == key.npos ? 0 : dot + 1);
    constexpr std::string_view properties = EnumNames(AnimatedProperty());
    const int property = FindName(name, properties);
    if (property < 0) {
      Fail(reader,
          "'" + key + "' is no field of a state, and ends in none of " + std::string(properties));
    }
    AnimatorTrack& track = state.tracks.emplace_back();
    track.name = key;
    track.path = dot == key.npos ? "" : key.substr(0, dot);
    // Has to be set before ReadTrack, which reads the values and counts the parts by it.
    track.property = static_cast<AnimatedProperty>(property);
    ReadMember(reader, key, &track, ReadTrack);
  }

  if (!std::ranges::is_sorted(state.events, {}, &AnimatorEvent::time)) {
    Fail(reader, "its events are not in the order of their times");
  }
  // A given length stands, even one shorter than the keys. Otherwise the latest time counts: with
  // the last event at 0.5 and tracks up to 0.3, the clip lasts 0.5 seconds.
  if (state.seconds > 0) return;
  if (!state.events.empty()) state.seconds = state.events.back().time;
  for (const AnimatorTrack& track : state.tracks) {
    // The first part speaks for all, as they share their times. It exists because a track without
    // keys has failed already.
    state.seconds = std::max(state.seconds, track.parts[0].Length());
  }
}

}  // namespace

void Read(Reader& reader, AnimatorStates& states) {
  for (const std::string& name : Keys(reader)) {
    // Each state has its own allocation, so the pointers that OnLoad puts into changes stay good
    // when the list itself moves.
    AnimatorState& state = *states.list.emplace_back(std::make_shared<AnimatorState>());
    state.name = name;
    ReadMember(reader, name, &state, ReadState);
  }
}

void Write(Writer&, const AnimatorStates&) {
  throw std::logic_error("A controller is written by hand, not by the game");
}

AnimatorState* AnimatorStates::Find(std::string_view name) const {
  const auto found = std::ranges::find(list, name, [](const auto& state) { return state->name; });
  return found == list.end() ? nullptr : found->get();
}

// ---- Events

void Read(Reader& reader, AnimatorEvent& event) {
  if (ListSize(reader) != 2) Fail(reader, "needs the form [time, \"Operation\"]");
  std::string text;
  ReadItem(reader, 0, &event.time,
      [](Reader& item, void* time) { Read(item, *static_cast<float*>(time)); });
  ReadItem(reader, 1, &text,
      [](Reader& item, void* operation) { Read(item, *static_cast<std::string*>(operation)); });

  // The brackets go first, so that a dot inside them is not taken for the one after the type.
  // "Sound.Play(card_flip)" leaves the constant card_flip and "Sound.Play", which then splits into
  // Sound and Play.
  if (const size_t bracket = text.find('('); bracket != text.npos) {
    event.constant = text.substr(bracket + 1, text.rfind(')') - bracket - 1);
    text.resize(bracket);
  }
  const size_t dot = text.find('.');
  if (dot != text.npos) event.type = text.substr(0, dot);
  event.operation = dot == text.npos ? text : text.substr(dot + 1);
}

std::string AnimatorEvent::Text() const {
  return (type.empty() ? "" : type + ".") + operation +
         (constant.empty() ? "" : "(" + constant + ")");
}

void Write(Writer& writer, const AnimatorEvent& event) { Write(writer, event.Text()); }

// ---- Conditions

static AnimatorCondition ParseOne(std::string_view text) {
  using Test = AnimatorCondition::Test;
  // The name stays empty, so Asks does not report "end" as a parameter.
  if (text == "end") return {"", Test::HasEnded};
  if (text.starts_with('!')) return {std::string(Trimmed(text.substr(1))), Test::IsNotSet};
  // "Stars > 1" splits into Stars, IsAbove and 1. A sign is one character: "Stars >= 3" leaves "=
  // 3" as its number and is refused below.
  const size_t sign = text.find_first_of("=<>");
  if (sign == text.npos) return {std::string(text), Test::IsSet};

  AnimatorCondition condition{std::string(Trimmed(text.substr(0, sign)))};
  condition.test = text[sign] == '='   ? Test::Equals
                   : text[sign] == '<' ? Test::IsBelow
                                       : Test::IsAbove;
  const std::string_view number = Trimmed(text.substr(sign + 1));
  const auto [end, error] =
      std::from_chars(number.data(), number.data() + number.size(), condition.number);
  // from_chars stops at the first character that does not fit, so without the look at the end "3x"
  // would pass as 3.
  if (error != std::errc() || end != number.data() + number.size()) {
    throw std::runtime_error("'" + std::string(text) + "' needs a whole number");
  }
  return condition;
}

std::vector<AnimatorCondition> AnimatorCondition::Parse(const std::string& text) {
  std::vector<AnimatorCondition> all;
  // "!open, end" gives two conditions, IsNotSet and HasEnded. An empty text has no parts and gives
  // an empty list.
  for (const auto& part : std::views::split(text, ',')) {
    all.push_back(ParseOne(Trimmed(std::string_view(part.begin(), part.end()))));
  }
  return all;
}

// ---- The whole

std::vector<const AnimatorStates*> AnimatorController::Layers() const {
  // The position in this list is the layer's number, so states has to stay in front. The pointers
  // lead into the controller and hold only as long as it does.
  std::vector<const AnimatorStates*> all{&states};
  for (const AnimatorStates& layer : layers) all.push_back(&layer);
  return all;
}

void AnimatorController::OnLoad() {
  for (const AnimatorStates* layer : Layers()) {
    if (layer->list.empty()) throw std::runtime_error(name + ": a layer has no states");
    const auto find = [&](const std::string& from, const std::string& to) {
      const AnimatorState* state = layer->Find(to);
      if (!state)
        throw std::runtime_error(name + ": " + from + " names no state with '" + to + "'");
      return state;
    };
    for (const auto& state : layer->list) {
      // Without `on`, a state called Show waits for a parameter called Show.
      state->entry = AnimatorCondition::Parse(state->on.empty() ? state->name : state->on);
      // Looked up only to catch a wrong name while loading; the result is not kept.
      for (const std::string& from : state->from) find(state->name, from);
      // A map, so these changes stand in the alphabetical order of their targets, not in that of
      // the file. The one for `next` comes after them.
      for (const auto& [to, conditions] : state->go) {
        state->changes.push_back({find(state->name, to), AnimatorCondition::Parse(conditions)});
      }
      if (!state->next.empty()) {
        state->changes.push_back({find(state->name, state->next), AnimatorCondition::Parse("end")});
      }
    }
  }
}

template <class F>
static bool AnyState(const AnimatorController& controller, F fits) {
  return std::ranges::any_of(controller.Layers(), [&](const AnimatorStates* layer) {
    return std::ranges::any_of(layer->list, [&](const auto& state) { return fits(*state); });
  });
}

// Only names are compared, whatever the test. As entry falls back on the state's name, that name
// counts as a parameter too.
bool AnimatorController::Asks(std::string_view parameter) const {
  const auto isAsked = [parameter](const std::vector<AnimatorCondition>& conditions) {
    return std::ranges::find(conditions, parameter, &AnimatorCondition::name) != conditions.end();
  };
  return AnyState(*this, [&](const AnimatorState& state) {
    return isAsked(state.entry) ||
           std::ranges::any_of(state.changes, isAsked, &AnimatorState::Change::conditions);
  });
}

// The type is not looked at: "Play" fits "Sound.Play(card_flip)" as well as a plain "Play".
bool AnimatorController::Calls(std::string_view operation) const {
  return AnyState(*this, [operation](const AnimatorState& state) {
    return std::ranges::find(state.events, operation, &AnimatorEvent::operation) !=
           state.events.end();
  });
}

bool AnimatorController::HasState(std::string_view name) const {
  return AnyState(*this, [name](const AnimatorState& state) { return state.name == name; });
}
