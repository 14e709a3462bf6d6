#pragma once
// Creative: one of an app's icons, pictures or films, drawn by weight.
//
//   const Creative icon = Creative::Choose(app->IconURIInfo);
//   const auto load = icon.LoadTexture();
//   const Handle<Texture> texture = co_await load;                 // empty unless it was fetched in this run
#include <optional>
#include <string>

#include "game/promotion/network/creatives_configuration.h"
#include "loop/request.h"
#include "render/texture.h"

struct Creative {
  std::string Name;     // "PUD_icon_256.png", for reports; empty: the app has none
  std::string Address;  // where it is fetched from

  static Creative Choose(std::optional<ConfigURIs>& uris);  // draws anew
  static Creative Chosen(const std::optional<ConfigURIs>& uris);
  bool IsFetched() const;
  Request<Handle<Texture>> LoadTexture() const;
};
