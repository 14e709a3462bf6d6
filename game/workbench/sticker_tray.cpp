// The tray of the pattern page, and what trays do in general: they scroll as long as their tiles don't say that a thing
// was pulled out; then the running drag goes to that thing. Here these are stickers.
#include <algorithm>

#include "animation/tween.h"
#include "assets/template.h"
#include "canvas/scroll_view.h"
#include "game/ui/pointer/drag_out.h"
#include "object/type.h"
#include "render/camera.h"

// Comes along with a finger, and stays where that leaves it. Its tray takes it back.
class Sticker : public Component, public IBeginDrag, public IDrag, public IEndDrag {
 public:
  Ref<CanvasRect> Tray, Page, Hand;  // Hand: where it is while it is held, in front of everything

  void OnBeginDrag(const PointerPtr& event) override { OwnObject().SetParent(Hand->OwnObject(), Keep::World); }
  void OnDrag(const PointerPtr& event) override;
  void OnEndDrag(const PointerPtr& event) override;
};

class StickerTray : public Component {
  DESCRIBED;

 protected:
  void OnWake() override;

 private:
  void TakeOut(Ref<VUIDragOut> tile, const PointerPtr& event);
  Ref<CanvasRect> _page, _hand;
};

TYPE(Sticker, "Vantor.UI.Samples.Sticker") { type.Base<Component>(); }
TYPE(StickerTray, "Vantor.UI.Samples.StickerTray") {
  type.Base<Component>();
  type.Field("Page", &StickerTray::_page);
  type.Field("Hand", &StickerTray::_hand);
}

void StickerTray::OnWake() {
  const Ref<ScrollView> list = GetComponent<ScrollView>();
  for (const Ref<VUIDragOut>& tile : GetAllBelow<VUIDragOut>(Inactive::Include)) {
    tile->DraggedOut.Add(this, &StickerTray::TakeOut);
    if (!list) continue;
    tile->BeginDragPassThrough.Add(list.Get(), &ScrollView::OnBeginDrag);
    tile->DragPassThrough.Add(list.Get(), &ScrollView::OnDrag);
    tile->EndDragPassThrough.Add(list.Get(), &ScrollView::OnEndDrag);
  }
}

void StickerTray::TakeOut(Ref<VUIDragOut> tile, const PointerPtr& event) {
  const Ref<SceneObject> picture = tile->OwnObject().Find("Picture");
  if (!picture || !event || !_page || !_hand) return;
  if (const Ref<ScrollView> list = GetComponent<ScrollView>()) list->OnEndDrag(event);
  SceneObject& object = Copy(*picture, {.Parent = _hand->OwnObject()});
  object.GetComponent<Graphic>()->RaycastTarget = true;
  Sticker& sticker = object.AddComponent<Sticker>();
  sticker.Tray = GetComponent<CanvasRect>();
  sticker.Page = _page;
  sticker.Hand = _hand;
  sticker.OnDrag(event);
  event->Dragging = true;  // a finger that held still has not begun one yet
  event->Dragged = object;
}

void Sticker::OnDrag(const PointerPtr& event) {
  if (const auto at = Hand->ToLocal(event->Position, event->PressCamera()))
    CanvasRect::Of(OwnObject()).SetAnchoredPosition(*at);
}

void Sticker::OnEndDrag(const PointerPtr& event) {
  OwnObject().SetParent(Page->OwnObject(), Keep::World);
  if (!Tray || !Tray->Contains(event->Position, event->PressCamera())) return;
  Tweens::Scale(Ref(OwnObject()), Vec3(0), 0.15f).Then({this, [this] { DestroyLater(Ref(OwnObject())); }});
}
