#pragma once
// Files of a folder: with ETag (their MD5), HEAD and Range, and an XML document for what is not there.
#include "tests/servers/local_server.h"

class ContentServer : public LocalServer {
 public:
  explicit ContentServer(std::string folder, const Certificate& certificate = {});
  ~ContentServer() override;

  void DemandCookie(const std::string& cookie);  // others are refused
  void IgnoreRanges(bool ignore = true);         // answers with the whole file, as after a change
  void Redirect(const std::string& path, const std::string& to);

 protected:
  void Answer(const httplib::Request& request, httplib::Response& response) override;

 private:
  std::string _folder, _cookie;
  bool _ignoresRanges = false;
  std::vector<std::pair<std::string, std::string>> _redirects;
};
