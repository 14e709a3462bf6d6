#pragma once
// For tests: a run of the game's code on the real engine, without assets and without a window.
//
//   GameRun game;
//   SceneObject& lamp = SceneObject::Create("Lamp");
//   game.Frames(2);
#include "loop/frame_loop.h"
#include "loop/session.h"

struct GameRun {
  Session Engine;
  GameRun() { StartHook::Run(StartHook::BeforeFirstScene); }
  static void Frames(int count, float seconds = 1 / 60.0f) {
    for (int i = 0; i < count; ++i) FrameLoop::RunFrame(seconds);
  }
};
