#pragma once
// StageDoll: the doll in the room while its likeness is dressed. It is put away, with all that it holds and whatever it
// sits on, and comes back in its new clothes. Made while it still stands there: later nothing leads to its place.
#include <optional>

#include "game/scene/proxies/object_proxy.h"

class StageDoll : public Object {
 public:
  explicit StageDoll(Ref<SceneObject> doll);  // none: it is always back
  StageDoll(const StageDoll&) = delete;
  ~StageDoll() override;  // whatever ends the screen: the room looks after the doll again

  Ref<SceneObject> Doll() const { return _doll; }  // as long as it stands there
  const std::optional<Pose>& PoseInRoom() const { return _pose; }
  bool IsHeld() const { return _isHeld; }  // it sits, lies or hangs: its likeness stands
  void PutAway();
  void BringBack();  // at any time: it always comes back anew
  bool IsBack() const;

 private:
  void OnUnloaded();

  Ref<SceneObject> _doll;
  Ref<ObjectProxy> _root;  // what the doll is saved with
  std::optional<Pose> _pose;
  bool _isHeld = false;
  bool _isLeaving = false, _isAway = false, _isWanted = false;
};
