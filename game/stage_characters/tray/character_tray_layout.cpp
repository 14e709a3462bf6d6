#include "game/stage_characters/tray/character_tray_layout.h"

#include <algorithm>

#include "game/core/house_layers.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/registry/registry_service.h"
#include "game/ui/widgets/vui_scroll_rect.h"
#include "object/log.h"
#include "object/type.h"
#include "physics/physics.h"
#include "render/camera.h"

TYPE(CharacterTrayLayout, "Vantor.VIX.Trays.Characters.Behaviours.CharacterTrayLayout") {
  type.Base<Component>();
  type.Field("EmptyTrayItem", &CharacterTrayLayout::_emptyTrayItem);
}

void CharacterTrayLayout::Add(SceneObject& tile) {
  tile.SetParent(OwnObject(), Keep::Local);
  const Ref<CharacterItem> item = tile.GetComponent<CharacterItem>();
  if (!item) return;
  if (item->AssetGUID().empty()) Log::Error(item->Id() + " missing AssetGUID.", this);
  _characterItems.push_back(item);
  item->CharacterDragged.Add(this, [this] { SetScrolls(false); });
  item->DragEnded.Add(this, [this] { SetScrolls(true); });
  UpdateLayout();
}

void CharacterTrayLayout::SetScrolls(bool scrolls) {
  if (const auto view = GetAbove<VUIScrollRect>()) view->SetEnabled(scrolls);
}

// As much of it as a finger can take: neither beyond the picture's side nor behind the wall of the next room. Looked at
// from the doll, the back wall is in nobody's way: in a shaft of the elevator a doll stands inside it.
bool CharacterTrayLayout::IsInSight(const CharacterItem& item) const {
  const std::optional<Guid> id = Guid::Parse(item.AssetGUID());
  const Ref<ObjectProxy> doll = id ? ObjectProxy::TryGetInstance(SerializableGuid(*id)) : nullptr;
  if (!doll || !doll->IsActive()) return false;
  const Ref<Camera> camera = RoomCamera();
  if (!camera || !doll->AssetInstance()) return true;
  constexpr float Chest = 0.5f, Below = 0.15f;  // metres above its feet; of the picture, where these may hang out of it
  const Vec3 feet = doll->AssetInstance()->Position(), place = camera->WorldToViewport(feet);
  if (place.x < 0 || place.x > 1 || place.y < -Below || place.y > 1) return false;
  return !Physics::Linecast(feet + Vec3(0, Chest, 0), camera->OwnObject().Position(),
                            {HouseLayers::Walls, Triggers::Skip});
}

void CharacterTrayLayout::UpdateLayout() {
  // A cell that moved away below a finger would not hear its tap.
  const auto isPressed = [](const Ref<CharacterItem>& item) { return item && item->IsPressed(); };
  if (_draggedCharacterIDs.empty() && std::ranges::any_of(_characterItems, isPressed)) return;
  bool isEmpty = true;
  for (const Ref<CharacterItem>& item : _characterItems) {
    if (!item) continue;
    const bool isShown = _draggedCharacterIDs.contains(item->Id()) || !IsInSight(*item);
    item->OwnObject().SetActive(isShown);
    isEmpty &= !isShown;
  }
  if (_emptyTrayItem) _emptyTrayItem->SetActive(isEmpty);
  const auto view = GetAbove<VUIScrollRect>();
  const auto row = GetComponent<LayoutElement>();
  if (row && view && view->Viewport) row->SetMinimum({view->Viewport->Size().x, -1});  // few stand in its middle
}

Ref<CharacterItem> CharacterTrayLayout::Find(std::string_view characterId) const {
  const auto found = std::ranges::find_if(
      _characterItems, [&](const Ref<CharacterItem>& item) { return item && item->Id() == characterId; });
  return found == _characterItems.end() ? nullptr : *found;
}

Ref<CharacterItem> CharacterTrayLayout::OnWorldCharacterDraggedIn(const std::string& characterId) {
  _draggedCharacterIDs.insert(characterId);
  const Ref<CharacterItem> item = Find(characterId);
  if (item) item->IsDraggingCharacter = true;
  return item;
}

Ref<CharacterItem> CharacterTrayLayout::OnWorldCharacterDraggedOut(const std::string& characterId) {
  _draggedCharacterIDs.erase(characterId);
  const Ref<CharacterItem> item = Find(characterId);
  if (item) item->IsDraggingCharacter = false;
  return item;
}
