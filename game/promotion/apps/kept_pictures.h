#pragma once
// KeptPictures: what one part of the promotion still needs of the pictures and films on the device. When all parts have
// told that, the others are deleted.
//
//   _keptPictures.Announce();              // at its start
//   _keptPictures.Tell(uris);              // once its server has answered; none is an answer, too
#include "game/content/images/content_provider.h"

class KeptPictures {
 public:
  void Announce();
  void Tell(const std::vector<std::string>& uris);  // all but those that were downloaded as InUse; once

  static ContentProvider::CleanupCacheRequestInfo InUse(const std::string& uri = {});

 private:
  bool _hasTold = false;
};
