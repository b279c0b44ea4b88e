/*
 * Shows a promotion icon on a canvas for a limited time and opens its page when clicked.
 * TryToShowIcon records the wish in `runningInstance`; with a definition at hand it starts at
 * once, otherwise the end of a download starts it. Update removes the icon when its time is up.
 * Removing it also drops the definition and asks the server for the next one. The holds
 * `downloads` and `clicks` let one request of each kind run at a time.
 */
#include "services/CrosspromoController.h"

#include <algorithm>
#include <charconv>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "engine/Canvas.h"
#include "engine/WebPage.h"
#include "framework/BuildKind.h"
#include "net/ServerURL.h"
#include "net/downloads/WebRequest.h"
#include "rules/Json.h"
#include "services/CrosspromoIconDragger.h"

DESCRIBE(CrosspromoController, gamename, playerId, devCrosspromoURL, prodCrosspromoURL)

// ---- What the server says

namespace {

// The pointer leads into the object's own members, so it is valid only while that object lives and
// stays unchanged.
const rules::Json* FindMember(const rules::Json& object, const std::string& key) {
  const auto found = std::ranges::find(object.members, key, &rules::Json::key);
  return found == object.members.end() ? nullptr : &*found;
}

const rules::Json& MemberOf(const rules::Json& object, const std::string& key) {
  if (const rules::Json* member = FindMember(object, key)) return *member;
  throw std::runtime_error("there is no \"" + key + "\"");
}

// The whole text must be a number: "10.5" gives 10.5, while "10s" and an empty text throw.
float SecondsOf(const std::string& text) {
  float seconds = 0;
  const auto [end, problem] = std::from_chars(text.data(), text.data() + text.size(), seconds);
  if (problem != std::errc() || end != text.data() + text.size()) {
    throw std::runtime_error("\"" + text + "\" is no duration");
  }
  return seconds;
}

// An "error" member ends the parsing even when it has no entries; what is thrown here gets logged
// by TryParseFromJSON.
void RefuseError(const rules::Json& answer) {
  const rules::Json* error = FindMember(answer, "error");
  if (!error) return;
  std::string text = "Crosspromo response error:";
  for (const rules::Json& entry : error->members) text += "\n" + entry.key + " --> " + entry.text;
  throw std::runtime_error(text);
}

}  // namespace

// Empty both when the promotion is switched off and when a runtime_error, such as one for a
// missing member, was caught and logged. The texture isn't set here: DownloadCO fetches it
// afterwards from `textureUrl`.
std::optional<CrosspromoDefinition> CrosspromoDefinition::TryParseFromJSON(
    const std::string& json) {
  try {
    const rules::Json answer = rules::ParseJson(json, rules::DoubleKeys::LastWins);
    RefuseError(answer);
    const rules::Json& result = MemberOf(answer, "result");
    const rules::Json& enabled = MemberOf(result, "enabled");
    if (enabled.kind == rules::Json::Kind::Text && enabled.text == "false") return {};

    CrosspromoDefinition definition;
    definition.textureUrl = MemberOf(result, "imageUrl").text;
    definition.clickUrl = MemberOf(result, "hrefUrl").text;
    definition.campaignId = MemberOf(result, "campaignId").text;
    definition.bannerId = MemberOf(result, "bannerId").text;
    definition.duration = SecondsOf(MemberOf(result, "duration").text);
    return definition;
  } catch (const std::runtime_error& error) {
    LogWarning("Crosspromo parse exception: " + std::string(error.what()));
    return {};
  }
}

// ---- The icon's life

void CrosspromoController::Init() {
  definition.reset();
  const ServerURL& servers = ServerURL::Get();
  // Addresses that are already set win; ServerURL fills in only the empty ones.
  if (devCrosspromoURL.empty()) devCrosspromoURL = servers.GetVeskDevServerURL();
  if (prodCrosspromoURL.empty()) prodCrosspromoURL = servers.GetVeskProductionServerURL();
}

std::string CrosspromoController::crosspromoUrl() const {
  return isDebugBuild ? devCrosspromoURL : prodCrosspromoURL;
}

void CrosspromoController::TryToShowIcon(
    Ref<Widget> pivot, const std::string& headerText, const Action& onShow, const Action& onClick) {
  if (!pivot) return LogWarning("Tried to show crosspromo on null pivot transform!");
  TryToShowIcon(*pivot->FindAbove<Canvas>(), CrosspromoIconDragger::GetPercentPosOnScreen(*pivot),
      headerText, onShow, onClick);
}

void CrosspromoController::TryToShowIcon(Canvas& canvas, Vec2 percentPosOnScreen,
    const std::string& headerText, const Action& onShow, const Action& onClick) {
  if (playerId.empty() || gamename.empty()) {
    LogWarning("Cannot show crosspromo before setting up Crosspromo Controller!");
  }
  // Must come before the assignment, or it would remove the new instance. If there was an old one,
  // this also drops `definition`, so the new one has to wait for a download.
  DisposeRunningInstance();
  runningInstance = {.canvas = canvas,
      .percentPosOnScreen = percentPosOnScreen,
      .headerText = headerText,
      .showCallback = onShow,
      .clickCallback = onClick};
  if (definition) {
    StartWithDefinition();
  } else {
    AskServerForDefinition();
  }
}

