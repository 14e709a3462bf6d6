#include "tools/asset_compiler/default_saves.h"

#include <functional>
#include <set>

#include "assets/catalogue.h"
#include "assets/scene_source.h"
#include "data/archive.h"
#include "data/crypto.h"
#include "data/files.h"
#include "data/version.h"
#include "device/recording_host.h"
#include "game/core/services/core_services.h"
#include "game/core/startup/app_initializer.h"
#include "game/persistence/records/record_store.h"
#include "game/scene/arrangement.h"
#include "game/scene/attachments/attachment_graph.h"
#include "game/scene/theatre/proxy_probe.h"
#include "game/scene/theatre/theatre_service.h"
#include "game/stage_characters/character_proxy.h"
#include "game/ui/flow/flow_manager.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "object/log.h"
#include "render/screen.h"
#include "scene/scenes.h"
#include "tools/asset_compiler/progress.h"
#include "tools/asset_compiler/source_kind.h"
#include "tools/asset_compiler/text_kinds.h"

namespace {
constexpr const char* ArrangementType = "Vantor.Theatre.Saving.Arrangement";
constexpr std::string_view ListFolder = "ProxyDescriptorList/", RecordFolder = "ObjectProxyData/", Ending = ".bytes";
constexpr int LongestWait = 60 * 60;  // frames

const SourceKind s_arrangements({.Suffix = ".arrangement.json",
                                 .Types = {ArrangementType},
                                 .Compile = [](SourceFile& file) { CompileDescribed(file, ArrangementType); },
                                 .StatesId = true});

// An archive of a later version lists its objects apart, to be merged into what the child has: GUID_1.2.3.bytes.
std::string AddedList(const std::string& list, const std::string& version) {
  return list.substr(0, list.size() - Ending.size()) + '_' + version + std::string(Ending);
}

// Whatever a room consists of is near while it is furnished: else a tray would be put away before its cups come.
void ReachEverything(const std::set<std::string>& layers) {
  constexpr float Everywhere = 1e6f;  // metres
  const Ref<ITheatreService> theatre = CoreServices::Get<ITheatreService>();
  if (!theatre) return;
  for (const std::string& id : layers) {
    const Ref<IStageLayer> layer = theatre->TryGetLayerByID(id);
    if (!layer) continue;
    for (const Ref<IProxyProbe>& probe : layer->Probes()) {
      probe->SetActiveDistance(Everywhere);
      probe->SetLoadedDistance(Everywhere);
    }
  }
}

// One run of one room.
class Exporter : public Object {
 public:
  explicit Exporter(const std::string& key) : _arrangement(Packaged::Find<Arrangement>(key)) {
    Log::Written.Add(this, &Exporter::OnLogged);
    for (const ArrangedObject& object : _arrangement->Objects) _layers.insert(object.Layer);
  }

  Bytes Run() {
    OpenRoom();
    SpawnAll();
    if (!_arrangement->AddedIn.empty()) PutWhereWritten();
    Await(_room->SaveAll(), "saving the room");
    return Archive();
  }

 private:
  void OnLogged(const LogLine& line) {
    if (_logged.empty() && (line.Kind == LogKind::Error || line.Kind == LogKind::Exception)) _logged = line.Text;
  }

  // The whole game, begun in this room. Its version lies before that of any archive, so that the room imports none.
  void OpenRoom() {
    const Catalogue& catalogue = *Catalogue::Get();
    const std::string room = catalogue.Find(*_arrangement->Room.Text(), WantedAsset::Of<SceneSource>())->Packed->Path;
    BuildSettings settings;
    settings.Set("start_scene", room);
    Host::Use(std::make_unique<RecordingHost>(settings));
    Host::Current().Device->AppVersion.Fix("0.0");
    ObjectProxy::BeginFurnishing();  // what waited would fall after it has been put where it is written
    const bool hasStart = catalogue.Scenes().front().ends_with(InitializationSceneLoader::OwnScene);
    if (!hasStart) InitializationSceneLoader::SetEnabled(false);  // a small project
    InitializationSceneLoader::OpenFirstScene();
    if (hasStart && !WaitUntil(&FlowManager::IsSettled)) throw InvalidOperationError("its screen does not open");
    const std::vector<Ref<IArrangedRoom>> rooms = Scenes::FindAll<IArrangedRoom>();
    if (rooms.empty()) throw InvalidOperationError("No stage found.");
    _room = rooms[0];
  }

  bool WaitUntil(const std::function<bool()>& holds) const {
    for (int frame = 0; frame < LongestWait && !holds(); ++frame) {
      ReachEverything(_layers);
      FrameLoop::RunFrame(1 / 60.0f);
    }
    return holds();
  }

  void Await(const Request<>& request, const std::string& what) const {
    if (!WaitUntil([&] { return request.IsDone(); })) throw InvalidOperationError(what + " does not end");
    if (request.State() == RequestState::Failed)
      throw InvalidOperationError(what + " failed" + (request.Error() ? ": " + ErrorText(request.Error()) : ""));
    if (!_logged.empty()) throw InvalidOperationError(what + ": " + _logged);
  }

