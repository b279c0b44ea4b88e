/*
 * Finds, reads, lists, writes and deletes files below folders by slash-separated names. A name
 * given to a Folder passes through SafeJoin before the disc is touched, except an empty subfolder
 * for List. New content goes to a second file beside the real one, which Replace locks, fills,
 * syncs and renames. Files holds a list of sources and asks them in order, so an earlier source
 * wins for Read; the data folder is kept apart from that list.
 */
#include "engine/Files.h"

#include <SDL_error.h>
#include <SDL_filesystem.h>
#include <SDL_stdinc.h>
#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <fstream>
#include <memory>
#include <set>
#include <stdexcept>

#include "engine/Log.h"

namespace fs = std::filesystem;

namespace {

// A file is written under its name and this, then takes its place.
constexpr std::string_view unfinished = ".unfinished";

std::string Quoted(std::string name) {
  // Control characters become question marks, so a name can't begin a new line in the log. Where
  // char is signed, the bytes of UTF-8 letters would count as negative and be replaced too, hence
  // the unsigned letter.
  std::ranges::replace_if(
      name, [](unsigned char letter) { return letter < ' '; }, '?');
  return "\"" + name + "\"";
}

// A file that is closed with its holder.
class OpenFile {
 public:
  // The rights 0600 count only when the call creates the file. A failed open leaves a negative
  // number, which callers must test.
  OpenFile(const fs::path& path, int flags) : file(open(path.c_str(), flags | O_CLOEXEC, 0600)) {}
  ~OpenFile() {
    // Closing also releases the lock that Replace took.
    if (file >= 0) close(file);
  }
  OpenFile(const OpenFile&) = delete;
  operator int() const { return file; }

 private:
  int file;
};

// One call may take only a part: of 10 bytes it may write 4, and the loop goes on with the other
// 6. An interrupted call is repeated.
bool WriteAll(int file, std::string_view bytes) {
  while (!bytes.empty()) {
    const ssize_t written = write(file, bytes.data(), bytes.size());
    if (written < 0 && errno == EINTR) continue;
    if (written < 0) return false;
    bytes.remove_prefix(written);
  }
  return true;
}

bool Replace(const fs::path& path, std::string_view bytes) {
  const fs::path aside = path.string() + std::string(unfinished);
  while (true) {
    // There is no O_TRUNC here: until the lock is held, another writer may still be filling this
    // file. O_NOFOLLOW makes the open fail if a link lies in this place.
    const OpenFile file(aside, O_WRONLY | O_CREAT | O_NOFOLLOW);
    struct stat locked, named;
    if (file < 0 || flock(file, LOCK_EX) != 0 || fstat(file, &locked) != 0) return false;

    // Somebody else may have written the same file while we waited: then this one has taken its
    // place, and we need a new one.
    if (stat(aside.c_str(), &named) != 0 || named.st_ino != locked.st_ino) continue;

    // The folder is written too, or a power cut could bring the old file back.
    return ftruncate(file, 0) == 0 && WriteAll(file, bytes) && fsync(file) == 0 &&
           rename(aside.c_str(), path.c_str()) == 0 &&
           fsync(OpenFile(path.parent_path(), O_RDONLY | O_DIRECTORY)) == 0;
  }
}

}  // namespace

std::optional<fs::path> SafeJoin(const fs::path& folder, const std::string& name) {
  const auto refuse = [&](const char* reason) {
    LogError("No file in " + folder.string() + " can be named " + Quoted(name) + ": " + reason);
    return std::nullopt;
  };

  const fs::path parts = name;
  if (parts.empty()) return refuse("it is empty");
  if (parts.has_root_path()) return refuse("it does not start in the folder");
  if (name.find('\\') != std::string::npos) return refuse("it has a backslash");
  if (name.find('\0') != std::string::npos) return refuse("it has a zero byte");

  fs::path path = folder;
  // For "levels/pond.json" this checks folder/levels, then folder/levels/pond.json. The folder
  // itself may be a link; only what lies below it is checked.
  for (const fs::path& part : parts) {
    if (part.empty() || part == "." || part == "..") return refuse("each part must be a name");
    path /= part;
    // A part that doesn't exist is no link and passes, so names of files yet to be written are
    // accepted.
    std::error_code missing;
    if (fs::is_symlink(path, missing)) return refuse("a link may lead anywhere");
  }
  return path;
}

