#pragma once
// Signed configurations, as the game asks for them: query?v=1.0&...&s=["Flow","Ads:HASH"].
//
// Troubles of its own: /trouble?signature=wrong&without=KEY&folder=NAME; the files of that folder, inside its own, come
// before all others.
#include <map>
#include <string>

#include "data/crypto.h"
#include "tests/servers/local_server.h"

class ConfigServer : public LocalServer {
 public:
  ConfigServer();
  ~ConfigServer() override;

  std::string PublicKeyXml() const { return _key.PublicXml(); }
  void Set(const std::string& key,
           const std::string& json);          // an object; "{}" is sent as it stands, others with their hash
  void SetFolder(const std::string& folder);  // every NAME.json in it; Set comes first
  void SetLocation(const std::string& country, const std::string& region);
  void SignWrongly(bool wrongly = true);
  void LeaveOut(const std::string& key);  // says nothing about it; "": leaves out none

 protected:
  void Answer(const httplib::Request& request, httplib::Response& response) override;
  void TakeOwnTroubles(const httplib::Request& request) override;

 private:
  std::string ContentOf(const std::string& key) const;  // empty if it has none
  class Value AnswerFor(const std::string& key, const std::string& knownHash) const;
  std::string Signed(const std::string& json) const;

  const RsaKey _key = RsaKey::Generate();
  std::map<std::string, std::string> _contents;
  std::string _folder, _troubleFolder, _country = "CA", _region = "Quebec", _leftOut;
  bool _signsWrongly = false;
};
