/*
 * Packs many files into one and reads them from there in place. A bundle is a fixed first line, a
 * line of JSON with names and sizes, and then the bytes of the files without gaps. The constructor
 * adds the sizes up to a table of places, and Read fetches a place through the descriptor that
 * stays open. Open and Read log a failure and return nothing, while the functions below them
 * throw.
 */
#include "engine/Bundle.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <stdexcept>

#include "engine/Content.h"
#include "engine/Log.h"

namespace {

constexpr std::string_view firstLine = "Paper Garden bundle 1\n";

// The second line of a bundle: its files in the order in which their bytes follow.
struct PackedFile {
  RECORD(PackedFile)

  std::string name;
  int64_t size = 0;
};
DESCRIBE_RECORD(PackedFile, name, size)

}  // namespace

std::shared_ptr<const Bundle> Bundle::Open(const std::filesystem::path& file) {
  try {
    // The constructor is private, so make_shared could not call it.
    return std::shared_ptr<const Bundle>(new Bundle(file));
  } catch (const std::exception& problem) {
    LogError(problem.what());
    return nullptr;
  }
}

Bundle::Bundle(const std::filesystem::path& path)
    : path(path), file(open(path.c_str(), O_RDONLY | O_CLOEXEC)) {
  try {
    struct stat status {};
    if (file < 0 || fstat(file, &status) != 0) throw std::runtime_error("it can't be opened");

    const std::string beginning = ReadBeginning(status.st_size);
    std::vector<PackedFile> list;
    FromJson(beginning.substr(firstLine.size()), "its list", list);

    int64_t start = static_cast<int64_t>(beginning.size());
    for (const PackedFile& packed : list) {
      // Compared with what is left, so that a huge size can't overflow a sum. In a file of 1000
      // bytes with `start` at 900, a size of 150 is more than the 100 left and is refused.
      if (packed.size < 0 || packed.size > status.st_size - start) {
        throw std::runtime_error("it ends within " + packed.name);
      }
      files[packed.name] = {start, packed.size};
      start += packed.size;
    }
  } catch (const std::exception& problem) {
    // The destructor doesn't run when the constructor throws, so the descriptor has to be closed
    // here.
    if (file >= 0) close(file);
    throw std::runtime_error(this->path + " is no whole bundle: " + problem.what());
  }
}

Bundle::~Bundle() { close(file); }

void Bundle::AddAll(const std::filesystem::path& folder, Files& files) {
  for (const auto& file : std::filesystem::directory_iterator(folder)) {
    if (!file.is_regular_file()) continue;
    // A file that is no bundle gives null and is passed over; the others are still added.
    if (const auto bundle = Open(file.path())) files.AddContent(bundle);
  }
}

std::string Bundle::Pack(const std::map<std::string, std::string>& files) {
  std::vector<PackedFile> list;
  std::string all;
  // One loop fills both the list and the bytes, which keeps them in the same order. The
  // constructor relies on that, as the list holds no positions.
  for (const auto& [name, bytes] : files) {
    PackedFile& packed = list.emplace_back();
    packed.name = name;
    packed.size = static_cast<int64_t>(bytes.size());
    all += bytes;
  }
  return std::string(firstLine) + ToJson(list) + "\n" + all;
}

std::string Bundle::ReadAt(Place place) const {
  std::string bytes(place.size, '\0');
  int64_t done = 0;
  while (done < place.size) {
    // pread may give fewer bytes than asked for, so it goes on from `done`. It gives 0 when the
    // file has become shorter, and without the throw the loop would never end. It doesn't move the
    // offset of the descriptor, so reads don't disturb each other.
    const ssize_t count = pread(file, bytes.data() + done, place.size - done, place.start + done);
    if (count <= 0) throw std::runtime_error(path + " can't be read");
    done += count;
  }
  return bytes;
}

// The first two lines.
std::string Bundle::ReadBeginning(int64_t fileSize) const {
  // Nothing tells how long the list is, so it tries 16384 bytes, then 65536 and so on, until the
  // newline after the list is found or the whole file has been read.
  for (int64_t length = 1 << 14;; length *= 4) {
    std::string beginning = ReadAt({0, std::min(fileSize, length)});
    // The search starts behind the first line, which ends with a newline of its own.
    const size_t end = beginning.find('\n', firstLine.size());
    if (beginning.starts_with(firstLine) && end != beginning.npos) {
      return beginning.substr(0, end + 1);
    }
    if (!beginning.starts_with(firstLine) || length >= fileSize) {
      throw std::runtime_error("it does not begin like one");
    }
  }
}

std::optional<std::string> Bundle::Read(const std::string& name) const {
  const auto found = files.find(name);
  if (found == files.end()) return std::nullopt;
  try {
    return ReadAt(found->second);
  } catch (const std::exception& problem) {
    LogError(problem.what());
    return std::nullopt;
  }
}

std::vector<std::string> Bundle::List(const std::string& subfolder, std::string_view ending) const {
  // With the slash, "sounds" doesn't match "sounds2/a.ogg". The names are returned whole, with
  // their folder.
  const std::string start = subfolder.empty() ? "" : subfolder + "/";
  std::vector<std::string> names;
  for (const auto& [name, place] : files) {
    if (name.starts_with(start) && name.ends_with(ending)) names.push_back(name);
  }
  return names;
}
