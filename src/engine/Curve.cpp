/*
 * Draws a line through timed keys. The constructor finds missing slopes once, from the neighbours
 * of each inner key; At then picks the stretch around a time and either eases it or runs a cubic
 * through it. Read and Write turn lists into keys and back. Keys must be in the order of their
 * times, which Read checks but the constructor does not.
 */
#include "engine/Curve.h"

#include <algorithm>
#include <utility>

// The slope at which a smooth line passes a key between two stretches: flat where it turns back,
// and never so steep that it would overshoot (harmonic mean, weighted by the lengths of the
// stretches).
static float SmoothSlope(const Curve::Key& before, const Curve::Key& key, const Curve::Key& after) {
  const float left = key.time - before.time, right = after.time - key.time;
  // Keys may share a time to make a jump, and a stretch without length has no slope.
  if (left <= 0 || right <= 0) return 0;
  const float in = (key.value - before.value) / left, out = (after.value - key.value) / right;
  if (in * out <= 0) return 0;
  const float weightIn = 2 * right + left, weightOut = right + 2 * left;
  // The flatter side counts more: slopes 1 and 3 over equal lengths give 1.5, not 2.
  return (weightIn + weightOut) / (weightIn / in + weightOut / out);
}

Curve::Curve(std::vector<Key> keys) : keys_(std::move(keys)) {
  // The first and last key lack a neighbour, so they keep slope 0 unless one is given.
  for (size_t i = 1; i + 1 < keys_.size(); ++i) {
    if (keys_[i].hasSlopes) continue;
    keys_[i].slopeIn = keys_[i].slopeOut = SmoothSlope(keys_[i - 1], keys_[i], keys_[i + 1]);
  }
}

float Curve::At(float time) const {
  if (keys_.empty()) return time;
  // The first key later than time, so length below is above zero even where keys share a time.
  const auto next = std::ranges::upper_bound(keys_, time, {}, &Key::time);
  if (next == keys_.begin()) return next->value;
  const Key& from = next[-1];
  if (next == keys_.end()) return from.value;
  const Key& to = *next;

  const float length = to.time - from.time, change = to.value - from.value;
  const float t = (time - from.time) / length;
  if (to.ease != TweenEaseType::notUsed) return from.value + change * Eased(to.ease, t);
  const float slopes = from.slopeOut * t * (1 - t) * (1 - t) - to.slopeIn * t * t * (1 - t);
  // Slopes are per time, hence the length: halfway from 0 to 1 over 2 seconds, a slopeOut of 1 and
  // slopeIn of 0 give 0.5 + 0.125 * 2 = 0.75.
  return from.value + change * t * t * (3 - 2 * t) + slopes * length;
}

static void ReadKey(Reader& reader, void* to) {
  Curve::Key& key = *static_cast<Curve::Key*>(to);
  const auto number = [](Reader& item, void* value) { Read(item, *static_cast<float*>(value)); };
  const size_t size = ListSize(reader);
  if (size < 2 || size > 4) Fail(reader, "needs the form [time, value]");
  ReadItem(reader, 0, &key.time, number);
  ReadItem(reader, 1, &key.value, number);
  if (size == 3) {
    ReadItem(reader, 2, &key.ease,
        [](Reader& item, void* ease) { Read(item, *static_cast<TweenEaseType*>(ease)); });
  }
  if (size == 4) {
    key.hasSlopes = true;
    ReadItem(reader, 2, &key.slopeIn, number);
    ReadItem(reader, 3, &key.slopeOut, number);
  }
}

void Read(Reader& reader, Curve& curve) {
  std::vector<Curve::Key> keys(ListSize(reader));
  for (size_t i = 0; i < keys.size(); ++i) ReadItem(reader, i, &keys[i], ReadKey);
  if (!std::ranges::is_sorted(keys, {}, &Curve::Key::time)) {
    Fail(reader, "its keys are not in the order of their times");
  }
  curve = Curve(std::move(keys));
}

static void WriteKey(Writer& writer, const void* from) {
  const Curve::Key& key = *static_cast<const Curve::Key*>(from);
  const auto number = [](Writer& to, const void* value) {
    Write(to, *static_cast<const float*>(value));
  };
  StartList(writer);
  WriteItem(writer, &key.time, number);
  WriteItem(writer, &key.value, number);
  // Slopes that the constructor found are left out, as reading finds them again.
  if (key.hasSlopes) {
    WriteItem(writer, &key.slopeIn, number);
    WriteItem(writer, &key.slopeOut, number);
  } else if (key.ease != TweenEaseType::notUsed) {
    WriteItem(writer, &key.ease,
        [](Writer& to, const void* ease) { Write(to, *static_cast<const TweenEaseType*>(ease)); });
  }
}

void Write(Writer& writer, const Curve& curve) {
  StartList(writer);
  for (const Curve::Key& key : curve.Keys()) WriteItem(writer, &key, WriteKey);
}
