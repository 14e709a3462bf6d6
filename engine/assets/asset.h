#pragma once
// Assets: authored data that many objects share, with no place in a scene.
//
//   Handle<Texture> felt = Packaged::Find<Texture>("textures/felt");     // stays loaded while somebody holds it
//   Ref<Texture> seen = felt;                                            // does not keep it
//   Handle<FlowSettings> made = MakeAsset<FlowSettings>("Flow");         // with the constructor's values
//
// Once the last handle is gone the asset hears OnUnloaded and OnDestroyed in the frame's destruction step, and goes.
#include <string>
#include <utility>

#include "object/guid.h"
#include "object/object.h"
#include "object/used_by_code.h"

template <class T>
class Handle;

class Asset : public Object {
 public:
  // The last element of its path; at first the same for a copy. Data that the game sorts and looks up by.
  const std::string& Name() const { return _name; }
  void SetName(std::string name) { _name = std::move(name); }
  Guid Id() const { return _guid; }  // empty when it was made at run time

 protected:
  virtual void OnLoaded() {}  // all fields filled, everything it holds is ready
  virtual void OnUnloaded() {}
  virtual void OnDestroyed() {}

 private:
  template <class>
  friend class Handle;
  friend struct AssetLife;
  static void Hold(Asset* asset) {
    if (asset) ++asset->_holders;
  }
  static void LetGo(Asset* asset) {
    if (asset && --asset->_holders == 0) Unheld(*asset);
  }
  static void Unheld(Asset& asset);

  std::string _name;
  Guid _guid;
  int32_t _holders = 0;
  bool _isWaiting = false;  // for the destruction step
};

// A counted hold on a loaded asset, used like a Ref. T is its class or an interface, and need only be declared. Main
// thread only.
template <class T>
class Handle {
 public:
  Handle() = default;
  Handle(std::nullptr_t) {}
  Handle(T* asset) : _target(asset), _asset(AsAsset(asset)) { Asset::Hold(_asset); }
  Handle(const Ref<T>& asset) : Handle(asset.Get()) {}
  Handle(const Handle& other) : _target(other._target), _asset(other._asset) { Asset::Hold(_asset); }
  Handle(Handle&& other) noexcept
      : _target(std::exchange(other._target, nullptr)), _asset(std::exchange(other._asset, nullptr)) {}
  template <class U>
  requires(!std::is_same_v<U, T> && std::is_convertible_v<U*, T*>) Handle(const Handle<U>& derived)
      : Handle(static_cast<T*>(derived.Get())) {}
  ~Handle() { Asset::LetGo(_asset); }
  Handle& operator=(Handle other) noexcept {
    std::swap(_target, other._target);
    std::swap(_asset, other._asset);
    return *this;
  }

  explicit operator bool() const { return _asset && !_asset->IsRetired(); }
  T* Get() const { return *this ? _target : nullptr; }
  T* operator->() const {
    if (!*this) [[unlikely]]
      detail::ThrowMissing(typeid(T));
    return _target;
  }
  T& operator*() const { return *operator->(); }

  template <class U>
  requires std::is_convertible_v<T*, U*>
  operator Ref<U>() const { return Ref<U>(Get()); }
  template <class U>
  Handle<U> As() const {  // empty when it is no U
    return Handle<U>(dynamic_cast<U*>(Get()));
  }

  template <class U>
  friend bool operator==(const Handle& a, const Handle<U>& b) {
    return static_cast<const void*>(a.Get()) == static_cast<const void*>(b.Get());
  }

 private:
  static Asset* AsAsset(T* asset) {
    if constexpr (std::is_convertible_v<T*, Asset*>) {
      return asset;
    } else {
      return dynamic_cast<Asset*>(asset);
    }
  }

  T* _target = nullptr;
  Asset* _asset = nullptr;
};

// What the engine does with an asset's life.
struct AssetLife {
  static void Load(Asset& asset);  // its fields are filled: OnLoaded
  static void SetId(Asset& asset, const Guid& id) { asset._guid = id; }
  // Its contents go at once: handles and references read as empty. The memory stays until the last handle is gone.
  static void Unload(Asset& asset);
  static void FreeUnheld();  // the destruction step
  static int HolderCount(const Asset& asset) { return asset._holders; }
  static Handle<Asset> Copy(const Asset& source);
};

template <class T>
Handle<T> MakeAsset(std::string name = {}) {
  UsedByCode::Note<T>();
  Handle<T> made(new T());
  made->SetName(std::move(name));
  AssetLife::Load(*made);
  return made;
}

// Own fields, the same name; handles are shared, references renewed. For assets with described fields: meshes,
// materials and the like have a Copy of their own.
template <class T>
Handle<T> CopyAsset(const T& source) {
  return AssetLife::Copy(source).template As<T>();
}
