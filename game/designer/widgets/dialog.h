#pragma once
// ClothingDesignerDialog: a question about a picture, with a button for yes and one for no. It stands in its screen,
// switched off.
//
//   dialog->SetImage(thumbnail);
//   dialog->Confirmed.Add(this, &InventoryState::OnConfirmed);
//   dialog->Open();                                        // Close() is up to whoever has opened it
#include "animation/tween.h"
#include "render/texture.h"
#include "scene/component.h"

class Image;
class VUIButton;

class ClothingDesignerDialog : public Component {
  DESCRIBED;

 public:
  Event<> Cancelled, Confirmed;  // never while it opens or closes
  Event<> Opened, Closed;

  void Open();                                    // nothing while it is open, or on its way
  void Close();                                   // likewise
  void SetImage(const Handle<Texture>& texture);  // none: there is none

 protected:
  void OnWake() override;
  void OnDestroyed() override { _move.Stop(); }

 private:
  void Answer(Event<>& answer);
  void Scale(Vec3 from, Vec3 to, Ease ease, void (ClothingDesignerDialog::*then)());
  void OnOpened() { Opened(); }
  void OnClosed();

  Ref<VUIButton> _cancelButton, _confirmButton;
  Ref<Image> _image;
  Ref<SceneObject> _root;  // what grows and shrinks
  float _transitionDuration = 0.2f;
  Tween _move;
};
