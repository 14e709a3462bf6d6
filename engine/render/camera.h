#pragma once
// Cameras: how a room reaches the screen or a texture.
//
//   Camera& mirror = object.AddComponent<Camera>();
//   mirror.SetTarget(texture);                           // draws there each frame; without a target, on the screen
//   mirror.Render();                                     // and once more, now
//
// A camera looks along +z of its object. Points on the screen are pixels from the lower left; their z is the depth
// along the view. Enabled cameras draw by Depth into one kept picture: while none draws, the old one stays.
#include <memory>
#include <optional>
#include <vector>

#include "object/event.h"
#include "object/maths.h"
#include "render/texture.h"
#include "scene/component.h"

class CommandList;
struct DrawTarget;

enum class ClearMode { Color, Depth, Nothing };
enum class CameraMoment { First, AfterOpaque, AfterTransparent, Last };

class Camera : public Component {
 public:
  static Ref<Camera> Main();                     // the newest enabled one marked IsMain
  static std::vector<Ref<Camera>> AllEnabled();  // by depth
  static Event<Ref<Camera>> AnyBeforeRender;

  bool IsMain = false, IsOrthographic = false;
  bool FollowsScale = true;    // drawn smaller while Quality::SetRenderScale asks for it
  float Depth = 0;             // higher ones draw later
  float FieldOfView = 60;      // vertical, degrees
  float OrthographicSize = 5;  // half the height of the view
  float Near = 0.3f, Far = 1000;
  ClearMode Clear = ClearMode::Color;  // Depth also clears the stencil
  Color Background{0.19f, 0.3f, 0.47f, 0};
  LayerMask Mask;
  Rect Viewport{0, 0, 1, 1};

  float Aspect() const;
  void SetAspect(std::optional<float> aspect);  // stays until none is set: then it follows the target again
  Mat4 Projection() const;
  void SetProjection(std::optional<Mat4> projection);  // view space looks down -z; none: from the fields above
  Mat4 View() const;

  const Handle<RenderTexture>& Target() const { return _target; }
  void SetTarget(Handle<RenderTexture> target);

  Rect PixelRect() const;        // on its target, at full resolution
  Int2 ScaledPixelSize() const;  // as it is drawn
  Vec3 WorldToScreen(Vec3 point) const;
  Vec3 ScreenToWorld(Vec3 point) const;
  Vec3 WorldToViewport(Vec3 point) const;
  Vec3 ViewportToWorld(Vec3 point) const;
  Ray ScreenRay(Vec2 point) const;  // begins on the near plane

  void Render();                       // once, inside the call, whether it is enabled or not
  void CopyFrom(const Camera& other);  // everything but the object

  // Lists are replayed at each render, in the order of attaching.
  void Attach(CameraMoment moment, std::shared_ptr<CommandList> list);
  void Detach(CameraMoment moment, const std::shared_ptr<CommandList>& list);

 private:
  DESCRIBED;
  friend class CameraRender;
  void OnEnabled() override;
  void OnDisabled() override;

  std::optional<float> _aspect;
  std::optional<Mat4> _projection;
  Handle<RenderTexture> _target;
  std::vector<std::pair<CameraMoment, std::shared_ptr<CommandList>>> _lists;
};

// Components beside a camera hear of its renders.
struct ICameraListener {
  virtual ~ICameraListener() = default;
  virtual void OnBeforeRender() {}
  virtual void OnAfterRender() {}  // the depth is still there
};

// A component beside a camera that changes the finished picture. It must fill the destination.
struct IImageEffect {
  virtual ~IImageEffect() = default;
  virtual bool ChangesPicture() const { return true; }  // false: nothing to do at present
  virtual void Apply(RenderTexture& source, const DrawTarget& destination) = 0;
};
