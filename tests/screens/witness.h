#pragma once
// For tests: how much of a thing the picture shows, pixel by pixel.
//
//   Witness witness;
//   if (witness.ShareSeen(mug) < 0.1f) ...  // others hide it
#include <algorithm>
#include <cstdlib>
#include <optional>
#include <utility>
#include <vector>

#include "data/picture.h"
#include "game/core/house_layers.h"
#include "render/camera.h"
#include "render/renderer.h"
#include "render/screen.h"
#include "render/texture.h"
#include "scene/scene_object.h"

// Sees how much of a thing others hide.
class Witness {
 public:
  Witness() : _eye(SceneObject::Create("Witness").AddComponent<Camera>()) {
    _eye->SetEnabled(false);
    _target = RenderTexture::Make({.Width = Side, .Height = Side, .DepthBits = 24});
  }

  // Of what would be seen of it if it were alone in the picture; 1: all. With a part, only there.
  float ShareSeen(const SceneObject& thing, std::optional<Bounds> only = {}) {
    std::vector<Ref<Renderer>> parts = thing.GetAllBelow<Renderer>();
    std::erase_if(parts, [](const Ref<Renderer>& part) { return part->OwnObject().Name() == "Spot"; });
    Vec2 low(2), high(-1);
    const auto include = [&](const Bounds& box) {
      const Rect there = InPicture(box);
      low = glm::min(low, Vec2(there.X, there.Y));
      high = glm::max(high, Vec2(there.X + there.Width, there.Y + there.Height));
    };
    if (only) include(*only);
    for (const Ref<Renderer>& part : parts)
      if (!only) include(part->WorldBounds());
    if (low.x >= high.x) return 0;
    LookAt(low, high);
    const Picture with = Take(Camera::Main()->Mask, {});
    std::vector<std::pair<Ref<SceneObject>, int>> layers;
    for (const Ref<Renderer>& part : parts) {
      layers.emplace_back(part->OwnObject(), part->OwnObject().Layer());
      part->OwnObject().SetLayer(HouseLayers::Hidden);
    }
    const Picture without = Take(Camera::Main()->Mask, {}), alone = Take(HouseLayers::Hidden, Color{1, 0, 1, 0});
    for (auto layer = layers.rbegin(); layer != layers.rend(); ++layer) layer->first->SetLayer(layer->second);

    int all = 0, seen = 0;
    for (int y = 0; y < Side; ++y)
      for (int x = 0; x < Side; ++x) {
        const uint8_t* own = At(alone, x, y);
        if (own[0] > 250 && own[1] < 5 && own[2] > 250) continue;
        ++all;
        const Vec2 place = glm::mix(low, high, Vec2((float(x) + 0.5f) / Side, (float(y) + 0.5f) / Side));
        const bool isHidden = IsAlike(At(with, x, y), At(without, x, y), 2) && !IsAlike(At(with, x, y), own, 8);
        seen += glm::clamp(place, Vec2(0), Vec2(1)) == place && !isHidden;
      }
    return all > 0 ? float(seen) / float(all) : 0;
  }

  static Rect InPicture(const Bounds& box) {
    Vec2 low(2), high(-1);
    for (int corner = 0; corner < 8; ++corner) {
      const Vec3 side(corner & 1 ? 1 : -1, corner & 2 ? 1 : -1, corner & 4 ? 1 : -1);
      const Vec2 place = Camera::Main()->WorldToViewport(box.Center + box.Extents * side);
      low = glm::min(low, place);
      high = glm::max(high, place);
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
  }

 private:
  static constexpr int Side = 64;
  static const uint8_t* At(const Picture& picture, int x, int y) {
    return &picture.Pixels[(size_t(y) * Side + size_t(x)) * 4];
  }
  static bool IsAlike(const uint8_t* a, const uint8_t* b, int slack) {
    for (int i = 0; i < 3; ++i)
      if (std::abs(int(a[i]) - int(b[i])) > slack) return false;
    return true;
  }
  void LookAt(Vec2 low, Vec2 high) {
    const Camera& main = *Camera::Main();
    _eye->CopyFrom(main);
    _eye->IsMain = _eye->FollowsScale = false;
    _eye->OwnObject().SetWorldPose(main.OwnObject().WorldPose());
    const Vec2 from = low * 2.0f - 1.0f, to = high * 2.0f - 1.0f, scale = 2.0f / (to - from);
    Mat4 part(1);
    part[0][0] = scale.x;
    part[1][1] = scale.y;
    part[3][0] = -(from.x + to.x) / (to.x - from.x);
    part[3][1] = -(from.y + to.y) / (to.y - from.y);
    _eye->SetProjection(part * main.Projection());
    _eye->SetTarget(_target);
  }
  Picture Take(LayerMask mask, std::optional<Color> background) {
    _eye->Mask = mask;
    if (background) _eye->Background = *background;
    _eye->Render();
    return _target->Pixels();
  }
  Ref<Camera> _eye;
  Handle<RenderTexture> _target;
};

// As a child has it before its eyes.
inline Picture TakePictureOfRoom() {
  Camera& eye = *Camera::Main();
  const Int2 size = Screen::Size();
  const auto before = eye.Target(), target = RenderTexture::Make({.Width = size.x, .Height = size.y, .DepthBits = 24});
  eye.SetTarget(target);
  eye.Render();
  eye.SetTarget(before);
  return target->Pixels();
}
