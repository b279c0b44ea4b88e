/*
 * Sends single requests to web servers and reports each outcome through callbacks. The static
 * methods build a WebRequest, create an object for it in the world and start Run there. Run waits
 * for the end, calls either the success or the error callback, and destroys the object. Whether an
 * HTTP error counts as failure depends on the entry point, which passes that choice to Run as a
 * flag.
 */
#include "net/downloads/SimpleRequestMaker.h"

#include "engine/SceneObject.h"
#include "engine/Scenes.h"
#include "framework/Manager.h"
#include "framework/PlayerId.h"
#include "framework/VersionDependend.h"
#include "net/ConnectionInfoManager.h"

DESCRIBE(SimpleRequestMaker)

// Beside the scenes: whoever waits for an answer gets it, also when his scene has gone.
static SimpleRequestMaker& Make(const std::string& name) {
  return SceneObject::Create(name, &App::State<Scenes>().World()).Add<SimpleRequestMaker>();
}

WebForm FormFactory::CreateBasicForm() {
  WebForm form;
  form.AddField("playerId", PlayerId::GetId());
  form.AddField("platform", GetPlatform());
  form.AddField("gamename", Manager::Get<ConnectionInfoManager>()->gameName);
  form.AddField("package_id", VersionDependend::applicationBundleIdentifier());
  return form;
}

void SimpleRequestMaker::MakeRequest(const std::string& mainUrl, const std::string& requestUrl,
    const Parameters&, OnSuccess onSuccess, OnError onError, bool forceNoForm) {
  const std::string url = mainUrl + requestUrl;
  auto request = std::make_shared<WebRequest>(
      forceNoForm ? WebRequest::Get(url) : WebRequest::Post(url, FormFactory::CreateBasicForm()));
  Make("Request:" + requestUrl)
      .Run(std::move(request), true, std::move(onSuccess), std::move(onError));
}

void SimpleRequestMaker::MakePost(const std::string& mainUrl, const std::string& requestUrl,
    const Parameters& parameters, const std::string& fileData, OnSuccess onSuccess,
    OnError onError) {
  // The basic fields come first, then the parameters in their order, then the data.
  WebForm form = FormFactory::CreateBasicForm();
  for (const auto& [name, value] : parameters) form.AddField(name, value);
  form.AddField("data", fileData);
  MakePost(mainUrl + requestUrl, form, std::move(onSuccess), std::move(onError));
}

void SimpleRequestMaker::MakePost(
    const std::string& url, const WebForm& form, OnSuccess onSuccess, OnError onError) {
  Make("Post:" + url)
      .Run(std::make_shared<WebRequest>(WebRequest::Post(url, form)), false, std::move(onSuccess),
          std::move(onError));
}

// Both callbacks lead to onEnd, and Run calls just one of them. Here onEnd must not be empty,
// because Run's test for empty callbacks sees only the lambdas around it.
void SimpleRequestMaker::MakePost(
    const std::string& url, const WebForm& form, std::function<void()> onEnd) {
  MakePost(
      url, form, [onEnd](const WebRequest&) { onEnd(); }, [onEnd](const std::string&) { onEnd(); });
}

Routine SimpleRequestMaker::Run(
    std::shared_ptr<WebRequest> request, bool refusesErrors, OnSuccess onSuccess, OnError onError) {
  co_await request->SendWebRequest();
  // An answer of 404 sets an error but keeps its code, so it is no network error: MakeRequest
  // reports it to onError, MakePost to onSuccess.
  const bool hasFailed = refusesErrors ? !request->error().empty() : request->isNetworkError();
  Guarded(*this, [&] {
    // The request lives only as long as this routine, so a callback must copy what it needs later.
    if (hasFailed && onError) onError(request->error());
    if (!hasFailed && onSuccess) onSuccess(*request);
  });
  // Comes last, since the callbacks run on behalf of this object.
  Owner().Destroy();
}

std::string SimpleRequestMaker::ParametersToString(const Parameters& parameters) {
  std::string text;
  // The separator goes in only once there is text, so no parameters give an empty text.
  for (const auto& [name, value] : parameters) {
    text += (text.empty() ? "" : "&") + name + "=" + value;
  }
  return text;
}
