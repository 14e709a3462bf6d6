// PuppetStage: what is pulled out of the theatre's ribbon and let go over the stage comes to life there. Most are only
// their picture. Behind the curtain nobody touches them; let go beside the stage, they are gone.
//
//   "BoxCollider": {}, "PuppetStage": { "ScrollController": "/Ribbon", "Alive": ["fish"], "Count": "/Count" }
//
// "News" observes them.
#include <algorithm>

#include "assets/template.h"
#include "game/touch/widgets/data_info_text_view.h"
#include "game/touch/widgets/interpolation_animation.h"
#include "game/touch/widgets/lists/dropped_item.h"
#include "game/touch/widgets/lists/item_manager.h"
#include "game/touch/widgets/lists/transformable_controller.h"
#include "game/touch/widgets/ui_panel.h"
#include "object/type.h"
#include "physics/collider.h"

class PuppetStage : public ItemManager, public ITouchable {
  DESCRIBED;

 public:
  bool OnTouchBegan(const TouchEvent&) override { return !_curtain || _curtain->IsHidden(); }
  void OnTouchMoved(const TouchEvent&) override {}
  void OnTouchEnded(const TouchEvent&) override {}

 protected:
  void OnStart() override;
  void OnItemTouchDrop(ItemContainer& container) override;

 private:
  bool IsHere(const SceneObject& object) const;
  void MoveIn(SceneObject& puppet) const;
  void OnHeld(Ref<TransformableController> puppet);
  void OnLetGo(Ref<TransformableController> puppet);

  std::vector<std::string> _alive;  // for which there is more than their picture
  Ref<UIPanel> _curtain;
  Ref<DataInfoTextView> _count;
  Ref<Observer> _news;
  Ref<SceneObject> _picture;  // of the one that comes just now
  int _puppets = 0;
};

TYPE(PuppetStage, "Vantor.Workbench.PuppetStage") {
  type.Base<ItemManager>();
  type.Field("Alive", &PuppetStage::_alive);
  type.Field("Curtain", &PuppetStage::_curtain);
  type.Field("Count", &PuppetStage::_count);
  type.Field("News", &PuppetStage::_news);
}

void PuppetStage::OnStart() {
  ScrollItemAssetManager::Instance().OnLoadedDropItem.Add(
      this, [this](const std::string&, Ref<SceneObject>& made) { made = Copy(*_picture); });
}

bool PuppetStage::IsHere(const SceneObject& object) const {
  const Bounds stage = GetComponent<Collider>()->WorldBounds();
  return stage.Contains({Vec2(object.Position()), stage.Center.z});
}

void PuppetStage::OnItemTouchDrop(ItemContainer& container) {
  if (!IsHere(container.OwnObject())) return;
  const std::string id = container.GetScrollDataItem()->ItemID;
  _picture = container.Item();
  ScrollItemAssetManager::Instance().UseDefaultLoadDropItem = std::ranges::count(_alive, id) > 0;
  SceneObject& object = SceneObject::Create(id, OwnObject());
  object.SetLayer(OwnObject().Layer());
  object.SetPosition({Vec2(container.OwnObject().Position()), OwnObject().Position().z});
  if (!object.AddComponent<DroppedItem>().LoadDropItem(id)) return;
  const Ref<TransformableController> puppet = object.GetBelow<TransformableController>();
  puppet->DraggableObject = this;
  puppet->TouchBegan.Add(this, &PuppetStage::OnHeld);
  puppet->TouchEnded.Add(this, &PuppetStage::OnLetGo);
  if (_news) puppet->RegisterObserver(Ref<IObserver>(_news));
  if (_count) _count->UpdateView(++_puppets);
  MoveIn(puppet->OwnObject());
}

// As a whole, smaller if it must be: below the stage somebody would see its feet.
void PuppetStage::MoveIn(SceneObject& puppet) const {
  const Ref<Collider> shape = puppet.GetComponent<Collider>();
  if (!shape) return;
  const Bounds stage = GetComponent<Collider>()->WorldBounds(), look = shape->WorldBounds();
  const Vec2 share = Vec2(stage.Extents) / glm::max(Vec2(look.Extents), Vec2(1));
  const float size = std::min({1.0f, share.x, share.y});
  Pose target = puppet.WorldPose();
  const Vec2 around = Vec2(look.Center - target.Position) * size, room = Vec2(stage.Extents - look.Extents * size),
             middle(stage.Center), center = Vec2(target.Position) + around;
  target.Position = {glm::clamp(center, middle - room, middle + room) - around, target.Position.z};
  target.Scale = puppet.LocalScale() * size;
  const Ref<InterpolationAnimation> way = InterpolationAnimation::InterpolateObject(puppet, target, 0.2f, false);
  way->EaseInOutType = InterpolationEaseInOutType::QuadEaseOut;
  way->StartAnimation();
}

void PuppetStage::OnHeld(Ref<TransformableController> puppet) {
  if (const auto way = puppet->OwnObject().GetBelow<InterpolationAnimation>()) way->StopAnimation(false);
}

void PuppetStage::OnLetGo(Ref<TransformableController> puppet) {
  if (!puppet) return;
  if (IsHere(puppet->OwnObject())) return MoveIn(puppet->OwnObject());
  DestroyLater(puppet->OwnObject());
  if (_count) _count->UpdateView(--_puppets);
}
