#pragma once
// Renderers: what can be seen on a scene object.
//
//   Ref<Renderer> renderer = mug->GetBelow<Renderer>();
//   renderer->OwnMaterials()[0]->Set("_Color", Color{1, 0, 0});     // only this mug turns red
#include <optional>
#include <string_view>
#include <vector>

#include "object/maths.h"
#include "render/draw_list.h"
#include "render/material.h"
#include "render/mesh.h"
#include "scene/component.h"

struct ViewPoint;

// One list of materials. Entry i draws sub-mesh i; for a missing one the last serves. Entries beyond the sub-meshes
// draw sub-mesh 0 again, in order, right after: stickers and fades.
class Renderer : public Component {
 public:
  const std::vector<Handle<Material>>& Materials() const { return _materials; }
  void SetMaterials(std::vector<Handle<Material>> materials);
  // First replaces each entry by a copy of this renderer's own, once.
  const std::vector<Handle<Material>>& OwnMaterials();

  const std::optional<PropertyBlock>& Block() const { return _block; }
  void SetBlock(std::optional<PropertyBlock> block);  // replaces the former; none removes it

  virtual Bounds WorldBounds() const = 0;  // right at any time, also when inactive

  int SortLayer = 0, SortOrder = 0;  // among transparent things
  bool CastsShadows = true, UsesProbes = true;
  Ref<SceneObject> ProbeAnchor;  // where the light is taken; none: the middle of its bounds
  int Lightmap = -1;             // an index of Lighting::Lightmaps(); -1: none
  Vec4 LightmapPlace{1, 1, 0, 0};

  // For what draws: all its parts in their present pose; those without a material too.
  virtual void Parts(std::vector<DrawItem>& into) = 0;
  // False while it changes without being told: then its parts are asked for at each render, and once more after.
  virtual bool IsAtRest() const { return true; }
  // Before each view that sees it, for shapes that turn to the eye.
  virtual void Face(const ViewPoint& view) {}
  // Another one after every change that moves its shadow.
  virtual uint64_t State() const;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  void LookChanged();
  // Its sub-meshes, then extra materials on sub-mesh 0.
  void MeshParts(const Mesh& mesh, DrawItem common, std::vector<DrawItem>& into) const;
  // The same with `plain` while it has no materials.
  void MeshParts(const Mesh& mesh, const Material& plain, DrawItem common, std::vector<DrawItem>& into) const;

 private:
  DESCRIBED;
  friend class RenderWorld;
  std::vector<Handle<Material>> _materials;
  std::vector<Handle<Material>> _own;  // copies made for this renderer
  std::optional<PropertyBlock> _block;
  uint32_t _lookVersion = 0;
  int _place = -1;  // in the world's list, while it is enabled
};

class MeshRenderer : public Renderer {
 public:
  const Handle<Mesh>& GetMesh() const { return _mesh; }
  void SetMesh(Handle<Mesh> mesh);

  Bounds WorldBounds() const override;
  void Parts(std::vector<DrawItem>& into) override;
  bool IsAtRest() const override;
  uint64_t State() const override;

 private:
  DESCRIBED;
  Handle<Mesh> _mesh;
  uint32_t _drawnVersion = 0;  // of the mesh
};

// A mesh that bones move and morphs change.
class SkinnedMeshRenderer : public MeshRenderer {
 public:
  std::vector<Ref<SceneObject>> Bones;  // as in the mesh; a missing one counts as the renderer's own object
  std::optional<Bounds> LocalBounds;    // around the root bone; none: the bounds follow every bone
  Ref<SceneObject> RootBone;            // none: the renderer's own object

  float Morph(std::string_view name) const;
  void SetMorph(std::string_view name, float weight);  // ends at 0 and 1; unknown names do no harm

  // The present pose as a plain mesh, relative to the renderer's position and rotation, with its scale.
  void Bake(Mesh& into) const;
  void SkinnedPositions(std::vector<Vec3>& world) const;
  // For who needs but a few of them: the shape before its bones move it, and what each bone does to it. No bones: the
  // renderer's own object moves it.
  const Mesh& Morphed() const;
  void PoseBones(std::vector<Mat4>& toWorld) const;
  static Vec3 MovedByBones(Vec3 vertex, const BoneWeights& weights, const std::vector<Mat4>& toWorld);

  Bounds WorldBounds() const override;
  void Parts(std::vector<DrawItem>& into) override;
  bool IsAtRest() const override { return State() == _drawnState; }
  uint64_t State() const override;

 private:
  DESCRIBED;
  const SceneObject& BoneAt(size_t index) const;

  struct MorphWeight {
    std::string Name;
    float Weight = 0;
  };
  std::vector<MorphWeight> _morphs;
  std::vector<Mat4> _pose;                            // what the last draw used
  mutable Handle<Mesh> _morphed;                      // none until a weight differs from 0
  mutable std::pair<int32_t, uint32_t> _morphedFrom;  // whose shape that is, and which version
  uint64_t _drawnState = 0;
  mutable bool _morphsChanged = false;
};

class SpriteRenderer : public Renderer {
 public:
  const Handle<Sprite>& Picture() const { return _picture; }
  void SetPicture(Handle<Sprite> picture);
  Color Tint;

  Bounds WorldBounds() const override;
  void Parts(std::vector<DrawItem>& into) override;
  bool IsAtRest() const override;

 private:
  DESCRIBED;
  Handle<Sprite> _picture;
  Handle<Mesh> _mesh;
  Color _shownTint;
  Vec2 _shownSize;
};
