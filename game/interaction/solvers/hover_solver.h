#pragma once
// HoverSolver: for a thing that does something with another one: cuts it, fills it, pours into it, melts into it. It
// acts when it is let go there, and a tool as soon as it has been held there for a moment.
//
//   class KnifeSolver : public HoverSolver {
//     bool CanActOn(SceneObject& target) override { return target.GetComponent<Bread>(); }
//     bool Act(SceneObject& target) override { target.GetComponent<Bread>()->Cut(); return false; }
//   };
//
// Both things are outlined from the moment on at which it could act. A derived class names this one as its Base in
// TYPE, or data cannot set the delay.
#include <optional>

#include "game/interaction/solvers/solver.h"
#include "game/visuals/outlines/interaction_colors.h"

class HoverSolver : public ISolver {
  DESCRIBED;

 public:
  void Initialize(SceneObject& root, Ref<VisualHandler> visuals) override;
  bool IsCompatible(const SolverInput& input) override;
  bool ValidateInteraction(const SolverInput& input) override;
  void StartPreview() override;
  void EndPreview() override;
  bool ConfirmInteraction() override;
  void ClearInformation() override;
  Ref<SceneObject> Target() const { return _target; }  // that it hovers over; also in its drop, until that is done

 protected:
  // Asked each frame about the object whose collider the finger points at.
  virtual bool CanActOn(SceneObject& target) = 0;
  // Once for each time that it comes there. True: the held thing is used up, or lies where it belongs; a drop that gets
  // a false falls down nearby.
  virtual bool Act(SceneObject& target) = 0;
  virtual bool IsActingAtDrop() const { return false; }  // only then, not after the delay
  virtual void OnTargetChanged() {}                      // another one is shown, or none
  virtual void OnHoverBegan() {}                         // a tool begins to move
  virtual void OnHoverEnded() {}                         // also when it is let go

  void WaitAgain(float rest = 0);  // acts once more if it stays there; `rest` seconds are added to the delay

  Ref<SceneObject> Root() const { return _root; }  // the held thing

  // How it looks meanwhile.
  InteractionColor OwnColor = InteractionColor::Mergeable;
  bool ShowsShadow = true, HighlightsStack = true;

 private:
  void SetTarget(Ref<SceneObject> target);
  void EndHover();
  bool ActOnce();
  bool HasActedOn(const SceneObject& target) const;

  float _delayDuration = 0.3f;  // seconds
  Ref<SceneObject> _root, _target;
  Ref<VisualHandler> _visuals, _targetVisuals;
  float _actsAt = 0, _restsUntil = 0;
  std::optional<Vec3> _actedAt;  // in this drag
  bool _isHovering = false;
};
