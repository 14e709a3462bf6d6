#pragma once
// What a download's request says in its headers, and the names of what the server's answer tells.
//
//   request->Headers.Add("Accept-Language", "de");
#include <map>
#include <string>
#include <vector>

class AssetDownloadRequestHeaders {
 public:
  AssetDownloadRequestHeaders();  // with the signed cookies

  void Add(const std::string& name, const std::string& value);  // each value once
  void Remove(const std::string& name) { _headers.erase(name); }
  void Remove(const std::string& name, const std::string& value);
  void Clear() { _headers.clear(); }
  std::map<std::string, std::string> GetHeaders() const;  // values joined by ",", those of "Cookie" by ";"

 private:
  std::map<std::string, std::vector<std::string>> _headers;
};

enum class RequestHeader {
  AcceptRanges,
  CacheControl,
  Connection,
  ContentLength,
  ContentType,
  Date,
  ETag,
  LastModified,
  Server,
  Via,
  XAmzCfId,
  XCache
};

namespace RequestHeaderHelper {
const char* EnumToString(RequestHeader header);  // "" for none of them
}
