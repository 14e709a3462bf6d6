#pragma once
// Creative: one of an app's icons, pictures or films, drawn by weight.
//
//   const Creative icon = Creative::IconOf("PUD");
//   const auto load = icon.LoadTexture();
//   const Handle<Texture> texture = co_await load;                 // empty unless it was fetched in this run
#include <optional>
#include <string>
#include <vector>

#include "game/promotion/network/creatives_configuration.h"
#include "loop/request.h"
#include "render/texture.h"

class Material;
class SpriteRenderer;

struct Creative {
  std::string Name;     // "PUD_icon_256.png", for reports; empty: the app has none
  std::string Address;  // where it is fetched from

  static Creative Choose(std::optional<ConfigURIs>& uris);  // draws anew
  static Creative IconOf(const std::string& app);           // draws anew, too
  static Creative Named(const std::string& name);           // which is none of an app's
  bool IsFetched() const;
  Request<Handle<Texture>> LoadTexture() const;
};

// Where the icons of these games and all that they wear are fetched from, each address once. Without icons there is
// none.
std::vector<std::string> IconAddresses(const std::vector<std::string>& apps, const std::vector<std::string>& frames);

// An icon in the room, its longer side so many units long; and what it wears, of which each may be none. Its material
// has the shader icon_flash.
void ShowIcon(SpriteRenderer& renderer, const Handle<Texture>& icon, float size);
void FrameIcon(Material& look, const Handle<Texture>& mask, const Handle<Texture>& outline);
