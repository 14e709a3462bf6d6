#pragma once
// InventoryState: the design is kept, the doll wears it from now on, and the visit is over. A full wardrobe must first
// give one of its designs to the bin: the child says which.
//
// The screen closes at once. Until it has gone, this step works on behind the curtain.
#include "game/characters/designs/saved_designs.h"
#include "game/core/time/timer.h"
#include "game/designer/designer.h"

class ClothingDesignerInventoryUI;
class CustomizationSet;
class ICharacterHandle;

class InventoryState : public ClothingDesignerState {
 public:
  InventoryState(ClothingDesignerContext& context, int maxItemCount, float exitDelay);
  ~InventoryState() override;
  void Enter() override;
  void Exit() override;

 private:
  void AskForRoom();
  void OnTrayShown();
  void ProposeFirst();
  void OnItemSelected(const SavedDesigns::Design& design);
  void OnCancelled();
  void OnConfirmed();
  void CloseDialog();
  void ForgetDialog();
  void OnDialogClosed();
  void Keep();
  void PictureUndressed();
  void OnUndressedReady(Ref<ICharacterHandle> doll);
  void Save();

  Ref<ClothingDesignerInventoryUI> _tray;
  SavedDesigns::Design _selected, _leaving;
  int _maxItemCount;
  AutoTimer _chewing;
  bool _isKeeping = false;
  SavedDesigns::New _design;
  int _undressedToCome = 0;
  std::unique_ptr<CustomizationSet> _overPyjamas;
  Promise<> _kept;
};
