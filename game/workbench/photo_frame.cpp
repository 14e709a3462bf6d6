// PhotoFrame: for a photo of the family's own. Until it hangs there, the device says that it is busy.
//
//   "PhotoFrame": { "Picture": "Picture/SpriteRenderer" },
//   "wire": [{ "on": "PointerTrigger.Clicked", "call": "PhotoFrame.Choose" }]
#include <algorithm>

#include "game/core/services/core_services.h"
#include "game/platform/hardware/hardware_service.h"
#include "game/platform/system/platform_service.h"
#include "object/type.h"
#include "render/renderer.h"
#include "render/texture.h"

class PhotoFrame : public Component {
 public:
  Event<> Closed;  // the library, with or without a choice
  void Choose();

 protected:
  void OnDisabled() override { Rest(); }

 private:
  DESCRIBED;
  void Hang(Handle<Texture> photo);
  void Rest();

  Ref<SpriteRenderer> _picture;  // a square metre, as its object scales it
  Ref<PhotoLibrary> _library;    // while it is open
  std::shared_ptr<NativeSpinner> _spinner;
};

TYPE(PhotoFrame, "Vantor.Workbench.PhotoFrame") {
  type.Base<Component>();
  type.Field("Picture", &PhotoFrame::_picture);
  type.Event("Closed", &PhotoFrame::Closed);
  type.Method("Choose", &PhotoFrame::Choose);
}

void PhotoFrame::Choose() {
  if (_library) return;
  _library = CoreServices::Get<IHardwareService>()->GetDevice<PhotoLibrary>();
  _library->OnImageSelected.Add(this, &PhotoFrame::Hang);
  _library->Closed.Add(this, &PhotoFrame::Rest);
  _spinner = CoreServices::Get<PlatformService>()->CreateNativeSpinner();
  _spinner->SetOverlayVisible(true);
  _spinner->Show();
  _library->OpenDeviceLibrary();
}

// The middle of it, whatever its shape.
void PhotoFrame::Hang(Handle<Texture> photo) {
  const Vec2 size(photo->Width(), photo->Height());
  const float side = std::min(size.x, size.y);
  _picture->SetPicture(Sprite::Make(photo, {(size.x - side) / 2, (size.y - side) / 2, side, side}, {0.5f, 0.5f}, side));
}

void PhotoFrame::Rest() {
  if (!_library) return;
  _library->OnImageSelected.RemoveAll(this);
  _library->Closed.RemoveAll(this);
  _library = nullptr;
  _spinner->Hide();
  Closed();
}
