#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "engine/Bundle.h"
#include "engine/Content.h"
#include "engine/Routine.h"

// For who starts the game with a content host of its own, like a test, or with none:
// App::State<OwnContentHost>().url = "".
struct OwnContentHost {
  std::optional<std::string> url;
};

// Fetches bundles from the content host, and keeps them for as long as the game runs. What a bundle
// brings is content like all other, named after it: the picture "backgrounds/orchard", the layout
// "offerpacks/Spring". docs/downloads.md tells how to make one.
class AssetBundleManager : public Component {
  COMPONENT(AssetBundleManager, Component)

 public:
  using AssetBundle = std::shared_ptr<const Bundle>;

  static AssetBundleManager& instance();  // made when first asked for
  static std::string mainUrl();  // of the content host; empty: there is none, all is packaged

  // Calls back exactly once: with null when the bundle can't be had, and within the call when it is
  // here already. The address is "mainUrl/pathUrl/name".
  void GetAssetBundle(const std::string& name, const std::string& pathUrl, uint32_t version,
      Callback<AssetBundle> onResult);

  bool IsAssetBundleDownloaded(const std::string& bundle) const;

  // Null when the bundle isn't here, or has no such thing. Capitals in its name don't count.
  template <class T>
  Ref<T> GetFileFromBundle(const std::string& bundle, const std::string& name) const {
    return static_cast<T*>(Find(bundle, name, T::type));
  }

 private:
  void DownloadAssetBundle(const std::string& name, const Callback<AssetBundle>& onResult);
  Routine DownloadCO(
      std::string name, std::string url, uint32_t version, Callback<AssetBundle> onResult);
  void Keep(const std::string& name, const AssetBundle& bundle);
  Asset* Find(const std::string& bundle, const std::string& name, const Type& type) const;

  std::map<std::string, AssetBundle> assetBundles;
};
