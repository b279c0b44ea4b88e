/*
 * Reads SVG files and makes a Picture of each, followed by one for each of its layers if it has
 * joints. ReadPictures goes by a fixed order: the page is measured first, then the margin is
 * added, and only then are the texts of the whole and its layers taken, so that all have the same
 * margin. Pivots are reckoned from the page as it was before.
 */
#include "Picture.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <iterator>
#include <pugixml.hpp>
#include <set>
#include <sstream>
#include <stdexcept>
#include <string_view>

namespace {

// Reading ends at the first thing that isn't a number: "10 20" gives two, "10,20" only the 10, and
// a missing attribute none.
std::vector<double> Numbers(const std::string& text) {
  std::istringstream stream(text);
  return {std::istream_iterator<double>(stream), {}};
}

// The page in the file's own units: left, top, width, height.
std::vector<double> Page(const pugi::xml_node& svg, const std::string& name) {
  std::vector<double> page = Numbers(svg.attribute("viewBox").value());
  if (page.size() != 4) throw std::runtime_error(name + ".svg needs a viewBox");
  return page;
}

// SVG counts y downwards and a Point upwards. On the page "0 0 100 200" the pivot "50 150" becomes
// 0.5 and 1 - 0.75 = 0.25. Anything but two numbers gives `otherwise`.
Point Pivot(const pugi::xml_node& node, const std::vector<double>& page, Point otherwise) {
  const std::vector<double> pivot = Numbers(node.attribute("data-pivot").value());
  if (pivot.size() != 2) return otherwise;
  return {(pivot[0] - page[0]) / page[2], 1 - (pivot[1] - page[1]) / page[3]};
}

// The page "0 0 100 140" becomes "-16 -16 132 172". The size grows with the viewBox, so that an
// art unit keeps its scale and the renderer can cut off the same margin on each side.
void AddMargin(pugi::xml_node svg, const std::vector<double>& page) {
  const double margin = Picture::margin, width = page[2] + 2 * margin,
               height = page[3] + 2 * margin;
  svg.attribute("viewBox") =
      fmt::format("{} {} {} {}", page[0] - margin, page[1] - margin, width, height).c_str();
  svg.attribute("width") = width;
  svg.attribute("height") = height;
}

std::string Text(const pugi::xml_document& file) {
  std::ostringstream text;
  file.save(text, "", pugi::format_raw);
  return text.str();
}

// Without its paint a shape isn't seen, and without its light it is flat.
void CheckReferences(const Picture& picture) {
  const std::string& svg = picture.svg;
  constexpr std::string_view start = "url(#";
  std::set<std::string> used;
  for (size_t at = svg.find(start); at != svg.npos; at = svg.find(start, at)) {
    at += start.size();
    used.insert(svg.substr(at, svg.find(')', at) - at));
  }
  for (const std::string& id : used) {
    // The space before id keeps data-id from counting, and the closing quote keeps a longer id
    // from passing for a shorter one.
    if (svg.find(" id=\"" + id + '"') != svg.npos) continue;
    throw std::runtime_error(
        picture.name + ".svg lacks " + id + ": tools/art/light brings what start.svg has");
  }
}

// These show nothing by themselves, but shapes refer to them. So each layer keeps them all, and
// they don't part what lies still.
bool IsPaint(const pugi::xml_node& node) {
  static const std::set<std::string> paints = {
      "defs", "clipPath", "filter", "linearGradient", "mask", "pattern", "radialGradient", "style"};
  return paints.contains(node.name());
}

bool IsLayer(const pugi::xml_node& node) {
  return node.name() == std::string("g") && node.attribute("id");
}

// The file with nothing to see but the children number `first` to `last`.
std::string OnlyChildren(const pugi::xml_document& file, int first, int last) {
  pugi::xml_document copy;
  copy.reset(file);
  pugi::xml_node svg = copy.document_element();

  // Counts all children, of whatever kind, just as Layers does. The two must agree, or a layer
  // would show its neighbour.
  int index = 0;
  for (pugi::xml_node child = svg.first_child(); child; ++index) {
    // Taken now, since a removed child has no next sibling any more.
    const pugi::xml_node next = child.next_sibling();
    const bool isShown = index >= first && index <= last;
    // A hidden layer is drawn visibly in its own picture; that it is hidden is noted in
    // Picture::hidden.
    if (isShown) child.remove_attribute("display");
    if (!isShown && !IsPaint(child)) svg.remove_child(child);
    child = next;
  }
  return Text(copy);
}

// Layers are the groups with an id; what lies still between two of them is a layer, too.
std::vector<Picture> Layers(
    const pugi::xml_document& file, const Picture& whole, const std::vector<double>& page) {
  const auto nodes = file.document_element().children();
  // One group with a pivot is enough to take the whole file apart.
  const bool hasJoints = std::any_of(nodes.begin(), nodes.end(),
      [](const pugi::xml_node& node) { return IsLayer(node) && node.attribute("data-pivot"); });
  if (!hasJoints) return {};

  std::vector<Picture> layers;
  int index = -1, stillStart = -1, stillCount = 0;
  // Closes the stretch of still children that ends before `index`, if one is open. The first is
  // called "#still", the next "#still2", then "#still3".
  auto endStill = [&] {
    if (stillStart < 0) return;
    const std::string number = stillCount++ ? std::to_string(stillCount) : "";
    layers.push_back({.name = whole.name + "#still" + number,
        .svg = OnlyChildren(file, stillStart, index - 1),
        .scale = whole.scale,
        .pivot = whole.pivot});
    stillStart = -1;
  };

  for (const pugi::xml_node& node : nodes) {
    ++index;
    if (IsPaint(node) || node.type() != pugi::node_element) continue;
    if (!IsLayer(node)) {
      if (stillStart < 0) stillStart = index;
      continue;
    }
    // What lay still before this group is behind it, so it has to enter the list first.
    endStill();
    layers.push_back({.name = whole.name + "#" + node.attribute("id").value(),
        .svg = OnlyChildren(file, index, index),
        .scale = whole.scale,
        .pivot = Pivot(node, page, whole.pivot),
        .hidden = node.attribute("display").value() == std::string("none")});
  }
  // One past the last child, because endStill takes the child before `index` as the end.
  ++index;
  endStill();
  return layers;
}

}  // namespace

