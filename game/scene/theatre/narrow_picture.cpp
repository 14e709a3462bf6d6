#include "game/scene/theatre/narrow_picture.h"

#include <algorithm>
#include <utility>

#include "animation/tween.h"
#include "game/core/services/core_services.h"
#include "game/scene/registry/registry_service.h"
#include "game/visuals/cameras/camera_extensions.h"
#include "render/camera.h"

namespace {
constexpr float HalfDoll = 0.4f;  // metres, with its ears and arms

struct Across {
  float At, Metre;  // of the picture's width
  bool IsWhole() const { return At > HalfDoll * Metre && At < 1 - HalfDoll * Metre; }
  float WayInto(float margin) const { return (At - std::clamp(At, margin, 1 - margin)) / Metre; }  // in metres
};

Across WhereInPicture(const Camera& eye, Vec3 place) {
  const float at = eye.WorldToViewport(place).x;
  return {at, eye.WorldToViewport(place + Vec3(1, 0, 0)).x - at};
}

Ref<VirtualCamera> RoomView() {
  const auto registry = CoreServices::Get<IRegistryService>();
  const Ref<SceneObject> rig = registry ? registry->Get<SceneObject>("StageVirtualCamera") : nullptr;
  return rig ? rig->GetComponent<VirtualCamera>() : nullptr;
}

float WayTo(Vec3 place) {
  const Ref<Camera> eye = RoomCamera();
  if (!eye) return 0;
  const Across there = WhereInPicture(*eye, place);
  if (there.IsWhole()) return 0;
  // Best it stands a third off the edge. But rather than the next room, the picture shows more of this one.
  const float best = there.WayInto(1.0f / 3), least = there.WayInto(HalfDoll * there.Metre);
  const float most = std::max(std::abs(least), HalfRoom - 0.5f / there.Metre);
  return std::clamp(best, -most, most);
}
}  // namespace

bool IsDollInPicture(Vec3 place) {
  const Ref<Camera> eye = RoomCamera();
  return eye && WhereInPicture(*eye, place).IsWhole();
}

void BringIntoPicture(Vec3 place) {
  const Ref<VirtualCamera> view = RoomView();
  const float way = WayTo(place);
  if (!view || way == 0) return;
  CameraExtensions::Glide(*view, way);
  if (const Ref<CameraDriver> driver = RoomCamera()->GetComponent<CameraDriver>()) driver->UpdateNow();
}

void GlideIntoPicture(Vec3 place) {
  constexpr float Seconds = 0.35f;
  const Ref<VirtualCamera> view = RoomView();
  if (!view) return;
  Tweens::StopAll(view);  // it has not yet come to the last one
  const auto step = [view, before = 0.0f](float now) mutable {
    CameraExtensions::Glide(*view, now - std::exchange(before, now));
  };
  Tweens::Value(0.0f, WayTo(place), Seconds, {view.Get(), step}).With(Ease::InOutQuad).For(view);
}
