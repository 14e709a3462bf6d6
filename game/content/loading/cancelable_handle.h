#pragma once
// CancelableAsyncOperationHandle: a load that its owner may call off; what it yields is let go, now or on arrival.
//
//   _load = std::make_unique<CancelableAsyncOperationHandle<Handle<Texture>>>(picture.Load());
//   _load->Completed.Add(this, &Frame::OnLoaded);      // never after Cancel
#include <type_traits>
#include <utility>

#include "loop/request.h"
#include "scene/scene_object.h"

template <class T>
class CancelableAsyncOperationHandle : public Object {
 public:
  explicit CancelableAsyncOperationHandle(Request<T> handle) : _handle(std::move(handle)) {
    if (_handle == Request<T>()) throw ArgumentError("handle");
    _handle.Completed().Add(this, [this] { Completed(_handle); });
  }

  Event<Request<T>> Cancelled, Completed;

  // Only the first call counts. Destructive: a scene object that the load has yielded is destroyed, whoever owns it.
  void Cancel(bool isDestructive = false) {
    if (std::exchange(_isCancelled, true)) return;
    TryRelease(_handle, isDestructive);  // which also drops its listeners, and a result that is still to come
    Cancelled(_handle);
  }

  static void TryRelease(const Request<T>& handle, bool isDestructive) {
    if (!handle.IsValid()) return;
    if constexpr (std::is_same_v<T, Ref<SceneObject>>)
      if (isDestructive && handle.Result()) DestroyLater(handle.Result());
    handle.Release();
  }

  operator Request<T>() const { return _handle; }

 private:
  Request<T> _handle;
  bool _isCancelled = false;
};
