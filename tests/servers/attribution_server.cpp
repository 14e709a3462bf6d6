#include "tests/servers/attribution_server.h"

#include <httplib.h>

AttributionServer::AttributionServer() { Start(); }
AttributionServer::~AttributionServer() { Stop(); }

void AttributionServer::Set(const std::string& json) {
  const std::lock_guard lock(Lock);
  _json = json;
}

std::vector<std::string> AttributionServer::Bodies() const {
  const std::lock_guard lock(Lock);
  return _bodies;
}

void AttributionServer::Answer(const httplib::Request& request, httplib::Response& response) {
  const std::lock_guard lock(Lock);
  _bodies.push_back(request.body);
  response.set_content(_json, "application/json");
}
