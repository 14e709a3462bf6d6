#include "game/scene/composites/composite_object.h"

#include <algorithm>

#include "authored/authoring.h"
#include "game/core/services/disposable.h"
#include "object/type.h"

void CompositeObject::AddComponent(Component& part) {
  if (std::ranges::find(_components, Ref<Component>(part)) == _components.end()) _components.emplace_back(part);
}

void CompositeObject::RemoveComponent(const Component& part) {
  std::erase_if(_components, [&](const Ref<Component>& known) { return known.Get() == &part; });
}

void CompositeObject::SetUp() {
  _isSetUp = true;
  for (size_t i = 0; i < _components.size(); ++i)
    if (const Ref<ICompositeElement> element = PartAs<ICompositeElement>(i, {})) element->SetComposite(*this);
}

void CompositeObject::OnDestroyed() {
  ForEachCachedComponent<IDisposable>([](Ref<IDisposable> part) { part->Dispose(); });
  _components.clear();
}

void CompositeObject::Author(Authoring& authoring) {
  std::vector<Ref<Component>> parts;
  for (const Ref<Component>& part : GetAllBelow<Component>(Inactive::Include))
    if (part->GetAbove<CompositeObject>() == this && part != this) parts.push_back(part);
  authoring.Default(_components, std::move(parts));
}

TYPE(CompositeObject, "Vantor.Game.CompositeObjects.CompositeObject") {
  type.Base<Component>();
  type.Field("Components", &CompositeObject::_components);
  type.Authoring(&CompositeObject::Author);
}
