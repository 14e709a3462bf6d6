// What of the wardrobe is for some dolls only.
#include <algorithm>

#include "canvas/layout.h"
#include "game/characters/editor/appearance_editor.h"
#include "game/core/services/core_services.h"
#include "game/items/carousel/carousel_element.h"
#include "game/items/inventory/inventory_service.h"
#include "object/type.h"

// A tile that opens a collection whose name has the doll's in it: "HatsOfVelvetine". Others don't see it.
class AppearanceCategoryCollectionElement : public CarouselCollectionElement {
 public:
  // The base is called only for a tile that is to be seen; any other is switched off without being
  // set up. For the doll "Velvetine", "HatsOfVelvetine" passes and "HatsOfOthers" does not. A
  // missing service hides the tile as well.
  void Initialize(const std::string& id, const AssetRef<Sprite>& picture, const std::shared_ptr<IItem>& item) override {
    const auto editor = CoreServices::Get<IAppearanceEditorService>();
    const auto inventory = CoreServices::Get<IInventoryService>();
    const bool isForIt = editor && inventory && id.find(editor->CharacterID()) != std::string::npos;
    // The order matters: isForIt being true also proves that there is an inventory to ask. An
    // empty collection is hidden even from its own doll.
    if (!isForIt || inventory->GetCollection(id).Count() == 0) return OwnObject().SetActive(false);
    CarouselCollectionElement::Initialize(id, picture, item);
  }
};

// Rows of tiles lie closer for dolls who have many.
class DressUpItemArrangementCondenser : public Component {
  DESCRIBED;

 protected:
  // Looks once, on waking, so the editor has to be registered by then. Only the gap between rows
  // changes: a spacing of {12, 20} with a condensed value of 8 becomes {12, 8}.
  void OnWake() override {
    const auto editor = CoreServices::Get<IAppearanceEditorService>();
    if (editor && _gridLayoutGroup && std::ranges::count(_condensedCharacters, editor->CharacterID()))
      _gridLayoutGroup->SetSpacing({_gridLayoutGroup->Spacing().x, _condensedValue});
  }

 private:
  std::vector<std::string> _condensedCharacters;
  float _condensedValue = 0;
  Ref<GridLayout> _gridLayoutGroup;
};

TYPE(AppearanceCategoryCollectionElement, "Vantor.VIX.DressUp.AppearanceCategoryCollectionElement") {
  type.Base<CarouselCollectionElement>();
}
TYPE(DressUpItemArrangementCondenser, "Vantor.VIX.DressUp.DressUpItemArrangementCondenser") {
  type.Base<Component>();
  type.Field("CondensedCharacters", &DressUpItemArrangementCondenser::_condensedCharacters);
  type.Field("CondensedValue", &DressUpItemArrangementCondenser::_condensedValue);
  type.Field("GridLayoutGroup", &DressUpItemArrangementCondenser::_gridLayoutGroup);
}
