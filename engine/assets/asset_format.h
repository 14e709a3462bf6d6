#pragma once
// How packed bytes become an asset. Kinds of assets whose fields are described need nothing of this; others say it
// once, beside their code:
//
//   static const AssetFormat s_meshes = AssetFormat::For<Mesh>([](PackedData& data) {
//     auto shape = ReadShape(data.Content);                              // on a worker: the work
//     return [shape](Mesh& mesh, const HeldAssets&) { shape->Fill(mesh); };   // on the main thread: the result
//   });
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "assets/asset.h"
#include "assets/container.h"

class TypeInfo;

struct PackedData {
  std::string Path;  // of the asset, for messages
  Bytes Content;     // empty for one that is read in place
  FileRange Place;   // of the stored bytes
};

// What the data names with numbers: all that the asset keeps loaded, ready to be used.
using HeldAssets = std::vector<Handle<Asset>>;
using FillAsset = std::function<void(Asset& asset, const HeldAssets& held)>;

class AssetFormat {
 public:
  using Read = std::function<FillAsset(PackedData& data)>;  // throws a FormatError if the data is damaged

  template <class T, class F>
  static AssetFormat For(F read) {
    return AssetFormat(typeid(T), [read](PackedData& data) -> FillAsset {
      return [fill = read(data)](Asset& asset, const HeldAssets& held) { fill(static_cast<T&>(asset), held); };
    });
  }

  static const Read& Of(const TypeInfo& type);
  static bool IsDescribed(const TypeInfo& type);  // read field by field

 private:
  AssetFormat(const std::type_info& type, Read read);
};
