#include <numbers>

#include "game/ui/text/vui_text.h"
#include "object/type.h"

// A text along a circle, for titles and round signs.
class VUICurvedText : public VUIText {
  DESCRIBED;

 protected:
  void OnUpdate() override;
  void BuildMesh(CanvasMesh& mesh) override;

 private:
  float Circumference() const;

  float _radius = 0.5f, _scaleFactor = 100;  // their product is that of the circle
  float _wrapAngle = 360;                    // degrees of it that the text may take
};

TYPE(VUICurvedText, "Vantor.UI.Components.VUICurvedText") {
  type.Base<VUIText>();
  type.Field("Radius", &VUICurvedText::_radius);
  type.Field("ScaleFactor", &VUICurvedText::_scaleFactor);
  type.Field("WrapAngle", &VUICurvedText::_wrapAngle);
}

float VUICurvedText::Circumference() const { return 2 * std::numbers::pi_v<float> * _radius * _scaleFactor; }

void VUICurvedText::OnUpdate() { Rectangle().SetSize(Axis::X, Circumference() * _wrapAngle / 360); }

// Its origin touches the circle, whose middle lies below; it runs clockwise.
void VUICurvedText::BuildMesh(CanvasMesh& mesh) {
  VUIText::BuildMesh(mesh);
  const float radius = _radius * _scaleFactor;
  if (radius == 0) return;
  for (StreamVertex& corner : mesh.Corners) {
    const float angle = corner.Position.x / radius;
    const Vec2 outwards(std::sin(angle), std::cos(angle));
    corner.Position = Vec3(outwards * (radius + corner.Position.y) - Vec2(0, radius), corner.Position.z);
  }
}
