#pragma once
// VisualHandler: how a prop looks while a child handles it. All that drags, places and combines things speaks to it.
//
//   prop->GetCachedComponent<VisualHandler>()->SetOutlineColor(InteractionColor::Mergeable, false);
//
// A part of the prop's CompositeObject. The prop has no outline until somebody asks for one.
#include <vector>

#include "game/scene/composites/composite_object.h"
#include "game/visuals/outlines/interaction_colors.h"

class OutlineEffect;
class OutlinePostProcess;
class Renderer;

class VisualHandler : public Component, public ICompositeElement {
  DESCRIBED;

 public:
  // With applyToStack also for all that lies on the prop, at any depth.
  void EnableOutline(bool outlineStatus, bool applyToStack);
  // Switches the outline on, too. All outlines in the room have one colour: the last one that was set.
  void SetOutlineColor(InteractionColor interactionColor, bool applyToStack);
  void SetShadowStatus(bool showShadow);  // of its ShadowCaster

  // For parts that come later, such as what lies in a bowl.
  void AddRenderers(const std::vector<Ref<Renderer>>& renderers);
  void RemoveRenderers(const std::vector<Ref<Renderer>>& renderers);

  Ref<OutlineEffect> Outline() const { return _outlineEffect; }
  void SetOutline(Ref<OutlineEffect> effect) { _outlineEffect = effect; }
  void SetComposite(CompositeObject& composite) override { _composite = composite; }

 protected:
  void OnWake() override;

 private:
  void Author(Authoring& authoring);
  Ref<OutlinePostProcess> PostProcess();  // of the stage camera; empty while that is not registered
  void SetStackOutline(bool status);

  Ref<OutlineEffect> _outlineEffect;  // left out: the one beside it
  Ref<OutlinePostProcess> _outlinePostProcess;
  Ref<CompositeObject> _composite;
};
