#pragma once
// CharacterSolver: a thing that is held before a doll is offered to it. The doll takes, eats or refuses it.
//
//   "Solvers": [{ "type": "DestructionSolver" }, { "type": "CharacterSolver" }, ... ]     // before a shelf behind it
//
// "CallbackReceiver": "SolverCallbackReceiver" hears when a doll is offered it, no longer is, and whether it took it.
//
// What counts is where the child sees the thing: a little above its finger. Food is also at a mouth that the finger
// itself points at, as long and tall things reach further than to their middle.
#include "game/core/house_layers.h"
#include "game/interaction/solvers/solver.h"

class Camera;
class CharacterLookAt;
class Collider;
class IAttachment;
class RigHandlerVIX;
class SolverCallbackReceiver;

class CharacterSolver : public ISolver {
  DESCRIBED;

 public:
  void Initialize(SceneObject& root, Ref<VisualHandler> visuals) override;
  bool IsCompatible(const SolverInput& input) override;
  bool ValidateInteraction(const SolverInput& input) override;
  void StartPreview() override;
  void EndPreview() override;
  bool ConfirmInteraction() override;
  void ClearInformation() override;
  void Dispose() override { ClearInformation(); }

 protected:
  Ref<RigHandlerVIX> Hands() const { return _hands; }  // that it is held out to
  virtual bool IsWelcome(const RigHandlerVIX& hands, const Collider& zone) const;
  void Place();  // where the doll meets it

 private:
  void ShowPreview(bool isShown);
  void ShowShadow(bool isShown) const;
  bool Confirm();
  void SetHands(const Ref<RigHandlerVIX>& hands);
  void SetWatcher(const Ref<CharacterLookAt>& watcher);
  std::span<const RayHit> ZonesAt(const Camera& camera, Vec3 place, std::span<RayHit> buffer) const;
  std::span<const RayHit> MouthAt(const Ray& finger, std::span<RayHit> buffer) const;
  Ref<CharacterLookAt> FindWatcher(const Camera& camera, std::span<const RayHit> behind) const;

  LayerMask _interactionLayerMask = HouseLayers::CharacterArea;
  bool _includeAnchoredCharacter = true;  // false: not to one that sits, lies or hangs somewhere
  Ref<SolverCallbackReceiver> _callbackReceiver;
  Ref<SceneObject> _root;
  Ref<VisualHandler> _visuals;
  Ref<IAttachment> _thing;
  Ref<Collider> _shape;
  Ref<RigHandlerVIX> _hands;
  Ref<CharacterLookAt> _watcher;  // whom it is near
  std::vector<Ref<Collider>> _zones;
  Vec3 _place;
  bool _isPreviewing = false;
};
