#pragma once
// The older way to know a staff device: by its name (the setting "staff_device"), by a file that lies on it, or by one
// on the studio's own network ("staff_host", "staff_host_key"). Anybody can rename a device: it opens nothing, and only
// testers see what it says.
#include <memory>
#include <string>

#include "object/event.h"

class HttpRequest;

class LegacyAuthenticationService : public Object {
 public:
  static constexpr const char *Folder = ".VantorGameFiles", *FileName = "internaldevice.json";
  Event<> Updated;  // once the network has answered, if it was asked

  bool IsAuthenticated() const;
  void Refresh();

 private:
  void OnFileRequestComplete();
  std::shared_ptr<HttpRequest> _request;
  bool _isNetworkValidated = false;
};
