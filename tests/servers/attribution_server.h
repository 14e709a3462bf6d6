#pragma once
// Says through which advertisement a player came: any POST is answered with the same object.
#include "tests/servers/local_server.h"

class AttributionServer : public LocalServer {
 public:
  AttributionServer();
  ~AttributionServer() override;
  void Set(const std::string& json);
  std::vector<std::string> Bodies() const;  // what was sent

 protected:
  void Answer(const httplib::Request& request, httplib::Response& response) override;

 private:
  std::string _json = R"({"attribution":"true","campaign":"Test"})";
  std::vector<std::string> _bodies;
};
