/*
 * Collects a request's headers as lists of values by name, and joins each list into one text when
 * GetHeaders is called. The signed cookies enter through the same Add as other values, so Remove
 * and Clear take them away too. EnumToString stands apart and only spells names.
 */
#include "game/content/downloads/request_headers.h"

#include <algorithm>

#include "game/content/downloads/asset_locator.h"

namespace {
constexpr const char* CookieHeader = "Cookie";
}

AssetDownloadRequestHeaders::AssetDownloadRequestHeaders() {
  for (const std::string& pair : AssetDownloaderConfiguration::SignedCookiePairs()) Add(CookieHeader, pair);
}

void AssetDownloadRequestHeaders::Add(const std::string& name, const std::string& value) {
  std::vector<std::string>& values = _headers[name];
  // The order of first adding is kept. Names differ by case: "cookie" and "Cookie" are two
  // headers.
  if (std::ranges::find(values, value) == values.end()) values.push_back(value);
}

void AssetDownloadRequestHeaders::Remove(const std::string& name, const std::string& value) {
  const auto known = _headers.find(name);
  if (known == _headers.end()) return;
  std::erase(known->second, value);
  // The name goes with its last value, so no empty list stays behind.
  if (known->second.empty()) _headers.erase(known);
}

std::map<std::string, std::string> AssetDownloadRequestHeaders::GetHeaders() const {
  std::map<std::string, std::string> joined;
  for (const auto& [name, values] : _headers)
    for (const std::string& value : values) {
      std::string& text = joined[name];
      // The mark stands between values: "a=1" and "b=2" give "a=1;b=2" for a cookie, "a=1,b=2"
      // otherwise.
      if (!text.empty()) text += name == CookieHeader ? ";" : ",";
      text += value;
    }
  return joined;
}

const char* RequestHeaderHelper::EnumToString(RequestHeader header) {
  switch (header) {
    case RequestHeader::AcceptRanges: return "Accept-Ranges";
    case RequestHeader::CacheControl: return "Cache-Control";
    case RequestHeader::Connection: return "Connection";
    case RequestHeader::ContentLength: return "Content-Length";
    case RequestHeader::ContentType: return "Content-Type";
    case RequestHeader::Date: return "Date";
    case RequestHeader::ETag: return "ETag";
    case RequestHeader::LastModified: return "Last-Modified";
    case RequestHeader::Server: return "Server";
    case RequestHeader::Via: return "Via";
    case RequestHeader::XAmzCfId: return "X-Amz-Cf-Id";
    case RequestHeader::XCache: return "X-Cache";
  }
  // Each enumerator has its case above, so only a value cast from outside the enum gets here.
  return "";
}
