#include "assets/asset.h"

#include <vector>

#include "assets/asset_format.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "object/field_copy.h"
#include "object/guard.h"
#include "object/type_info.h"

namespace {
std::vector<Asset*> s_unheld;  // owned here until the destruction step
bool s_isEnding = false;

struct FreeUnheldEntry {};
const EngineEntry s_free(typeid(Phases::Destruction), EngineOrder::FreeAssets, typeid(FreeUnheldEntry),
                         &AssetLife::FreeUnheld);
const EngineEntry s_freeLast(typeid(Phases::EndOfFrame), EngineOrder::LastFreeAssets, typeid(FreeUnheldEntry),
                             &AssetLife::FreeUnheld);
const EnginePart s_assetPart(
    PartOrder::Assets, [] { s_isEnding = false; },
    [] {  // memory goes without callbacks
      s_isEnding = true;
      AssetLife::FreeUnheld();
    });
}  // namespace

void Asset::Unheld(Asset& asset) {
  if (asset._isWaiting) return;
  asset._isWaiting = true;
  s_unheld.push_back(&asset);
  if (s_isEnding || !Session::IsRunning()) AssetLife::FreeUnheld();
}

void AssetLife::Load(Asset& asset) {
  Guarded(asset, [&] { asset.OnLoaded(); });
}

void AssetLife::Unload(Asset& asset) {
  if (asset.IsRetired()) return;
  if (!s_isEnding && Session::IsRunning()) {
    Guarded(asset, [&] { asset.OnUnloaded(); });
    Guarded(asset, [&] { asset.OnDestroyed(); });
  }
  asset.Retire();
}

Handle<Asset> AssetLife::Copy(const Asset& source) {
  const TypeInfo& type = Types::Of(source);
  if (!type.IsConcrete() || !AssetFormat::IsDescribed(type))
    throw InvalidOperationError("A " + std::string(type.Name()) + " is not copied by its described fields");
  Handle<Asset> copy(type.Make<Asset>().release());
  copy->SetName(source.Name());
  FieldCopy fields;
  fields.Pair(source, *copy);
  fields.Fields(source, *copy);
  fields.Finish();
  Load(*copy);
  return copy;
}

void AssetLife::FreeUnheld() {
  static bool s_isFreeing = false;
  if (s_isFreeing) return;
  s_isFreeing = true;
  while (!s_unheld.empty()) {  // one that goes may let others go
    Asset* asset = s_unheld.back();
    s_unheld.pop_back();
    asset->_isWaiting = false;
    if (asset->_holders > 0) continue;  // somebody took hold of it meanwhile
    Handle<Asset> whileItGoes(asset);   // its own farewell may make and drop handles to it
    Unload(*asset);
    asset->_isWaiting = true;
    whileItGoes = nullptr;
    delete asset;
  }
  s_isFreeing = false;
}
