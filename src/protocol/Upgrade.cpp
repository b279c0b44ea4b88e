/*
 * Reads and writes the heads of HTTP requests and responses. Both Parse() functions trim the text,
 * take its first line and give the rest to ParseHeaders(); a malformed part yields nothing.
 * FormatString() goes the other way and closes with the empty line that ends a head.
 */
#include "protocol/Upgrade.h"

#include <algorithm>

namespace {

// Plain ASCII: the same on every phone, whatever its language.
std::string LowerCase(std::string_view text) {
  std::string lower(text);
  for (char& c : lower)
    if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
  return lower;
}

std::string UpperCase(std::string_view text) {
  std::string upper(text);
  for (char& c : upper)
    if (c >= 'a' && c <= 'z') c -= 'a' - 'A';
  return upper;
}

std::string_view Trim(std::string_view text) {
  constexpr std::string_view blanks = " \t\r\n\v\f";
  const size_t first = text.find_first_not_of(blanks);
  if (first == std::string_view::npos) return {};
  // For "  ab " the first index is 2 and the last 3, so the length is 3 - 2 + 1 = 2.
  return text.substr(first, text.find_last_not_of(blanks) - first + 1);
}

// The text's first line; the text goes on behind it.
std::string_view TakeLine(std::string_view& text) {
  // Without a line break find() gives npos, and the whole rest is the line.
  const size_t length = std::min(text.find('\n'), text.size());
  const std::string_view line = text.substr(0, length);
  // The break goes too, if there is one. "a\r\nb" yields "a" and leaves "b", as Trim() removes the
  // carriage return.
  text.remove_prefix(std::min(length + 1, text.size()));
  return Trim(line);
}

}  // namespace

void HttpHeaders::setHeader(std::string_view name, std::string_view value) {
  const std::string key = LowerCase(name);
  const auto known =
      std::ranges::find(headers, key, [](const auto& header) { return header.first; });
  if (known == headers.end()) {
    // Values lose their case like names, so compare them with lower-case text.
    headers.emplace_back(key, LowerCase(value));
  } else {
    // A repeated header keeps its place and takes the latest value.
    known->second = LowerCase(value);
  }
}

std::optional<std::string> HttpHeaders::getHeader(std::string_view name) const {
  for (const auto& [key, value] : headers)
    if (key == LowerCase(name)) return value;
  return std::nullopt;
}

bool HttpHeaders::ParseHeaders(std::string_view text) {
  while (!text.empty()) {
    const std::string_view line = TakeLine(text);
    if (line.empty()) continue;

    // Only the first colon divides: "Host: game:80" has the value "game:80".
    const size_t colon = line.find(':');
    if (colon == std::string_view::npos) return false;
    setHeader(Trim(line.substr(0, colon)), Trim(line.substr(colon + 1)));
  }
  return true;
}

std::string HttpHeaders::FormatHeaders() const {
  std::string text;
  for (const auto& [name, value] : headers) text += name + ": " + value + "\r\n";
  return text + "\r\n";
}

HttpRequest::HttpRequest(std::string_view method, std::string_view url)
    : method(UpperCase(method)), url(url) {}

std::optional<HttpRequest> HttpRequest::Parse(std::string_view text) {
  text = Trim(text);
  const std::string_view line = TakeLine(text);
  // With no space, npos + 1 wraps to 0, which is tested below. "GET /a HTTP/1.1" gives 4 and 6, so
  // the url is the two characters between.
  const size_t urlStart = line.find(' ') + 1;
  const size_t urlEnd = line.rfind(' ');
  // A single space puts `urlEnd` before `urlStart`. The tests before substr() also keep npos away
  // from it, which would throw.
  if (urlStart == 0 || urlEnd < urlStart || !line.substr(urlEnd).starts_with(" HTTP/")) return {};

  HttpRequest request(line.substr(0, urlStart - 1), line.substr(urlStart, urlEnd - urlStart));
  if (!request.ParseHeaders(text)) return std::nullopt;
  return request;
}

std::string HttpRequest::FormatString() const {
  return method + " " + url + " HTTP/1.1\r\n" + FormatHeaders();
}

HttpResponse::HttpResponse(std::string_view responseLine) : responseLine(responseLine) {}

std::optional<HttpResponse> HttpResponse::Parse(std::string_view text) {
  text = Trim(text);
  HttpResponse response(TakeLine(text));
  // The first line is kept whole; its status isn't taken apart here.
  if (!response.responseLine.starts_with("HTTP/") || !response.ParseHeaders(text)) return {};
  return response;
}

std::string HttpResponse::FormatString() const { return responseLine + "\r\n" + FormatHeaders(); }
