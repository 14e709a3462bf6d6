#pragma once
// CharacterTrayLayout: the row of dolls' cells. Whoever can be seen in the room has none; whoever stands where the view
// does not reach has its cell again, and comes when it is called.
#include <set>

#include "game/items/carousel/carousel_tab.h"
#include "game/stage_characters/tray/character_item.h"

class Camera;
class VUIScrollRect;

class CharacterTrayLayout : public Component, public ICarouselLayout {
  DESCRIBED;

 public:
  SceneObject& Transform() const override { return OwnObject(); }
  void Add(SceneObject& tile) override;
  void UpdateLayout() override;

  // A doll of the room is held over the tray, or no longer. Both return its cell, if it has one.
  Ref<CharacterItem> OnWorldCharacterDraggedIn(const std::string& characterId);
  Ref<CharacterItem> OnWorldCharacterDraggedOut(const std::string& characterId);

 private:
  Ref<CharacterItem> Find(std::string_view characterId) const;
  bool IsInSight(const CharacterItem& item) const;
  void SetScrolls(bool scrolls);

  Ref<SceneObject> _emptyTrayItem;  // shown when everybody is out
  std::vector<Ref<CharacterItem>> _characterItems;
  std::set<std::string, std::less<>> _draggedCharacterIDs;
};
