#include "game/scene/theatre/stage_save_import.h"

#include <algorithm>
#include <map>

#include "assets/data_asset.h"
#include "data/archive.h"
#include "data/preferences.h"
#include "device/host.h"
#include "game/persistence/records/record_store.h"
#include "game/scene/proxies/proxy_descriptor.h"
#include "game/scene/theatre/layer_list.h"
#include "object/log.h"
#include "object/type.h"

TYPE(StageSaveFile, "Vantor.Theatre.StageSaveFile") {
  type.Field("AssetReference", &StageSaveFile::AssetReference);
  type.Field("Version", &StageSaveFile::Version);
}

namespace {
std::string AppVersion() { return Host::Current().Device->AppVersion(); }
std::string KeyOf(const std::string& stageGuid) { return stageGuid + ".LastImportedVersion"; }

// Up to this version of the game, the oldest first.
std::vector<std::pair<Version, StageSaveFile>> InOrder(const std::vector<StageSaveFile>& files) {
  std::vector<std::pair<Version, StageSaveFile>> ordered;
  const std::optional<Version> current = Version::Parse(AppVersion());
  for (const StageSaveFile& file : files) {
    const std::optional<Version> version = Version::Parse(file.Version);
    if (version && current && *version <= *current && file.AssetReference.HasKey()) ordered.push_back({*version, file});
  }
  std::stable_sort(ordered.begin(), ordered.end(), [](auto& a, auto& b) { return a.first < b.first; });
  return ordered;
}

// What a version adds to a layer's list: GUID_1.2.3.bytes.
std::string AddedTo(const std::string& list, const Version& version) {
  const size_t ending = list.rfind('.');
  return list.substr(0, ending) + '_' + version.Text() + list.substr(ending);
}

Bytes Joined(const Bytes& list, const Bytes& added) {
  std::optional<ProxyDescriptorList> all = ParseLayerList(list);
  const std::optional<ProxyDescriptorList> more = ParseLayerList(added);
  if (!all || !more || !more->Items) return list;
  for (const ProxyDescriptor& descriptor : *more->Items) all->Add(descriptor);
  return ToBytes(*all);
}

bool IsFileOfRoom(const std::string& name) {
  return name.starts_with("ObjectProxyData/") || name.starts_with("ProxyDescriptorList/");
}
}  // namespace

void StageSaveImport::Begin(const std::string& stageGuid, const std::vector<StageSaveFile>& files,
                            std::vector<std::string> layerGuids) {
  _stageGuid = stageGuid;
  _layerGuids = std::move(layerGuids);
  _archives.clear();
  _lastGood.reset();
  _step = Resting;
  const std::string last = Preferences::Get(KeyOf(stageGuid), "");
  if (last == AppVersion()) return;
  const std::optional<Version> lastVersion = Version::Parse(last);
  for (const auto& [version, file] : InOrder(files))
    if (!lastVersion || version > *lastVersion) _archives.push_back({version, file.AssetReference.Load()});
  if (!_archives.empty()) _step = Loading;
}

bool StageSaveImport::IsDone() {
  if (_step == Loading) {
    if (!std::all_of(_archives.begin(), _archives.end(), [](auto& archive) { return archive.Load.IsDone(); }))
      return false;
    ImportAll();
    _writing = RecordStore::Commit();
    _step = Writing;
  }
  if (_step == Writing) {
    if (!_writing.IsDone()) return false;
    // Only now: a floor that counts as furnished, and whose things never reached the disk, would stay bare for good.
    if (_lastGood && _writing.State() != RequestState::Failed) SetLastVersion(*_lastGood);
    _archives.clear();
    _step = Resting;
  }
  return true;
}

void StageSaveImport::ImportAll() {
  for (auto first = _archives.begin(), end = first; first != _archives.end(); first = end) {
    end = std::find_if(first, _archives.end(), [&](const Archive& archive) { return first->From < archive.From; });
    try {
      Import({first, end});
    } catch (const Error& error) {
      Log::Error("What version " + first->From.Text() + " brings to this room can't be read: " + error.what());
      return;
    }
    _lastGood = first->From.Text();
  }
  _lastGood = AppVersion();
}

void StageSaveImport::Import(std::span<const Archive> version) const {
  // First whatever may fail.
  std::map<std::string, Bytes> files;
  std::map<std::string, Bytes> lists;  // of layers that stand already, with what is added
  for (const Archive& archive : version) {
    const Handle<DataAsset> data = archive.Load.Result();
    if (!data) throw FormatError(archive.Load.Error() ? ErrorText(archive.Load.Error()) : "it is missing");
    std::map<std::string, Bytes> own;
    for (TarFile& file : ReadTar(data->Data())) {
      if (!IsFileOfRoom(file.Name)) throw FormatError("no file of a room: " + file.Name);
      own[file.Name] = std::move(file.Data);
    }
    for (const std::string& layer : _layerGuids) {
      const std::string name = ProxyDescriptorList::GetFilePath(layer);
      const auto added = own.extract(AddedTo(name, archive.From));
      if (added.empty() || !RecordStore::Exists(name)) continue;
      if (!lists.contains(name))
        if (const std::optional<ProxyDescriptorList> list = ReadLayerList(name)) lists[name] = ToBytes(*list);
      if (const auto list = lists.find(name); list != lists.end()) list->second = Joined(list->second, added.mapped());
    }
    files.merge(own);
  }

  for (auto& [name, bytes] : files)
    if (!RecordStore::Exists(name)) RecordStore::Put(name, std::move(bytes));
  for (auto& [name, list] : lists) RecordStore::Put(name, std::move(list));
}

void StageSaveImport::SetLastVersion(const std::string& version) const {
  Preferences::Set(KeyOf(_stageGuid), version);
  Preferences::Save();
}

std::optional<Bytes> StageSaveImport::FindOriginal(const std::vector<StageSaveFile>& files, const std::string& name) {
  std::optional<Bytes> original;
  for (const auto& [version, file] : InOrder(files)) {
    const Request<Handle<DataAsset>> load = file.AssetReference.Load();
    load.Wait();
    if (!load.Result()) continue;
    try {
      for (TarFile& entry : ReadTar(load.Result()->Data())) {
        if (!original && entry.Name == name) original = std::move(entry.Data);
        if (original && entry.Name == AddedTo(name, version)) original = Joined(*original, entry.Data);
      }
    } catch (const Error&) {  // the import tells of it
    }
  }
  return original;
}
