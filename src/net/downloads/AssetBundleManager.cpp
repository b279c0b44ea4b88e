/*
 * Hands out bundles by name from memory, from the packaged files when local bundles are switched
 * on, or else from the content host. A newly opened bundle passes through Keep, which remembers it
 * and adds it to the game's content, before the caller hears of it. Find answers from that
 * content, so assets can be looked up as soon as GetAssetBundle has called back with their bundle.
 */
#include "net/downloads/AssetBundleManager.h"

#include "engine/App.h"
#include "engine/Log.h"
#include "engine/Scenes.h"
#include "library/StringExtensions.h"
#include "net/ConnectionInfoManager.h"
#include "net/NetworkManager.h"
#include "net/ResourcesManager.h"
#include "net/ServerURL.h"
#include "net/downloads/WebRequest.h"

DESCRIBE(AssetBundleManager)

AssetBundleManager& AssetBundleManager::instance() {
  if (const Ref present = FindInWorld<AssetBundleManager>()) return *present;
  SceneObject& world = App::State<Scenes>().World();  // beside the scenes, which come and go
  return SceneObject::Create("AssetBundleManager", &world).Add<AssetBundleManager>();
}

std::string AssetBundleManager::mainUrl() {
  // A host of one's own wins whenever it is set, even to an empty text: the optional is tested,
  // not what it holds.
  if (const auto& own = App::State<OwnContentHost>().url) return *own;
  return ServerURL::Get().GetContentHost(Manager::Get<ConnectionInfoManager>()->gameInitType);
}

void AssetBundleManager::GetAssetBundle(const std::string& name, const std::string& pathUrl,
    uint32_t version, Callback<AssetBundle> onResult) {
  if (const auto known = assetBundles.find(name); known != assetBundles.end()) {
    return onResult(AssetBundle(known->second));
  }
  if (Manager::Get<ResourcesManager>()->useLocalBundles) return DownloadAssetBundle(name, onResult);

  const std::string url = mainUrl() + "/" + pathUrl + "/" + name;
  Log("[RESOURCES] " + url);
  DownloadCO(name, url, version, std::move(onResult));
}

void AssetBundleManager::DownloadAssetBundle(
    const std::string& name, const Callback<AssetBundle>& onResult) {
  const auto file = App::Current().files.PathOf("Bundles/" + name);
  const AssetBundle bundle = file ? Bundle::Open(*file) : nullptr;
  Keep(name, bundle);
  onResult(bundle);
}

// The sign covers the game until the game's own server says something, so it is asked.
static void ShowLostLine() {
  NetworkManager* network = Manager::Get<NetworkManager>();
  if (!network) return;
  network->ShowWifiIndicator();
  network->PingServer({}, false);
}

// Takes its texts by value, because it runs on over later frames, when the caller's strings may be
// gone.
Routine AssetBundleManager::DownloadCO(
    std::string name, std::string url, uint32_t version, Callback<AssetBundle> onResult) {
  const Ref<ResourcesManager> resources = Manager::Get<ResourcesManager>();
  WebRequestAssetBundle request = WebRequestAssetBundle::GetAssetBundle(url, version);
  request.SendWebRequest();
  // Polls instead of awaiting the send, so that progress can be shown frame by frame. A bundle
  // that is readable on the device is done at once and skips the loop.
  while (!request.isDone()) {
    resources->ShowDownloadProgress(request.downloadProgress());
    co_await NextFrame();
  }
  resources->ShowDownloadProgress(1);

  if (!request.error().empty()) {
    LogError(request.error() + " " + name);
    ShowLostLine();
    onResult(nullptr);
    co_return;
  }
  const AssetBundle bundle = request.assetBundle();
  Keep(name, bundle);
  onResult(bundle);
}

// Null is not remembered, so a bundle that failed is tried again at the next request. Two
// downloads of one name can overlap: emplace then refuses the second, which keeps its content from
// being added twice, though its caller still gets the bundle.
void AssetBundleManager::Keep(const std::string& name, const AssetBundle& bundle) {
  if (bundle && assetBundles.emplace(name, bundle).second) {
    App::Current().files.AddContent(bundle);
  }
}

bool AssetBundleManager::IsAssetBundleDownloaded(const std::string& bundle) const {
  return assetBundles.contains(bundle);
}

Asset* AssetBundleManager::Find(
    const std::string& bundle, const std::string& name, const Type& type) const {
  // Bundle "Backgrounds" with name "orchard" becomes "backgrounds/orchard": the bundle's name is
  // lowered, the asset's goes on as written.
  const std::string folder = StringExtensions::ToLower(bundle);
  const std::string asset = folder + "/" + name;
  Content& content = App::State<Content>();
  const bool isThere = IsAssetBundleDownloaded(folder) && content.Has(asset, type);
  return isThere ? &content.Get(asset, type) : nullptr;
}
