/*
 * Estimates how many bytes live objects of a type occupy. The snapshot functions walk the world's
 * components, and for the full list the loaded assets too, and Measure keeps those of the wanted
 * type with their size; SumUp then adds them up and writes the optional log. GetFormatedSize turns
 * bytes into text. In builds that aren't debug builds the lists are empty and the sums -1.
 */
#include "developer/RuntimeMemoryProfiler.h"

#include <fmt/format.h>

#include <cmath>

#ifdef __GLIBC__
#include <malloc.h>
#endif

#include "engine/App.h"
#include "engine/Picture.h"
#include "framework/BuildKind.h"

namespace {

using Snap = RuntimeMemoryProfiler::MemorySnapObject;

int64_t SizeOf(const Object& object) {
  int64_t size = 0;
#ifdef __GLIBC__
  // The cast to a void pointer yields the start of the whole object, whatever base the reference
  // names; malloc_usable_size needs exactly the address that was allocated. Memory that the object
  // merely points to isn't included.
  size += static_cast<int64_t>(
      malloc_usable_size(const_cast<void*>(dynamic_cast<const void*>(&object))));
#endif
  if (const auto* picture = dynamic_cast<const Picture*>(&object)) {
    // Four bytes for each pixel: 256 by 256 makes 262144.
    size += static_cast<int64_t>(picture->pixels.width * picture->pixels.height) * 4;
  }
  return size;
}

void Measure(Object& object, const Type& type, std::vector<Snap>& into) {
  if (object.GetType().Is(type)) into.push_back({SizeOf(object), object, &object.GetType()});
}

int64_t SumUp(const std::vector<Snap>& objects, const Type& type,
    const RuntimeMemoryProfiler::Filter& filter, std::string* log, bool useShort) {
  if (log) log->clear();
  if (!isDebugBuild) return -1;
  if (log) {
    // The objects haven't been filtered yet, so their count is left out of the heading when there
    // is a filter.
    const std::string count = fmt::format(" has {} elements", objects.size());
    *log = fmt::format("Type: {}{}\n", type.name, filter ? "" : count);
  }
  int64_t sum = 0;
  for (const Snap& snap : objects) {
    if (filter && !filter(*snap.object)) continue;
    sum += snap.size;
    if (!log) continue;
    *log += fmt::format("Element: {} {}\n", snap.name(),
        useShort ? RuntimeMemoryProfiler::GetFormatedSize(snap.size, true)
                 : std::to_string(snap.size) + "Bytes");
  }
  return sum;
}

// "1,234.5", ".586", and nothing for 0.
std::string Amount(float value) {
  std::string digits = fmt::format("{:.3f}", value);
  // "1.500" becomes "1.5". The three decimals guarantee a point, so zeros of the whole part stay:
  // "100.000" becomes "100." and then "100".
  digits.erase(digits.find_last_not_of('0') + 1);
  if (digits.back() == '.') digits.pop_back();
  // Without a point the whole part ends where the text does. 1234567 gets its commas from the
  // right: at position 4, then at 1.
  size_t point = std::min(digits.find('.'), digits.size());
  if (digits.starts_with("0")) return digits.substr(1);
  while (point > 3) digits.insert(point -= 3, ",");
  return digits;
}

}  // namespace

std::string RuntimeMemoryProfiler::MemorySnapObject::AsText() const {
  if (!isValid()) return "No valid snap element";
  return fmt::format("Element named: {} of type: {} has size: {}", name(), type->name,
      GetFormatedSize(size, true));
}

std::vector<Snap> RuntimeMemoryProfiler::GetAllActiveObjectsSnap(const Type& type) {
  std::vector<Snap> objects;
  if (!isDebugBuild) return objects;
  for (const Ref<Component>& component : FindAllInWorld<Component>()) {
    Measure(*component, type, objects);
  }
  return objects;
}

std::vector<Snap> RuntimeMemoryProfiler::GetAllObjectsSnap(const Type& type) {
  std::vector<Snap> objects;
  if (!isDebugBuild) return objects;
  for (const Ref<Component>& component : FindAllInWorld<Component>(true)) {
    Measure(*component, type, objects);
  }
  for (const Ref<Asset>& asset : App::State<Content>().Loaded()) Measure(*asset, type, objects);
  return objects;
}

int64_t RuntimeMemoryProfiler::GetAllActiveObjectsSize(
    const Type& type, const Filter& filter, std::string* log, bool useShort) {
  return SumUp(GetAllActiveObjectsSnap(type), type, filter, log, useShort);
}

int64_t RuntimeMemoryProfiler::GetAllObjectsSize(
    const Type& type, const Filter& filter, std::string* log, bool useShort) {
  return SumUp(GetAllObjectsSnap(type), type, filter, log, useShort);
}

std::string RuntimeMemoryProfiler::GetFullLogObject(const Type& type) {
  if (!isDebugBuild) return "";
  const std::vector<Snap> active = GetAllActiveObjectsSnap(type), all = GetAllObjectsSnap(type);
  // Both pairs read active/all, first the counts, then the sizes.
  return fmt::format("Type: {} has {}/{} elements {}/{}", type.name, active.size(), all.size(),
      GetFormatedSize(SumUp(active, type, {}, nullptr, true), true),
      GetFormatedSize(SumUp(all, type, {}, nullptr, true), true));
}

std::string RuntimeMemoryProfiler::GetFormatedSize(int64_t size, bool useShort) {
  const float kb = static_cast<float>(size) / 1024, mb = kb / 1024, gb = mb / 1024;
  if (!useShort) {
    return fmt::format("{} GB, {} MB, {} KB, {} B", Amount(gb), Amount(mb), Amount(kb), size);
  }
  // 600 B is shown as ".586 KB", while 512 B is exactly half and stays "512 B". The largest unit
  // is tried first, so 614400 B becomes ".586 MB".
  constexpr float worthIt = 0.5f;  // of the next larger unit
  for (const auto& [value, unit] : {std::pair{gb, "GB"}, {mb, "MB"}, {kb, "KB"}}) {
    if (value > worthIt) return Amount(value) + " " + unit;
  }
  return std::to_string(size) + " B";
}
