#pragma once
// What one camera is about to draw. Everything that can be seen hands in its parts:
//
//   void Canvas::Collect(DrawList& list, const Camera& camera) {
//     DrawOrder order = list.Order(SortLayer, SortOrder, OwnObject().Position());      // one item among the others
//     list.Add(*_mesh, 0, *material, OwnObject().ToWorld(), order, {.MainTexture = texture, .Clip = clip});
//   }
//
// Meshes, materials and blocks must stay as they are until the list is drawn, which happens in the same call.
// Opaque things are drawn near first. Transparent ones by sorting layer, order and depth, far first; those that are
// equal in all three stay in the order in which they came.
#include <optional>
#include <vector>

#include "object/maths.h"
#include "render/shader.h"

class Camera;
class Material;
class Mesh;
class PropertyBlock;
class Texture;
class DrawList;
struct Harmonics;

struct IDrawn {
  virtual ~IDrawn() = default;
  virtual void Collect(DrawList& list, const Camera& camera) = 0;
};

struct DrawOrder {
  int Layer = 0, Order = 0;
  float Depth = 0;  // along the view
};

// Nested masks count up in the lower seven bits of the stencil; the highest belongs to outlines.
struct StencilUse {
  int Reference = 0, ReadMask = 0x7F, WriteMask = 0;
  Compare Test = Compare::Equal;
  int Pass = 0;  // as DrawState::StencilPass
};

struct DrawExtras {
  const PropertyBlock* Block = nullptr;
  const Texture* MainTexture = nullptr;  // shown as "_MainTex" instead of the material's
  std::optional<Vec4> Clip;              // left, bottom, right, top in the mesh's own space; canvas shaders obey it
  std::optional<StencilUse> Stencil;
  std::optional<int> ColorWrite;         // as DrawState::ColorWrite; 0 for shapes that only mask
};

struct DrawItem {
  const Mesh* Shape = nullptr;
  const Material* Look = nullptr;
  int SubMesh = 0;
  int Lightmap = -1;
  Mat4 Pose{1};
  Vec4 LightmapPlace{1, 1, 0, 0};
  const Harmonics* Light = nullptr;        // null: the scene's ambient light alone
  const std::vector<Mat4>* Bones = nullptr;  // already with bind poses, from the mesh into the world
  int InstanceCount = 0;                   // 0: drawn once, at Pose; else at the poses in the buffer
  unsigned InstanceBuffer = 0;
  int MorphIndex = 0;
  DrawExtras Extras;
  DrawOrder Order;
};

class DrawList {
 public:
  explicit DrawList(Vec3 eye, Vec3 forward) : _eye(eye), _forward(forward) {}

  DrawOrder Order(int layer, int order, Vec3 position) const {
    return {layer, order, glm::dot(position - _eye, _forward)};
  }
  void Add(const Mesh& mesh, int subMesh, const Material& material, const Mat4& pose, const DrawOrder& order,
           const DrawExtras& extras = {});
  void Add(const DrawItem& item);

  void Sort();
  const std::vector<DrawItem>& Items() const { return _items; }

 private:
  Vec3 _eye, _forward;
  std::vector<DrawItem> _items;
};
