// MeshSwap: gives a part of a thing another shape, which is loaded when it is asked for.
//
//   "MeshSwap": { "MeshFilter": "Model/MeshRenderer", "Meshes": ["props/toys/star.glb#Star"] }
#include "game/visuals/swaps/loaded_swap.h"
#include "object/type.h"
#include "render/renderer.h"

class MeshSwap : public Component {
  DESCRIBED;

 public:
  void SetMeshIndex(int32_t index) {  // one that there is not changes nothing
    if (index >= 0 && size_t(index) < _meshes.size()) SetMesh(_meshes[size_t(index)]);
  }
  void SetMesh(const AssetRef<Mesh>& mesh) {  // as soon as it is loaded
    _loaded.Load(*this, mesh, [this](const Handle<Mesh>& loaded) {
      if (_meshFilter) _meshFilter->SetMesh(loaded);
      _meshLoaded(this);
    });
  }
  void SetMeshNow(const Handle<Mesh>& mesh) {
    _loaded.Release();
    if (_meshFilter) _meshFilter->SetMesh(mesh);
  }

 protected:
  void OnDestroyed() override { _loaded.Release(); }

 private:
  Event<Ref<MeshSwap>> _meshLoaded;
  Ref<MeshRenderer> _meshFilter;
  std::vector<AssetRef<Mesh>> _meshes;
  LoadedSwap<Mesh> _loaded;
};

TYPE(MeshSwap, "Vantor.Game.Visuals.MeshSwap") {
  type.Base<Component>();
  type.Field("MeshFilter", &MeshSwap::_meshFilter);
  type.Field("Meshes", &MeshSwap::_meshes);
  type.Event("MeshLoaded", &MeshSwap::_meshLoaded);
  type.Method("SetMesh", &MeshSwap::SetMeshIndex);
  type.Method("SetMeshReference", &MeshSwap::SetMesh);
  type.Method("SetMeshNow", &MeshSwap::SetMeshNow);
}
