#pragma once
// LocalizedUrl: a web address that differs from language to language, as configurations have them. Languages count by
// their exact ID:
//
//   { "DEFAULT": "https://...", "de": "https://..." }
#include "game/persistence/configurations/url_map.h"

class LocalizedUrl : public UrlMap {
 public:
  using UrlMap::UrlMap;

 protected:
  std::string GetKey() const override;  // of the language that is spoken now
};
