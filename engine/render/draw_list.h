#pragma once
// What one camera is about to draw. Everything that can be seen hands in its parts:
//
//   void Canvas::Collect(DrawList& list, const Camera& camera) {
//     DrawOrder order = list.Order(SortLayer, SortOrder, OwnObject().Position());      // one item among the others
//     list.Add(*_mesh, 0, *material, OwnObject().ToWorld(), order, {.MainTexture = texture, .Clip = clip});
//   }
//
// Meshes, materials and blocks must stay as they are until the list is drawn, which happens in the same call.
// Opaque things are drawn near first, by where they end. Transparent ones by sorting layer, order and depth, far first;
// those that are equal in all three stay in the order in which they came.
#include <deque>
#include <optional>
#include <span>
#include <vector>

#include "object/maths.h"
#include "render/processor/picture_parts.h"
#include "render/shader.h"

class Camera;
class SceneObject;
class Material;
class Mesh;
class PropertyBlock;
class Texture;
class DrawList;
struct Harmonics;

// A component or asset that can be seen. Renderers are known by themselves; a canvas joins with Drawing::Add.
struct IDrawn {
  virtual ~IDrawn() = default;
  virtual void Collect(DrawList& list, const Camera& camera) = 0;
};

// Drawn after all cameras, over everything, at full resolution. One unit is a pixel, the origin is the lower left.
struct IOverlay {
  virtual ~IOverlay() = default;
  virtual void CollectOverlay(DrawList& list) = 0;
};

namespace Drawing {
void Add(IDrawn& drawn);
void Remove(IDrawn& drawn);
void Add(IOverlay& overlay);
void Remove(IOverlay& overlay);
// While a room loads: sends all that its renderers will need to the device, and compiles what draws them. Otherwise the
// first frame that shows something new takes 50 ms longer for each new kind of it.
void Prepare(SceneObject& root);
}  // namespace Drawing

struct DrawOrder {
  int Layer = 0, Order = 0;
  float Depth = 0;  // along the view
};

// Nested masks count up in the lower seven bits of the stencil; the highest belongs to outlines.
struct StencilUse {
  int Reference = 0, ReadMask = 0x7F, WriteMask = 0;
  enum Compare Test = Compare::Equal;  // text.h has a function of that name
  int Pass = 0;                        // as DrawState::StencilPass
};

struct DrawExtras {
  const PropertyBlock* Block = nullptr;
  const Texture* MainTexture = nullptr;  // shown as "_MainTex" instead of the material's
  std::optional<Vec4> Clip;              // left, bottom, right, top in the mesh's own space; canvas shaders obey it
  std::optional<StencilUse> Stencil;
  std::optional<int> ColorWrite;  // as DrawState::ColorWrite; 0 for shapes that only mask
};

struct DrawItem {
  const Mesh* Shape = nullptr;
  const Material* Look = nullptr;
  int SubMesh = 0;
  int Form = 0;  // of the mesh's coarse ones; 0: itself
  int Lightmap = -1;
  int Lights = 0;        // a bit for each of the view's lights that reaches it
  float Across = 1e6f;   // pixels on the screen
  bool IsSmall = false;  // there, and its vertices lie a few pixels apart
  Mat4 Pose{1};
  Vec4 LightmapPlace{1, 1, 0, 0};
  const Harmonics* Light = nullptr;          // null: the scene's ambient light alone
  const std::vector<Mat4>* Bones = nullptr;  // from the mesh into the world
  int InstanceCount = 0;                     // 0: drawn once, at Pose; else at the poses in the buffer
  unsigned InstanceBuffer = 0;
  DrawExtras Extras;
  DrawOrder Order;
  PixelBox Place{Int2(0), Int2(1 << 20)};  // outside of it nothing of this is seen

  bool IsOnFace() const;  // threads and eyes, which lie flat on a doll's head
};

class DrawList {
 public:
  DrawList(Vec3 eye, Vec3 forward) : _eye(eye), _forward(forward) {}

  DrawOrder Order(int layer, int order, Vec3 position) const {
    return {layer, order, glm::dot(position - _eye, _forward)};
  }
  void Add(const Mesh& mesh, int subMesh, const Material& material, const Mat4& pose, const DrawOrder& order,
           const DrawExtras& extras = {});
  void Add(const DrawItem& item);  // a copy
  // The parts of one thing, which stay where they are until the list is drawn. `reach`: how far from the eye the solid
  // thing ends; what it may hide, like the walls of a room, is drawn after it.
  void AddKept(std::span<const DrawItem> parts, const DrawOrder& order, float reach);

  void Sort();
  const std::vector<const DrawItem*>& Opaque() const { return _opaque; }
  const std::vector<const DrawItem*>& Transparent() const { return _transparent; }

 private:
  struct Entry {
    uint64_t Key;
    const DrawItem* Item;
  };
  void Add(const DrawItem& item, Queue queue, const DrawOrder& order, float reach);

  Vec3 _eye, _forward;
  std::deque<DrawItem> _own;
  std::vector<Entry> _opaqueEntries, _transparentEntries;
  std::vector<const DrawItem*> _opaque, _transparent;
};
