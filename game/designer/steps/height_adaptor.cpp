#include "game/designer/steps/height_adaptor.h"

#include "canvas/canvas_rect.h"
#include "game/visuals/cameras/camera_manager.h"
#include "object/type.h"
#include "render/camera.h"

TYPE(PayoffAnimationHeightAdaptor::ScaleByCharacterID, "Vantor.VIX.ClothingDesigner.ScaleByCharacterID") {
  type.Field("CharacterID", &PayoffAnimationHeightAdaptor::ScaleByCharacterID::CharacterID);
  type.Field("Scale", &PayoffAnimationHeightAdaptor::ScaleByCharacterID::Scale);
}
TYPE(PayoffAnimationHeightAdaptor, "Vantor.VIX.ClothingDesigner.PayoffAnimationHeightAdaptor") {
  type.Base<Component>();
  type.Field("Camera", &PayoffAnimationHeightAdaptor::_camera);
  type.Field("DressupIconRectTransform", &PayoffAnimationHeightAdaptor::_dressupIconRectTransform);
  type.Field("NewClothesIconAnchor", &PayoffAnimationHeightAdaptor::_newClothesIconAnchor);
  type.Field("Offset", &PayoffAnimationHeightAdaptor::_offset);
  type.Field("ScaleByCharacterIDList", &PayoffAnimationHeightAdaptor::_scaleByCharacterIDList);
  type.Method("ApplyScaleByCharacterID", &PayoffAnimationHeightAdaptor::ApplyScaleByCharacterID);
  type.Method("ApplyScale", &PayoffAnimationHeightAdaptor::ApplyScale);
  type.Method("ChangeClothesIconPosition", &PayoffAnimationHeightAdaptor::ChangeClothesIconPosition);
}

void PayoffAnimationHeightAdaptor::ApplyScaleByCharacterID(const std::string& id) {
  for (const ScaleByCharacterID& doll : _scaleByCharacterIDList)
    if (doll.CharacterID == id) return ApplyScale(doll.Scale);
  ApplyScale(1);
}

// It sleeps until the garment is hung up, and is asked before.
void PayoffAnimationHeightAdaptor::ApplyScale(float ratio) {
  if (!_dressupIconRectTransform) return;
  if (!_original) {
    _original = {.Icon = _dressupIconRectTransform->AnchoredPosition()};
    if (_camera && _newClothesIconAnchor)
      _original->ClothesIconDepth = _newClothesIconAnchor->Position().z - _camera->OwnObject().Position().z;
  }
  _dressupIconRectTransform->SetAnchoredPosition({_original->Icon.x, _original->Icon.y * ratio});
  ChangeClothesIconPosition();
}

void PayoffAnimationHeightAdaptor::ChangeClothesIconPosition() {
  const Ref<Camera> screen = CameraManager::Instance().GUICamera();
  if (!_original || !_camera || !_newClothesIconAnchor || !screen) return;
  const Vec3 icon = screen->WorldToScreen(_dressupIconRectTransform->OwnObject().Position());
  const Vec3 seen = _camera->ScreenToWorld({icon.x, icon.y, _original->ClothesIconDepth});
  const Vec3 place = _newClothesIconAnchor->Position();
  _newClothesIconAnchor->SetPosition({place.x, seen.y + _offset, place.z});
}
