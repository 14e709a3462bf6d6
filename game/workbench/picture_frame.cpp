// PictureFrame: shows the pictures of a tag, one after the other.
//
//   "PictureFrame": { "Tag": "Workbench/FramePictures", "Picture": "Picture/SpriteRenderer" }
#include "game/scene/tags/scriptable_tag.h"
#include "object/event.h"
#include "object/type.h"
#include "render/renderer.h"
#include "render/texture.h"
#include "scene/component.h"

class PictureFrame : public Component {
  DESCRIBED;

 public:
  Event<> Shown;
  void ShowNext();

 private:
  Handle<ScriptableTag> _tag;
  Ref<SpriteRenderer> _picture;
  size_t _next = 0;
};

TYPE(PictureFrame, "Vantor.Workbench.PictureFrame") {
  type.Base<Component>();
  type.Field("Tag", &PictureFrame::_tag);
  type.Field("Picture", &PictureFrame::_picture);
  type.Event("Shown", &PictureFrame::Shown);
  type.Method("ShowNext", &PictureFrame::ShowNext);
}

void PictureFrame::ShowNext() {
  const std::vector<Handle<Texture>> pictures = _tag->GetElements<Texture>();
  if (pictures.empty()) return;
  _picture->SetPicture(Sprite::Make(pictures[_next++ % pictures.size()]));
  Shown();
}
