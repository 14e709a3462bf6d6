// What fits widgets to the screen once, when they wake: ScaleToAspectRatio, ScaleToResolution. And ScalableBox, a box
// of three pieces that is as long as what it holds.
#include <algorithm>
#include <cmath>

#include "game/visuals/cameras/camera_manager.h"
#include "object/type.h"
#include "render/camera.h"
#include "render/renderer.h"
#include "render/screen.h"

namespace {
// A camera that was given wins. The result may still be empty when there is no manager, so callers
// have to check it.
Ref<Camera> GUICameraOr(const Ref<Camera>& camera) {
  return camera || CameraManager::IsInstanceNull() ? camera : CameraManager::Instance().GUICamera();
}
}  // namespace

// Larger where the screen is wider than the one it was drawn for, smaller where it is narrower.
class ScaleToAspectRatio : public Component {
  DESCRIBED;

 protected:
  void OnWake() override {
    const Ref<Camera> camera = GUICameraOr({});
    // A height of 0 would make the division below meaningless; then, as without a camera, the
    // scale stays as authored.
    if (!camera || _defaultResolution.y == 0) return;
    // The difference of the two aspects, not their quotient: drawn for 1.333 and shown at 1.778 it
    // is -0.444, so the scale is multiplied by 1.444. At 1.25 it is 0.083, and the factor is
    // 0.917.
    const float difference = _defaultResolution.x / _defaultResolution.y - camera->Aspect();
    OwnObject().SetLocalScale(OwnObject().LocalScale() * (1 - difference));
  }

 private:
  Vec2 _defaultResolution{1024, 768};
};

// The values are indices into Ways in ScaleToResolution::OnWake; whoever adds or reorders one has
// to change that table too.
enum class ScaleToResolutionAnchor { None = 0, Left = 1, Right = 2, Bottom = 3, Top = 4 };
enum class ScaleToResolutionType { All = 0, WidthOnly = 1, HeightOnly = 2 };

// Larger by as much as the screen's shape differs from the one it was drawn for; its anchored side stays where it is.
class ScaleToResolution : public Component {
  DESCRIBED;

 protected:
  void OnWake() override;

 private:
  Vec2 _defaultSize{1024, 768};
  ScaleToResolutionAnchor _anchor = ScaleToResolutionAnchor::None;
  ScaleToResolutionType _scaleType = ScaleToResolutionType::All;
  Ref<Camera> _cameraToUse;  // none: the GUI camera
};

class ScalableBox : public Component {
  DESCRIBED;

 public:
  void UpdateBoxSize(float contentSize);

 protected:
  void OnStart() override;

 private:
  // In the world, along the axis in which the box grows.
  float LengthOf(const Ref<SceneObject>& piece) const;
  float _extraPct = 0.2f, _defaultSize = 0;  // room around the content; of the content at first, 0: as authored
  Ref<SceneObject> _leftPiece, _middlePiece, _rightPiece;
  Ref<SceneObject> _expendAnchor;  // on the middle piece: where the outer one goes on
  bool _isExpendingRight = true, _stretchTexture = false, _expandVertically = false;
  // The length of both outer pieces together, and that of the middle one, as they were at the
  // start.
  float _initialSize = 0, _middleSize = 0;
};

TYPE(ScaleToAspectRatio, "Vantor.UI.Components.Scaling.ScaleToAspectRatio") {
  type.Base<Component>();
  type.Field("DefaultResolution", &ScaleToAspectRatio::_defaultResolution);
}
TYPE(ScaleToResolutionAnchor, "Vantor.UI.Components.Scaling.ScaleToResolutionAnchor") {
  type.Member("None", ScaleToResolutionAnchor::None);
  type.Member("Left", ScaleToResolutionAnchor::Left);
  type.Member("Right", ScaleToResolutionAnchor::Right);
  type.Member("Bottom", ScaleToResolutionAnchor::Bottom);
  type.Member("Top", ScaleToResolutionAnchor::Top);
}
TYPE(ScaleToResolutionType, "Vantor.UI.Components.Scaling.ScaleToResolutionType") {
  type.Member("All", ScaleToResolutionType::All);
  type.Member("WidthOnly", ScaleToResolutionType::WidthOnly);
  type.Member("HeightOnly", ScaleToResolutionType::HeightOnly);
}
TYPE(ScaleToResolution, "Vantor.UI.Components.Scaling.ScaleToResolution") {
  type.Base<Component>();
  type.Field("DefaultSize", &ScaleToResolution::_defaultSize);
  type.Field("Anchor", &ScaleToResolution::_anchor);
  type.Field("ScaleType", &ScaleToResolution::_scaleType);
  type.Field("CameraToUse", &ScaleToResolution::_cameraToUse);
}
TYPE(ScalableBox, "Vantor.UI.Components.ScalableBox") {
  type.Base<Component>();
  type.Field("ExtraPct", &ScalableBox::_extraPct);
  type.Field("DefaultSize", &ScalableBox::_defaultSize);
  type.Field("LeftPiece", &ScalableBox::_leftPiece);
  type.Field("MiddlePiece", &ScalableBox::_middlePiece);
  type.Field("RightPiece", &ScalableBox::_rightPiece);
  type.Field("ExpendAnchor", &ScalableBox::_expendAnchor);
  type.Field("IsExpendingRight", &ScalableBox::_isExpendingRight);
  type.Field("StretchTexture", &ScalableBox::_stretchTexture);
  type.Field("ExpandVertically", &ScalableBox::_expandVertically);
  type.Method("UpdateBoxSize", &ScalableBox::UpdateBoxSize);
}

