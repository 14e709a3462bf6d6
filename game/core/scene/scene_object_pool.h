#pragma once
// SceneObjectPool: copies of one template that come and go often.
//
//   Ref<SceneObject> drop = pool->Get();                     // switched on, at the scene's root
//   drop->GetComponent<SceneObjectPoolTag>()->Release();     // back, switched off, without knowing the pool
//
// Idle copies wait below the pool's own object and end with it; those in use stay.
#include "assets/template.h"
#include "game/core/scene/pool.h"
#include "scene/component.h"

class SceneObjectPool : public Component {
  DESCRIBED;

 public:
  SceneObjectPool();

  // What copies are made of from now on: an asset, or an object that stands somewhere. Without one they are bare.
  void SetTemplate(Handle<Template> asset);
  void SetTemplate(Ref<SceneObject> object);
  Ref<const SceneObject> GetTemplate() const;
  std::string ContainerName() const;
  void SetContainerName(std::string name);

  // The pool's own handlers come first: others see a new copy idle, and one that was got switched on.
  Event<Ref<SceneObject>>& ActionOnCreate() { return _pool.ActionOnCreate; }
  Event<Ref<SceneObject>>& ActionOnGet() { return _pool.ActionOnGet; }
  Event<Ref<SceneObject>>& ActionOnRelease() { return _pool.ActionOnRelease; }

  int CountAll() const { return _pool.CountAll(); }
  int CountActive() const { return _pool.CountActive(); }
  int CountInactive() const { return _pool.CountInactive(); }

  void Create() { _pool.Create(); }
  void Fill(int count) { _pool.Fill(count); }
  // One copy after each interval of real time until there have been `count`; at least one.
  void TemporalFill(int count, float interval);
  Ref<SceneObject> Get() { return _pool.Get(); }
  std::vector<Ref<SceneObject>> Get(int count) { return _pool.Get(count); }
  void Release(Ref<SceneObject> element) { _pool.Release(element); }
  void Release(const std::vector<Ref<SceneObject>>& elements) { _pool.Release(elements); }
  void Clear();  // destroys the idle ones

 protected:
  void OnWake() override;  // derived classes call it first
  void OnUpdate() override;

 private:
  SceneObject& CreateSceneObject(std::string name) const;
  Ref<SceneObject> CreateInstance() const;
  void Created(Ref<SceneObject> instance);
  void Got(Ref<SceneObject> instance);
  void Released(Ref<SceneObject> instance);

  Handle<Template> _template;
  Ref<SceneObject> _templateObject;
  Ref<SceneObject> _container;
  Pool<SceneObject> _pool;
  float _temporalFillInterval = 0, _temporalFillTimer = 0;
  int _temporalFillTargetCount = 0;
};

// On each copy.
class SceneObjectPoolTag final : public Component {
 public:
  Ref<SceneObjectPool> Pool;
  void Release() {
    if (Pool) Pool->Release(OwnObject());
  }
};
