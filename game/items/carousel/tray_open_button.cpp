#include "object/event.h"
#include "object/type.h"
#include "scene/component.h"

// TrayOpenButton: opens a tray, if there is anything to show. Data says how.
//
//   "wire": [{ "on": "VUIButton.Released", "call": "TrayOpenButton.TryOpenTray" },
//            { "on": "TrayOpenButton.ItemAvailable", "call": "/Trays/Props/Panel.Show" }]
class TrayOpenButton : public Component {
  DESCRIBED;

 public:
  void TryOpenTray() { _itemAvailable(this); }

 private:
  Event<Ref<TrayOpenButton>> _itemAvailable;
};

TYPE(TrayOpenButton, "Vantor.VIX.Trays.TrayOpenButton") {
  type.Base<Component>();
  type.Event("ItemAvailable", &TrayOpenButton::_itemAvailable);
  type.Method("TryOpenTray", &TrayOpenButton::TryOpenTray);
}
