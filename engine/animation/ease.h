#pragma once
// The curves along which things speed up and slow down. Data stores them by name: "OutBack".
#include <cstdint>

enum class Ease : uint8_t {
  Default,  // OutQuad; Linear for punches and for a sequence as a whole
  Linear,
  InSine,
  OutSine,
  InOutSine,
  InQuad,
  OutQuad,
  InOutQuad,
  InCubic,
  OutCubic,
  InOutCubic,
  InQuart,
  OutQuart,
  InOutQuart,
  InQuint,
  OutQuint,
  InOutQuint,
  InExpo,
  OutExpo,
  InOutExpo,
  InCirc,
  OutCirc,
  InOutCirc,
  InElastic,
  OutElastic,
  InOutElastic,
  InBack,
  OutBack,
  InOutBack,
  InBounce,
  OutBounce,
  InOutBounce,
  Flash  // the same as Linear
};

// From the share of time that has passed, 0 to 1, to the share of the way. Back and elastic go beyond both ends.
float Eased(Ease ease, float time);