void CrosspromoController::StartWithDefinition() {
  RunningCrosspromoInstance& instance = *runningInstance;
  // The definition is kept, so the next call of TryToShowIcon can use it at once. `instance`
  // refers to nothing after the reset, hence the return.
  if (!instance.canvas) return runningInstance.reset();  // its screen was left meanwhile
  instance.definition = *definition;
  // In seconds of real time: shown at 100 with a duration of 15, the icon goes at the first Update
  // after 115.
  instance.disposeTime = App::Current().realNow + definition->duration;
  instance.icon = CrosspromoIconDragger::Create(*instance.canvas, instance.percentPosOnScreen,
      instance.headerText, *instance.definition.texture,
      Do(&CrosspromoController::OnCrosspromoClick));
  instance.started = true;
  instance.showCallback();
}

void CrosspromoController::DisposeRunningInstance() {
  // Without an instance nothing happens at all: the definition stays, and the server isn't asked.
  if (!runningInstance) return;
  // An instance that still waits for its definition has no icon yet.
  if (runningInstance->icon) runningInstance->icon->Destroy();
  runningInstance.reset();
  definition.reset();
  AskServerForDefinition();
}

void CrosspromoController::Update() {
  if (instanceWaitingToBeDisposed() && App::Current().realNow > runningInstance->disposeTime) {
    DisposeRunningInstance();
  }
}

void CrosspromoController::OnCrosspromoClick() {
  if (!instanceWaitingToBeDisposed()) return;
  // Copied, because DisposeRunningInstance destroys the instance that holds both.
  const std::string url = runningInstance->definition.clickUrl;
  const Action clickCallback = runningInstance->clickCallback;
  if (clicks.IsFree()) ClickCO();
  DisposeRunningInstance();
  // Called after the old instance is gone, so a callback that shows another icon doesn't have it
  // removed again here.
  clickCallback();

  const bool hasScheme = url.find("http://") != url.npos || url.find("https://") != url.npos;
  OpenWebPage(hasScheme ? url : "http://" + url);
}

// ---- The server

void CrosspromoController::AskServerForDefinition() {
  // A second wish isn't queued: the download already running starts whichever instance is waiting
  // when it ends.
  if (downloads.IsFree()) DownloadCO();
}

void CrosspromoController::OnDefinitionDownloaded(const CrosspromoDefinition& downloaded) {
  // Kept even if nobody is waiting, so that the next TryToShowIcon can start without a download.
  definition = downloaded;
  if (instanceWaitingToBeStarted()) StartWithDefinition();
}

std::string CrosspromoController::RequestText(const std::string& method) const {
  // The json library turns a list of pairs that each begin with a string into an object, so
  // "params" becomes an object too; ordered_json keeps the members in this order.
  const nlohmann::ordered_json request = {{"method", method}, {"id", "foo"},
      {"params", {{"app", gamename}, {"platform", "android"}, {"playerId", playerId}}}};
  Log("Crosspromo request: " + request.dump());
  return request.dump();
}

Routine CrosspromoController::DownloadCO() {
  // Each early co_return below releases the hold as well, so a failed download doesn't block the
  // next one.
  Hold running = downloads.Take();
  WebRequest request = WebRequest::PostJson(crosspromoUrl(), RequestText("view"));
  co_await request.SendWebRequest();
  if (!request.error().empty()) {
    LogWarning("Crosspromo: downloading definition WWW Error: " + request.error());
    co_return;
  }
  if (request.bytes().empty()) {
    Log("Crosspromo: server sent empty response!");
    co_return;
  }
  Log("Crosspromo response: " + request.bytes());
  auto downloaded = CrosspromoDefinition::TryParseFromJSON(request.bytes());
  // Nothing to show: an instance that waits goes on waiting, and `definition` stays as it was.
  if (!downloaded) co_return;

  WebRequest picture = WebRequest::Get(downloaded->textureUrl);
  co_await picture.SendWebRequest();
  // A failed picture is only logged here; the check of IsValid below decides whether the
  // definition is used.
  if (picture.error().empty()) {
    downloaded->texture = Picture::FromBytes(picture.bytes(), downloaded->textureUrl);
  } else {
    LogWarning("Crosspromo: downloading texture WWW Error: " + picture.error());
  }
  running.reset();  // whoever is told may ask for the next one
  if (downloaded->IsValid()) {
    OnDefinitionDownloaded(*downloaded);
  } else {
    LogWarning("Crosspromo: non-valid texture downloaded!");
  }
}

Routine CrosspromoController::ClickCO() {
  // Held until the answer has come; OnCrosspromoClick sends no further report meanwhile, but still
  // opens the page. What the server answers isn't read.
  const Hold running = clicks.Take();
  WebRequest request = WebRequest::PostJson(crosspromoUrl(), RequestText("click"));
  co_await request.SendWebRequest();
}
