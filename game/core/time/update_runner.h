#pragma once
// UpdateRunner: a call each frame for whoever is no component.
//
//   UpdateRunner::UpdateCallback.Add(this, &NtpClient::Step);
//
// It stands from before the first scene until the end, on an object of its own, and calls among the other components.
#include "game/core/time/frame_event.h"
#include "scene/component.h"

class UpdateRunner : public Component {
 public:
  static inline FrameEvent UpdateCallback, LateUpdateCallback;

  static UpdateRunner& Instance();  // made when it is missing

 private:
  void OnUpdate() override { UpdateCallback(); }
  void OnLateUpdate() override { LateUpdateCallback(); }
};
