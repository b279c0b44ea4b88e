/*
 * Fetches levels and pictures, from the device when they were saved before and otherwise from the
 * content host. Both public downloads build an address and a local path, and GetResource picks the
 * source and hands over raw bytes. The set of saved paths is shared by all calls and mirrored in
 * the list file, which is read at the start and rewritten at each change. Content is checked only
 * after the bytes are handed over, and a file that fails the check is struck off the list again.
 */
#include "net/downloads/CDNDownloader.h"

#include <fmt/format.h>

#include "engine/App.h"
#include "engine/Content.h"
#include "engine/Log.h"
#include "engine/Picture.h"
#include "net/downloads/AssetBundleManager.h"
#include "net/downloads/SimpleRequestMaker.h"
#include "rules/Json.h"

namespace {

constexpr const char* listOfPaths = "paths.txt";
constexpr std::string_view byteOrderMark = "\xEF\xBB\xBF";

// Drops the three bytes of the mark if the text starts with them, so five bytes of mark and "[]"
// become "[]"; other texts come back whole.
std::string WithoutMark(const std::string& text) {
  return text.substr(text.starts_with(byteOrderMark) ? byteOrderMark.size() : 0);
}

// The parsed value is thrown away, as only the exception matters here.
bool IsJson(const std::string& text) {
  try {
    rules::ParseJson(text, rules::DoubleKeys::LastWins);
    return true;
  } catch (const std::runtime_error&) {
    return false;
  }
}

const Folder& Device() { return App::Current().files.data; }

void OnError(const std::string& what, const std::string& error) {
  LogError(fmt::format("[RESOURCES] Error downloading: {}, error: {}", what, error));
}

}  // namespace

CDNDownloader& CDNDownloader::Get() { return App::State<CDNDownloader>(); }

// ---- What is on the device

void CDNDownloader::InitLoadResourcesPaths() {
  const auto text = Device().Read(listOfPaths);
  if (!text) return;
  std::vector<std::string> paths;
  try {
    // Reads into a local list first, so a damaged file leaves the set untouched.
    FromJson(WithoutMark(*text), listOfPaths, paths);
  } catch (const std::exception& damaged) {
    return LogWarning(damaged.what());  // everything is fetched again
  }
  Get().downloadedResources = {paths.begin(), paths.end()};
  Log(fmt::format("[RESOURCES] Found and loaded {} paths to saved local resources", paths.size()));
}

void CDNDownloader::SaveResorucePath(const std::string& path) {
  downloadedResources.insert(path);
  SavePaths();
  Log("[RESOURCES] Saved resources to local file");
}

// Writes only when the path was listed, so GetResource can call this for unknown paths without
// touching the disk.
void CDNDownloader::RemoveResorucePath(const std::string& path) {
  if (downloadedResources.erase(path) > 0) SavePaths();
}

// Strikes the path off the list but leaves the file where it is; the next download writes over it.
void CDNDownloader::Forget(const std::string& path, const std::string& reason) {
  OnError(path, reason);
  RemoveResorucePath(path);
}

void CDNDownloader::SavePaths() const {
  const std::vector<std::string> paths(downloadedResources.begin(), downloadedResources.end());
  Device().WriteWhole(listOfPaths, std::string(byteOrderMark) + ToJson(paths));
}

// ---- One file

void CDNDownloader::GetResource(
    const std::string& url, const std::string& filePath, OnResourceDownloaded onDownloaded) {
  // Comes first, so that a path which SafeJoin turns down is neither read, fetched nor written.
  if (!SafeJoin(Device().path, filePath)) return onDownloaded(nullptr);
  if (AssetBundleManager::mainUrl().empty()) {  // what the game came with is all that there is
    const auto packaged = App::Current().files.Read("Bundles/" + filePath);
    return onDownloaded(packaged ? &*packaged : nullptr);
  }

  // Needs both the entry in the list and a readable file. If the file has gone, the stale entry is
  // removed below and the resource is fetched anew.
  const auto kept = downloadedResources.contains(filePath) ? Device().Read(filePath) : std::nullopt;
  if (kept) {
    Log("[RESOURCES] CDN: Loaded resource from local path " + filePath);
    // The callback gets a pointer to a local, so it must copy what it wants to keep after it
    // returns.
    return onDownloaded(&*kept);
  }
  RemoveResorucePath(filePath);
  DownloadResource(url, filePath, std::move(onDownloaded));
}

void CDNDownloader::DownloadResource(
    const std::string& url, const std::string& filePath, OnResourceDownloaded onDownloaded) {
  // The file is written before its path is listed, so a failed write adds no entry. The callback
  // comes last: it may call Forget, which has to find the entry already there. It gets the bytes
  // even when they could not be saved.
  const auto keep = [this, filePath, onDownloaded](const WebRequest& request) {
    if (Device().WriteWhole(filePath, request.bytes())) SaveResorucePath(filePath);
    Log("[RESOURCES] Downloaded level from CDN. Saved to: " + filePath);
    onDownloaded(&request.bytes());
  };
  const auto fail = [url, onDownloaded](const std::string& error) {
    OnError(url, error);
    onDownloaded(nullptr);
  };
  // Makes it a plain GET; otherwise MakeRequest would post the basic form.
  constexpr bool forceNoForm = true;
  SimpleRequestMaker::MakeRequest(url, "", {}, keep, fail, forceNoForm);
}

// ---- Levels and pictures

void CDNDownloader::DownloadLevel(const std::string& fileName, const std::string& pathServer,
    const std::string& pathLocal, OnLevelDownloaded onLevelDownloaded) {
  const std::string url =
      fmt::format("{}/{}/{}.txt", AssetBundleManager::mainUrl(), pathServer, fileName);
  // File "level7" with server path "levels/3" and local path "levels" is fetched from
  // "levels/3/level7.txt" and kept as "levels/level7.txt".
  const std::string path = fmt::format("{}/{}.txt", pathLocal, fileName);
  Get().GetResource(url, path, [path, onLevelDownloaded](const std::string* bytes) {
    const std::string text = bytes ? WithoutMark(*bytes) : "";
    const bool isWhole = IsJson(text);
    // Only bytes that did arrive are forgotten here; a failed download has already been logged and
    // was never listed.
    if (bytes && !isWhole) Get().Forget(path, "it is torn");
    onLevelDownloaded(isWhole ? text : "");
  });
}

void CDNDownloader::DownloadSprite(const std::string& name, const std::string& path,
    uint32_t version, OnSpriteDownloaded onSpriteDownloaded) {
  // The path brings its own slash: "pics/", version 3 and "hat" give "pics/3/hat.png", which
  // serves both as the end of the address and as the place on the device.
  const std::string file = fmt::format("{}{}/{}.png", path, version, name);
  Get().GetResource(
      AssetBundleManager::mainUrl() + "/" + file, file, [=](const std::string* bytes) {
        if (!bytes) {
          return LogError(
              fmt::format("[RESOURCES] Aboarding sprite {} download, data is null!", name));
        }
        auto picture = Picture::FromBytes(*bytes, file);
        // Without this, the same unreadable bytes would be taken from the device at every later
        // request.
        if (!picture) return Get().Forget(file, "it is no picture");
        onSpriteDownloaded(std::move(picture));
        Log(fmt::format("[RESOURCES] Downloaded Sprite from CDN: {} version: {}", name, version));
      });
}
