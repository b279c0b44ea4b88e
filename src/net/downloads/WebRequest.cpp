/*
 * Wraps a transfer as a request that game code can await, and builds the forms it posts. The
 * request and the transfer thread share the transfer, so either may let go of it first. Bundle
 * requests add a file on the device: a readable one answers without the network, and otherwise the
 * download is saved there before the request counts as done.
 */
#include "net/downloads/WebRequest.h"

#include <fmt/format.h>

#include "engine/App.h"
#include "engine/Bundle.h"
#include "engine/WebPage.h"

void WebForm::AddField(std::string name, std::string value) {
  fields.emplace_back(std::move(name), std::move(value));
}

std::string WebForm::Encoded() const {
  std::string form;
  for (const auto& [name, value] : fields) {
    if (!form.empty()) form += '&';
    // Escapes before joining, so that a '&' or '=' within a value isn't taken for a separator.
    form += EscapedForAddress(name, "-._") + '=' + EscapedForAddress(value, "-._");
  }
  return form;
}

WebRequest::WebRequest(const std::string& url) : transfer(std::make_shared<Transfers::Transfer>()) {
  transfer->url = EscapedForAddress(url, "-._~:/?#[]@!$&'()*+,;=%");
}

WebRequest WebRequest::Get(const std::string& url) { return WebRequest(url); }

WebRequest WebRequest::Post(const std::string& url, const WebForm& form) {
  WebRequest request(url);
  request.transfer->method = "POST";
  request.transfer->form = form.Encoded();
  return request;
}

WebRequest WebRequest::PostJson(const std::string& url, const std::string& json) {
  WebRequest request(url);
  request.transfer->method = "POST";
  request.transfer->form = json;
  request.transfer->contentType = "application/json";
  return request;
}

Wait WebRequest::SendWebRequest() {
  App::State<Transfers>().Start(transfer);
  // The wait holds the transfer itself, so it doesn't depend on this object staying in place.
  return Until([transfer = transfer] { return transfer->isDone.load(); });
}

void WebRequest::Abort() {
  // The transfer is null after a move, and the destructor calls this for moved-from requests too.
  if (transfer) transfer->isAborted = true;
}

// ---- Bundles

WebRequestAssetBundle WebRequestAssetBundle::GetAssetBundle(
    const std::string& url, uint32_t version) {
  WebRequestAssetBundle request(url);
  // The version is part of the name, so version 5 never picks up the file of version 4.
  request.file = fmt::format("bundles/{}@{}", EscapedForAddress(url, "-._ "), version);
  return request;
}

Wait WebRequestAssetBundle::SendWebRequest() {
  // The file must also open: assetBundle deletes an unreadable one, and the download below
  // replaces it.
  if (App::Current().files.data.Exists(file) && assetBundle()) {
    transfer->progress = 1;
    transfer->isDone = true;
    return NextFrame();
  }
  // Captures copies, because this runs on the transfer thread, perhaps after the request has gone.
  transfer->whenHere = [device = App::Current().files.data, file = file](
                           auto& arrived) { device.WriteWhole(file, arrived.body); };
  return WebRequest::SendWebRequest();
}

std::shared_ptr<const Bundle> WebRequestAssetBundle::assetBundle() {
  const Folder& device = App::Current().files.data;
  const auto kept = device.PathOf(file);
  if (!bundle && kept) bundle = Bundle::Open(*kept);
  // Otherwise the broken file would be tried again at each later request.
  if (!bundle) device.Delete(file);
  return bundle;
}
