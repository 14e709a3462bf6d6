#pragma once
// StageLayer: a part of a room that is loaded by itself: its scene, and the list of what stands in it.
//
// One request at a time, in the order of asking. Whatever fails on the way is logged and counts as done for this visit:
// a room always opens.
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/core/time/work_queue.h"
#include "game/scene/proxies/proxy_descriptor.h"
#include "game/scene/theatre/theatre_service.h"
#include "object/bytes.h"
#include "scene/scenes.h"

class ProxyCullingGroup;
class ProxyGroupInstantiationOperation;
class SceneSource;

// As authored in the stage.
struct StageLayerDescriptor {
  std::string ID;    // "Props"
  std::string Guid;  // names its list of objects in the saves, for ever
  AssetRef<SceneSource> AssetReference;
  int32_t LoadPriority = 100;
};

class StageLayer : public Object, public IStageLayer {
 public:
  explicit StageLayer(StageLayerDescriptor descriptor);
  ~StageLayer() override;

  const std::string& ID() const override { return _descriptor.ID; }
  const std::string& Guid() const { return _descriptor.Guid; }
  const AssetRef<>& AssetReference() const override { return _scene; }
  void SetAssetReference(AssetRef<> scene) override { _scene = std::move(scene); }
  const std::vector<Ref<IProxyProbe>>& Probes() const override { return _probes; }
  void SetStageProbe(Ref<IStageProbe> probe) override { _stageProbe = probe; }
  Vec3 ProbePosition() const { return _probePosition; }
  void SetProbePosition(Vec3 position);  // of all its probes, in the world

  // Begins to load its scene ahead of its turn, so that no layer waits for the disk.
  void Prepare();
  void Load() override;
  void SaveData(bool isRecursive) override;
  void Unload() override;
  void Clear() override;
  void DeleteData() override;

  void Add(ObjectProxy& proxy) override;
  void Remove(ObjectProxy& proxy) override;
  std::vector<Ref<ObjectProxy>> Proxies() const override;
  Ref<ObjectProxy> TryGetProxyByID(std::string_view id) const override;
  bool WasListed(const ObjectProxy& proxy) const;  // when its file was last read or written

 private:
  void ReadList();
  void PutList();
  void OnSceneLoaded();
  void SettleOwnThings();
  void BeginCreating();
  void EndCreating();
  void BeginLoadingProxies();
  bool AreProxiesLoaded();
  void BeginUnloadingProxies();
  bool AreProxiesUnloaded();
  void BeginUnloadingScene();
  void EndUnloadingScene();
  void BeginClearing();
  void OnProxyDestroyed(Ref<ProxyCullingGroup> group, Ref<ObjectProxy> proxy);

  bool IsStuck(int progress, const std::function<bool(const ObjectProxy&)>& isReady);

  StageLayerDescriptor _descriptor;
  AssetRef<> _scene;
  Request<Scene> _loadedScene;
  Request<> _unloading;
  Ref<IStageProbe> _stageProbe;
  Vec3 _probePosition;
  Ref<ProxyCullingGroup> _group;
  std::vector<Ref<IProxyProbe>> _probes;
  std::optional<ProxyDescriptorList> _list;  // none while it is not loaded
  Bytes _savedList;                          // as it stands in its file
  std::unique_ptr<ProxyGroupInstantiationOperation> _creating;
  std::vector<Ref<ObjectProxy>> _early;  // joined before the list was read
  std::vector<Ref<ObjectProxy>> _leaving;
  bool _isSavingRecursive = true;
  int _progress = 0;
  float _lastProgress = 0;
  WorkQueue _work;
};
