#pragma once
// ClothingDesignerContext: what the steps of one visit to the designer hand on to each other. The screen makes it and
// owns it; it owns only what no step would end.
#include <functional>
#include <memory>
#include <string>

#include "assets/asset.h"
#include "game/scene/tags/tag.h"
#include "loop/request.h"
#include "object/event.h"

namespace SavedDesigns {
struct New;
}

class AppearanceEditorService;
class BegunDesign;
class ClothingDesignerAudioManager;
class ClothingDesignerCameraHandler;
class ClothingDesignerClothing;
class ClothingDesignerClothingBuilder;
class ClothingDesignerIconRenderer;
class ClothingDesignerParticleEffect;
class ClothingDesignerTemplate;
class ClothingDesignerUI;
class ClothingDesignerViewAsset;
class ICharacterInstance;
class SceneObject;

struct ClothingDesignerContext {
  // ---- Of the screen: there from the start to the end ----
  Handle<ClothingDesignerViewAsset> Data;  // all that there is to choose from
  Ref<ClothingDesignerUI> UI;
  Ref<ClothingDesignerCameraHandler> CameraHandler;
  Ref<ClothingDesignerAudioManager> AudioManager;
  Ref<ClothingDesignerParticleEffect> Sparkles;
  Ref<SceneObject> CharacterParent;                                                    // where dolls stand
  Ref<SceneObject> Screen;                                                             // above all that belongs to it
  std::shared_ptr<ClothingDesignerIconRenderer> TrayIconRenderer, OutfitIconRenderer;  // of dolls, and of garments
  Tag OmittedRendererTag;             // left out of a garment's picture
  std::function<void()> StepForward;  // for a step that ends by itself
  std::function<void()> CloseDialog;  // set while a question is open: the back key closes only that
  Event<> InventoryFull;              // a design must go for the new one

  // ---- From the choice of a doll on ----
  std::string Character;
  Ref<ICharacterInstance> CharacterModel;    // none while it is on its way
  std::shared_ptr<const BegunDesign> Begun;  // when the game ended; none once a cut is on the doll

  // ---- From the choice of a cut on ----
  Handle<ClothingDesignerTemplate> Template;
  Ref<ClothingDesignerClothing> Clothing;                // on the doll
  Ref<ClothingDesignerClothingBuilder> ClothingBuilder;  // draws what is chosen onto it
  bool HasBegun = false;                                 // there was one in this visit
  Event<> GarmentChanged;                                // another cut, dye, print or sticker
  // A hidden doll that wears nothing else, for pictures.
  std::shared_ptr<AppearanceEditorService> IconCharacterModel;
  Ref<ClothingDesignerClothing> IconClothing;

  std::shared_ptr<SavedDesigns::New> Finished;  // with its pictures, which come one by one; none without a garment
  Request<> Kept;  // ends when the design is safe, and the doll wears it; invalid: there is none
};
