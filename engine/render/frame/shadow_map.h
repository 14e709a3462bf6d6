#pragma once
// The soft shadow of one sun, for one camera. What rests is drawn once, kept, and copied; only what moves is drawn each
// frame. What comes to rest or into view later is added, and where something has gone, only that place is drawn anew.
// When a gliding view needs the map elsewhere, the next one is drawn beside it, some things in each frame.
// Mirrors and icons have maps of their own, so that they never disturb the room's.
#include <optional>
#include <span>
#include <unordered_map>
#include <vector>

#include "object/object.h"
#include "render/frame/view_light.h"
#include "render/gl.h"
#include "render/painter.h"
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
  struct Chosen {
    Casters All, Resting, Moving;
    Casters Away;  // rests where it throws no shadow into the view; the map may have it all the same
  };
  // Something at rest that the map has.
  struct Kept {
    uint64_t State = 0;  // in which it was drawn
    PixelBox Place;
    uint64_t Look = 0;  // at which it was still there
  };
  using KeptThings = std::unordered_map<int32_t, Kept>;  // by renderer
  // What a map covers.
  struct Reach {
    Quat Turn;       // into the light's own view
    Vec3 Low, High;  // there
    bool operator==(const Reach&) const = default;
  };
  // A map of what rests.
  struct Resting {
    Depths Map;
    Reach Covers;
    KeptThings Things;
  };
  Chosen Choose(std::span<const SeenThing> things, LayerMask layers, const ViewPoint& view, bool isSingle);
  bool UpdateResting(const Chosen& chosen, Vec3 sun, const ViewPoint& view, bool isSingle);
  void Allocate(int size);
  void Free();
  std::optional<Reach> Needed(const Casters& casters, Vec3 sun, bool isFresh) const;  // nothing: the map may stay
  static void Draw(const Depths& into, const Reach& covers, const Casters& casters, PixelBox only = {});
  static PixelBox PlaceOf(const SeenThing& caster, const Resting& in);
  bool IsKept(const SeenThing& caster);
  void DrawResting(Resting& into, const Casters& casters) const;
  bool RenewResting(const Casters& kept, const Casters& fresh);  // tells whether anything had changed
  static void BeginAnew(Resting& map, Reach reach);
  bool MayWait(const Reach& needed, const Casters& casters, const ViewPoint& view) const;
  static std::vector<Vec3> PlacesOf(const Casters& casters);
  bool StandStill(const Casters& moving) const;                              // since they were drawn
  bool Prepare(const std::optional<Reach>& needed, const Casters& resting);  // tells whether the next map has come

  Ref<Light> _sun;
  Ref<const Camera> _camera;
  Resting _resting, _next;
  bool _isPreparing = false;
  Depths _all;
  int _usedInFrame = 0;
  uint64_t _looks = 0;
  uint64_t _drawnMoving = 0;  // which casters, and how they stood
  std::vector<Vec3> _places;  // where
  int _drawnInFrame = 0;
  Mat4 _seenFrom{0};
  bool _isGliding = false;  // in this frame
  uint64_t _version = 0;
  ViewPoint _chosenFrom;  // where the camera stood when the casters were chosen
};
