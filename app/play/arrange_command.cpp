// arrange "assets/floors/MainFloor.arrangement.json"      the floor that is open stands so from now on, for new players
//
// What stands by itself, and what stands on it; not what is open, lit or filled.
#include <algorithm>
#include <cstdio>
#include <map>

#include "app/play/player.h"
#include "data/files.h"
#include "game/core/services/core_services.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/theatre/theatre_service.h"

namespace {
constexpr const char* LayersToArrange[] = {"Scenery", "Props"};

class ArrangementWriter {
 public:
  explicit ArrangementWriter(const std::string& old) : _old(old) {}

  std::string Write(const ITheatreService& theatre) {
    std::vector<Thing> things;
    for (const char* layer : LayersToArrange)
      if (const Ref<IStageLayer> found = theatre.TryGetLayerByID(layer)) Add(found->Proxies(), layer, things);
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
      const std::string placeholder = *proxy->PrefabReference().Text();
      const std::string name = NameOf(*proxy, placeholder);
      const Pose pose = proxy->GetPose();
      std::string line = "{ \"Placeholder\": \"" + placeholder + "\", \"Name\": \"" + name + '"';
      if (layer != "Props" && !proxy->Parent()) line += ", \"Layer\": \"" + layer + '"';
      line +=
          ", \"Position\": " + Numbers(pose.Position, 1000) + ", \"Rotation\": " + Numbers(ToAngles(pose.Rotation), 10);
      Thing& thing = things.emplace_back(Thing{_old.find('"' + name + '"'), std::move(line), {}});
      Add(proxy->Children(), layer, thing.Children);
    }
    std::ranges::stable_sort(things, {}, &Thing::Order);  // as they were listed, new ones behind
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
  std::map<std::string, bool> _names;
};

const PlayCommand s_arrange("arrange", [](Words& words) -> Action {
  const std::string file = words.Next("the path of an arrangement").Text;
  return [file](Player&) {
    const Ref<ITheatreService> theatre = CoreServices::Get<ITheatreService>();
    const std::optional<std::string> old = Files::ReadText(file);
    if (!old) throw PlayFailure("there is no file " + file);
    if (!theatre || !theatre->ActiveStage()) throw PlayFailure("no floor is open");
    Files::WriteText(file, ArrangementWriter(*old).Write(*theatre));
  };
});
}  // namespace
