#pragma once

#include <functional>
#include <string>

#include "net/downloads/WebRequest.h"

// The form that every post to the game's web server carries: who plays, and which game.
class FormFactory {
 public:
  static WebForm CreateBasicForm();
  static std::string GetPlatform() { return "android"; }
};

// Makes one request and calls back once, on an object of its own that goes with it:
//
//   SimpleRequestMaker::MakeRequest(server->homeURL(), "ping", {}, OnAnswer, OnError);
class SimpleRequestMaker : public Component {
  COMPONENT(SimpleRequestMaker, Component)

 public:
  using OnSuccess = std::function<void(const WebRequest&)>;
  using OnError = std::function<void(const std::string& error)>;
  using Parameters = std::vector<std::pair<std::string, std::string>>;

  // Posts the basic form, or gets the page when `forceNoForm` says so. A server that answers with
  // an error has failed. The parameters are not sent.
  static void MakeRequest(const std::string& mainUrl, const std::string& requestUrl,
      const Parameters& parameters, OnSuccess onSuccess, OnError onError, bool forceNoForm = false);

  // Posts the basic form with the parameters, and `fileData` as "data". Whatever a server answers
  // is a success: look at its responseCode().
  static void MakePost(const std::string& mainUrl, const std::string& requestUrl,
      const Parameters& parameters, const std::string& fileData, OnSuccess onSuccess,
      OnError onError);
  static void MakePost(
      const std::string& url, const WebForm& form, OnSuccess onSuccess, OnError onError);
  // Calls back when it has ended, whatever came of it.
  static void MakePost(const std::string& url, const WebForm& form, std::function<void()> onEnd);

  static std::string ParametersToString(const Parameters& parameters);  // "a=1&b=2", unescaped

 private:
  Routine Run(std::shared_ptr<WebRequest> request, bool refusesErrors, OnSuccess onSuccess,
      OnError onError);
};
