/*
 * Turns a text into a column of labels and pictures, one child per line. SetContent first releases
 * the children of the previous text, then cuts the new one at its line breaks; FindImage decides
 * whether a line becomes a picture through AddImage or a label through AddText. Both take their
 * child from a pool, which names and equips an instance once, when it is created, so style and
 * flags must be in the pool before that. A CanvasElementEvents on the same object rebuilds the
 * layout afterwards, and its news is passed on while the component is enabled.
 */
#include "game/ui/dialogs/text_content.h"

#include <algorithm>
#include <optional>

#include "assets/assets.h"
#include "data/text.h"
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
  // The handler has to be there before the fill starts, or instances made ahead would get neither
  // a name nor their widget.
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
  // The qualified call picks the SetStyle of Label, whatever VUIText declares under that name.
  text.Label::SetStyle(FontData);
  text.SetOwnColor(_color);
  text.RaycastTarget = _raycastTarget;
}

void VUITextContent::OnWake() {
  _canvasElementEvents = GetComponent<CanvasElementEvents>();
  if (!_canvasElementEvents) _canvasElementEvents = OwnObject().AddComponent<CanvasElementEvents>();
  SetFontData(_fontData);
}

// SetUp reads the pool's FontData when a label is created, so labels that exist already, also
// those waiting in the pool, keep their style. The alignment is written after the move because the
// given style brings one of its own.
void VUITextContent::SetFontData(TextStyle fontData) {
  _fontData = std::move(fontData);
  _fontData.Align = _textAlignment;
  if (_textPool) _textPool->FontData = _fontData;
}

// Relies on OnWake having found or added the events component; it is not checked here.
void VUITextContent::OnEnabled() {
  _canvasElementEvents->LayoutCompleted.Add(this, &VUITextContent::OnLayoutCompleted);
}

void VUITextContent::OnDisabled() {
  if (_canvasElementEvents) _canvasElementEvents->LayoutCompleted.Remove(this, &VUITextContent::OnLayoutCompleted);
}

// The path in the first <img src="..." /> of a line, in any letter case and with either kind of quotes.
static std::optional<std::string> FindImage(std::string_view line) {
  // In <img src="a/b"/> the start takes 9 characters, which leaves "a/b"/> with the second quote
  // at 4, so the path is the 3 characters from 1 on. Only blanks may stand between that quote and
  // the />; with a further attribute there, the search goes on at the next '<'.
  constexpr std::string_view Start = "<img src=", Quotes = "\"'", Blanks = " \t\r\f\v";
  for (size_t at = line.find('<'); at != line.npos; at = line.find('<', at + 1)) {
    if (Compare(line.substr(at, Start.size()), Start, TextOrder::IgnoreCase) != 0) continue;
    const std::string_view quoted = line.substr(at + Start.size());
    const size_t end = quoted.find_first_of(Quotes, 1);
    // The test for npos comes first: when the line ends right after the '=', there is no quoted[0]
    // to look at.
    if (end == quoted.npos || Quotes.find(quoted[0]) == Quotes.npos) continue;
    const size_t close = quoted.find_first_not_of(Blanks, end + 1);
    if (close != quoted.npos && quoted.substr(close).starts_with("/>")) return std::string(quoted.substr(1, end - 1));
  }
  return {};
}

void VUITextContent::SetContent(const std::string& value) {
  // The old lines go back before new ones are taken, so that the pools can hand them out again.
  for (const Ref<SceneObjectPoolTag>& tag : GetAllBelow<SceneObjectPoolTag>(Inactive::Include))
    if (tag->OwnObject().Parent() == OwnObject()) tag->Release();  // others lie in their pool already
  // The bound is <= so that a break at the end counts: "a\n" gives "a" and then an empty line at
  // start 2. An empty value gives no line at all.
  for (size_t start = 0; !value.empty() && start <= value.size();) {
    const size_t end = std::min(value.find('\n', start), value.size());
    const std::string line = value.substr(start, end - start);
    // A picture takes the whole line; words beside the tag are not shown.
    if (const std::optional<std::string> image = FindImage(line)) {
      AddImage(*image);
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
  // The count includes the child just added, so this is the last place and the lines keep the
  // order of the text.
  child->SetIndex(OwnObject().ChildCount() - 1);
  child->GetComponent<VUIText>()->SetValue(line.empty() ? " " : line);  // or it would have no height
}

// "Images/star.png" is the packaged "Images/star".
void VUITextContent::AddImage(const std::string& path) {
  // In "Images/star.png" the name starts at 7 and the dot is at 11, which leaves "Images/star".
  // Without a slash, npos + 1 wraps to 0. A dot in a folder or at the start of the name is no
  // extension, so "a.b/star" stays whole.
  const size_t name = path.rfind('/') + 1, dot = path.rfind('.');
  const std::string key = dot != path.npos && dot > name ? path.substr(0, dot) : path;
  const Handle<Texture> texture = key.empty() ? Handle<Texture>() : Packaged::Find<Texture>(key);
  // The texture is tested before the pool is asked, so a missing picture takes no instance out of
  // it.
  const Ref<SceneObject> child = texture && _imagePool ? _imagePool->Get() : Ref<SceneObject>();
  if (!child) return;
  child->SetParent(OwnObject(), Keep::Local);
  child->SetIndex(OwnObject().ChildCount() - 1);
  child->SetName(texture->Name());
  child->GetComponent<VUIImage>()->SetPicture(Sprite::Make(texture));
}
