#include "render/renderer.h"

#include <algorithm>

#include "object/type.h"
#include "render/frame/world.h"
#include "scene/scene_object.h"

TYPE(Renderer, "Vantor.Engine.Renderer") {
  type.Base<Component>();
  type.Field("Materials", &Renderer::Materials, &Renderer::SetMaterials);
  type.Field("SortLayer", &Renderer::SortLayer);
  type.Field("SortOrder", &Renderer::SortOrder);
  type.Field("CastsShadows", &Renderer::CastsShadows);
  type.Field("UsesProbes", &Renderer::UsesProbes);
  type.Field("ProbeAnchor", &Renderer::ProbeAnchor);
  type.Field("Lightmap", &Renderer::Lightmap);
  type.Field("LightmapPlace", &Renderer::LightmapPlace);
}
TYPE(MeshRenderer, "Vantor.Engine.MeshRenderer") {
  type.Base<Renderer>();
  type.Field("Mesh", &MeshRenderer::GetMesh, &MeshRenderer::SetMesh);
}

void Renderer::SetMaterials(std::vector<Handle<Material>> materials) {
  _materials = std::move(materials);
  LookChanged();
}

const std::vector<Handle<Material>>& Renderer::OwnMaterials() {
  for (Handle<Material>& material : _materials) {
    if (!material || std::find(_own.begin(), _own.end(), material) != _own.end()) continue;
    material = material->Copy();
    _own.push_back(material);
    LookChanged();
  }
  std::erase_if(_own, [&](const Handle<Material>& own) {
    return std::find(_materials.begin(), _materials.end(), own) == _materials.end();
  });
  return _materials;
}

void Renderer::SetBlock(std::optional<PropertyBlock> block) {
  _block = std::move(block);
  LookChanged();
}

void Renderer::OnEnabled() { RenderWorld::Get().Add(*this); }
void Renderer::OnDisabled() { RenderWorld::Get().Remove(*this); }
void Renderer::LookChanged() {
  ++_lookVersion;
  if (_place >= 0) RenderWorld::Get().LookChanged(*this);
}

static uint64_t Mixed(uint64_t a, uint64_t b) { return a * 0x9E3779B97F4A7C15u + (b << 1); }

uint64_t Renderer::State() const { return Mixed(_lookVersion + 1, OwnObject().PoseVersion()) | 1; }

void Renderer::MeshParts(const Mesh& mesh, DrawItem common, std::vector<DrawItem>& into) const {
  int subMeshes = mesh.SubMeshCount(), materials = int(_materials.size());
  const Material* plain = common.Look;
  common.Shape = &mesh;
  common.Extras.Block = _block ? &*_block : nullptr;
  for (int i = 0; i < std::max(subMeshes, materials); ++i) {
    common.SubMesh = i < subMeshes ? i : 0;
    common.Look = materials > 0 ? _materials[std::min(i, materials - 1)].Get() : plain;
    into.push_back(common);
  }
}

void Renderer::MeshParts(const Mesh& mesh, const Material& plain, DrawItem common, std::vector<DrawItem>& into) const {
  common.Look = &plain;
  MeshParts(mesh, common, into);
}

void MeshRenderer::SetMesh(Handle<Mesh> mesh) {
  _mesh = std::move(mesh);
  LookChanged();
}

Bounds MeshRenderer::WorldBounds() const {
  return BoundsThrough(_mesh ? _mesh->LocalBounds() : Bounds{}, OwnObject().ToWorld());
}

bool MeshRenderer::IsAtRest() const { return (_mesh ? _mesh->Version() : 0) == _drawnVersion; }
uint64_t MeshRenderer::State() const { return Mixed(Renderer::State(), _mesh ? _mesh->Version() : 0) | 1; }

void MeshRenderer::Parts(std::vector<DrawItem>& into) {
  _drawnVersion = _mesh ? _mesh->Version() : 0;
  if (!_mesh) return;
  DrawItem common;
  common.Pose = OwnObject().ToWorld();
  MeshParts(*_mesh, common, into);
}
