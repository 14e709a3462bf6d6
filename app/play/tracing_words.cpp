// expect things traced      each of what `remember things` has found is still there, once, or went as things may go
#include "app/play/tracing_words.h"

#include <algorithm>
#include <map>

#include "app/play/player.h"
#include "data/files.h"
#include "data/json.h"
#include "game/alchemy/recipes/combinable_behaviour.h"
#include "game/characters/character_proxy_data.h"
#include "game/core/services/core_services.h"
#include "game/core/time/update_runner.h"
#include "game/persistence/records/record_store.h"
#include "game/scene/destruction/destruction_service.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/proxies/proxy_asset_sync.h"
#include "game/scene/tags/prop_tags.h"
#include "game/scene/theatre/layer_list.h"
#include "game/scene/things.h"
#include "object/log.h"

namespace {
std::string MemoryPath() { return Files::Profile() + "/remembered_things.json"; }
std::string GonePath() { return Files::Profile() + "/gone_things.json"; }

ValueMap ReadMap(const std::string& path) {
  const auto text = Files::ReadText(path);
  return text ? *ParseJson(*text).Get<ValueMap>() : ValueMap();
}

// Sees what leaves the house, and why: into a bin, eaten, or made into something else.
class Witness : public Object {
 public:
  Witness() { UpdateRunner::UpdateCallback.Add(this, &Witness::Step); }

 private:
  void Step() {
    const auto service = CoreServices::Get<IDestructionService>();
    if (!service || service == _service) return;
    _service = service;
    _service->ObjectDestroyed.Add(this, &Witness::OnDestroyed);
  }

  void OnDestroyed(Ref<SceneObject> thing, Ref<IDestructionZone> zone) {
    const Ref<ObjectProxy> placeholder = PlaceholderOf(*thing);
    if (!placeholder) return;
    const bool isUsed = HasTag(*thing, PropTags::Food) || HasTag(*thing, PropTags::Drink) ||
                        HasTag(*thing, PropTags::Potion) || HasTag(*thing, PropTags::Balloon) ||  // that one has burst
                        thing->GetBelow<CombinableBehaviour>();
    if (!zone && !isUsed) return;  // it has no reason to go
    const std::string how = zone ? "thrown into " + zone->ID() : "used up";
    Log::Message(placeholder->Name() + " is " + how);
    ValueMap gone = ReadMap(GonePath());
    gone.Set(placeholder->ID().Value(), how);
    Files::WriteText(GonePath(), WriteJson(gone));
  }

  Ref<IDestructionService> _service;
};

struct Found {
  std::string Name;
  std::vector<std::string> Places;  // what it stands on, or the room's layer
};
using House = std::map<std::string, Found>;  // by ID

void Note(const ObjectProxyData& thing, const std::string& place, House& house) {
  Found& found = house[thing.ID->Value()];
  found.Name = thing.Name.value_or("");
  found.Places.push_back(place);
  for (const auto& child : thing.ChildrenData) Note(*child, found.Name, house);
}

House SearchHouse() {
  RecordStore::Finish();
  std::map<std::string, std::vector<std::string>> layers;  // by the thing's file
  for (const std::string& layer : RecordStore::List("ProxyDescriptorList/")) {
    const std::optional<ProxyDescriptorList> list = ParseLayerList(*RecordStore::Read(layer));
    for (const ProxyDescriptor& thing : list->Items.value())
      layers[ObjectProxyData::GetFilePath(*thing.ID)].push_back(layer);
  }

  House house;
  std::vector<std::shared_ptr<ObjectProxyData>> dolls;
  for (const std::string& file : RecordStore::List("ObjectProxyData/")) {
    const auto thing = ObjectProxyData::Deserialize(*RecordStore::Read(file));
    if (dynamic_cast<const CharacterProxyData*>(thing.get())) {
      dolls.push_back(thing);
      continue;
    }
    for (const std::string& layer : layers[file]) Note(*thing, layer, house);
  }
  // A doll's file tells where it is, or that it lies in the tray. Who sits on something is in that file, too.
  for (const auto& doll : dolls)
    if (!doll->RootID || !house.contains(doll->ID->Value())) Note(*doll, "a room or the tray", house);
  return house;
}

const PlayCondition s_thingsHold("things", [](Words& words) -> Check {
  words.Need("traced");
  return [witness = std::make_shared<Witness>()](Player&) {
    if (!Files::Exists(MemoryPath())) throw PlayFailure("no line before this one says \"remember things\"");
    const House house = SearchHouse();
    const ValueMap before = ReadMap(MemoryPath()), gone = ReadMap(GonePath());
    std::string wrong;
    for (const auto& [id, found] : house)
      if (found.Places.size() > 1)
        wrong += found.Name + " is on " + found.Places[0] + " and on " + found.Places[1] + '\n';
    for (const auto& [id, name] : before)
      if (!house.contains(*id.Get<std::string>()) && !gone.Find(*id.Get<std::string>()))
        wrong += *name.Get<std::string>() + " is nowhere\n";
    return Finding{wrong.empty(), wrong.empty() ? "all things are there" : wrong};
  };
});
}  // namespace

void RememberThings() {
  ValueMap names;
  for (const auto& [id, found] : SearchHouse()) names.Set(id, found.Name);
  Files::WriteText(MemoryPath(), WriteJson(names));
  Files::Delete(GonePath());
}
