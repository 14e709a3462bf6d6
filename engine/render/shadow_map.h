#pragma once
// The soft shadow of one sun. What rests is drawn once, kept, and copied; only what moves is drawn each frame.
#include <vector>

#include "object/object.h"
#include "render/gl.h"
#include "render/painter.h"
#include "render/view_light.h"

class Camera;
class Light;
class RenderWorld;
struct SeenThing;

class ShadowMap {
 public:
  explicit ShadowMap(Ref<Light> sun) : _sun(sun) {}
  ~ShadowMap();

  Ref<Light> Sun() const { return _sun; }
  bool IsForgotten() const;  // its sun is gone, or was not asked for in a while
  void Update(RenderWorld& world, const Camera& camera, const ViewPoint& view);
  void Tell(ViewLight& light) const;

 private:
  void Allocate(int size);
  void Free();
  bool Frame(const std::vector<SeenThing*>& casters, const ViewPoint& view);
  void Draw(GLuint target, const std::vector<SeenThing*>& casters, bool clear);

  Ref<Light> _sun;
  GLuint _resting = 0, _all = 0, _restingTarget = 0, _allTarget = 0;
  int _size = 0;
  int _usedInFrame = 0;
  Quat _turn;                                    // into the light's own view
  Vec3 _low, _high;                              // what the map covers there
  uint64_t _drawnResting = 0, _drawnMoving = 0;  // which casters, and how they stood
  ViewPoint _chosenFrom;                         // where the camera stood when the casters were chosen
};
