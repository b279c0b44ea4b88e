/*
 * Draws all SVG files on several threads, trims their clear margins, packs the results into
 * atlases and lists in pictures.json where each picture lies. One vector of Drawn runs through all
 * stages: Draw fills in the image, its page size and its offset, Pack adds the file and the place,
 * and Row turns each entry into a line of the list. The order in BuildPictures matters: the list
 * takes its final name after all image files are whole, and old files go after that. So whoever
 * reads the list, former or new, finds the files that it names.
 */
#include "BuildPictures.h"

#include <fmt/format.h>

#include <algorithm>
#include <atomic>
#include <exception>
#include <fstream>
#include <functional>
#include <map>
#include <thread>

#include "Atlas.h"
#include "Picture.h"
#include "Renderer.h"

namespace fs = std::filesystem;

namespace {

struct Drawn {
  Picture picture;
  Image image;  // without its transparent margins
  // Before trimming, in pixels. The pivot is a share of this size, not of the image's.
  int pageWidth = 0, pageHeight = 0;
  Atlas::Place offset;  // of the image on the page
  size_t atlas = 0;     // of its group
  std::string file;
  // Inside the border if the file is an atlas, and 0, 0 if the picture has a file to itself.
  Atlas::Place place;  // in that file
};

// Folders that are on the screen together share atlases, in this order. Each other one has its own.
constexpr std::string_view tableFolders[] = {"cards", "board", "effects", "icons", "ui"};

// The part of the name before its first slash: "people" for "people/alice#hat". It points into the
// name, so it holds only as long as that does.
std::string_view Folder(const Drawn& drawn) {
  return std::string_view(drawn.picture.name).substr(0, drawn.picture.name.find('/'));
}

std::string AtlasGroup(const Drawn& drawn) {
  const bool isOnTheTable = std::ranges::count(tableFolders, Folder(drawn)) > 0;
  return isOnTheTable ? "table" : std::string(Folder(drawn));
}

// The threads take their indices from one counter, so a long task holds up nobody else. After a
// failure no new task starts, and the first exception goes to the caller.
void InParallel(size_t count, const std::function<void(size_t)>& work) {
  std::atomic<size_t> next = 0;
  std::atomic<bool> hasFailed = false;
  std::exception_ptr failure;
  {
    // Leaving this block joins the threads. Only then may `failure` be read, and only then are the
    // variables free to go that the threads refer to.
    std::vector<std::jthread> threads;
    // The number of cores may come back as 0 if the system doesn't tell it.
    for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i)
      threads.emplace_back([&] {
        for (size_t index; !hasFailed && (index = next++) < count;) {
          try {
            work(index);
          } catch (...) {
            // exchange returns the former value, so a single thread gets to write `failure`,
            // without a lock.
            if (!hasFailed.exchange(true)) failure = std::current_exception();
          }
        }
      });
  }
  if (failure) std::rethrow_exception(failure);
}

// Borders of a stretched picture are measured from the page's edge, and one that tiles ends there.
bool KeepsMargins(const Picture& picture) {
  const auto& slice = picture.slice;
  return picture.tiles || std::any_of(std::begin(slice), std::end(slice), std::identity());
}

// Cuts the image down to what can be seen and notes where that lay on the page. If columns 10 to
// 19 of a page show something, left is 10 and right 20; with the clear pixel on each side that
// makes an offset of 9 and a width of 12.
void Trim(Drawn& drawn) {
  constexpr uint32_t invisible = 2;  // of 255: the last breath of a soft shadow
  const Image& page = drawn.image;
  drawn.pageWidth = page.width, drawn.pageHeight = page.height;
  if (KeepsMargins(drawn.picture)) return;

  // right and bottom are exclusive, so any visible pixel makes them at least 1, and 0 means that
  // there was none.
  int left = page.width, top = page.height, right = 0, bottom = 0;
  for (int y = 0; y < page.height; ++y)
    for (int x = 0; x < page.width; ++x)
      if (page.At(x, y) >> 24 > invisible) {
        left = std::min(left, x), right = std::max(right, x + 1);
        top = std::min(top, y), bottom = std::max(bottom, y + 1);
      }
  if (right == 0) throw std::runtime_error(drawn.picture.name + " shows nothing");
  // One clear pixel stays around it where there is one, so that its edge stays soft when scaled.
  left = std::max(left - 1, 0), right = std::min(right + 1, page.width);
  top = std::max(top - 1, 0), bottom = std::min(bottom + 1, page.height);

  // `page` refers to drawn.image, so from here on it is the trimmed picture. The page's size had
  // to be noted before.
  drawn.image = page.Part(left, top, right - left, bottom - top);
  drawn.offset = {left, top};
}

std::vector<Drawn> Draw(const fs::path& sources, const Renderer& renderer) {
  std::vector<Drawn> all;
  for (Picture& picture : ReadPictures(sources)) all.push_back({.picture = std::move(picture)});

  // The longest texts take the longest to draw, so they start first.
  std::vector<Drawn*> order;
  // These pointers hold because `all` no longer grows. Sorting them instead of the pictures keeps
  // `all` in the order of ReadPictures.
  for (Drawn& drawn : all) order.push_back(&drawn);
  std::sort(order.begin(), order.end(), [](const Drawn* left, const Drawn* right) {
    return left->picture.svg.size() > right->picture.svg.size();
  });
  InParallel(order.size(), [&](size_t index) {
    order[index]->image = renderer.Draw(order[index]->picture);
    Trim(*order[index]);
  });
  return all;
}

// Becomes part of an atlas's name: other pixels get another file, and the file of a former list
// isn't overwritten.
uint64_t Hash(const Image& image) {
  return std::hash<std::string_view>()(
      {reinterpret_cast<const char*>(image.pixels.data()), image.pixels.size() * 4});
}

