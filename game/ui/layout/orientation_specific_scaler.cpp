/*
 * Multiplies the local scale of its object by a set factor, once on waking, if the screen then has
 * the chosen orientation. A screen that is turned later changes nothing here.
 */
#include "object/type.h"
#include "render/screen.h"
#include "scene/component.h"

enum class ScreenOrientation { Landscape = 0, Portrait = 1 };

// Another size for screens that are wider than high, or higher than wide.
class OrientationSpecificScaler : public Component {
  DESCRIBED;

 protected:
  void OnWake() override;

 private:
  ScreenOrientation _orientation = ScreenOrientation::Landscape;
  Vec3 _scale{1};
};

TYPE(ScreenOrientation, "Vantor.UI.Components.Orientation") {
  type.Member("Landscape", ScreenOrientation::Landscape);
  type.Member("Portrait", ScreenOrientation::Portrait);
}
TYPE(OrientationSpecificScaler, "Vantor.UI.Components.OrientationSpecificScaler") {
  type.Base<Component>();
  type.Field("Orientation", &OrientationSpecificScaler::_orientation);
  type.Field("Scale", &OrientationSpecificScaler::_scale);
}

void OrientationSpecificScaler::OnWake() {
  const Int2 size = Screen::Size();
  // Both comparisons are strict, so a square screen of 1000 by 1000 matches neither orientation
  // and the object keeps its scale.
  const bool isMeant = _orientation == ScreenOrientation::Landscape ? size.x > size.y : size.x < size.y;
  if (isMeant) OwnObject().SetLocalScale(OwnObject().LocalScale() * _scale);
}
