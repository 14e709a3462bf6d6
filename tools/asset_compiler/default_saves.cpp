#include "tools/asset_compiler/default_saves.h"

#include <algorithm>

#include "assets/assets.h"
#include "data/files.h"
#include "data/tar.h"
#include "data/version.h"
#include "game/scene/arrangement.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "object/log.h"
#include "render/screen.h"
#include "scene/scenes.h"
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

bool IsArrangement(const CompiledFile& file) { return file.Assets[0].Identity.Type == ArrangementType; }

// An archive of a later version lists its objects apart, to be merged into what the child has. The version's last
// number gives way to the file's ending.
std::string AddedList(const std::string& list, const std::string& version) {
  const std::string id = list.substr(0, list.size() - Ending.size()) + '_' + version;
  return id.substr(0, id.rfind('.')) + std::string(Ending);
}

// One run of one room.
class Exporter : public Object {
 public:
  explicit Exporter(const std::string& key) : _arrangement(Packaged::Find<Arrangement>(key)) {
    Log::Written.Add(this, &Exporter::OnLogged);
  }

  Bytes Run() {
    StartHook::Run(StartHook::BeforeFirstScene);
    const Request<Scene> room = _arrangement->Room.LoadScene();
    Await(room, "opening the room");
    Scenes::SetActive(room.Result());
    const std::vector<Ref<IArrangedRoom>> rooms = Scenes::FindAll<IArrangedRoom>();
    if (rooms.empty()) throw InvalidOperationError("No stage found.");
    _room = rooms[0];
    for (const ArrangedObject& object : _arrangement->Objects) Spawn(object, object.Layer, {});
    Await(_room->SaveAll(), "saving the room");
    return Archive();
  }

 private:
  void OnLogged(const LogLine& line) {
    if (_logged.empty() && (line.Kind == LogKind::Error || line.Kind == LogKind::Exception)) _logged = line.Text;
  }

  void Await(const Request<>& request, const std::string& what) const {
    for (int frame = 0; frame < LongestWait && !request.IsDone(); ++frame) FrameLoop::RunFrame(1 / 60.0f);
    if (!request.IsDone()) throw InvalidOperationError(what + " does not end");
    if (request.State() == RequestState::Failed)
      throw InvalidOperationError(what + " failed" + (request.Error() ? ": " + ErrorText(request.Error()) : ""));
    if (!_logged.empty()) throw InvalidOperationError(what + ": " + _logged);
  }

  void Spawn(const ArrangedObject& object, const std::string& layer, const std::optional<SerializableGuid>& parent) {
    const std::string layerGuid = _room->LayerGuid(layer);
    if (layerGuid.empty()) throw KeyNotFoundError("the room has no layer \"" + layer + "\" for " + object.Name);
    // Never a fresh one: an update would put a second of each thing into every child's room.
    const SerializableGuid id(Guid::FromPath(layerGuid + '/' + object.Name));
    Await(_room->Spawn(object, {id, layer, parent}), "spawning " + object.Name);
    for (const ArrangedObject& child : object.Children) Spawn(child, layer, id);
  }

  Bytes Archive() const {
    Files::Finish();
    const std::string folder = Files::Path(Folder::Persistent);
    TarWriter archive;
    for (const std::string& file : Files::List(folder, true)) {
      const bool isList = file.starts_with(ListFolder);
      if (!isList && !file.starts_with(RecordFolder)) continue;
      const bool isAdded = isList && !_arrangement->AddedIn.empty();
      archive.Add(isAdded ? AddedList(file, Version::Parse(_arrangement->AddedIn)->Text()) : file,
                  Files::Read(folder + "/" + file).value());
    }
    return archive.Finish();
  }

  Handle<Arrangement> _arrangement;
  Ref<IArrangedRoom> _room;
  std::string _logged;  // the first error
};
}  // namespace

bool DefaultSaves::AreNeeded(const std::vector<CompiledFile>& files) {
  return std::any_of(files.begin(), files.end(), &IsArrangement);
}

void DefaultSaves::Export(const std::vector<CompiledFile>& files, const std::string& data, const std::string& generated,
                          Mistakes& mistakes) {
  Files::Delete(generated);
  const std::string usual = Files::Path(Folder::Packaged);
  Files::UsePackaged(data);
  for (const CompiledFile& file : files) {
    if (!IsArrangement(file)) continue;
    const std::string& key = file.Assets[0].Path;
    const Session session;
    Screen::IsDrawn = false;
    try {
      Files::Write(generated + "/" + key + ".tar", Exporter(key).Run());
    } catch (const Error& error) {
      mistakes.Add(file.Source, 1, error.what());
    }
  }
  Files::UsePackaged(usual);
}
