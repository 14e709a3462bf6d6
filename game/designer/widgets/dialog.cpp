/*
 * Shows and hides a dialog by scaling its root while an overlay fades. Open switches the object on
 * before anything moves, and OnClosed switches it off once the shrinking is over. One tween,
 * _move, serves both directions, and while it plays the buttons give no answer.
 */
#include "game/designer/widgets/dialog.h"

#include "canvas/graphic.h"
#include "game/ui/buttons/vui_button.h"
#include "object/type.h"

TYPE(ClothingDesignerDialog, "Vantor.VIX.ClothingDesigner.ClothingDesignerDialog") {
  type.Base<Component>();
  type.Field("CancelButton", &ClothingDesignerDialog::_cancelButton);
  type.Field("ConfirmButtons", &ClothingDesignerDialog::_confirmButtons);
  type.Field("Image", &ClothingDesignerDialog::_image);
  type.Field("Overlay", &ClothingDesignerDialog::_overlay);
  type.Field("Root", &ClothingDesignerDialog::_root);
  type.Field("TransitionDuration", &ClothingDesignerDialog::_transitionDuration).NonNegative();
  type.Event("Opened", &ClothingDesignerDialog::Opened);
  type.Event("Closed", &ClothingDesignerDialog::Closed);
}

void ClothingDesignerDialog::OnWake() {
  _cancelButton->Released.Add(this, [this] { Answer(Cancelled); });
  for (const Ref<VUIButton>& button : _confirmButtons) button->Released.Add(this, [this] { Answer(Confirmed); });
}

// Whoever hears of it closes the dialog, which cannot be done while it grows.
void ClothingDesignerDialog::Answer(Event<>& answer) {
  if (!_move.IsPlaying()) answer();
}

void ClothingDesignerDialog::SetImage(const Handle<Texture>& texture) {
  // Without a texture the picture is cleared too, so an old one is not held on to.
  _image->SetPicture(texture ? Sprite::Make(texture) : nullptr);
  _image->SetEnabled(bool(texture));
}

void ClothingDesignerDialog::Open(bool isAtOnce) {
  if (OwnObject().IsActive()) return;
  OwnObject().SetActive(true);
  // The fade needs a starting point: from 0 when it is animated, while at once it starts and ends
  // at 1.
  if (_overlay) _overlay->SetTintAlpha(isAtOnce ? 1 : 0);
  if (_overlay) _overlay->CrossFadeAlpha(1, isAtOnce ? 0 : _transitionDuration);
  if (!isAtOnce) return Scale(Vec3(0), Vec3(1), Ease::OutSine, &ClothingDesignerDialog::OnOpened);
  _root->SetLocalScale(Vec3(1));
  OnOpened();
}

void ClothingDesignerDialog::Close(bool isAtOnce) {
  if (!OwnObject().IsActive()) return;
  if (isAtOnce) {
    // An opening or closing still under way is stopped first, lest it go on scaling the root after
    // the dialog has closed.
    _move.Stop();
    return OnClosed();
  }
  // An animated close is ignored during either transition and is not made up for later, so the
  // caller has to ask again.
  if (_move.IsPlaying()) return;
  if (_overlay) _overlay->CrossFadeAlpha(0, _transitionDuration);
  Scale(Vec3(1), Vec3(0), Ease::InSine, &ClothingDesignerDialog::OnClosed);
}

void ClothingDesignerDialog::Scale(Vec3 from, Vec3 to, Ease ease, void (ClothingDesignerDialog::*then)()) {
  _root->SetLocalScale(from);
  _move = Tweens::Scale(_root, to, _transitionDuration).With(ease).Then({this, then});
}

void ClothingDesignerDialog::OnClosed() {
  // Switched off before Closed is raised, so a listener may call Open again straight away; Open
  // does nothing on an active object.
  OwnObject().SetActive(false);
  Closed();
}
