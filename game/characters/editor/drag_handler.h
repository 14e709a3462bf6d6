#pragma once
// CharacterEditorDragHandler: a slider without ends that a finger drags anywhere on an area; a doll is turned by it. It
// stands beside the graphic that catches the finger.
//
//   "CharacterEditorDragHandler": { "Slider": "../Slider" }
#include "canvas/scroll_bar.h"

class Authoring;

class CharacterEditorDragHandler : public Component,
                                   public IPotentialDrag,
                                   public IPointerDown,
                                   public IBeginDrag,
                                   public IDrag,
                                   public IEndDrag {
  DESCRIBED;

 public:
  void OnPotentialDrag(const PointerPtr& event) override { event->UseThreshold = false; }
  void OnPointerDown(const PointerPtr& event) override;
  void OnBeginDrag(const PointerPtr& event) override;
  void OnDrag(const PointerPtr& event) override;
  void OnEndDrag(const PointerPtr&) override { _dragEnded(); }

  // Within the slider's range, which begins anew at its end.
  static float Wrap(const Slider& slider, float value);

 private:
  void Author(Authoring& authoring);

  Ref<Slider> _slider;
  Ref<CanvasRect> _handleSlideArea;  // once across it is the slider's whole length
  Event<> _dragStarted, _dragEnded;
  int _pointerID = 0;
  Vec2 _dragOffset;        // where the finger went down
  float _valueOffset = 0;  // and what the slider said then
};
