#include "device/host.h"
#include "game/grownups/device/permissions_service.h"
#include "game/ui/dialogs/vui_view.h"
#include "game/ui/flow/flow_manager.h"
#include "game/ui/layout/screen_utility.h"
#include "object/type.h"

// Explains the device's question for the camera while that stands in the middle of the screen: a text on each side of
// it, and an arrow that points at its confirm button. On upright phones, where nothing fits beside the question, those
// of the sides stand above and below it. Closes itself when the question has been answered.
class PermissionsGuide : public VUIView {
  DESCRIBED;

 public:
  void OnViewLoaded(const FlowParameters& parameters) override;
  void OnViewOpened() override;
  void RequestMicPermission() { Request(Permission::Microphone); }  // for data

 protected:
  void OnStart() override;
  void OnUpdate() override;

 private:
  // Where the device shows its question, in units of the GUI camera.
  static constexpr Vec2 s_popupCenter{0.55f, 0.2f}, s_popupSize{269.99f, 126.3f};
  static constexpr Vec2 s_okCenter{68.2f, -40.4f}, s_okSize{135.4f, 44.6f};
  static constexpr float s_margin = 16, s_narrowest = 120, s_row = 90;  // of the texts, in the same units
  void Arrange();
  static void Place(Ref<CanvasRect> text, Vec2 from, Vec2 to);
  void Request(Permission permission);
  void OnPermissionsComplete() { _isComplete = true; }

  Ref<SceneObject> _arrow;
  Ref<CanvasRect> _topText, _leftText, _rightText, _bottomText;
  bool _isComplete = false;
};

TYPE(PermissionsGuide, "Vantor.Permissions.PermissionsGuide") {
  type.Base<VUIView>();
  type.Field("Arrow", &PermissionsGuide::_arrow);
  type.Field("TopText", &PermissionsGuide::_topText);
  type.Field("LeftText", &PermissionsGuide::_leftText);
  type.Field("RightText", &PermissionsGuide::_rightText);
  type.Field("BottomText", &PermissionsGuide::_bottomText);
  type.Method("RequestMicPermission", &PermissionsGuide::RequestMicPermission);
}

// Alone, without a flow that opens it: nobody else would tell it to begin.
void PermissionsGuide::OnStart() {
  VUIView::OnStart();
  if (!FlowManager::IsInstanceNull()) return;
  OnViewLoaded({});
  OnViewOpened();
}

void PermissionsGuide::OnViewLoaded(const FlowParameters& parameters) {
  VUIView::OnViewLoaded(parameters);
  Arrange();
}

void PermissionsGuide::OnViewOpened() {
  VUIView::OnViewOpened();
  Request(Permission::Camera);
}

void PermissionsGuide::Place(Ref<CanvasRect> text, Vec2 from, Vec2 to) {
  if (!text) return;
  SceneObject& object = text->OwnObject();
  const float canvas = object.Parent()->Scale().x;  // small on upright screens, where the letters stay legible
  object.SetLocalScale(Vec3(std::max(1.0f, 0.7f / canvas)));
  object.SetPosition({(from + to) / 2.0f, object.Position().z});
  text->SetSizeDelta((to - from) / Vec2(object.Scale()));
}

void PermissionsGuide::Arrange() {
  ScreenUtility::UpdateDimensions();  // the window may have another shape since
  const Vec2 half = Vec2(ScreenUtility::HalfScreenWidth(), ScreenUtility::HalfScreenHeight()) - s_margin;
  const Vec2 low = s_popupCenter - s_popupSize / 2.0f, high = s_popupCenter + s_popupSize / 2.0f;
  const Vec2 arrow = s_okCenter - s_okSize / 2.0f - Vec2(20, 40), way = s_okCenter - arrow;
  if (half.x - high.x >= s_narrowest) {
    Place(_topText, {-half.x, high.y}, half);
    Place(_bottomText, -half, {half.x, low.y});
    Place(_leftText, {-half.x, low.y}, {low.x, high.y});
    Place(_rightText, {high.x, low.y}, {half.x, high.y});
  } else {
    const float above = high.y + s_row, below = arrow.y - s_row / 4;
    Place(_topText, {-half.x, above}, half);
    Place(_leftText, {-half.x, high.y}, {half.x, above});
    Place(_rightText, {-half.x, below - s_row}, {half.x, below});
    Place(_bottomText, -half, {half.x, below - s_row});
  }
  if (!_arrow) return;
  _arrow->SetPosition({arrow, _arrow->Position().z});
  _arrow->SetLocalAngles({0, 0, glm::degrees(std::atan2(way.y, way.x)) - 90});
}

void PermissionsGuide::Request(Permission permission) {
  IPermissions& permissions = *Host::Current().Permissions;
  if (permissions.IsGranted(permission)) return OnPermissionsComplete();
  permissions.Ask(permission).Completed().Add(this, [this, permission] {
    Permissions::NoteAnswer(permission);
    OnPermissionsComplete();
  });
}

// In front: else it would close what covers it.
void PermissionsGuide::OnUpdate() {
  if (!_isComplete || FlowManager::IsInstanceNull() || FlowManager::Instance().CurrentView().Get() != this) return;
  if (FlowManager::Instance().TriggerAction("CLOSE")) _isComplete = false;
}
