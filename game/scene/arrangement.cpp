#include "game/scene/arrangement.h"

#include <set>

#include "assets/scene_source.h"
#include "assets/template.h"
#include "authored/authoring.h"
#include "data/version.h"
#include "object/type.h"

TYPE(ArrangedObject, "Vantor.Theatre.Saving.ArrangedObject") {
  type.Field("Placeholder", &ArrangedObject::Placeholder);
  type.Field("Name", &ArrangedObject::Name);
  type.Field("Layer", &ArrangedObject::Layer);
  type.Field("Position", &ArrangedObject::Position);
  type.Field("Rotation", &ArrangedObject::Rotation);
  type.Field("Children", &ArrangedObject::Children);
}
TYPE(Arrangement, "Vantor.Theatre.Saving.Arrangement") {
  type.Base<Asset>();
  type.Field("Room", &Arrangement::Room);
  type.Field("AddedIn", &Arrangement::AddedIn);
  type.Field("Objects", &Arrangement::Objects);
  type.Authoring(&Arrangement::Author);
}

namespace {
void Check(const ArrangedObject& object, const std::string& layer, std::set<std::string>& names, Authoring& authoring) {
  const std::string name = '"' + object.Name + '"';
  if (object.Name.empty()) authoring.Mistake("Objects", "each one needs a \"Name\"");
  if (!object.Placeholder) authoring.Mistake("Objects", name + " needs a \"Placeholder\"");
  if (!names.insert(layer + '/' + object.Name).second)
    authoring.Mistake("Objects", "two in the layer " + layer + " are called " + name);
  for (const ArrangedObject& child : object.Children) Check(child, layer, names, authoring);
}
}  // namespace

void Arrangement::Author(Authoring& authoring) {
  if (!Room) authoring.Mistake("Room", "an arrangement needs its scene");
  if (!AddedIn.empty() && !Version::Parse(AddedIn))
    authoring.Mistake("AddedIn", "expected a version such as \"1.2.0\"");
  std::set<std::string> names;
  for (const ArrangedObject& object : Objects) Check(object, object.Layer, names, authoring);
}
