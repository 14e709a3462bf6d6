#pragma once
// For tests that try many things on a piece of furniture: the hall without anything in it, and a finger.
//
//   EnterHall();
//   TakeAway(ThingsInHall());
//   SceneObject& fridge = PutInHall("fridge/fridge", {0, 0, 1.7f});
//   LetGoAt(fridge.Find("Bottom")->Position(), PutInHall("mug/mug", {-1.2f, 0, 0.5f}));
#include "animation/camera_rig.h"
#include "assets/catalogue.h"
#include "assets/template.h"
#include "game/core/services/core_services.h"
#include "game/interaction/spawning/coming_thing.h"
#include "game/scene/destruction/destruction_service.h"
#include "game/scene/proxies/proxy_asset_sync.h"
#include "input/input.h"
#include "scene/scenes.h"
#include "tests/screens/lying.h"
#include "tests/screens/packed_game.h"

inline constexpr float HallFrame = 0.04f;

// As if it had always been there: the floor saves it.
inline SceneObject& PutInHall(const std::string& thing, Vec3 place) {
  const StoredAsset* asset = Catalogue::Get()->Find("props/" + thing, WantedAsset::Of<Template>());
  ComingThing coming(AssetRef<void>(asset->Packed->Identity.Id), {{}, place, FromAngles({0, 180, 0})});
  coming.Ready();
  while (!coming.Thing() || !coming.Thing()->IsActive()) PackedGame::Frames(1, HallFrame);
  coming.Join("Props");
  PackedGame::Frames(3, HallFrame);
  return *coming.Thing();
}

inline void FeedFinger(DeviceEvent::Kind kind, Vec2 place) {
  Input::Feed({.Is = kind, .Position = place, .Finger = 1});
  PackedGame::Frames(1, HallFrame);
}

inline void LetGoAt(Vec3 place, const SceneObject& thing) {
  constexpr int Steps = 12;
  const Vec2 from = FindGrip(*thing.GetComponent<Thing>()).value();
  const Vec2 to = Camera::Main()->WorldToScreen(place);
  FeedFinger(DeviceEvent::TouchBegan, from);
  for (int i = 1; i <= Steps; ++i) FeedFinger(DeviceEvent::TouchMoved, glm::mix(from, to, float(i) / Steps));
  PackedGame::Frames(6, HallFrame);
  FeedFinger(DeviceEvent::TouchEnded, to);
}

inline std::vector<Ref<SceneObject>> ThingsInHall() {
  std::vector<Ref<SceneObject>> things;
  for (const Ref<ProxyAssetSync>& thing : Scenes::FindAll<ProxyAssetSync>())
    if (std::abs(thing->OwnObject().Position().x) < 2) things.push_back(thing->OwnObject());
  return things;
}

inline void TakeAway(const std::vector<Ref<SceneObject>>& things) {
  for (const Ref<SceneObject>& thing : things)
    if (thing) CoreServices::Get<IDestructionService>()->HandleDestruction(*thing, false);
  PackedGame::Frames(3, HallFrame);
}

inline void EnterHall() {
  PackedGame::Frames(30);
  Scenes::FindAll<TrackedDolly>()[0]->Position = 3.6f;
  PackedGame::Frames(30);
  for (const Ref<IDestructionZone>& bin : Scenes::FindAll<IDestructionZone>()) DestroyLater(bin.As<Component>());
}