  // Never a fresh one: an update would put a second of each thing into every child's room. There is one of each doll in
  // the whole house, and its tray knows it by its placeholder.
  static SerializableGuid IdOf(const ArrangedObject& object, const std::string& layerGuid) {
    const Handle<Template> placeholder = Packaged::Find<Template>(*object.Placeholder.Text());
    const bool isDoll = placeholder && placeholder->Root().GetComponent<CharacterProxy>();
    return SerializableGuid(isDoll ? object.Placeholder.Id() : GuidOfPath(layerGuid + '/' + object.Name));
  }

  // First all that stand in the room, at once; then all that stand on those, and so on.
  void SpawnAll() {
    struct Spawning {
      const ArrangedObject* Object;
      IArrangedRoom::Place Place;
      Request<> Done;
    };
    std::vector<Spawning> level;
    for (const ArrangedObject& object : _arrangement->Objects) level.push_back({&object, {{}, object.Layer, {}}, {}});
    while (!level.empty()) {
      for (Spawning& one : level) {
        const std::string layerGuid = _room->LayerGuid(one.Place.Layer);
        if (layerGuid.empty())
          throw KeyNotFoundError("the room has no layer \"" + one.Place.Layer + "\" for " + one.Object->Name);
        one.Place.ID = IdOf(*one.Object, layerGuid);
        one.Done = _room->Spawn(*one.Object, one.Place);
      }
      std::vector<Spawning> next;
      for (const Spawning& one : level) {
        Await(one.Done, "spawning " + one.Object->Name);
        for (const ArrangedObject& child : one.Object->Children)
          next.push_back({&child, {{}, one.Place.Layer, one.Place.ID}, {}});
      }
      level = std::move(next);
    }
  }

  // What is added to a room stands on furniture that is not here now: it has fallen to the floor.
  void PutWhereWritten() const {
    for (const ArrangedObject& object : _arrangement->Objects) {
      const Ref<ObjectProxy> proxy = ObjectProxy::TryGetInstance(IdOf(object, _room->LayerGuid(object.Layer)));
      const Ref<SceneObject> thing = proxy ? proxy->AssetInstance() : nullptr;
      if (!thing) continue;
      const auto attachment = thing->GetComponent<IAttachment>();
      if (attachment && attachment->CurrentAnchor()) attachment->CurrentAnchor()->RemoveAttachment(*attachment);
      thing->SetPosition(object.Position);
    }
  }

  Bytes Archive() const {
    TarWriter archive;
    for (const std::string& file : RecordStore::List("")) {
      const bool isList = file.starts_with(ListFolder);
      if (!isList && !file.starts_with(RecordFolder)) continue;
      const bool isAdded = isList && !_arrangement->AddedIn.empty();
      archive.Add(isAdded ? AddedList(file, Version::Parse(_arrangement->AddedIn)->Text()) : file,
                  RecordStore::Read(file).value());
    }
    return archive.Finish();
  }

  Handle<Arrangement> _arrangement;
  std::set<std::string> _layers;
  Ref<IArrangedRoom> _room;
  std::string _logged;  // the first error
};
}  // namespace

bool DefaultSaves::IsArrangement(const CompiledFile& file) { return file.Assets[0].Identity.Type == ArrangementType; }

bool DefaultSaves::Forget(const std::vector<ArrangedFile>& present) const {
  std::set<std::string> kept;
  for (const ArrangedFile& file : present) kept.insert(ArchiveOf(file));
  bool isAnyGone = false;
  for (const std::string& file : Files::List(_generated, true)) {
    if (!file.ends_with(".tar") || kept.contains(_generated + "/" + file)) continue;
    Files::Delete(_generated + "/" + file);
    isAnyGone = true;
  }
  return isAnyGone;
}

std::string DefaultSaves::StampOf(const ArrangedFile& file) const {
  const std::optional<Bytes> archive = Files::Read(ArchiveOf(file));
  return archive ? file.Reach + ' ' + StampOfBytes(*archive) : "";
}

std::vector<ArrangedFile> DefaultSaves::Changed(const std::vector<ArrangedFile>& present) const {
  std::vector<ArrangedFile> changed;
  for (const ArrangedFile& file : present)
    if (const std::string stamp = StampOf(file); stamp.empty() || Files::ReadText(StampFileOf(file)) != stamp)
      changed.push_back(file);
  return changed;
}

void DefaultSaves::Export(const std::vector<ArrangedFile>& arrangements, const std::string& data,
                          Mistakes& mistakes) const {
  const std::string usual = Files::Path(Folder::Packaged);
  Files::UsePackaged(data);
  Progress progress("Rooms furnished", arrangements.size());
  for (const ArrangedFile& file : arrangements) {
    const Session session;
    Screen::IsDrawn = false;
    try {
      Files::Write(ArchiveOf(file), Exporter(file.Key).Run());
      Files::WriteText(StampFileOf(file), StampOf(file));
    } catch (const Error& error) {
      mistakes.Add(file.Source, 1, error.what());
    }
    progress.Step();
  }
  Files::UsePackaged(usual);
}