// Gives every picture its place and returns the files to write.
std::map<std::string, Image> Pack(std::vector<Drawn>& all) {
  std::map<std::string, Image> files;
  std::map<std::string, std::vector<Drawn*>> groups;
  for (Drawn& drawn : all) {
    const int longest = std::max(drawn.image.width, drawn.image.height);
    // 504 pixels are the most for an atlas, as 504 + 8 is 512. With its border such a picture
    // takes 508, so an empty atlas has room for it, and the search for a place below comes to an
    // end.
    const bool isLarge = longest + 4 * Atlas::border > Atlas::size;
    if (!isLarge && !drawn.picture.tiles) {
      groups[AtlasGroup(drawn)].push_back(&drawn);
      continue;
    }
    drawn.file = drawn.picture.name + ".png";
    files[drawn.file] = drawn.image;
  }

  for (auto& [group, pictures] : groups) {
    // Tall ones first leave the fewest gaps.
    const auto rank = [](const Drawn* drawn) {
      // The position in tableFolders comes first, so pictures of one folder lie close together.
      // The name decides between equal heights, so that the same pictures are packed the same way
      // each time.
      const auto folder = std::ranges::find(tableFolders, Folder(*drawn));
      return std::tuple(folder, -drawn->image.height, drawn->picture.name);
    };
    std::sort(pictures.begin(), pictures.end(),
        [&rank](const Drawn* left, const Drawn* right) { return rank(left) < rank(right); });

    std::vector<Atlas> atlases;
    for (Drawn* drawn : pictures) {
      std::optional<Atlas::Place> place;
      // The first atlas with room takes the picture, so small ones still fill gaps in earlier
      // atlases. A new one is begun when none has room.
      for (size_t index = 0; !place; ++index) {
        if (index == atlases.size()) atlases.emplace_back();
        place = atlases[index].Add(drawn->image);
        drawn->atlas = index;
      }
      drawn->place = *place;
    }
    // The names hold a hash of the finished pixels, so they can't be given before all pictures of
    // the group are in.
    std::vector<std::string> names;
    for (size_t index = 0; index < atlases.size(); ++index) {
      Image image = atlases[index].Filled();
      names.push_back(fmt::format("{}-{}-{:016x}.png", group, index + 1, Hash(image)));
      files[names.back()] = std::move(image);
    }
    for (Drawn* drawn : pictures) drawn->file = names[drawn->atlas];
  }
  return files;
}

bool IsOpaque(const Image& image) {
  return std::ranges::all_of(image.pixels, [](uint32_t pixel) { return pixel >> 24 == 255; });
}

std::string Row(const Drawn& drawn) {
  const Picture& picture = drawn.picture;
  std::string row =
      fmt::format(R"("{}": {{"file": "{}", "x": {}, "y": {}, "w": {}, "h": {}, "scale": {}, )"
                  R"("page": [{}, {}], "offset": [{}, {}], "pivot": [{:.4g}, {:.4g}])",
          picture.name, drawn.file, drawn.place.x, drawn.place.y, drawn.image.width,
          drawn.image.height, picture.scale, drawn.pageWidth, drawn.pageHeight, drawn.offset.x,
          drawn.offset.y, picture.pivot.x, picture.pivot.y);

  const auto& slice = picture.slice;
  // From here on a key is written only if there is something to say.
  if (std::any_of(std::begin(slice), std::end(slice), std::identity()))
    row += fmt::format(R"(, "slice": [{}])", fmt::join(slice, ", "));
  if (IsOpaque(drawn.image)) row += R"(, "opaque": true)";
  if (picture.hidden) row += R"(, "hidden": true)";
  if (!picture.layers.empty())
    row += fmt::format(R"(, "layers": ["{}"])", fmt::join(picture.layers, R"(", ")"));
  return row + "}";
}

// A game that runs goes by the list that it began with, and reads its files when it needs them. So
// those of former lists stay for a day.
void ForgetOlder(fs::file_time_type time, const fs::path& output) {
  // Collected first, because it is unspecified whether a directory iterator still shows what
  // changes during its walk.
  std::vector<fs::path> old;
  for (const auto& file : fs::recursive_directory_iterator(output)) {
    if (file.is_regular_file() && file.last_write_time() < time) old.push_back(file.path());
  }
  for (const fs::path& file : old) fs::remove(file);
}

}  // namespace

void BuildPictures(const fs::path& sources, const fs::path& output, const fs::path& cache) {
  const Renderer renderer(cache);
  std::vector<Drawn> all = Draw(sources, renderer);
  const std::map<std::string, Image> files = Pack(all);

  std::vector<std::string> names;
  for (const auto& [name, image] : files) {
    fs::create_directories((output / name).parent_path());
    names.push_back(name);
  }
  InParallel(
      names.size(), [&](size_t index) { SavePng(files.at(names[index]), output / names[index]); });

  std::vector<std::string> rows;
  for (const Drawn& drawn : all) rows.push_back(Row(drawn));
  const fs::path list = output / "pictures.json", next = output / "pictures.json.new";
  std::ofstream(next) << fmt::format("{{\n{}\n}}\n", fmt::join(rows, ",\n"));
  std::error_code isFirst;
  // Must be read before the rename, which puts the new list in its place. The first build finds no
  // list and then has nothing to tidy up.
  const auto former = fs::last_write_time(list, isFirst);
  fs::rename(next, list);
  // Counted from the former list, not from now: if that was written on Monday noon, files from
  // before Sunday noon go. Its own files were written just before it and stay, however long ago
  // that was.
  if (!isFirst) ForgetOlder(former - std::chrono::hours(24), output);
  renderer.ForgetUnused();
}
