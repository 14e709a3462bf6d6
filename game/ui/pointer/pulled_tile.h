#pragma once
// PulledTile: lets a finger pull what a tile shows out of its tray, which scrolls up and down: a copy of the picture
// follows the finger. One that begins up or down scrolls the tray. Those who derive from it say what becomes of it:
//
//   class StickerTile : public PulledTile {
//     void OnPulled(const PointerEvent& event) override;  // the finger is there
//     void OnLetGo(bool counts) override;                 // false: the finger was lost, or the tile is gone
//   };
//   "StickerTile": { "Visual": "Picture" }
#include <optional>

#include "input/roles.h"

class CanvasRect;

class PulledTile : public Component,
                   public IPotentialDrag,
                   public IBeginDrag,
                   public IDrag,
                   public IEndDrag,
                   public IPressLost {
  DESCRIBED;

 public:
  Event<> DraggedOut;  // a finger has begun to pull it out

  static bool IsScroll(Vec2 way);  // the way of a finger's first move

  void OnPotentialDrag(const PointerPtr& event) override;
  void OnBeginDrag(const PointerPtr& event) override;
  void OnDrag(const PointerPtr& event) override;
  void OnEndDrag(const PointerPtr& event) override;
  void OnPressLost(const PointerPtr& event) override;

 protected:
  void OnDisabled() override { LetGo(false); }
  virtual void OnPulled(const PointerEvent& event) = 0;
  virtual void OnLetGo(bool counts) = 0;

 private:
  void LetGo(bool counts);

  Ref<CanvasRect> _visual;  // of which a copy follows the finger

  std::optional<int> _finger;  // that holds it; all others scroll
  Ref<CanvasRect> _copy;
};
