#pragma once
// For tests: an atlas of square sprites, by their names and widths.
#include <map>
#include <string>

#include "game/core/authored_object_fixture.h"
#include "game/visuals/sprites/vantor_sprite.h"

inline Handle<Template> AtlasOf(const std::map<std::string, float>& widths) {
  std::unique_ptr<SceneObject> root = TestObjectBuilder().Make("Atlas", "{}");
  auto& data = root->AddComponent<VantorSpriteAtlasData>();
  AtlasDataResolution& resolution = data.Resolutions.emplace_back();
  for (const auto& [name, width] : widths) {
    const float half = width / 2;
    data.Sprites.push_back(name);
    resolution.SpriteDataList[name] = {
        .Name = name, .Vertices = {{-half, -half, 0}, {half, -half, 0}, {half, half, 0}, {-half, half, 0}}};
  }
  const Handle<Template> atlas = MakeAsset<Template>("Atlas");
  atlas->SetRoot(std::move(root));
  return atlas;
}
