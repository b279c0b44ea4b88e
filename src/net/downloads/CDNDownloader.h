#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <set>
#include <string>

class Picture;

// Single files of the content host: levels and pictures. What was fetched once is kept on the
// device, below the game's data folder, and listed there in paths.txt. A path carries the version
// of what it holds, so a new version is a new path.
class CDNDownloader {
 public:
  using OnLevelDownloaded = std::function<void(const std::string& text)>;
  using OnSpriteDownloaded = std::function<void(std::unique_ptr<Picture> picture)>;

  static void InitLoadResourcesPaths();  // once, at the start

  // Calls back once, with an empty text when the level can't be had.
  static void DownloadLevel(const std::string& fileName, const std::string& pathServer,
      const std::string& pathLocal, OnLevelDownloaded onLevelDownloaded);

  // The picture "path + version/name.png". Calls nobody when it can't be had.
  static void DownloadSprite(const std::string& name, const std::string& path, uint32_t version,
      OnSpriteDownloaded onSpriteDownloaded);

 private:
  using OnResourceDownloaded = std::function<void(const std::string* bytes)>;  // null: failed

  static CDNDownloader& Get();
  void GetResource(
      const std::string& url, const std::string& filePath, OnResourceDownloaded onDownloaded);
  void DownloadResource(
      const std::string& url, const std::string& filePath, OnResourceDownloaded onDownloaded);
  void SaveResorucePath(const std::string& path);
  void RemoveResorucePath(const std::string& path);
  void Forget(const std::string& path, const std::string& reason);  // the next time it is fetched
  void SavePaths() const;

  std::set<std::string> downloadedResources;  // their paths
};
