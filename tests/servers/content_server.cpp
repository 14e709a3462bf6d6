#include "tests/servers/content_server.h"

#include <httplib.h>

#include <regex>

#include "data/crypto.h"
#include "data/files.h"
#include "object/error.h"

namespace {
void Refuse(httplib::Response& response, int status, const std::string& code) {
  response.status = status;
  response.set_content("<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n<Error><Code>" + code + "</Code></Error>",
                       "application/xml");
}
}  // namespace

ContentServer::ContentServer(std::vector<std::string> folders, const Certificate& certificate)
    : LocalServer(certificate), _folders(std::move(folders)) {
  Start();
}
ContentServer::~ContentServer() { Stop(); }

void ContentServer::DemandCookie(const std::string& cookie) {
  const std::lock_guard lock(Lock);
  _cookie = cookie;
}

void ContentServer::IgnoreRanges(bool ignore) {
  const std::lock_guard lock(Lock);
  _ignoresRanges = ignore;
}

void ContentServer::Redirect(const std::string& path, const std::string& to) {
  const std::lock_guard lock(Lock);
  _redirects.emplace_back(path, to);
}

void ContentServer::Tell(const std::string& tag, bool length) {
  const std::lock_guard lock(Lock);
  _tag = tag;
  _tellsLength = length;
}

void ContentServer::TakeOwnTroubles(const httplib::Request& request) {
  Tell(request.get_param_value("tag"), request.get_param_value("length") != "none");
}

void ContentServer::Answer(const httplib::Request& request, httplib::Response& response) {
  const std::lock_guard lock(Lock);
  for (const auto& [path, to] : _redirects)
    if (request.path == path) return response.set_redirect(to);
  if (!_cookie.empty() && request.get_header_value("Cookie").find(_cookie) == std::string::npos)
    return Refuse(response, 403, "AccessDenied");
  const std::string path = std::regex_replace(request.path.substr(1), std::regex("^[0-9.]+/dev/"), "");
  std::optional<Bytes> file;
  try {
    for (size_t i = 0; i < _folders.size() && !file; ++i) file = Files::Read(Files::JoinInside(_folders[i], path));
  } catch (const ArgumentError&) {  // a name that leads elsewhere
  }
  if (!file) return Refuse(response, 404, "NoSuchKey");
  // The library cuts the body by this list; handing it out as const is only its manner.
  if (_ignoresRanges) const_cast<httplib::Request&>(request).ranges.clear();
  const std::string kind = "application/octet-stream";
  if (_tag.empty()) response.set_header("ETag", "\"" + ToHex(Hash(Digest::Md5, *file)) + "\"");
  if (_tag == "digest") response.set_header("ETag", "\"" + ToHex(Hash(Digest::Md5, AsBytes(path))) + "\"");
  if (_tag == "time") response.set_header("ETag", "\"6b33390b-" + std::to_string(file->size()) + "\"");
  if (_tellsLength) return response.set_content(std::string(AsText(*file)), kind);
  response.set_chunked_content_provider(kind, [file = std::move(*file)](size_t, httplib::DataSink& sink) {
    sink.write(reinterpret_cast<const char*>(file.data()), file.size());
    sink.done();
    return true;
  });
}
