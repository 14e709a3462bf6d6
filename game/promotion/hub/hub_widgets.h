#pragma once
// What the hub's window is made of.
#include "loop/request.h"
#include "render/material.h"
#include "scene/component.h"

class CanvasRect;
class Image;
class VUIText;

// Fades a picture in, quickly at first. After as many seconds as its Speed says, two thirds are there.
class UIImageAlpha : public Component {
  DESCRIBED;

 public:
  void StartFadeIn();

 protected:
  void OnDisabled() override;

 private:
  Routine FadeIn();
  void SetAlpha(float alpha);

  Ref<Image> _targetImage;
  float _startAlpha = 0, _endAlpha = 1, _speed = 3;
  float _authoredAlpha = 1;
  RunningRoutine _fading;
};

// The plate behind the word that tells what this is: its right end stays, the left one makes room for long words.
class UILocalizedAdText : public Component {
  DESCRIBED;

 public:
  void UpdateAdText();

 protected:
  void OnWake() override;

 private:
  Ref<VUIText> _adText;
  Ref<CanvasRect> _adTextColorFill;
  float _rectLength = 0;  // its left end, as authored
};

// The glass of an upright window and what stands behind it. Less to show needs less of both.
class UIContentContainer : public Component {
  DESCRIBED;

 public:
  static constexpr float OneShelf = 308;  // its height

  static void Adjust(const Component& view, float offset);  // both, if it stands in such a window
  void AdjustPanelHeight(float offset);
  void AdjustBlurbPosition(float offset);

 private:
  Ref<CanvasRect> _panelTransform, _blurbTransform;
};
