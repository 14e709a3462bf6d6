#pragma once
// ClothingDesignerTrayState: a step with a tray at the right. The buttons come once the tray is there, and the next
// step begins once it has gone.
//
//   class ColorsState : public ClothingDesignerTrayState {
//     Ref<ClothingDesignerTray> Tray() const override { return _tray; }
//     void OnTrayShowing() override { _tray->SetColors(Context.Data->ColorPalettes); }
//     void OnTrayHiding() override { ... }
//   };
#include "game/designer/designer.h"
#include "object/maths.h"

class ClothingDesignerTray;
class HintController;
class IHideable;
class IShowable;

class ClothingDesignerTrayState : public ClothingDesignerState {
 public:
  using ClothingDesignerState::ClothingDesignerState;
  void Enter() final;
  void Exit() final;

 protected:
  virtual Ref<ClothingDesignerTray> Tray() const = 0;  // none: the step does without
  virtual void OnTrayShowing() {}                      // to fill it, and to listen to it
  virtual void OnTrayShown();                          // "back" and "go on" can be pressed
  virtual void OnTrayHiding() {}                       // the step is being left
  virtual void OnTrayHidden() {}                       // IsRevertRequested still counts
  virtual bool CanLeave() const { return true; }       // else it calls TryLeave once it can

  virtual void OnLeft() {}  // just before the next step begins

  // Hands for whoever does nothing. The tray is there: one shows what can be done, until something has been chosen from
  // it. From then on one shows how to go on.
  virtual void ShowHands() { ShowHand(false); }
  virtual void ShowWayOn();
  void ShowHand(bool isAtOnce);  // the one that is due
  virtual bool HasChosen() const { return _hasChosen; }

  // On the garment, in the world: a hand that shows what can be done draws a cell there. None: it taps one.
  virtual std::optional<Vec3> HandTarget() const { return {}; }

  void TryLeave();

 private:
  void OnShown();
  void OnChosen();
  Ref<HintController> Hands() const;
  void OnHidden();
  bool _isLeaving = false, _isHiding = false, _hasChosen = false;
};