bool Folder::Exists(const std::string& name) const {
  const auto file = SafeJoin(path, name);
  std::error_code missing;
  return file && fs::exists(*file, missing);
}

std::optional<std::string> Folder::Read(const std::string& name) const {
  const auto file = SafeJoin(path, name);
  std::error_code missing;
  if (!file || !fs::is_regular_file(*file, missing)) return std::nullopt;

  // The length is asked from the open file: another one may take its place at any moment.
  std::ifstream stream(*file, std::ios::binary | std::ios::ate);
  // The stream was opened at its end, so its position is the length. A failed open gives -1, which
  // becomes 0; the read below then fails and is logged. An empty file gives an empty text, not
  // nothing.
  std::string bytes(std::max<std::streamoff>(stream.tellg(), 0), '\0');
  if (stream.seekg(0).read(bytes.data(), bytes.size())) return bytes;

  LogError("Could not read " + file->string());
  return std::nullopt;
}

bool Folder::WriteWhole(const std::string& name, std::string_view bytes) const {
  const auto file = SafeJoin(path, name);
  if (!file) return false;

  std::error_code failure;
  fs::create_directories(file->parent_path(), failure);
  if (!failure && Replace(*file, bytes)) return true;

  const std::string reason = failure ? failure.message() : std::strerror(errno);
  LogError("Could not write " + file->string() + ": " + reason);
  return false;
}

bool Folder::Delete(const std::string& name) const {
  const auto file = SafeJoin(path, name);
  std::error_code failure;
  // The count is 0 for a refused name or a missing file. After an error it is no real count, so
  // the failure is tested first.
  const auto deleted = file ? fs::remove_all(*file, failure) : 0;
  if (failure) LogError("Could not delete " + file->string() + ": " + failure.message());
  return !failure && deleted > 0;
}

std::vector<std::string> Folder::List(const std::string& subfolder, std::string_view ending) const {
  // An empty subfolder stands for the whole folder; SafeJoin would refuse it.
  const auto start = subfolder.empty() ? path : SafeJoin(path, subfolder);
  if (!start) return {};

  std::vector<std::string> names;
  std::error_code missing;
  for (const auto& entry : fs::recursive_directory_iterator(*start, missing)) {
    // Names start at the source's folder, not at the subfolder, so they can be handed to Read as
    // they are.
    const std::string name = entry.path().lexically_relative(path).generic_string();
    const bool isFile = entry.is_regular_file(missing) && !name.ends_with(unfinished);
    if (isFile && name.ends_with(ending)) names.push_back(name);
  }
  std::ranges::sort(names);
  return names;
}

std::optional<fs::path> Folder::PathOf(const std::string& name) const {
  // SafeJoin alone would also answer for a file that isn't there. A folder counts as existing,
  // which Fonts relies on for "fonts".
  return Exists(name) ? SafeJoin(path, name) : std::nullopt;
}

Files::Files(Folder data, const std::vector<Folder>& folders) : data(std::move(data)) {
  for (const Folder& folder : folders) AddContent(std::make_shared<Folder>(folder));
}

fs::path Files::PlatformDataFolder() {
  const std::unique_ptr<char, void (*)(void*)> path(SDL_GetPrefPath("", "PaperGarden"), SDL_free);
  if (path && access(path.get(), W_OK) == 0) return path.get();
  const std::string reason =
      path ? path.get() + std::string(": ") + std::strerror(errno) : SDL_GetError();
  throw std::runtime_error("The game has no place for its files. " + reason);
}

void Files::AddContent(Source source) { content.push_back(std::move(source)); }

bool Files::Exists(const std::string& name) const {
  return std::ranges::any_of(content, [&](const Source& source) { return source->Exists(name); });
}

std::optional<std::string> Files::Read(const std::string& name) const {
  for (const Source& source : content) {
    if (auto bytes = source->Read(name)) return bytes;
  }
  return std::nullopt;
}

std::vector<std::string> Files::List(const std::string& subfolder, std::string_view ending) const {
  std::set<std::string> names;
  for (const Source& source : content) {
    // The set sorts the names and keeps one of each, however many sources have it.
    for (std::string& name : source->List(subfolder, ending)) names.insert(std::move(name));
  }
  return {names.begin(), names.end()};
}

// Unlike Read, this passes over a source that has the name but no path for it, and asks the next
// one.
std::optional<fs::path> Files::PathOf(const std::string& name) const {
  for (const Source& source : content) {
    if (auto path = source->PathOf(name)) return path;
  }
  return std::nullopt;
}
