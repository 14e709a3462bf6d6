#pragma once
// For tests: what a server says, in a configuration.
//
//   TakeContent(*settings, R"({ "Enabled": true })");
//   const auto drawer = WithContent<CrossPromoConfiguration>(R"({ "AppDetails": ["PUD"] })");
#include <string_view>

#include "game/persistence/configurations/dynamic_configuration.h"

inline void TakeContent(DynamicConfiguration& configuration, std::string_view json) {
  const Handle<JsonFile> file = MakeAsset<JsonFile>();
  file->ParseFromString(json);
  configuration.Reload(file);
}

template <class T>
Handle<T> WithContent(std::string_view json) {
  const Handle<T> configuration = DynamicConfiguration::Create<T>();
  TakeContent(*configuration, json);
  return configuration;
}
