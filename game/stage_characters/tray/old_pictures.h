#pragma once
// OldDollPictures: takes pictures anew that an older studio has taken. They are too narrow for wide hats, and on some a
// screen stood before the doll.
#include <deque>
#include <optional>

#include "game/characters/icons/designer_icon_renderer.h"

class CharacterItem;
class ICharacterHandle;

class OldDollPictures : public Component {
  DESCRIBED;

 public:
  void TakeAnew(Ref<CharacterItem> item);  // one after another; then it shows the new one

 protected:
  void OnDestroyed() override;

 private:
  void BuildNext();
  void OnReady(Ref<ICharacterHandle> doll);

  AssetRef<SceneSource> _studioReference;
  std::optional<ClothingDesignerIconRenderer> _studio;  // while there is something to do
  std::deque<Ref<CharacterItem>> _items;
  Ref<ICharacterHandle> _doll;  // the one that is being built
};
