#include "game/ui/dialogs/text_content.h"

#include <regex>

#include "assets/assets.h"
#include "game/ui/text/vui_text.h"
#include "game/ui/widgets/vui_image.h"
#include "object/type.h"

TYPE(VUIChildPool, "Vantor.VUI.VUIChildPool") {
  type.Base<SceneObjectPool>();
  type.Field("InstanceName", &VUIChildPool::_instanceName);
  type.Field("RaycastTarget", &VUIChildPool::_raycastTarget);
  type.Field("FillCount", &VUIChildPool::_fillCount);
  type.Field("FillInterval", &VUIChildPool::_fillInterval);
}
TYPE(VUIImagePool, "Vantor.VUI.VUIImagePool") {
  type.Base<VUIChildPool>();
  type.Field("PreserveAspect", &VUIImagePool::_preserveAspect);
}
TYPE(VUITextPool, "Vantor.VUI.VUITextPool") {
  type.Base<VUIChildPool>();
  type.Field("Color", &VUITextPool::_color);
}
TYPE(VUITextContent, "Vantor.VUI.VUITextContent") {
  type.Base<Component>();
  type.Field("TextAlignment", &VUITextContent::_textAlignment);
  type.Field("FontData", &VUITextContent::_fontData);
  type.Field("ImagePool", &VUITextContent::_imagePool);
  type.Field("TextPool", &VUITextContent::_textPool);
}

void VUIChildPool::OnWake() {
  SceneObjectPool::OnWake();
  SetContainerName(std::string(Types::Of(*this).Name()));
  ActionOnCreate().Add(this, &VUIChildPool::OnCreated);
  if (_fillCount > 0) TemporalFill(_fillCount, _fillInterval);
}

void VUIChildPool::OnCreated(Ref<SceneObject> instance) {
  if (!instance) return;
  instance->SetName(_instanceName);
  SetUp(*instance);
}

void VUIImagePool::SetUp(SceneObject& instance) {
  VUIImage& image = instance.AddComponent<VUIImage>();
  image.SetPreserveAspect(_preserveAspect);
  image.RaycastTarget = _raycastTarget;
}

void VUITextPool::SetUp(SceneObject& instance) {
  VUIText& text = instance.AddComponent<VUIText>();
  text.Label::SetStyle(FontData);
  text.SetOwnColor(_color);
  text.RaycastTarget = _raycastTarget;
}

void VUITextContent::OnWake() {
  _canvasElementEvents = GetComponent<CanvasElementEvents>();
  if (!_canvasElementEvents) _canvasElementEvents = OwnObject().AddComponent<CanvasElementEvents>();
  SetFontData(_fontData);
}

void VUITextContent::SetFontData(TextStyle fontData) {
  _fontData = std::move(fontData);
  _fontData.Align = _textAlignment;
  if (_textPool) _textPool->FontData = _fontData;
}

void VUITextContent::OnEnabled() {
  _canvasElementEvents->LayoutCompleted.Add(this, &VUITextContent::OnLayoutCompleted);
}

void VUITextContent::OnDisabled() {
  if (_canvasElementEvents) _canvasElementEvents->LayoutCompleted.Remove(this, &VUITextContent::OnLayoutCompleted);
}

void VUITextContent::SetContent(const std::string& value) {
  static const std::regex s_image(R"(<img src=['"]([^"']*)['"]\s*/>)", std::regex::icase);
  for (const Ref<SceneObjectPoolTag>& tag : GetAllBelow<SceneObjectPoolTag>(Inactive::Include))
    if (tag->OwnObject().Parent() == OwnObject()) tag->Release();  // others lie in their pool already
  for (size_t start = 0; !value.empty() && start <= value.size();) {
    const size_t end = std::min(value.find('\n', start), value.size());
    const std::string line = value.substr(start, end - start);
    std::smatch image;
    if (std::regex_search(line, image, s_image)) {
      AddImage(image[1]);
    } else {
      AddText(line);
    }
    start = end + 1;
  }
  if (_canvasElementEvents) _canvasElementEvents->ForceRebuild();
}

void VUITextContent::AddText(const std::string& line) {
  const Ref<SceneObject> child = _textPool ? _textPool->Get() : Ref<SceneObject>();
  if (!child) return;
  child->SetParent(OwnObject(), Keep::Local);
  child->SetIndex(OwnObject().ChildCount() - 1);
  child->GetComponent<VUIText>()->SetValue(line.empty() ? " " : line);  // or it would have no height
}

// "Images/star.png" is the packaged "Images/star".
void VUITextContent::AddImage(const std::string& path) {
  const size_t name = path.rfind('/') + 1, dot = path.rfind('.');
  const std::string key = dot != path.npos && dot > name ? path.substr(0, dot) : path;
  const Handle<Texture> texture = key.empty() ? Handle<Texture>() : Packaged::Find<Texture>(key);
  const Ref<SceneObject> child = texture && _imagePool ? _imagePool->Get() : Ref<SceneObject>();
  if (!child) return;
  child->SetParent(OwnObject(), Keep::Local);
  child->SetIndex(OwnObject().ChildCount() - 1);
  child->SetName(texture->Name());
  child->GetComponent<VUIImage>()->SetPicture(Sprite::Make(texture));
}
