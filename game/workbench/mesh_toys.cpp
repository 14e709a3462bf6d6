// What can be done to a thing's look without another model: LineNet shows the edges of its coarsest form alone, Coat
// gives it one more material, or takes it away again.
//
//   "LineNet": { "Model": "Ball/MeshRenderer" }
//   "Coat": { "Renderers": ["Robot/MeshRenderer"], "Material": "Workbench/Frost" }
#include "game/visuals/meshes/mesh_data.h"
#include "game/visuals/outlines/outline_effect.h"
#include "object/type.h"

class LineNet : public Component {
  DESCRIBED;

 protected:
  void OnStart() override;

 private:
  Ref<MeshRenderer> _model;
};

class Coat : public Component {
  DESCRIBED;

 public:
  void PutOn() { OutlineEffect::Add(_renderers, _material); }
  void TakeOff() { OutlineEffect::Remove(_renderers, _material); }

 private:
  std::vector<Ref<Renderer>> _renderers;
  Handle<Material> _material;
};

TYPE(LineNet, "Vantor.Workbench.LineNet") {
  type.Base<Component>();
  type.Field("Model", &LineNet::_model);
}
TYPE(Coat, "Vantor.Workbench.Coat") {
  type.Base<Component>();
  type.Field("Renderers", &Coat::_renderers);
  type.Field("Material", &Coat::_material);
  type.Method("PutOn", &Coat::PutOn);
  type.Method("TakeOff", &Coat::TakeOff);
}

void LineNet::OnStart() {
  if (!_model || !_model->GetMesh()) return;
  const Mesh& whole = *_model->GetMesh();
  MeshData data;
  data.CopyVerticesFrom(whole), data.CopySubMeshesFrom(whole);
  for (size_t part = 0; part < data.SubMeshes.size(); ++part) {
    const bool hasForms = !whole.Forms().empty();
    const std::vector<int> corners = hasForms ? whole.Forms().back().SubMeshes[part] : data.SubMeshes[part].Indices;
    MeshSubMeshData& net = data.SubMeshes[part] = {.Topology = Topology::Lines};
    for (size_t i = 0; i < corners.size(); ++i)
      net.Indices.insert(net.Indices.end(), {corners[i], corners[i % 3 == 2 ? i - 2 : i + 1]});
  }
  const Handle<Mesh> net = MakeAsset<Mesh>("Net");
  data.CopyTo(*net);
  _model->SetMesh(net);
}
