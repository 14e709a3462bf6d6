#pragma once
// For tests that play in each room of the house.
//
//   PackedGame game({.StartScene = room.Floor});
//   LookInto(room);
#include "animation/camera_rig.h"
#include "game/visuals/cameras/dolly_camera_follow_handler.h"
#include "render/light.h"
#include "scene/scenes.h"
#include "tests/screens/packed_game.h"

struct Room {
  const char *Name, *Floor;
  float View, Middle;  // of the camera on its way, and of the room
};
inline constexpr Room Rooms[] = {{"Kitchen", "MainFloor", 0, -4},   {"Hall", "MainFloor", 3.6f, 0},
                                 {"Cafe", "MainFloor", 7.2f, 4},    {"Attic", "DormRoom", 0, -8},
                                 {"Velvet", "DormRoom", 3.6f, -4},  {"Hangout", "DormRoom", 7.6f, 0},
                                 {"Workshop", "DormRoom", 11.2f, 4}};

// The view stays there, whatever a finger does.
inline void LookInto(const Room& room) {
  Scenes::FindAll<TrackedDolly>()[0]->Position = room.View;
  PackedGame::Frames(60);
  for (const Ref<Light>& light : Scenes::FindAll<Light>()) light->Shadow = ShadowKind::None;  // nobody looks at them
  Scenes::FindAll<DollyCameraFollowHandler>()[0]->SetEnabled(false);
}
