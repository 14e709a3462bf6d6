#pragma once
#include "object/type_info.h"

// The class or interface that an asset is asked for as: one identity may have an asset of each type.
struct WantedAsset {
  template <class T>
  static WantedAsset Of() {
    return {typeid(T), [](const TypeInfo& type) { return type.Is<T>(); }};
  }
  const std::type_info& Type;
  bool (*Fits)(const TypeInfo& type);
};
