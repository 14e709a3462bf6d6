#pragma once
// ClothingDesignerDialog: a question about a picture, with a button for no and one or more for yes. It stands in its
// screen, switched off.
//
//   dialog->SetImage(thumbnail);
//   dialog->Confirmed.Add(this, &InventoryState::OnConfirmed);
//   dialog->Open();                                        // Close() is up to whoever has opened it
#include <vector>

#include "animation/tween.h"
#include "render/texture.h"
#include "scene/component.h"

class Graphic;
class Image;
class VUIButton;

class ClothingDesignerDialog : public Component {
  DESCRIBED;

 public:
  Event<> Cancelled, Confirmed;  // never while it opens or closes
  Event<> Opened, Closed;

  void Open(bool isAtOnce = false);               // nothing while it is open or, unless at once, on its way
  void Close(bool isAtOnce = false);              // likewise
  void SetImage(const Handle<Texture>& texture);  // none: there is none

 protected:
  void OnWake() override;
  void OnDestroyed() override { _move.Stop(); }

 private:
  void Answer(Event<>& answer);
  void Scale(Vec3 from, Vec3 to, Ease ease, void (ClothingDesignerDialog::*then)());
  void OnOpened() { Opened(); }
  void OnClosed();

  Ref<VUIButton> _cancelButton;
  std::vector<Ref<VUIButton>> _confirmButtons;
  Ref<Image> _image;
  Ref<Graphic> _overlay;   // darkens the screen behind it
  Ref<SceneObject> _root;  // what grows and shrinks
  float _transitionDuration = 0.2f;
  Tween _move;
};
