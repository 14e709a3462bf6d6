#pragma once
// The soft shadow of one sun, for one camera. What rests is drawn once, kept, and copied; only what moves is drawn each
// frame. What comes to rest or into view later is added, and where something has gone, only that place is drawn anew.
// Mirrors and icons have maps of their own, so that they never disturb the room's.
#include <span>
#include <unordered_map>
#include <vector>

#include "object/object.h"
#include "render/gl.h"
#include "render/painter.h"
#include "render/view_light.h"
#include "scene/layers.h"

class Camera;
class Light;
struct SeenThing;

class ShadowMap {
 public:
  struct Depths {
    GLuint Texture = 0, Target = 0;
    int Size = 0;
  };
  // Stands in where there is no shadow: a program that reads another kind of texture would be compiled anew.
  static const Depths& Empty();
  static bool Casts(const DrawItem& part);
  static void Draw(const Depths& into, const ViewPoint& view, std::span<const DrawItem* const> casters,
                   float error = 0,      // metres that shapes may err
                   PixelBox only = {});  // empty: everywhere

  ShadowMap(Ref<Light> sun, Ref<const Camera> camera) : _sun(sun), _camera(camera) {}
  ShadowMap(const ShadowMap&) = delete;
  ~ShadowMap();

  bool IsOf(Ref<Light> sun, const Camera& camera) const { return _sun == sun && _camera.Get() == &camera; }
  bool IsForgotten() const;  // its sun or camera is gone, or it was not asked for in a while

  // Brings it up to date for the sun of `light`, and tells that of it; nothing if nothing on these layers casts.
  void Update(std::span<const SeenThing> things, LayerMask layers, const ViewPoint& view, ViewLight& light);

 private:
  using Casters = std::vector<const SeenThing*>;
  // Something at rest that the map has.
  struct Kept {
    uint64_t State = 0;  // in which it was drawn
    PixelBox Place;
    uint64_t Look = 0;  // at which it was still there
  };
  void Allocate(int size);
  void Free();
  bool Frame(const Casters& casters, Vec3 sun, bool isFresh);
  void Draw(const Depths& into, const Casters& casters, PixelBox only = {}) const;
  PixelBox PlaceOf(const SeenThing& caster) const;
  bool IsKept(const SeenThing& caster);
  void DrawResting(const Casters& casters);
  bool RenewResting(const Casters& kept, const Casters& fresh);  // tells whether anything had changed

  Ref<Light> _sun;
  Ref<const Camera> _camera;
  Depths _resting, _all;
  int _usedInFrame = 0;
  Quat _turn;                               // into the light's own view
  Vec3 _low, _high;                         // what the map covers there
  std::unordered_map<int32_t, Kept> _kept;  // by renderer
  uint64_t _looks = 0;
  uint64_t _drawnMoving = 0;  // which casters, and how they stood
  uint64_t _version = 0;
  ViewPoint _chosenFrom;  // where the camera stood when the casters were chosen
};
