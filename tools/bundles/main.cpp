// Packs content that does not come with the game: make-bundles OUTPUT FOLDER… Each FOLDER is like
// content/, and what lies there in art/NAME, templates/NAME, sounds/NAME and so on becomes the
// bundle NAME. See docs/downloads.md.

#include <cstdio>
#include <exception>
#include <map>
#include <nlohmann/json.hpp>
#include <vector>

#include "engine/Bundle.h"

namespace {

using Files = std::map<std::string, std::string>;  // bytes by name

const std::string pictures = "art/pictures.json";

// "templates/pond/Frog.json" belongs to the bundle "pond".
std::string BundleOf(const std::string& file) {
  const size_t start = file.find('/') + 1, end = file.find('/', start);
  return start == 0 || end == file.npos ? "" : file.substr(start, end - start);
}

// Each bundle gets its part of the list of pictures, with the files that they lie in.
void AddPictures(const Folder& folder, std::map<std::string, Files>& bundles) {
  const auto list = folder.Read(pictures);
  if (!list) return;
  std::map<std::string, nlohmann::ordered_json> lists;
  const auto all = nlohmann::ordered_json::parse(*list);
  for (const auto& [name, picture] : all.items()) {
    const std::string bundle = name.substr(0, name.find('/'));
    lists[bundle][name] = picture;
    const std::string file = "art/" + picture.at("file").get<std::string>();
    bundles[bundle][file] = folder.Read(file).value();
  }
  for (const auto& [bundle, part] : lists) bundles[bundle][pictures] = part.dump();
}

void MakeBundles(const Folder& output, const std::vector<Folder>& folders) {
  std::map<std::string, Files> bundles;
  for (const Folder& folder : folders) {
    AddPictures(folder, bundles);
    for (const std::string& file : folder.List()) {
      const std::string bundle = BundleOf(file);
      if (!bundle.empty() && !file.starts_with("art/")) bundles[bundle][file] = *folder.Read(file);
    }
  }

  for (const std::string& file : output.List()) {
    const bool isHosted = file.find('/') != file.npos;  // a picture beside the bundles
    if (!isHosted && !bundles.contains(file)) output.Delete(file);
  }
  for (const auto& [name, files] : bundles) {
    if (!output.WriteWhole(name, Bundle::Pack(files))) {
      throw std::runtime_error("The bundle " + name + " can't be written");
    }
  }
}

}  // namespace

int main(int count, char** arguments) {
  if (count < 3) {
    std::fputs("make-bundles OUTPUT FOLDER…\n", stderr);
    return 2;
  }
  try {
    MakeBundles(Folder(arguments[1]), std::vector<Folder>(arguments + 2, arguments + count));
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
