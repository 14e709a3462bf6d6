#include "game/dashboard/production_availability.h"

#include <algorithm>

#include "object/type.h"

void ProductionAvailability::Execute() {
  const bool isAnyKept = std::ranges::any_of(AvailableRoots, [](const auto& root) { return bool(root); });
  const bool isKept = std::ranges::count(AvailableRoots, Ref<SceneObject>(OwnObject())) > 0;
  if (!isAnyKept || !isKept) ClearChildTransforms(OwnObject(), AvailableRoots);
  OnProduction();
}

void ProductionAvailability::ClearChildTransforms(SceneObject& parent,
                                                  const std::vector<Ref<SceneObject>>& transformsToKeep) {
  for (int i = int(parent.ChildCount()) - 1; i >= 0; --i) {
    SceneObject& child = parent.Child(i);
    if (std::ranges::count(transformsToKeep, Ref<SceneObject>(child))) continue;
    const bool leadsToOne = std::ranges::any_of(transformsToKeep, [&](const Ref<SceneObject>& kept) {
      for (Ref<SceneObject> above = kept; above; above = above->Parent())
        if (above == Ref<SceneObject>(child)) return true;
      return false;
    });
    leadsToOne ? ClearChildTransforms(child, transformsToKeep) : DestroyLater(Ref<SceneObject>(child));
  }
}

class ProductionSafeguard : public Component {
 protected:
  void OnChildrenChanged() override {
    for (int i = int(OwnObject().ChildCount()) - 1; i >= 0; --i) {
      SceneObject& child = OwnObject().Child(i);
      const auto availability = child.GetComponent<ProductionAvailability>();
      availability ? availability->Execute() : DestroyLater(Ref<SceneObject>(child));
    }
  }
};

TYPE(ProductionAvailability, "Vantor.Debugging.Dashboard.ProductionAvailability") {
  type.Base<Component>();
  type.Field("AvailableRoots", &ProductionAvailability::AvailableRoots);
  type.Event("OnProduction", &ProductionAvailability::OnProduction);
  type.Method("Execute", &ProductionAvailability::Execute);
}
TYPE(ProductionSafeguard, "Vantor.Debugging.Dashboard.ProductionSafeguard") { type.Base<Component>(); }
