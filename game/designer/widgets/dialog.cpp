#include "game/designer/widgets/dialog.h"

#include "canvas/graphic.h"
#include "game/ui/buttons/vui_button.h"
#include "object/type.h"

TYPE(ClothingDesignerDialog, "Vantor.VIX.ClothingDesigner.ClothingDesignerDialog") {
  type.Base<Component>();
  type.Field("CancelButton", &ClothingDesignerDialog::_cancelButton);
  type.Field("ConfirmButton", &ClothingDesignerDialog::_confirmButton);
  type.Field("Image", &ClothingDesignerDialog::_image);
  type.Field("Root", &ClothingDesignerDialog::_root);
  type.Field("TransitionDuration", &ClothingDesignerDialog::_transitionDuration).NonNegative();
  type.Event("Opened", &ClothingDesignerDialog::Opened);
  type.Event("Closed", &ClothingDesignerDialog::Closed);
}

void ClothingDesignerDialog::OnWake() {
  _cancelButton->Released.Add(this, [this] { Answer(Cancelled); });
  _confirmButton->Released.Add(this, [this] { Answer(Confirmed); });
}

// Whoever hears of it closes the dialog, which cannot be done while it grows.
void ClothingDesignerDialog::Answer(Event<>& answer) {
  if (!_move.IsPlaying()) answer();
}

void ClothingDesignerDialog::SetImage(const Handle<Texture>& texture) {
  _image->SetPicture(texture ? Sprite::Make(texture) : nullptr);
  _image->SetEnabled(bool(texture));
}

void ClothingDesignerDialog::Open() {
  if (OwnObject().IsActive() || _move.IsPlaying()) return;
  OwnObject().SetActive(true);
  Scale(Vec3(0), Vec3(1), Ease::OutSine, &ClothingDesignerDialog::OnOpened);
}

void ClothingDesignerDialog::Close() {
  if (!OwnObject().IsActive() || _move.IsPlaying()) return;
  Scale(Vec3(1), Vec3(0), Ease::InSine, &ClothingDesignerDialog::OnClosed);
}

void ClothingDesignerDialog::Scale(Vec3 from, Vec3 to, Ease ease, void (ClothingDesignerDialog::*then)()) {
  _root->SetLocalScale(from);
  _move = Tweens::Scale(_root, to, _transitionDuration).With(ease).Then({this, then});
}

void ClothingDesignerDialog::OnClosed() {
  OwnObject().SetActive(false);
  Closed();
}
