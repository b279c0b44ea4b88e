#include "engine/Texture.h"

#include "engine/App.h"
#include "engine/Log.h"

namespace {

// The form in which pictures are blended without dark or bright edges.
Pixels MultipliedByAlpha(Pixels pixels) {
  for (size_t i = 0; i < pixels.bytes.size(); i += 4) {
    uint8_t* pixel = &pixels.bytes[i];
    if (pixel[3] == 255) continue;
    for (int part = 0; part < 3; ++part) pixel[part] = (pixel[part] * pixel[3] + 127) / 255;
  }
  return pixels;
}

Pixels ReadFile(const ContentSource& source, const std::string& file) {
  const auto bytes = source.Read(file);
  if (!bytes) LogError("The picture file " + file + " is missing");
  auto pixels = bytes ? DecodePixels(*bytes, file) : std::nullopt;
  return MultipliedByAlpha(pixels ? std::move(*pixels) : Pixels(1, 1, {1, 0, 1, 1}));
}

}  // namespace

std::shared_ptr<Texture> Texture::FromFile(Files::Source source, std::string file) {
  auto texture = std::make_shared<Texture>(0, 0);
  texture->source_ = std::move(source);
  texture->file_ = std::move(file);
  return texture;
}

std::shared_ptr<Texture> Texture::FromPixels(Pixels pixels) {
  auto texture = std::make_shared<Texture>(pixels.width, pixels.height);
  std::promise<Pixels> ready;
  ready.set_value(MultipliedByAlpha(std::move(pixels)));
  texture->pixels_ = ready.get_future();
  return texture;
}

std::shared_ptr<Texture> Texture::FromBytes(std::string_view bytes, const std::string& what) {
  auto pixels = DecodePixels(bytes, what);
  return pixels ? FromPixels(std::move(*pixels)) : nullptr;
}

std::shared_ptr<Texture> Texture::Target(int width, int height) {
  auto texture = std::make_shared<Texture>(width, height);
  texture->kind_ = Kind::Target;
  return texture;
}

std::shared_ptr<Texture> Texture::Mask(int width, int height) {
  auto texture = std::make_shared<Texture>(width, height);
  texture->kind_ = Kind::Mask;
  return texture;
}

void Texture::FetchSoon() {
  if (file_.empty() || gpu_ || pixels_.valid()) return;
  // The App may end before it is done.
  pixels_ = std::async(
      std::launch::async, [source = source_, file = file_] { return ReadFile(*source, file); });
}

void Texture::UnloadIfUnused(double seconds) {
  if (!file_.empty() && App::Current().realNow - drawnAt_ >= seconds) gpu_.reset();
}

Pixels Texture::TakePixels() { return pixels_.valid() ? pixels_.get() : ReadFile(*source_, file_); }

void Texture::WriteMask(int x, int y, int width, int height, std::vector<uint8_t> bytes) {
  changes_.push_back({x, y, width, height, std::move(bytes)});
}
