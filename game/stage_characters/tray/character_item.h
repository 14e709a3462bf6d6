#pragma once
// CharacterItem: the cell of a doll in its tray. A finger that moves sideways scrolls the tray; one that moves up takes
// the doll's picture along until it leaves the tray, where the doll itself takes its place.
#include "game/items/carousel/carousel_element.h"
#include "input/roles.h"

class CanvasRect;
class Graphic;
class ICharacterEditorService;
class Label;

class CharacterItem : public CarouselElement,
                      public IDollhouseItem,
                      public IBeginDrag,
                      public IDrag,
                      public IEndDrag,
                      public IPressLost {
  DESCRIBED;

 public:
  Event<Ref<CharacterItem>> Initialized, CharacterDragged, DragEnded;

  void Initialize(const std::string& id, const AssetRef<Sprite>& picture, const std::shared_ptr<IItem>& item) override;
  bool LoadCurrentIcon();  // as it was pictured last; false, and all stays, if it never was
  void ResizeDragArea();

  const std::string& AssetGUID() const override { return _assetGuid; }
  bool IsInstanced() const override { return false; }
  bool IsTool() const override { return false; }

  // Also called for a doll that is drawn over the tray from the room: it begins without an event.
  void OnBeginDrag(const PointerPtr& event) override;
  void OnDrag(const PointerPtr& event) override;
  void OnEndDrag(const PointerPtr& event) override;
  void OnPressLost(const PointerPtr& event) override { OnEndDrag(event); }
  bool IsDraggingCharacter = false;
  bool IsPressed() const;

 protected:
  void OnEnabled() override;
  void OnLateUpdate() override;

 private:
  void OnClicked() override;
  void OnIconLoaded(const Request<>& load);
  void OnEditorClosing(Ref<ICharacterEditorService> editor);
  void OnEditorClosed();
  void OnDragOut(Ref<VUIDragOut> dragOut, const PointerPtr& event);
  void SetCatchesFingers(bool catches);
  CanvasRect& Visual() const;  // what moves with the finger
  Vec3 FingerInWorld() const;

  std::string _assetGuid;
  AssetRef<Sprite> _firstIcon;           // until it has been dressed
  std::vector<Ref<Graphic>> _dragAreas;  // that catch the finger
  Ref<CanvasRect> _visualOffsetAnchor;   // stands where the doll's record says, inside the cell
  Ref<CanvasRect> _dragOffsetFromStage;  // how far above the finger a doll from the room lies
  Ref<Label> _text;                      // for a doll without a picture

  bool _clickCancelled = false, _isDraggingTray = false, _isOut = false, _isDressedAnew = false;
  double _outSince = -1;  // the press that has taken the doll out
  Vec2 _initialTouchPosition, _fingerPosition;
  Vec3 _dragOffset;        // of the finger from the visual
  Ref<SceneObject> _home;  // of the visual, while it moves before all other cells
};
