#pragma once
#include "scene/component.h"

// The calls that components get in every frame: by their type's Order, then in the order in which they were switched
// on. Only components that override a call stand in its list.
struct FrameCalls {
  static void Join(Component& component);  // just switched on
  static void ForgetAll();

  static void Run(Callback pass);  // waiting starts first

 private:
  static void RunStarts();
};
