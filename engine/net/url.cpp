#include "net/url.h"

#include <curl/curl.h>

#include <algorithm>
#include <memory>

namespace {
using Handle = std::unique_ptr<CURLU, void (*)(CURLU*)>;

std::string Part(CURLU* url, CURLUPart part) {
  char* text = nullptr;
  if (curl_url_get(url, part, &text, 0) != CURLUE_OK) return {};
  const std::unique_ptr<char, void (*)(void*)> owned(text, curl_free);
  return text;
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
  std::string text;
  for (char c : value) {
    const bool isPlain = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '-' ||
                         c == '.' || c == '_' || c == '~';
    if (isPlain) {
      text += c;
    } else {
      text += '%';
      text += "0123456789ABCDEF"[uint8_t(c) >> 4];
      text += "0123456789ABCDEF"[uint8_t(c) & 15];
    }
  }
  return text;
}

std::string Url::Unescape(std::string_view text) {
  const auto digit = [](char c) {
    if (c >= '0' && c <= '9') return c - '0';
    if ((c | 32) >= 'a' && (c | 32) <= 'f') return (c | 32) - 'a' + 10;
    return -1;
  };
  std::string plain;
  for (size_t i = 0; i < text.size(); ++i) {
    const bool isEscape = text[i] == '%' && i + 2 < text.size() && digit(text[i + 1]) >= 0 && digit(text[i + 2]) >= 0;
    if (!isEscape) {
      plain += text[i];
      continue;
    }
    plain += char(digit(text[i + 1]) << 4 | digit(text[i + 2]));
    i += 2;
  }
  return plain;
}
