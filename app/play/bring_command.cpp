// bring Pizza to 0.4,0.12     a dish by its tag in the cook book, or a thing by its id in the trays
#include "app/play/player.h"
#include "game/alchemy/recipes/alchemy_combination_service.h"
#include "game/alchemy/recipes/alchemy_service.h"
#include "game/core/house_layers.h"
#include "game/core/services/core_services.h"
#include "game/interaction/spawning/coming_thing.h"
#include "game/items/inventory/inventory_service.h"
#include "game/scene/things.h"
#include "physics/physics.h"
#include "render/camera.h"

namespace {
AssetRef<void> FindPlaceholder(const std::string& name) {
  const auto cookBook = CoreServices::Get<IAlchemyService>();
  const std::optional<Tag> tag = Tag::TryGetValue(name);
  if (const AssetRef<Template> dish = cookBook && tag ? cookBook->TryGetAssetReference(*tag) : AssetRef<Template>())
    return dish;
  const auto* thing = GetItemRecord<PropItemData>(name);
  if (!thing || !thing->AssetGuid) throw PlayFailure("neither the cook book nor a tray knows of " + name);
  return AssetRef<void>(thing->AssetGuid);
}

const PlayCommand s_bring("bring", [](Words& words) -> Action {
  const std::string name = words.Next("the tag of a dish or the id of a thing").Text;
  words.Need("to");
  return [name, to = Target::Read(words)](Player& player) {
    constexpr float Lift = 0.02f;
    const Quat toTheChild = FromAngles({0, 180, 0});
    const Ref<Camera> camera = Camera::Main();
    const RayHit hit = camera ? Physics::Raycast(camera->ScreenRay(to.Touch()), {HouseLayers::UnderFinger}) : RayHit();
    if (!hit) throw PlayFailure("there is no room to bring it to");
    ComingThing coming(FindPlaceholder(name), {{}, hit.Point + Vec3(0, Lift, 0), toTheChild});
    const RoutineWait ready = coming.Ready();
    player.WaitUntil([&] { return ready.await_ready(); }, ComingThing::LongestWait);
    player.Frame();  // all of it has started
    if (!coming.Join("Props")) throw PlayFailure(name + " has not come");
    const auto parts = coming.Thing()->GetComponent<IGradualResult>();
    if (!parts) return DropThings({coming.Thing()});
    player.WaitUntil([&] { return parts->IsComplete(); }, ComingThing::LongestWait);
    parts->JoinRoom();
    parts->PutDown();
  };
});
}  // namespace
