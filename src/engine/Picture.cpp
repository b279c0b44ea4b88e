#include "engine/Picture.h"

#include <map>
#include <stdexcept>

#include "engine/App.h"

DESCRIBE(Picture)

namespace {

// An entry of pictures.json.
struct StoredPicture {
  RECORD(StoredPicture)

  std::string file;
  float x = 0, y = 0, w = 0, h = 0;
  float scale = 1;
  Vec2 page{0}, offset{0}, pivot{0.5f, 0.5f};
  Vec4 slice{0};
  std::vector<std::string> layers;
  bool hidden = false;
};
DESCRIBE_RECORD(StoredPicture, file, x, y, w, h, scale, page, offset, pivot, slice, layers, hidden)

struct StoredPictures {
  StoredPictures() {
    const auto text = App::Current().files.Read("art/pictures.json");
    if (text) FromJson(*text, "art/pictures.json", entries);
  }

  std::map<std::string, StoredPicture> entries;
  std::map<std::string, std::shared_ptr<Texture>> textures;  // by file
};

}  // namespace

bool Picture::Exists(const std::string& name) {
  return App::State<StoredPictures>().entries.contains(name);
}

std::unique_ptr<Picture> Picture::Load(const std::string& name) {
  auto& stored = App::State<StoredPictures>();
  const auto found = stored.entries.find(name);
  if (found == stored.entries.end()) throw std::runtime_error("There is no picture " + name);
  const StoredPicture& entry = found->second;

  auto picture = std::make_unique<Picture>();
  std::shared_ptr<Texture>& texture = stored.textures[entry.file];
  if (!texture) texture = Texture::FromFile("art/" + entry.file);
  picture->texture = texture;
  if (App::Current().draw) texture->FetchSoon();

  picture->pixels = {entry.x, entry.y, entry.w, entry.h};
  picture->pageSize = entry.page;
  picture->pageOffset = entry.offset;
  picture->pivot = entry.pivot;
  picture->slice = {entry.slice.x / entry.scale, entry.slice.y / entry.scale,
      entry.slice.z / entry.scale, entry.slice.w / entry.scale};
  picture->pixelsPerArtUnit = entry.scale;
  picture->pixelsPerUnit = entry.scale * artUnitsPerUnit;
  picture->layers = entry.layers;
  picture->hidden = entry.hidden;
  return picture;
}

void Picture::UnloadUnused(double seconds) {
  for (const auto& [file, texture] : App::State<StoredPictures>().textures) {
    texture->UnloadIfUnused(seconds);
  }
}

std::unique_ptr<Picture> Picture::Of(std::shared_ptr<Texture> texture, Vec2 pivot) {
  const Rect whole(0, 0, texture->Width(), texture->Height());
  return Of(std::move(texture), whole, pivot);
}

std::unique_ptr<Picture> Picture::Of(std::shared_ptr<Texture> texture, Rect part, Vec2 pivot) {
  auto picture = std::make_unique<Picture>();
  picture->texture = std::move(texture);
  picture->pixels = part;
  picture->pageSize = part.Size();
  picture->pivot = pivot;
  return picture;
}

std::unique_ptr<Picture> Picture::FromBytes(std::string_view bytes, const std::string& what) {
  auto texture = Texture::FromBytes(bytes, what);
  return texture ? Of(std::move(texture)) : nullptr;
}
