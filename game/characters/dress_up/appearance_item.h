#pragma once
// AppearanceItem: a tile of the wardrobe: clothes for the doll that stands before it. Tapped, it bears the mark of what
// is worn at once, and the doll puts it on as soon as it is there.
//
//   { "extends": "UI/Widgets/TrayTile", "components": { "AppearanceItem": { "EquippedIcon": "Worn" } } }
#include "game/characters/character_customization.h"
#include "game/items/carousel/carousel_element.h"
#include "loop/request.h"

class IAppearanceEditorService;
struct AppearanceItemData;

class IAppearanceItem {
 public:
  virtual ~IAppearanceItem() = default;
  virtual bool IsApplied() const = 0;
  virtual void Apply() = 0;
  virtual void UnApply() = 0;
};

class AppearanceItem : public CarouselElement, public IAppearanceItem {
  DESCRIBED;

 public:
  Event<Ref<IAppearanceItem>> ItemApplied;  // worn, after a change or from the beginning

  void Initialize(const std::string& id, const AssetRef<Sprite>& picture, const std::shared_ptr<IItem>& item) override;
  bool IsApplied() const override;  // the doll wears all of it
  void Apply() override;
  void UnApply() override;
  void OnClicked() override;  // also when it was pulled onto the doll

  bool IsSetToApply() const { return _isSetToApply; }
  bool IsBroken() const;               // one of its pieces is missing: it can never be put on
  void SetToApply(bool isSetToApply);  // it was tapped, and will be worn
  void RemoveEquippedIcon();           // until the next change

 protected:
  void OnDestroyed() override;

 private:
  void ShowDesign(const std::shared_ptr<IItem>& item);
  std::optional<AppearanceItemData> Record() const;  // none: it is unknown, or not for this doll
  void LoadPieces(const AppearanceItemData& data);
  void OnPieceLoaded(Request<> load);
  Outfit Pieces() const;  // in their order, once all are there
  void OnAppearanceChangedAndLoaded();
  void ShowMark();

  struct Piece {
    std::string ItemID;
    Request<Handle<CharacterCustomizationAsset>> Load;
  };
  std::vector<Piece> _pieces;
  std::shared_ptr<IItem> _item;
  Ref<Image> _equippedIcon;
  Ref<IAppearanceEditorService> _editor;
  bool _isSetToApply = false;
};
