#pragma once
// AssetRef: names an asset that is loaded when asked for; authored and saved.
//
//   AssetRef<Texture> _picture;
//   Handle<Texture> texture = co_await load;      // after: auto load = _picture.Load();
//   _picture.Release();
//
// Copies are the same reference: they see one load, and whoever releases it releases it for all. A new reference made
// from the same GUID is another holder. It holds one load at most, of an asset or a scene; loading again returns the
// same request. The end of its last copy releases it.
//
// Making, copying and dropping references is legal on any thread; everything else belongs to the main thread.
#include <memory>
#include <optional>
#include <string>

#include "assets/load_request.h"

class Scene;
class SceneObject;
struct Placement;
namespace detail {
struct SharedReference;
}

template <class T = Asset>
class AssetRef;

// Any reference, whatever it names.
template <>
class AssetRef<void> {
 public:
  AssetRef() = default;  // none
  // Kept as it is, also when it is no GUID, or names what this build lacks.
  explicit AssetRef(std::optional<std::string> guid);
  explicit AssetRef(const Guid& id);

  explicit operator bool() const { return _shared != nullptr; }  // not none
  const std::optional<std::string>& Text() const;
  Guid Id() const;                            // empty when the text is no GUID
  bool HasKey() const { return bool(Id()); }  // without a look into the catalogue
  bool IsSame(const AssetRef& other) const { return _shared == other._shared; }

  Request<> Held() const;  // the load that it holds, or invalid
  void Release() const;

  // Adds the scene to the game as soon as it is loaded; the result is empty until then.
  Request<Scene> LoadScene(int priority = 100) const;
  // A copy of the template. Never held: any number at once.
  Request<Ref<SceneObject>> Instantiate() const;
  Request<Ref<SceneObject>> Instantiate(const Placement& at) const;

 protected:
  void Hold(const Request<>& load) const;
  std::shared_ptr<detail::SharedReference> _shared;
};

template <class T>
class AssetRef : public AssetRef<void> {
 public:
  using AssetRef<void>::AssetRef;

  // Without a key it is an invalid request, which never completes.
  Request<Handle<T>> Load(int priority = 0) const {
    if (!HasKey()) return {};
    Request<Handle<T>> load = Held().template As<Handle<T>>();
    if (load.IsValid()) return load;
    load = detail::Load<T>(*Text(), priority);
    Hold(load);
    return load;
  }
  Handle<T> Loaded() const { return Held().template As<Handle<T>>().Result(); }
};
