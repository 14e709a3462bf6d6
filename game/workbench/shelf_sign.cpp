// ShelfSign: shows itself while something stands on a place, whenever it is asked to look.
//
//   "ShelfSign": { "Place": "../Top/Anchor", "ShowTransition": "...", "HideTransition": "..." },
//   "wire": [{ "on": "../Top/Anchor.AttachmentAdded", "call": "ShelfSign.Refresh" },
//            { "on": "../Top/Anchor.AttachmentRemoved", "call": "ShelfSign.Refresh" }]
#include "game/interaction/attachments/anchor.h"
#include "game/ui/elements/ui_element.h"
#include "object/type.h"

class ShelfSign : public ConditionalElementBehaviour {
 protected:
  void OnStart() override { Refresh(); }
  bool ShouldShow() const override { return !_place->Attachments().empty(); }

 private:
  DESCRIBED;
  Ref<Anchor> _place;
};

TYPE(ShelfSign, "Vantor.Workbench.ShelfSign") {
  type.Base<ConditionalElementBehaviour>();
  type.Field("Place", &ShelfSign::_place);
}
