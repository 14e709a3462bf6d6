#pragma once
// LoadedSwap: what a swap shows, and what it will show once that is loaded. Only what was asked for last ever appears,
// whatever order the loads end in; what is no longer shown is let go.
//
//   _picture.Load(*this, reference, [this](const Handle<Texture>& texture) { Show(texture); });
#include <utility>

#include "assets/asset_ref.h"
#include "scene/component.h"

template <class T>
class LoadedSwap {
 public:
  // A load that fails changes nothing.
  template <class F>
  void Load(Component& owner, const AssetRef<T>& wanted, F show) {
    if (!_next.IsSame(_current)) _next.Release();
    _next = wanted;
    if (!wanted.HasKey()) return;
    const Request<Handle<T>> load = wanted.Load();
    load.Completed().Add(&owner, [this, wanted, show] {
      const Handle<T> loaded = wanted.Loaded();
      if (!loaded || !_next.IsSame(wanted)) return;
      if (!_current.IsSame(wanted)) _current.Release();
      _current = std::exchange(_next, {});
      show(loaded);
    });
  }
  void Release() {
    for (AssetRef<T>* held : {&_current, &_next}) std::exchange(*held, {}).Release();
  }

 private:
  AssetRef<T> _current, _next;
};
