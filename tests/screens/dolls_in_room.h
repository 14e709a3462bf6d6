#pragma once
// For tests: dolls in one room of the house, and a finger that lets them go.
//
//   DollsInRoom kitchen(Rooms[0]);
//   kitchen.Bring("fangor");
//   const std::optional<Vec3> hand = kitchen.LetGo(*kitchen.Dolls[0], {640, 300});  // of the picture
#include <ctime>

#include "game/core/services/core_services.h"
#include "game/props/elevator_gates.h"
#include "game/scene/destruction/destruction_service.h"
#include "input/input.h"
#include "tests/screens/lying.h"
#include "tests/screens/rooms.h"

struct DollsInRoom {
  static constexpr float Frame = 1 / 30.0f;
  PackedGame Game;
  float Middle;
  std::vector<Ref<Thing>> Dolls;
  double LongestFrame = 0;  // milliseconds of this thread's work, until whoever was let go last had landed

  explicit DollsInRoom(const Room& room, Int2 size = {1280, 720})
      : Game({.StartScene = room.Floor, .Size = size}), Middle(room.Middle) {
    LookInto(room);
    if (size.x < size.y) {  // there the view has to stand right before the room's middle
      Scenes::FindAll<TrackedDolly>()[0]->Position += Middle - Camera::Main()->OwnObject().Position().x;
      PackedGame::Frames(30);
    }
    for (const Ref<ElevatorGates>& cage : Scenes::FindAll<ElevatorGates>())  // it would ride away with a doll
      cage->OwnObject().SetActive(false);
    for (const Ref<IDestructionZone>& bin : Scenes::FindAll<IDestructionZone>())  // a doll over one is tidied away
      DestroyLater(bin.As<Component>());
    SendAway();
  }

  static void SendAway() {
    for (const Ref<Thing>& thing : Scenes::FindAll<Thing>())
      if (HasTag(thing->OwnObject(), CharacterTags::Character))
        CoreServices::Get<IDestructionService>()->HandleDestruction(thing->OwnObject(), true);
    PackedGame::Frames(5, Frame);
  }

  void Bring(const std::string& name) {
    SceneObject& doll = PackedGame::Put("dolls/" + name + '/' + name, {Middle + 0.1f, 0, 0.15f});
    doll.Parent()->SetRotation(FromAngles({0, 180, 0}));
    PackedGame::Frames(3, Frame);
    Dolls.push_back(doll.GetComponent<Thing>());
  }

  // Where the hand let her go. None: no finger could take her.
  std::optional<Vec3> LetGo(const Thing& doll, Vec2 finger) {
    constexpr int Steps = 5, Held = 10, Lands = 60;  // frames
    const std::optional<Vec2> grip = FindGrip(doll);
    if (!grip) return {};
    const auto feed = [](DeviceEvent::Kind kind, Vec2 place) {
      Input::Feed({.Is = kind, .Position = place, .Finger = 1});
      PackedGame::Frames(1, Frame);
    };
    feed(DeviceEvent::TouchBegan, *grip);
    for (int step = 1; step <= Steps; ++step)
      feed(DeviceEvent::TouchMoved, glm::mix(*grip, finger, float(step) / Steps));
    PackedGame::Frames(Held, Frame);
    const Vec3 hand = doll.OwnObject().Position();
    Input::Feed({.Is = DeviceEvent::TouchEnded, .Position = finger, .Finger = 1});
    LongestFrame = 0;
    for (int frame = 0; frame < Lands && (frame < 2 || doll.IsDropping()); ++frame) {  // friends look in the second one
      const double begin = WorkSoFar();
      PackedGame::Frames(1, Frame);
      LongestFrame = std::max(LongestFrame, WorkSoFar() - begin);
    }
    return hand;
  }

  static double WorkSoFar() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
  }
};
