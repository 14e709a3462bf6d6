#include "assets/asset_ref.h"
#include "assets/template.h"
#include "object/type.h"
#include "scene/component.h"

// Keeps templates loaded while it is enabled, so that copies of them come at once. For data only.
class AssetPreloader : public Component {
  DESCRIBED;

 protected:
  void OnEnabled() override {
    for (const AssetRef<Template>& reference : _referencesToPreload) reference.Load();
  }
  void OnDisabled() override {
    for (const AssetRef<Template>& reference : _referencesToPreload) reference.Release();
  }

 private:
  std::vector<AssetRef<Template>> _referencesToPreload;
};

TYPE(AssetPreloader, "Vantor.Game.Loading.AssetPreloader") {
  type.Base<Component>();
  type.Field("ReferencesToPreload", &AssetPreloader::_referencesToPreload);
}
