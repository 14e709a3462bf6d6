// PlaceFinder: shows on the picture in which a garment's places for stickers are painted where the build finds them.
// Over each lies a copy of ValidationMaterial.
//
//   "PlaceFinder": { "DetectionSettings": [{ "DecalColour": "#FF0000" }],
//                    "ValidationMaterial": "Workbench/garments/Place" }
#include "game/designer/records.h"
#include "game/designer/rendering/decal_detector.h"
#include "object/event.h"
#include "object/log.h"
#include "object/type.h"
#include "render/renderer.h"

class PlaceFinder : public Component {
  DESCRIBED;

 public:
  Event<> Found;  // at least one

  void Detect() {
    const auto renderer = GetComponent<MeshRenderer>();
    if (_detectionSettings.empty() || !renderer || renderer->Materials().empty()) return;
    const Handle<Material> painted = renderer->Materials().front();
    const Handle<Texture> texture = painted->Get<Handle<Texture>>("_MainTex");
    if (!texture) return Log::Error("Missing sticker texture", this);
    if (!texture->IsReadable())
      return Log::Error("Please enable read/write on the sticker texture import settings", this);
    const Picture picture = texture->Pixels();
    const std::vector<DetectedDecal> places = DecalDetector::Detect(picture, _detectionSettings);
    if (places.empty() || !_validationMaterial) return;
    std::vector<Handle<Material>> shown{painted};
    const ClothingDesignerDecal mark{.Material = _validationMaterial};
    for (const DetectedDecal& place : places)
      shown.push_back(mark.MaterialAt({place.Position(picture), 0, place.TextureScale(picture)}));
    renderer->SetMaterials(std::move(shown));
    Found();
  }

 private:
  std::vector<DecalDetectionSetting> _detectionSettings;
  Handle<Material> _validationMaterial;
};

TYPE(DecalDetectionSetting, "Vantor.Workbench.DecalDetectionSetting") {
  type.Field("DecalColour", &DecalDetectionSetting::DecalColour);
  type.Field("MarginOfError", &DecalDetectionSetting::MarginOfError);
}
TYPE(PlaceFinder, "Vantor.Workbench.PlaceFinder") {
  type.Base<Component>();
  type.Field("DetectionSettings", &PlaceFinder::_detectionSettings);
  type.Field("ValidationMaterial", &PlaceFinder::_validationMaterial);
  type.Event("Found", &PlaceFinder::Found);
  type.Method("Detect", &PlaceFinder::Detect);
}
