#pragma once
// StageWarpOperation: takes somebody to another place of the room as soon as all that stands there is loaded.
//
//   _warp.Add(probe);                                 // each probe that travels along
//   _warp.Completed.Add(this, &Bus::OnArrived);
//   _warp.Warp(subject, {{}, place, Quat::Identity});
//
// Until then copies of the probes look around over there, and nothing moves. If something there never comes, the
// journey fails: the subject stays where it is.
#include <vector>

#include "game/core/services/disposable.h"
#include "game/scene/spawning/spawn_settings.h"
#include "game/scene/theatre/proxy_probe.h"
#include "object/event.h"

class IStageWarpOperation : public IDisposable {
 public:
  Event<Ref<IStageWarpOperation>> Completed, Failed;  // each journey ends in one of them
  virtual void Add(Ref<IProxyProbe> probe) = 0;       // for one journey
  virtual void Warp(Ref<SceneObject> subject, const SpawnSettings& settings) = 0;
};

class StageWarpOperation : public Object, public IStageWarpOperation {
 public:
  ~StageWarpOperation() override { End(); }
  void Add(Ref<IProxyProbe> probe) override;
  void Warp(Ref<SceneObject> subject, const SpawnSettings& settings) override;
  void Dispose() override;  // it stays where it is

  static void LookForAll();  // once a frame, after all updates

  static constexpr float Patience = 10;  // seconds in which nothing more has come

 private:
  void Look();
  void WaitFor(int arrived);
  void End();

  std::vector<Ref<IProxyProbe>> _probes, _loadingProbes;
  SpawnSettings _settings;
  Ref<SceneObject> _subject;
  int _arrived = 0;  // things that were ready at the last look
  float _waited = 0;
};
