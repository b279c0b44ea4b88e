/*
 * Finds pictures by name in the lists of the content sources and builds Picture objects from their
 * entries. The lists are read when a name is looked up and kept in the app's state, one for each
 * source in content order, and the first source that has the name wins. A source hands out one
 * shared texture for each file, so pictures on the same sheet share it. The texture functions work
 * on these shared textures, while the Of functions wrap a texture from elsewhere and leave the
 * lists alone.
 */
#include "engine/Picture.h"

#include <algorithm>
#include <map>
#include <stdexcept>

#include "engine/App.h"
#include "engine/Log.h"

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
  bool opaque = false, hidden = false;
};
DESCRIBE_RECORD(
    StoredPicture, file, x, y, w, h, scale, page, offset, pivot, slice, layers, opaque, hidden)

// The pictures of one source of content, with the files that they lie in.
struct SourcePictures {
  // A source without the list is no error: it has no entries and Find passes it over.
  explicit SourcePictures(Files::Source from) : source(std::move(from)) {
    constexpr const char* list = "art/pictures.json";
    if (const auto text = source->Read(list)) FromJson(*text, list, entries);
  }

  std::shared_ptr<Texture> TextureOf(const std::string& file) {
    std::shared_ptr<Texture>& texture = textures[file];
    if (!texture) texture = Texture::FromFile(source, "art/" + file);
    return texture;
  }

  Files::Source source;
  std::map<std::string, StoredPicture> entries;
  std::map<std::string, std::shared_ptr<Texture>> textures;
};

class StoredPictures {
 public:
  // The first source that knows it, also one that arrived just now; null when none does.
  SourcePictures* Find(const std::string& name) {
    // Index i here belongs to content[i], so the size alone tells which sources are still to be
    // read.
    const auto& content = App::Current().files.Content();
    while (sources.size() < content.size()) Add(content[sources.size()]);
    const auto has = [&](const SourcePictures& source) { return source.entries.contains(name); };
    const auto found = std::ranges::find_if(sources, has);
    // This points into the vector, so a later Find that adds a source can leave it dangling. Use
    // it at once and don't store it.
    return found == sources.end() ? nullptr : &*found;
  }

  std::vector<SourcePictures> sources;

 private:
  void Add(const Files::Source& source) {
    try {
      sources.emplace_back(source);
    } catch (const std::exception& error) {
      LogError(error.what());
      // A source whose list can't be read still takes up a slot. Without one the size would not
      // grow, and the loop in Find would try the same source forever.
      sources.emplace_back(std::make_shared<Folder>(""));
    }
  }
};

}  // namespace

bool Picture::Exists(const std::string& name) { return App::State<StoredPictures>().Find(name); }

std::unique_ptr<Picture> Picture::Load(const std::string& name) {
  SourcePictures* stored = App::State<StoredPictures>().Find(name);
  if (!stored) throw std::runtime_error("There is no picture " + name);
  // Find has checked that the name is there, so at() doesn't throw.
  const StoredPicture& entry = stored->entries.at(name);

  auto picture = std::make_unique<Picture>();
  picture->texture = stored->TextureOf(entry.file);

  picture->pixels = {entry.x, entry.y, entry.w, entry.h};
  picture->pageSize = entry.page;
  picture->pageOffset = entry.offset;
  picture->pivot = entry.pivot;
  // The entry gives borders in pixels: 24 at a scale of 2 become 12 art units.
  picture->slice = {entry.slice.x / entry.scale, entry.slice.y / entry.scale,
      entry.slice.z / entry.scale, entry.slice.w / entry.scale};
  picture->pixelsPerArtUnit = entry.scale;
  // With a scale of 2 this is 144, so a page of 180 x 252 pixels measures 1.25 x 1.75 world units.
  picture->pixelsPerUnit = entry.scale * artUnitsPerUnit;
  picture->layers = entry.layers;
  picture->opaque = entry.opaque;
  picture->hidden = entry.hidden;
  return picture;
}

void Picture::UnloadUnused(double seconds) {
  for (const auto& texture : ContentTextures()) {
    if (App::Current().realNow - texture->WantedAt() >= seconds) texture->Unload();
  }
}

std::vector<std::shared_ptr<Texture>> Picture::ContentTextures() {
  std::vector<std::shared_ptr<Texture>> textures;
  for (const SourcePictures& source : App::State<StoredPictures>().sources) {
    for (const auto& [file, texture] : source.textures) textures.push_back(texture);
  }
  return textures;
}

std::vector<std::shared_ptr<Texture>> Picture::ShownTextures() {
  auto textures = ContentTextures();
  std::erase_if(textures, [](const auto& texture) { return !texture->IsLoaded(); });
  double last = 0;
  for (const auto& texture : textures) last = std::max(last, texture->WantedAt());
  // The latest time stands for the last frame. With 10.0, 10.0 and 9.98 the first two stay, so
  // textures of one frame must carry exactly the same time.
  std::erase_if(textures, [last](const auto& texture) { return texture->WantedAt() < last; });
  return textures;
}

std::unique_ptr<Picture> Picture::Of(std::shared_ptr<Texture> texture, Vec2 pivot) {
  // Measured first, because the next line moves the texture away.
  const Rect whole(0, 0, texture->Width(), texture->Height());
  return Of(std::move(texture), whole, pivot);
}

std::unique_ptr<Picture> Picture::Of(std::shared_ptr<Texture> texture, Rect part, Vec2 pivot) {
  auto picture = std::make_unique<Picture>();
  picture->texture = std::move(texture);
  picture->pixels = part;
  // The part is its own page, without margins, so the offset stays zero.
  picture->pageSize = part.Size();
  picture->pivot = pivot;
  return picture;
}

std::unique_ptr<Picture> Picture::FromBytes(std::string_view bytes, const std::string& what) {
  auto texture = Texture::FromBytes(bytes, what);
  return texture ? Of(std::move(texture)) : nullptr;
}
