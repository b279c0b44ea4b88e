#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// A connection begins as HTTP/1.1 and is then upgraded to frames, in the protocol "bottle":
//
//   GET / HTTP/1.1                          HTTP/1.1 101 Switching Protocols
//   host: 127.0.0.1                         connection: upgrade
//   connection: upgrade                     upgrade: bottle
//   upgrade: bottle                         bottle-session: 5f0c…
//   bottle-session: 5f0c…
//   bottle-last-seq-received: 12
//
// The last two lines of the request are only there when a lost session is taken up again.

// Header names and values are kept in lower case, in the order in which they were set.
class HttpHeaders {
 public:
  void setHeader(std::string_view name, std::string_view value);
  std::optional<std::string> getHeader(std::string_view name) const;

 protected:
  bool ParseHeaders(std::string_view text);
  std::string FormatHeaders() const;  // with the empty line that ends them

 private:
  std::vector<std::pair<std::string, std::string>> headers;
};

class HttpRequest : public HttpHeaders {
 public:
  HttpRequest(std::string_view method, std::string_view url);
  static std::optional<HttpRequest> Parse(std::string_view text);
  std::string FormatString() const;

  std::string method;  // in upper case
  std::string url;
};

class HttpResponse : public HttpHeaders {
 public:
  explicit HttpResponse(std::string_view responseLine);
  static std::optional<HttpResponse> Parse(std::string_view text);
  std::string FormatString() const;

  std::string responseLine;  // "HTTP/1.1 101 Switching Protocols"
};
