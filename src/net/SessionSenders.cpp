/*
 * Sends what belongs to the player's session: login, version check, model and texts, name,
 * accounts and saved state. Login describes the device and goes out through SendRequestDirectly,
 * while the other requests go through Ask with a reply for the answer. Notifications carry no
 * reply. The methods pass on the bool of the sending call, and SafeModel, for one, takes false as
 * a sign to use its packaged documents.
 */
#include <sys/utsname.h>
#include <unistd.h>

#include <fstream>
#include <sstream>
#include <thread>

#include "engine/App.h"
#include "engine/Log.h"
#include "engine/Preferences.h"
#include "engine/Random.h"
#include "engine/Renderer.h"
#include "engine/Screen.h"
#include "framework/PlayerId.h"
#include "framework/RuntimePlayerSettings.h"
#include "net/NetworkManager.h"
#include "protocol/Messages.h"

namespace {

// This device's own name, as it has none that a program may read everywhere.
std::string DeviceId() {
  // Made once and then kept in the preferences, so the id stays the same for as long as they do.
  // It has 32 digits of 4 bits each, 128 random bits in all.
  constexpr const char* key = "device id";
  Preferences& preferences = App::Current().preferences();
  std::string id = preferences.GetString(key);
  if (!id.empty()) return id;
  for (int i = 0; i < 32; ++i) id += "0123456789abcdef"[App::State<Random>().Below(16)];
  preferences.SetString(key, id);
  return id;
}

// 64 bits wide, so sizes are divided in full and only the result is narrowed to int.
constexpr int64_t megabyte = 1 << 20;

// A number that the system keeps in a file; 0 where it doesn't tell.
int64_t SystemNumber(const char* file) {
  // A file that can't be opened leaves the number untouched, so this 0 is what the caller gets.
  int64_t number = 0;
  std::ifstream(file) >> number;
  return number;
}

void Describe(messages::LoginRequest::Device& device, const utsname& system) {
  const Screen& screen = App::State<Screen>();
  device.set_devicemodel(system.machine);
  device.set_graphicsmemorysize(
      static_cast<int>(SystemNumber("/sys/class/drm/card0/device/mem_info_vram_total") / megabyte));
  // A run without a renderer reports 0.
  device.set_graphicsshaderlevel(screen.renderer ? screen.renderer->GpuVersion() : 0);
  // The library may return 0 here when it can't tell the number.
  device.set_processorcount(static_cast<int>(std::thread::hardware_concurrency()));
  // The system gives kHz and the message gets MHz: 3600000 becomes 3600.
  device.set_processorfrequency(static_cast<int>(
      SystemNumber("/sys/devices/system/cpu/cpu0/cpufreq/cpuinfo_max_freq") / 1000));
  // The cast comes before the multiplication, as the product may not fit into 32 bits: 4194304
  // pages of 4096 bytes are 17179869184 bytes, reported as 16384.
  device.set_systemmemorysize(static_cast<int>(
      static_cast<int64_t>(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGESIZE) / megabyte));
  device.set_screenwidth(static_cast<int>(screen.size.x));
  device.set_screenheight(static_cast<int>(screen.size.y));
  device.set_deviceuniqueidentifier(DeviceId());
}

// "1.10.3" becomes 1, 10, 3, and an empty text no parts at all. std::stoi throws a logic_error for
// a part that doesn't begin with a number or is too large; CompareVersions catches it. Letters
// after the digits are ignored, so "3b" counts as 3.
std::vector<int> VersionParts(const std::string& version) {
  std::vector<int> parts;
  std::istringstream text(version);
  for (std::string part; std::getline(text, part, '.');) parts.push_back(std::stoi(part));
  return parts;
}

}  // namespace

void NetworkManager::Login() {
  const Preferences& stored = App::Current().preferences();
  // Zeroed first, so that the texts are empty if uname fails.
  utsname system{};
  uname(&system);

  messages::LoginRequest request;
  request.set_id(stored.GetString("player auth id"));
  request.set_name(stored.GetString("player name"));
  request.set_appversionid(RuntimePlayerSettings::AppVersion());
  request.set_os("android");
  request.set_ostype(std::string(system.sysname) + " " + system.release);
  Describe(*request.mutable_device(), system);

  // From here on the player counts as logged out, and StatsManager, for one, sends no reports
  // until isLogged is true again.
  isLogged = false;
  // Queued requests that aren't marked to be asked again are dropped before the new login, and the
  // others stay. The login itself isn't marked, so a later Login won't keep an old one that is
  // still queued.
  std::erase_if(queuedRequests, [](const auto& asked) { return !asked.second.isAskedAgain; });
  SendRequestDirectly({.message = std::make_shared<messages::LoginRequest>(request),
      .then = Typed<messages::LoginResponse>(Do(&NetworkManager::OnLogin)),
      .isAskedAgain = false});
}

bool NetworkManager::CheckIfUpdateIsNeeded(Reply<messages::CheckVersionResponse> then) {
  // Set as soon as the version is asked for, whether or not the request is taken.
  isInit = true;
  return Ask(messages::CheckVersionRequest(), std::move(then));
}

bool NetworkManager::InitPlayerData(Reply<messages::InitResponse> then) {
  return Ask(messages::InitRequest(), std::move(then));
}

