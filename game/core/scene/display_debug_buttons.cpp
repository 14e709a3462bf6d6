#include "data/preferences.h"
#include "object/maths.h"
#include "object/type.h"
#include "scene/component.h"

// Where debug buttons stand, in fractions of the screen, and whether a developer wants them.
class DisplayDebugButtons : public Component {
 public:
  static bool DisplayDebugButton();
  Vec2 ScreenSpacePosition{0.75f, 0}, ScreenPercentageSize{0.25f, 0.1f};
  float FontSize = 0.02f;
};

TYPE(DisplayDebugButtons, "Vantor.Debugging.DisplayDebugButtons") {
  type.Base<Component>();
  type.Field("ScreenSpacePosition", &DisplayDebugButtons::ScreenSpacePosition);
  type.Field("ScreenPercentageSize", &DisplayDebugButtons::ScreenPercentageSize);
  type.Field("FontSize", &DisplayDebugButtons::FontSize);
}

bool DisplayDebugButtons::DisplayDebugButton() { return Preferences::Get("ShowDebug", 1) == 1; }
