/*
 * Turns a finger's sideways way across an area into a slider value that runs round instead of
 * stopping. OnPointerDown notes the finger, its place and the slider's value; OnDrag reckons from
 * these and not from the step before, so rounding does not add up. Wrap is static because
 * CharacterPreviewRotator uses it too.
 */
#include "game/characters/editor/drag_handler.h"

#include <cmath>

#include "authored/authoring.h"
#include "canvas/canvas_rect.h"
#include "object/type.h"

TYPE(CharacterEditorDragHandler, "Vantor.VIX.CharacterEditor.CharacterEditorDragHandler") {
  type.Base<Component>();
  type.Field("Slider", &CharacterEditorDragHandler::_slider);
  type.Field("HandleSlideArea", &CharacterEditorDragHandler::_handleSlideArea);
  type.Event("DragStarted", &CharacterEditorDragHandler::_dragStarted);
  type.Event("DragEnded", &CharacterEditorDragHandler::_dragEnded);
  type.Authoring(&CharacterEditorDragHandler::Author);
}

void CharacterEditorDragHandler::Author(Authoring& authoring) {
  authoring.Default(_handleSlideArea, GetComponent<CanvasRect>());
}

float CharacterEditorDragHandler::Wrap(const Slider& slider, float value) {
  const float length = slider.Maximum() - slider.Minimum();
  if (length <= 0) return slider.Minimum();
  // fmod keeps the sign of its first argument, hence the correction below: between 0 and 1, 1.25
  // gives 0.25, -0.25 gives 0.75, and the maximum itself gives 0.
  const float past = std::fmod(value - slider.Minimum(), length);
  return slider.Minimum() + (past < 0 ? past + length : past);
}

void CharacterEditorDragHandler::OnPointerDown(const PointerPtr& event) {
  _pointerID = event->Id;
  if (_handleSlideArea) _dragOffset = _handleSlideArea->ToLocal(event->Position, event->PressCamera()).value_or(Vec2());
  if (_slider) _valueOffset = _slider->Value();
}

void CharacterEditorDragHandler::OnBeginDrag(const PointerPtr& event) {
  if (event->Dragged != OwnObject()) _pointerID = event->Id;
  _dragStarted();
}

void CharacterEditorDragHandler::OnDrag(const PointerPtr& event) {
  if (event->Id != _pointerID || !_slider || !_slider->IsActiveAndEnabled() || !_handleSlideArea) return;
  const float width = _handleSlideArea->Size().x;
  const std::optional<Vec2> place = _handleSlideArea->ToLocal(event->Position, event->PressCamera());
  // One width adds 1 to the value: 100 of 400 to the right, begun at 0.9, makes 1.15, wrapped to
  // 0.15.
  if (place && width > 0) _slider->SetValue(Wrap(*_slider, (place->x - _dragOffset.x) / width + _valueOffset));
}
