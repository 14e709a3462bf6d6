/*
 * Tells listeners which entry was picked for the screen, without moving anything itself. On
 * waking, CheckAspectRatioTriggers asks AspectRatioEntries for an entry and raises two events with
 * its name and ratio: first the entry's own, then the component's. Author's part is to find the
 * rectangle, which serves here as a condition and is not changed.
 */
#include "canvas/canvas_rect.h"
#include "game/ui/layout/aspect_ratio_entries.h"
#include "object/event.h"
#include "object/type.h"

// Raises the event of the entry that fits the screen, with its name and ratio.
class DynamicRectTrigger : public Component {
  DESCRIBED;

 public:
  using TriggerEvent = ::Event<const std::string&, float>;
  struct ScreenRectTriggerData {
    std::string Name;
    float AspectRatio = 0;
    TriggerEvent AspectRatioTriggered;
  };
  // Raised whichever entry was picked, while the event of the same name inside an entry is raised
  // for that entry alone. A listener that wants to tell the shapes apart here has to look at the
  // name or the ratio.
  TriggerEvent AspectRatioTriggered;
  void CheckAspectRatioTriggers();

 protected:
  void OnWake() override { CheckAspectRatioTriggers(); }

 private:
  void Author(Authoring& authoring);
  Ref<CanvasRect> _rectTransform;  // left out: the one beside it; without any it raises nothing
  std::vector<ScreenRectTriggerData> _eventByAspectRatios;
};

TYPE(DynamicRectTrigger::ScreenRectTriggerData, "Vantor.UI.Components.ScreenRectTriggerData") {
  type.Field("Name", &DynamicRectTrigger::ScreenRectTriggerData::Name);
  type.Field("AspectRatio", &DynamicRectTrigger::ScreenRectTriggerData::AspectRatio);
  type.Event("AspectRatioTriggered", &DynamicRectTrigger::ScreenRectTriggerData::AspectRatioTriggered);
}
TYPE(DynamicRectTrigger, "Vantor.UI.Components.DynamicRectTrigger") {
  type.Base<Component>();
  type.Field("RectTransform", &DynamicRectTrigger::_rectTransform);
  type.Field("EventByAspectRatios", &DynamicRectTrigger::_eventByAspectRatios);
  type.Event("AspectRatioTriggered", &DynamicRectTrigger::AspectRatioTriggered);
  type.Authoring(&DynamicRectTrigger::Author);
}

void DynamicRectTrigger::Author(Authoring&) {
  if (!_rectTransform) _rectTransform = GetComponent<CanvasRect>();
}

void DynamicRectTrigger::CheckAspectRatioTriggers() {
  const ScreenRectTriggerData* nearest = AspectRatioEntries::Nearest(_eventByAspectRatios);
  // Both are needed: an entry to name and a rectangle to speak for.
  if (!nearest || !_rectTransform) return;
  const ScreenRectTriggerData chosen = *nearest;  // a handler may destroy this
  nearest->AspectRatioTriggered(chosen.Name, chosen.AspectRatio);
  AspectRatioTriggered(chosen.Name, chosen.AspectRatio);
}
