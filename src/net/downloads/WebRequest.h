#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/Routine.h"
#include "net/downloads/Transfers.h"

class Bundle;

// The fields of a form, in their order.
class WebForm {
 public:
  void AddField(std::string name, std::string value);
  std::string Encoded() const;  // as a browser sends it

 private:
  std::vector<std::pair<std::string, std::string>> fields;
};

// One request to a web server. It is sent in the background, and ends when nobody holds it:
//
//   WebRequest request = WebRequest::Get(url);
//   co_await request.SendWebRequest();
//   if (request.error().empty()) Show(request.bytes());
class WebRequest {
 public:
  static WebRequest Get(const std::string& url);
  static WebRequest Post(const std::string& url, const WebForm& form);
  static WebRequest PostJson(const std::string& url, const std::string& json);

  WebRequest(WebRequest&&) = default;
  ~WebRequest() { Abort(); }

  Wait SendWebRequest();
  void Abort();

  const std::string& url() const { return transfer->url; }
  const std::string& method() const { return transfer->method; }
  bool isDone() const { return transfer->isDone; }
  float downloadProgress() const { return transfer->progress; }  // 0 to 1

  // ---- Once it is done
  const std::string& error() const { return transfer->error; }  // empty when all went well
  long responseCode() const { return transfer->responseCode; }  // 0 when no server answered
  bool isNetworkError() const { return !error().empty() && responseCode() == 0; }
  bool isHttpError() const { return responseCode() >= 400; }
  const std::string& bytes() const { return transfer->body; }

 protected:
  explicit WebRequest(const std::string& url);

  std::shared_ptr<Transfers::Transfer> transfer;  // null once it was moved away
};

// A bundle from the content host. What has arrived is kept on the device by address and version,
// and taken from there the next time.
class WebRequestAssetBundle : public WebRequest {
 public:
  static WebRequestAssetBundle GetAssetBundle(const std::string& url, uint32_t version);

  Wait SendWebRequest();
  std::shared_ptr<const Bundle> assetBundle();  // once it is done; null when it is unreadable

 private:
  using WebRequest::WebRequest;

  std::string file;  // where it is kept
  std::shared_ptr<const Bundle> bundle;
};
