/*
 * Turns frame lengths into rates and averages them twice, over the running interval and over all
 * counted frames. OnUpdate gathers the rates and, when the interval ends, rebuilds the text and
 * clears only the interval's sums. Show puts that text on a label, which it builds on first use.
 */
#include "game/core/scene/show_fps.h"

#include "canvas/canvas.h"
#include "canvas/label.h"
#include "data/text.h"
#include "loop/time.h"
#include "object/type.h"

TYPE(ShowFPS, "Vantor.Debugging.ShowFPS") {
  type.Base<Component>();
  type.Field("ShowFPS", &ShowFPS::_showFPS);
}

void ShowFPS::OnUpdate() {
  _timeLeft -= Time::Delta();
  if (Time::RawDelta() > 0) {
    const double rate = 1 / double(Time::RawDelta());
    // The mean is one of rates, not of frames over time: 0.01 s and 0.04 s give (100 + 25) / 2 =
    // 62.5.
    _accumulatedTime += rate;
    _totalAccumulated += rate;
    ++_frames;
    ++_totalFrames;
  }
  // With no counted frame there is nothing to divide by, so the text waits for one.
  if (_timeLeft > 0 || _frames == 0) return;
  _outputText =
      FixedText(_accumulatedTime / _frames, 2) + " fps " + FixedText(_totalAccumulated / _totalFrames, 2) + " avg fps";
  _accumulatedTime = 0;
  _frames = 0;
  _timeLeft = UpdateInterval;
  // The text is renewed even while it is not shown, because OutputText hands it out.
  if (_showFPS) Show();
}

void ShowFPS::Show() {
  if (!_label) {
    SceneObject& top = SceneObject::Create("Frame rate", OwnObject());
    Canvas& canvas = top.AddComponent<Canvas>();
    canvas.SetOwnOrder(true);
    canvas.SetSortOrder(32767);
    const auto place = [](SceneObject& object, Rect area) {
      CanvasRect& rectangle = CanvasRect::Of(object);
      rectangle.PlaceInside(Axis::X, area.X, area.Width);
      rectangle.PlaceInside(Axis::Y, area.Y, area.Height);
    };
    SceneObject& box = SceneObject::Create("Box", top);
    place(box, {8, 8, 250, 28});
    Image& back = box.AddComponent<Image>();
    back.SetOwnColor({0, 0, 0, 0.6f});
    back.RaycastTarget = false;
    SceneObject& text = SceneObject::Create("Text", box);
    place(text, {10, 5, 240, 22});
    _label = text.AddComponent<Label>();
    _label->RaycastTarget = false;
  }
  _label->SetText(_outputText);
}
