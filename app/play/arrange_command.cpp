// arrange "assets/floors/MainFloor.arrangement.json"      the floor that is open stands so from now on, for new players
//
// What stands by itself, and what stands on it; not what is open, lit or filled, nor what other arrangements beside
// this one bring into the room.
#include <algorithm>
#include <cstdio>
#include <map>

#include "app/play/player.h"
#include "assets/catalogue.h"
#include "assets/template.h"
#include "data/files.h"
#include "game/core/services/core_services.h"
#include "game/interaction/surfaces/surface.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/theatre/proxy_probe.h"
#include "game/scene/theatre/theatre_service.h"
#include "game/scene/things.h"

namespace {
constexpr const char* LayersToArrange[] = {"Scenery", "Props"};

class ArrangementWriter {
 public:
  ArrangementWriter(const std::string& file, const std::string& old) : _old(old) {
    const std::string folder = file.substr(0, file.rfind('/') + 1);
    for (const std::string& other : Files::List(folder.empty() ? "." : folder)) {
      if (!other.ends_with(".arrangement.json") || folder + other == file) continue;
      const std::string text = *Files::ReadText(folder + other);
      if (RoomOf(text) == RoomOf(old)) _others += text;
    }
  }

  std::string Write(const ITheatreService& theatre) {
    std::vector<Thing> things;
    for (const char* layer : LayersToArrange)
      if (const Ref<IStageLayer> found = theatre.TryGetLayerByID(layer)) Add(found->Proxies(), layer, things);
    things.insert(things.end(), _lying.begin(), _lying.end());
    std::ranges::stable_sort(things, {}, &Thing::Order);  // as they were listed, new ones behind
    const size_t begin = _old.find('[', _old.find("\"Objects\""));
    if (begin == std::string::npos) throw PlayFailure("it has no \"Objects\"");
    return _old.substr(0, begin) + "[\n" + Text(things, "    ") + "\n  ]\n}\n";
  }

 private:
  struct Thing {
    size_t Order;
    std::string Line;
    std::vector<Thing> Children;
  };

  void Add(const std::vector<Ref<ObjectProxy>>& proxies, const std::string& layer, std::vector<Thing>& things) {
    for (const Ref<ObjectProxy>& proxy : proxies) {
      if (!proxy || !proxy->IsPersistent() || !proxy->PrefabReference()) continue;
      const auto known = Catalogue::Get()->Find(*proxy->PrefabReference().Text(), WantedAsset::Of<Template>());
      if (!known || _others.find('"' + proxy->Name() + '"') != std::string::npos) continue;
      const std::string name = NameOf(*proxy, known->Packed->Path);
      const bool lies = LiesOnSurface(*proxy);
      Pose pose = proxy->GetPose();
      if (lies) pose.Position.y += 0.02f;
      std::string line = "{ \"Placeholder\": \"" + known->Packed->Path + "\", \"Name\": \"" + name + '"';
      if (layer != "Props" && !proxy->Parent()) line += ", \"Layer\": \"" + layer + '"';
      line +=
          ", \"Position\": " + Numbers(pose.Position, 1000) + ", \"Rotation\": " + Numbers(ToAngles(pose.Rotation), 10);
      std::vector<Thing> children;
      Add(proxy->Children(), layer, children);
      (lies ? _lying : things).push_back({_old.find('"' + name + '"'), std::move(line), std::move(children)});
    }
  }

  // It finds its surface again by itself, from a little above it; hooks and seats must be told.
  static bool LiesOnSurface(const ObjectProxy& proxy) {
    const Ref<SceneObject> thing = proxy.Parent() ? proxy.AssetInstance() : nullptr;
    const Ref<Component> anchor = thing ? HolderOf(*thing).As<Component>() : nullptr;
    return anchor && anchor->GetComponent<ISurface>();
  }

  static std::string RoomOf(const std::string& text) {
    const size_t begin = text.find("\"Room\"");
    return text.substr(std::min(begin, text.size()), text.find('\n', begin) - begin);
  }

  // Those from a tray are called after their template, often several of them.
  std::string NameOf(const ObjectProxy& proxy, const std::string& placeholder) {
    std::string name = proxy.Name();
    if (name == placeholder.substr(placeholder.rfind('/') + 1)) {
      std::string words;
      for (size_t i = 0; i < name.size(); ++i)
        if (name[i] != '_') words += i == 0 || name[i - 1] == '_' ? char(std::toupper(name[i])) : name[i];
      int number = 1;
      do name = words + (number > 1 ? std::to_string(number) : "");
      while (++number && (_names[name] || _old.find('"' + name + '"') != std::string::npos));
    }
    _names[name] = true;
    return name;
  }

  static std::string Numbers(Vec3 values, float parts) {
    std::string text = "[";
    for (int i = 0; i < 3; ++i) {
      char number[32];
      std::snprintf(number, sizeof number, "%g", std::round(double(values[i]) * double(parts)) / double(parts) + 0.0);
      text += (i ? ", " : "") + std::string(number);
    }
    return text + ']';
  }

  static std::string Text(const std::vector<Thing>& things, const std::string& indent) {
    std::string text;
    for (const Thing& thing : things) {
      text += (text.empty() ? "" : ",\n") + indent + thing.Line;
      if (!thing.Children.empty())
        text += ",\n" + indent + "  \"Children\": [\n" + Text(thing.Children, indent + "    ") + "\n" + indent + "  ]";
      text += " }";
    }
    return text;
  }

  const std::string& _old;
  std::string _others;
  std::vector<Thing> _lying;
  std::map<std::string, bool> _names;
};

// What is out of sight is put away, and nobody knows then what stands on it.
void BringEverything(Player& player, const ITheatreService& theatre) {
  constexpr float Everywhere = 1e6f, Longest = 20;
  std::vector<Ref<ObjectProxy>> all;
  for (const char* id : LayersToArrange) {
    const Ref<IStageLayer> layer = theatre.TryGetLayerByID(id);
    if (!layer) continue;
    for (const Ref<IProxyProbe>& probe : layer->Probes()) {
      probe->SetActiveDistance(Everywhere);
      probe->SetLoadedDistance(Everywhere);
    }
    for (const Ref<ObjectProxy>& proxy : layer->Proxies()) all.push_back(proxy);
  }
  const auto isHere = [](const Ref<ObjectProxy>& proxy) { return !proxy || proxy->IsActive(); };
  if (!player.WaitUntil([&] { return std::ranges::all_of(all, isHere); }, Longest))
    throw PlayFailure("not everything on the floor can be shown");
}

const PlayCommand s_arrange("arrange", [](Words& words) -> Action {
  const std::string file = words.Next("the path of an arrangement").Text;
  return [file](Player& player) {
    const Ref<ITheatreService> theatre = CoreServices::Get<ITheatreService>();
    const std::optional<std::string> old = Files::ReadText(file);
    if (!old) throw PlayFailure("there is no file " + file);
    if (!theatre || !theatre->ActiveStage()) throw PlayFailure("no floor is open");
    BringEverything(player, *theatre);
    Files::WriteText(file, ArrangementWriter(file, *old).Write(*theatre));
  };
});
}  // namespace
