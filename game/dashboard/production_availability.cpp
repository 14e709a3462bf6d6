/*
 * Takes out of a tree of scene objects what production must not show, and then fires OnProduction.
 * Execute works on its own object; the safeguard runs it on each child whenever the children of
 * its object change.
 */
#include "game/dashboard/production_availability.h"

#include <algorithm>

#include "object/type.h"

void ProductionAvailability::Execute() {
  if (AvailableRoots.empty()) {
    // With no roots named the object stays, but empty.
    for (int i = int(OwnObject().ChildCount()) - 1; i >= 0; --i) DestroyLater(Ref<SceneObject>(OwnObject().Child(i)));
  } else if (!std::ranges::count(AvailableRoots, Ref<SceneObject>(OwnObject()))) {
    ClearChildTransforms(OwnObject(), AvailableRoots);
  }
  OnProduction();
}

void ProductionAvailability::ClearChildTransforms(SceneObject& node, const std::vector<Ref<SceneObject>>& kept) {
  // With A above B and D, and B kept, A stays as the way to B, and D goes with all below it. An
  // empty reference among the roots matches nothing.
  const bool stays = std::ranges::any_of(
      kept, [&](const Ref<SceneObject>& root) { return root && (node.IsBelow(*root) || root->IsBelow(node)); });
  if (!stays) return DestroyLater(Ref<SceneObject>(node));
  for (int i = int(node.ChildCount()) - 1; i >= 0; --i) ClearChildTransforms(node.Child(i), kept);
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
