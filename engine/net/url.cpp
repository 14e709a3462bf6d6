#include "net/url.h"

#include <curl/curl.h>

#include <algorithm>
#include <memory>

namespace {
using Handle = std::unique_ptr<CURLU, void (*)(CURLU*)>;

std::string Owned(char* text) {
  const std::unique_ptr<char, void (*)(void*)> owned(text, curl_free);
  return text ? text : "";
}

std::string Part(CURLU* url, CURLUPart part) {
  char* text = nullptr;
  return curl_url_get(url, part, &text, 0) == CURLUE_OK ? Owned(text) : "";
}

std::optional<Url> Read(CURLU* url) {
  Url read{Part(url, CURLUPART_SCHEME), Part(url, CURLUPART_HOST),  Part(url, CURLUPART_PORT),
           Part(url, CURLUPART_PATH),   Part(url, CURLUPART_QUERY), Part(url, CURLUPART_FRAGMENT)};
  if (read.Host.empty()) return {};
  for (std::string* text : {&read.Scheme, &read.Host})
    std::transform(text->begin(), text->end(), text->begin(),
                   [](char c) { return c >= 'A' && c <= 'Z' ? char(c | 32) : c; });
  return read;
}

std::optional<Url> Set(std::string_view base, std::string_view text) {
  const Handle url(curl_url(), curl_url_cleanup);
  const auto set = [&](std::string_view part) {
    return part.find('\0') == part.npos &&
           curl_url_set(url.get(), CURLUPART_URL, std::string(part).c_str(), CURLU_NON_SUPPORT_SCHEME) == CURLUE_OK;
  };
  if (!base.empty() && !set(base)) return {};
  return set(text) ? Read(url.get()) : std::nullopt;
}
}  // namespace

std::optional<Url> Url::Parse(std::string_view text) { return Set({}, text); }

std::optional<Url> Url::Resolve(std::string_view reference) const { return Set(Text(), reference); }

std::string Url::Text() const {
  std::string text = Scheme + "://" + Host;
  if (!Port.empty()) text += ":" + Port;
  text += Path;
  if (!Query.empty()) text += "?" + Query;
  if (!Fragment.empty()) text += "#" + Fragment;
  return text;
}

std::string Url::Escape(std::string_view value) {
  if (value.empty()) return {};  // the library would look for the end of it
  return Owned(curl_easy_escape(nullptr, value.data(), int(value.size())));
}

std::string Url::Unescape(std::string_view text) {
  if (text.empty()) return {};
  int size = 0;
  char* plain = curl_easy_unescape(nullptr, text.data(), int(text.size()), &size);
  const std::unique_ptr<char, void (*)(void*)> owned(plain, curl_free);
  return std::string(plain, size_t(size));
}
