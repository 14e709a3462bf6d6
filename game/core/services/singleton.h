#pragma once
// What there is one of. Instance() makes it when it is missing: where nothing may be made (OnDestroyed, above all), ask
// IsInstanceNull() first.
//
//   class SaveManager : public SingletonComponent<SaveManager> { ... };   // on an object of its own, kept across loads
//   class PauseManager : public Singleton<PauseManager> { ... };          // a plain object
//   class FrameworkSettings : public ScriptableSingleton<FrameworkSettings> {
//    public:
//     static ResourcePathAttribute ResourcePath() { return {"Initialization/FrameworkSettings"}; }
#include <string>

#include "assets/assets.h"
#include "game/core/services/free_later.h"
#include "game/core/services/observers.h"
#include "loop/session.h"
#include "object/type.h"

template <class T = void>
class SingletonComponent;

template <>
class SingletonComponent<void> : public SubjectObserver {
 protected:
  void OnWake() override { Initialize(); }
  void OnDestroyed() override {
    SubjectObserver::OnDestroyed();
    Clear();
  }
  virtual void Clear() = 0;
  virtual void Initialize() = 0;

  // The active object of that name, or a new one.
  static SceneObject& FindOrMakeObject(std::string_view name);
  static void KeepAcrossLoads(SceneObject& object);
};

// The one that woke last is the instance. Derived classes that override OnWake, OnStart or OnDestroyed call it first.
template <class T>
class SingletonComponent : public SingletonComponent<> {
 public:
  static T& Instance() {
    PrewarmInstance();
    return *s_instance;
  }
  static bool IsInstanceNull() { return !s_instance; }
  static void PrewarmInstance() {
    if (s_instance) return;
    SceneObject& object = FindOrMakeObject(Types::Of<T>().Name());
    const Ref<T> known = object.GetComponent<T>();
    s_instance = known ? known : Ref<T>(object.AddComponent<T>());
    KeepAcrossLoads(object);
  }

 protected:
  void Clear() override {
    if (s_instance.Get() == this) s_instance = nullptr;
  }
  void Initialize() override { s_instance = static_cast<T*>(this); }

 private:
  static inline Ref<T> s_instance;
};

template <class T>
class Singleton : public Object {
 public:
  static T& Instance() {
    PrewarmInstance();
    return *s_instance;
  }
  static bool IsInstanceNull() { return !s_instance; }
  static void PrewarmInstance() {
    if (s_instance) return;
    Session::AtEnd([] { s_instance.reset(); });
    s_instance = std::make_unique<T>();
    s_instance->Initialize();  // which may use Instance()
  }

  virtual void Clear() { FreeLater(std::move(s_instance)); }  // the next Instance() is a new one
  virtual void Initialize() {}

 private:
  static inline std::unique_ptr<T> s_instance;
};

// The packaged path of an asset singleton, without a leading "/".
struct ResourcePathAttribute {
  ResourcePathAttribute(std::string_view path);
  std::string Path;
};

template <class T>
class ScriptableSingleton : public Asset {
 public:
  // Loaded on first use and kept. Empty if the asset is missing; the next call looks again.
  static Ref<T> Instance() {
    if (!s_instance) {
      Session::AtEnd([] { s_instance = nullptr; });
      s_instance = Packaged::Find<T>(T::ResourcePath().Path);
    }
    return s_instance;
  }
  static bool IsInstanceNull() { return !s_instance; }

 private:
  static inline Handle<T> s_instance;
};
