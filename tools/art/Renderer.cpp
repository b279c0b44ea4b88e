#include "Renderer.h"

#include <fmt/format.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cmath>
#include <cstdlib>
#include <fstream>
#include <stdexcept>

extern char** environ;

namespace {

using Clock = std::filesystem::file_time_type::clock;

// FNV-1a. A picture's text and its length tell it from all others.
uint64_t Hash(const std::string& text) {
  uint64_t hash = 0xcbf29ce484222325;
  for (const unsigned char byte : text) hash = (hash ^ byte) * 0x100000001b3;
  return hash;
}

bool Run(std::vector<std::string> command) {
  std::vector<char*> arguments;
  for (std::string& part : command) arguments.push_back(part.data());
  arguments.push_back(nullptr);

  pid_t process = 0;
  if (posix_spawnp(&process, arguments[0], nullptr, nullptr, arguments.data(), environ) != 0)
    throw std::runtime_error("Can't start " + command[0] + " (package librsvg2-bin)");
  int status = 0;
  waitpid(process, &status, 0);
  return WIFEXITED(status) && WEXITSTATUS(status) == 0;
}

}  // namespace

Renderer::Renderer(std::filesystem::path cache) : cache(std::move(cache)) {
  std::filesystem::create_directories(this->cache);

  // Each soft shadow takes a picture-sized piece of memory for a moment. Kept instead of returned
  // to the system every time, it saves a third of the whole work. (glibc reads these at the start.)
  setenv("MALLOC_MMAP_THRESHOLD_", "33554432", 0);
  setenv("MALLOC_TRIM_THRESHOLD_", "1000000000", 0);
}

Image Renderer::Draw(const Picture& picture) const {
  const Image drawn = DrawWithMargin(picture);
  const int margin = int(std::lround(Picture::margin * picture.scale));
  return drawn.Part(margin, margin, drawn.width - 2 * margin, drawn.height - 2 * margin);
}

Image Renderer::DrawWithMargin(const Picture& picture) const {
  const std::string key =
      fmt::format("{:016x}-{}-{}", Hash(picture.svg), picture.svg.size(), picture.scale);
  const std::filesystem::path drawn = cache / (key + ".png");
  std::error_code missing;
  std::filesystem::last_write_time(drawn, Clock::now(), missing);
  if (!missing) return LoadPng(drawn);

  // Under a name of its own until it is whole, so that nobody reads half a picture: another thread
  // or another build may be at the same drawing.
  const std::string own = fmt::format("{}.{}.{:x}", key, getpid(), Hash(picture.name));
  const std::filesystem::path source = cache / (own + ".svg"), target = cache / (own + ".new");
  std::ofstream(source, std::ios::binary) << picture.svg;
  const bool isDrawn = Run({"rsvg-convert", "--unlimited", "--zoom",
      fmt::format("{}", picture.scale), "--output", target.string(), source.string()});
  std::filesystem::remove(source);
  if (!isDrawn) throw std::runtime_error("rsvg-convert can't draw " + picture.name);

  Image image = LoadPng(target);
  std::filesystem::rename(target, drawn);
  return image;
}

void Renderer::ForgetUnused() const {
  const auto monthAgo = Clock::now() - std::chrono::hours(24 * 30);
  for (const auto& entry : std::filesystem::directory_iterator(cache)) {
    std::error_code gone;  // another build may be tidying up as well
    if (entry.last_write_time(gone) < monthAgo && !gone)
      std::filesystem::remove(entry.path(), gone);
  }
}
