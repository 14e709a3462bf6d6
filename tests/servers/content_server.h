#pragma once
// Files of a folder, or of the first of several that has them: with ETag (their MD5), HEAD and Range, and an XML
// document for what is not there. All versions of the game find the same content below theirs, "/1.4.0/dev/".
#include <string>
#include <vector>

#include "tests/servers/local_server.h"

class ContentServer : public LocalServer {
 public:
  explicit ContentServer(const std::string& folder, const Certificate& certificate = {})
      : ContentServer(std::vector{folder}, certificate) {}
  explicit ContentServer(std::vector<std::string> folders, const Certificate& certificate = {});
  ~ContentServer() override;

  void DemandCookie(const std::string& cookie);  // others are refused
  void IgnoreRanges(bool ignore = true);         // answers with the whole file, as after a change
  void Redirect(const std::string& path, const std::string& to);
  // As ordinary servers do: a tag of "time" and length, one that is a "digest" of something else, or "none"; the length
  // untold.
  void Tell(const std::string& tag, bool length = true);

 protected:
  void Answer(const httplib::Request& request, httplib::Response& response) override;
  void TakeOwnTroubles(const httplib::Request& request) override;

 private:
  const std::vector<std::string> _folders;
  std::string _cookie;
  bool _ignoresRanges = false;
  std::string _tag;
  bool _tellsLength = true;
  std::vector<std::pair<std::string, std::string>> _redirects;
};