// Turns the protocol's message into plain documents before calling then. Fields are found by name
// through reflection, so a new entry in modelDocumentNames also needs a string field of that name
// in ModelResponse; otherwise the lookup yields null. The callback must have an owner, since the
// reply is bound to the same one.
bool NetworkManager::GetModel(Callback<const rules::ModelDocuments&> then) {
  const auto unpack = [then](const messages::ModelResponse& answer) {
    rules::ModelDocuments documents;
    for (size_t i = 0; i < documents.size(); ++i) {  // fields and documents have the same names
      const auto* field = answer.GetDescriptor()->FindFieldByName(rules::modelDocumentNames[i]);
      documents[i] = answer.GetReflection()->GetString(answer, field);
    }
    then(documents);
  };
  return Ask(messages::ModelRequest(), Reply<messages::ModelResponse>(*then.Owner(), unpack));
}

bool NetworkManager::GetTranslations(
    const std::string& language, Callback<const std::string&> then) {
  messages::TranslationRequest request;
  request.set_language(language);
  // The callback is captured by copy, because the answer comes after this method has returned.
  const auto unpack = [then](const messages::TranslationResponse& answer) {
    then(answer.translation());
  };
  return Ask(request, Reply<messages::TranslationResponse>(*then.Owner(), unpack));
}

// Gives 1 if a is newer, -1 if b is, and 0 if neither. Parts are compared as numbers from the
// left, so "1.10" is newer than "1.9", where a comparison of texts would say the opposite. Only
// the parts that both have count: "1.2" and "1.2.5" give 0. A version that can't be read also
// gives 0, with a warning.
int NetworkManager::CompareVersions(const std::string& a, const std::string& b) {
  try {
    const std::vector<int> first = VersionParts(a), second = VersionParts(b);
    for (size_t i = 0; i < std::min(first.size(), second.size()); ++i) {
      if (first[i] != second[i]) return first[i] > second[i] ? 1 : -1;
    }
  } catch (const std::logic_error&) {
    LogWarning("\"" + a + "\" and \"" + b + "\" can't be compared as versions");
  }
  return 0;
}

bool NetworkManager::SendPlayerNameNotification() {
  messages::SetNameNotification notification;
  // The name is read from PlayerId now, so a new one has to be stored there before this call.
  notification.set_name(PlayerId::GetName());
  return SendNotification(notification);
}

// It can't wait for a line: the game starts anew at once.
bool NetworkManager::StartNewGamePlus() {
  // Without a line nothing is handed to SendNotification, and the caller gets false.
  return HasLine() && SendNotification(messages::StartNewGamePlus());
}

// ---- Accounts

bool NetworkManager::FacebookLogin(const std::string& id, Reply<messages::FacebookResponse> then) {
  messages::ConnectWithFacebookRequest request;
  request.set_facebookuserid(id);
  return Ask(request, std::move(then));
}

// Answered with the same type of message as FacebookLogin, so one handler can serve both.
bool NetworkManager::FacebookLogout(const std::string& id, Reply<messages::FacebookResponse> then) {
  messages::DisconnectFromFacebookRequest request;
  request.set_facebookuserid(id);
  return Ask(request, std::move(then));
}

bool NetworkManager::FacebookClaimRewardRequest(Reply<messages::PlayerMessage> then) {
  Log("[NETWORK_SENDING] send request");
  return Ask(messages::FbGetRewardRequest(), std::move(then));
}

bool NetworkManager::FacebookFriendsInvitations(const std::vector<std::string>& ids) {
  messages::FbRewardFriendsNotification notification;
  // The list is sent as it is, even when empty.
  notification.mutable_id()->Assign(ids.begin(), ids.end());
  return SendNotification(notification);
}

bool NetworkManager::SendGetConnectionUsingGPGSNotification(
    const std::string& id, const std::string& authCode) {
  messages::GetConnectionUsingGpgsNotification notification;
  notification.set_id(id);
  notification.set_auth_code(authCode);
  return SendNotification(notification);
}

// All three texts have the same type, so the compiler won't notice if they are swapped. The same
// holds for ConnectUsingGameCenter.
bool NetworkManager::ConnectUsingGPGS(const std::string& authId, const std::string& id,
    const std::string& signature, Reply<messages::ConnectUsingGpgsResponse> then) {
  messages::ConnectUsingGpgsRequest request;
  request.set_authid(authId);
  request.set_id(id);
  request.set_signature(signature);
  return Ask(request, std::move(then));
}

bool NetworkManager::SendGetConnectionUsingGameCenterNotification(
    const messages::GetConnectionUsingGameCenterNotification& player) {
  // The caller fills in the whole message, unlike for GPGS above, where it is built from the
  // arguments.
  return SendNotification(player);
}

bool NetworkManager::ConnectUsingGameCenter(const std::string& authId, const std::string& id,
    const std::string& signature, Reply<messages::ConnectUsingGameCenterResponse> then) {
  messages::ConnectUsingGameCenterRequest request;
  request.set_authid(authId);
  request.set_id(id);
  request.set_signature(signature);
  return Ask(request, std::move(then));
}

bool NetworkManager::SendSaveStateNotification(const messages::SaveStateNotification& state) {
  return SendNotification(state);
}

// The loaded state only goes to the reply; nothing is applied here. Saving, in contrast, is a
// notification and brings no answer.
bool NetworkManager::LoadStateRequest(
    const std::string& id, Reply<messages::LoadStateResponse> then) {
  messages::LoadStateRequest request;
  request.set_id(id);
  return Ask(request, std::move(then));
}