void ScaleToResolution::OnWake() {
  const Ref<Camera> camera = GUICameraOr(_cameraToUse);
  // A 2400 x 1080 screen gives shares of 0.427 and 0.711, and so a ratio of 1.667. The larger is
  // divided by the smaller, so the ratio is never below 1: wider and narrower screens both
  // enlarge, and one of the same shape changes nothing.
  const Vec2 shares = _defaultSize / Vec2(Screen::Size());
  const float ratio = std::max(shares.x, shares.y) / std::min(shares.x, shares.y);
  // Scaling pushes the sides outwards, and this moves the object back towards the opposite side:
  // with a ratio of 1.667 and an OrthographicSize of 384, by 256 units. Without an orthographic
  // camera the size counts as 1.
  const float shift = (camera && camera->IsOrthographic ? camera->OrthographicSize : 1) * (ratio - 1);
  static constexpr Vec3 Ways[] = {{0, 0, 0}, {1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}};  // as the anchors
  OwnObject().SetLocalPosition(OwnObject().LocalPosition() + Ways[int(_anchor)] * shift);
  // The type only limits which axis grows; ratio and shift stay the same for all three.
  const Vec3 growth(_scaleType == ScaleToResolutionType::HeightOnly ? 1 : ratio,
                    _scaleType == ScaleToResolutionType::WidthOnly ? 1 : ratio, 1);
  OwnObject().SetLocalScale(OwnObject().LocalScale() * growth);
}

// A missing piece, or one without a renderer, counts as 0, so a box may do without an end piece.
float ScalableBox::LengthOf(const Ref<SceneObject>& piece) const {
  const Ref<Renderer> renderer = piece ? piece->GetBelow<Renderer>() : nullptr;
  if (!renderer) return 0;
  const Vec3 size = renderer->WorldBounds().Size();
  return _expandVertically ? size.y : size.x;
}

// Measures before anything is scaled. UpdateBoxSize relies on these lengths, and until they are
// known it returns at once because _middleSize is still 0.
void ScalableBox::OnStart() {
  _initialSize = LengthOf(_leftPiece) + LengthOf(_rightPiece);
  _middleSize = LengthOf(_middlePiece);
  if (_defaultSize > 0) UpdateBoxSize(_defaultSize);
}

void ScalableBox::UpdateBoxSize(float contentSize) {
  if (!_middlePiece || _middleSize <= 0) return;
  // Content of 500 with 0.2 extra needs 600; less 100 for the outer pieces, a middle of 50 has to
  // be there 10 times. Content of 60 needs only 72, less than the outer pieces take, and the
  // middle shrinks to 0 rather than turning negative.
  float scale = std::max(0.0f, ((1 + _extraPct) * contentSize - _initialSize) / _middleSize);
  if (const Ref<Renderer> middle = _middlePiece->GetBelow<Renderer>(); middle && !_stretchTexture) {
    // Rounding up may leave the box longer than asked: 10.3 becomes 11.
    scale = std::ceil(scale - 1e-3f);  // whole pictures, side by side; 8.0000001 are eight
    if (!middle->Materials().empty()) {
      Material& look = *middle->OwnMaterials()[0];
      const Vec4 tiling = look.Tiling("_MainTex");
      // The texture repeats as often as the piece is stretched, so each picture keeps its width.
      // The other tiling and the offset are written back as they were.
      look.SetTiling("_MainTex", {scale, tiling.y}, {tiling.z, tiling.w});
    }
  }
  Vec3 middleScale = _middlePiece->LocalScale();
  // Replaces the scale instead of multiplying it, so repeated calls do not add up. A vertical box
  // is scaled along its local x as well; only the measuring differs.
  middleScale.x = scale;
  _middlePiece->SetLocalScale(middleScale);
  // Only the piece on the growing side moves; the other one stays. This has to follow the scaling,
  // since the anchor sits on the middle piece and moves with it.
  const Ref<SceneObject> outer = _isExpendingRight ? _rightPiece : _leftPiece;
  if (outer && _expendAnchor) outer->SetPosition(_expendAnchor->Position());
}
