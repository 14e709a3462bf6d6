/*
 * Places a canvas rectangle by the shape of the screen. On waking, ApplyAspectRatio asks
 * AspectRatioEntries for one of the stored entries and writes its data to the rectangle. Author
 * works the other way round: it reads the rectangle as it stands and hands it over to be recorded
 * under _recordedAspect. Both share the list of entries, which is also open to authored data.
 */
#include "game/ui/layout/aspect_ratio_entries.h"
#include "game/ui/layout/transform_data.h"
#include "object/type.h"

// The same for a rectangle on a canvas.
class DynamicRectTransform : public Component {
  DESCRIBED;

 public:
  struct ScreenRectTransform {
    std::string Name;
    float AspectRatio = 0;
    RectTransformData Data;
  };
  void ApplyAspectRatio();

 protected:
  void OnWake() override { ApplyAspectRatio(); }

 private:
  void Author(Authoring& authoring);
  Ref<CanvasRect> _rectTransform;  // left out: the one beside it
  // ApplyAspectRatio reads this list and Author passes it on to be changed, so a pointer to an
  // entry must not be kept across authoring.
  std::vector<ScreenRectTransform> _rectByAspectRatios;
  float _recordedAspect = 0;
};

TYPE(DynamicRectTransform::ScreenRectTransform, "Vantor.UI.Components.ScreenRectTransform") {
  type.Field("Name", &DynamicRectTransform::ScreenRectTransform::Name);
  type.Field("AspectRatio", &DynamicRectTransform::ScreenRectTransform::AspectRatio);
  type.Field("Data", &DynamicRectTransform::ScreenRectTransform::Data);
}
TYPE(DynamicRectTransform, "Vantor.UI.Components.DynamicRectTransform") {
  type.Base<Component>();
  type.Field("RectTransform", &DynamicRectTransform::_rectTransform);
  type.Field("RectByAspectRatios", &DynamicRectTransform::_rectByAspectRatios);
  type.Field("RecordedAspect", &DynamicRectTransform::_recordedAspect);
  type.Authoring(&DynamicRectTransform::Author);
}

void DynamicRectTransform::ApplyAspectRatio() {
  const ScreenRectTransform* nearest = AspectRatioEntries::Nearest(_rectByAspectRatios);
  // Without an entry or a rectangle the layout stays as it was authored.
  if (nearest && _rectTransform) nearest->Data.ApplyTo(*_rectTransform);
}

void DynamicRectTransform::Author(Authoring&) {
  if (!_rectTransform) _rectTransform = GetComponent<CanvasRect>();
  // Checked again because there may be no CanvasRect beside it, and then there is nothing to read.
  if (_rectTransform)
    AspectRatioEntries::Record(_rectByAspectRatios, _recordedAspect, RectTransformData::Of(*_rectTransform));
}