std::vector<Picture> ReadPictures(const std::filesystem::path& folder) {
  std::vector<std::filesystem::path> paths;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
    // Files right in the folder are passed over, so each name has the slash by which pictures are
    // grouped into atlases.
    const bool isInSubfolder = entry.path().parent_path() != folder;
    if (entry.path().extension() == ".svg" && isInSubfolder) paths.push_back(entry.path());
  }
  // Directories come in no particular order; sorted, the same files always give the same list.
  std::sort(paths.begin(), paths.end());

  std::vector<Picture> pictures;
  for (const std::filesystem::path& path : paths) {
    Picture whole;
    whole.name = path.lexically_relative(folder).replace_extension().generic_string();

    pugi::xml_document file;
    if (const auto result = file.load_file(path.c_str()); !result)
      throw std::runtime_error(whole.name + ".svg: " + result.description());
    const pugi::xml_node svg = file.document_element();

    const std::vector<double> page = Page(svg, whole.name);

    whole.scale = svg.attribute("data-scale").as_double(2);
    whole.pivot = Pivot(svg, page, {0.5, 0.5});
    whole.tiles = svg.attribute("data-tiles").as_bool();
    const std::vector<double> slice = Numbers(svg.attribute("data-slice").value());
    // From art units to pixels: a border of 10 at scale 2 is 20. Sides that aren't given stay 0.
    for (size_t side = 0; side < std::min<size_t>(slice.size(), 4); ++side)
      whole.slice[side] = int(std::lround(slice[side] * whole.scale));

    AddMargin(svg, page);
    whole.svg = Text(file);
    CheckReferences(whole);
    const std::vector<Picture> layers = Layers(file, whole, page);
    for (const Picture& layer : layers) whole.layers.push_back(layer.name);
    pictures.push_back(std::move(whole));
    pictures.insert(pictures.end(), layers.begin(), layers.end());
  }
  return pictures;
}
