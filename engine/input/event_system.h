#pragma once
// EventSystem: brings each finger to what lies under it, on canvases and in the room alike.
//
// Its pointer module follows the fingers; raycasters say what they touch. Several event systems may exist: the one that
// was enabled last is current and alone has an active module; disabling it brings back the one before.
#include <vector>

#include "input/input.h"
#include "input/roles.h"
#include "object/described.h"

// Says what lies under a finger. Derived classes that override OnEnabled or OnDisabled call these too.
class Raycaster : public Component {
 public:
  virtual Ref<Camera> EventCamera() const = 0;  // none: an overlay
  virtual bool CanSee() const { return true; }  // false: left out, as its camera is off
  virtual void Raycast(const PointerPtr& event, std::vector<PointerHit>& hits) = 0;  // appends
  static const std::vector<Ref<Raycaster>>& Enabled();

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
};

// Where a module takes its fingers from. This one: the device's touches, else the mouse while its button is held.
class TouchSource : public Component {
 public:
  virtual int Count() const;
  virtual Touch Get(int index) const;
};

class PointerModule : public Component {
  DESCRIBED;

 public:
  // Called by the event system: each frame while active, and when that changes. A module that is deactivated sends
  // exits, clears the selection and forgets all presses; a finger that stays down does nothing more until it lifts.
  virtual void Process();
  virtual void Activate();
  virtual void Deactivate();
  bool IsActiveModule() const { return _isActive; }

  Ref<TouchSource> Source;                                        // none: the device
  std::vector<PointerPtr> Pointers() const { return _pointers; }  // fingers that are down

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void ProcessTouch(const Touch& touch);
  void Press(const PointerPtr& event);
  void Move(const PointerPtr& event);
  void Lift(const PointerPtr& event, bool isCanceled);
  // Any handler may deactivate the module; from then on that press does nothing more.
  bool IsTracked(const PointerPtr& event) const;
  void ProcessSelection();
  void ProcessWheel();

  std::vector<PointerPtr> _pointers;
  bool _isActive = false;
};

class EventSystem : public Component {
  DESCRIBED;

 public:
  static Ref<EventSystem> Current();

  int DragThreshold = 10;  // pixels from the press at which a drag begins
  Ref<SceneObject> FirstSelected;

  Ref<SceneObject> Selected() const { return _selected; }
  void Select(Ref<SceneObject> object);  // none clears
  Ref<PointerModule> Module() const;     // on the same object; stays, also while deactivated
  void Raycast(const PointerPtr& event, std::vector<PointerHit>& hits) const;  // of all raycasters, the front one first

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Ref<SceneObject> _selected;
  bool _isSelecting = false;
};
