#include "game/touch/widgets/text_area.h"

#include <algorithm>
#include <sstream>

#include "data/text.h"
#include "game/content/localization/localization_service.h"
#include "game/core/services/core_services.h"
#include "object/log.h"
#include "object/type.h"
#include "physics/collider.h"
#include "text/world_text.h"

TYPE(TextArea, "Vantor.UI.Components.Text.TextArea") {
  type.Base<Component>();
  type.Field("DefaultText", &TextArea::_defaultText);
  type.Field("LocalizedKey", &TextArea::_localizedKey);
  type.Field("Face", &TextArea::_letters);
  type.Field("CharacterSize", &TextArea::_characterSize);
  type.Field("LineHeight", &TextArea::_lineHeight);
  type.Field("LetterColor", &TextArea::_letterColor);
  type.Field("BoldTextOffset", &TextArea::_boldTextOffset);
  type.Field("TextObjects", &TextArea::_textObjects);
  type.Field("TextObjectOffsetY", &TextArea::_textObjectOffsetY);
  type.Field("ShouldAlignCenter", &TextArea::_shouldAlignCenter);
  type.Method("SetText", &TextArea::SetText);
}

struct TextArea::Place {
  float Width = 0, Blank = 0;  // of a line, and between words
  float X = 0, Indent = 0;
  int Line = 0;
  std::vector<Ref<SceneObject>> Parts;  // of the line
  float End = 0;                        // of the last of them
  bool IsCentered = false;

  bool IsEmpty() const { return Parts.empty(); }
  void Break() {
    for (const Ref<SceneObject>& part : std::exchange(Parts, {}))
      if (IsCentered) part->SetLocalPosition(part->LocalPosition() + Vec3((Width - End) / 2, 0, 0));
    X = Indent = 0, ++Line;
  }
};

void TextArea::OnWake() {
  if (const auto service = CoreServices::Get<ILocalizationService>()) service->LocaleUpdated.Add(this, &TextArea::Load);
  Load();
}

void TextArea::OnDestroyed() {
  if (const auto service = CoreServices::Get<ILocalizationService>()) service->LocaleUpdated.RemoveAll(this);
}

void TextArea::Load() {
  const std::string text = TranslatedText(_localizedKey, "");
  const bool isThere = !text.empty() && text != _localizedKey;
  if (!isThere && !_localizedKey.empty())
    Log::Message("LocalizedTextArea, LoadDefaultText: \"" + OwnObject().Name() + "\", invalid key \"" + _localizedKey +
                     "\", using default text string: \"" + _defaultText + '"',
                 this);
  SetText(isThere ? text : _defaultText);
}

void TextArea::SetText(std::string text) {
  _text = std::move(text);
  Build();
}

void TextArea::Build() {
  for (const Ref<SceneObject>& word : std::exchange(_textMeshes, {}))
    if (word) DestroyNow(word);
  const Ref<BoxCollider> box = GetComponent<BoxCollider>();
  if (!box) return;
  Place place{.Width = box->Size().x, .Blank = WidthOf(" "), .IsCentered = _shouldAlignCenter};
  std::string text = ParseAndReplaceText(_text);
  std::ranges::replace(text, '\n', ' ');
  std::istringstream words(text);
  for (std::string word; std::getline(words, word, ' ');) {  // an empty one between two blanks
    if (word[0] == '/') {
      place.Break();
      continue;
    }
    if (word[0] == '^') {
      place.X += 4 * place.Blank - std::exchange(place.Indent, 4 * place.Blank);
      word.erase(0, 1);
    }
    const bool isPicture = word.size() > 1 && word[0] == '#' && size_t(word[1] - '0') < _textObjects.size();
    isPicture ? PlacePicture(size_t(word[1] - '0'), place) : PlaceWord(word, place);
    place.X += place.Blank;
  }
  place.Break();
  _lineCount = place.Line;
  const float height = _lineHeight * float(_lineCount);
  box->SetSize({box->Size().x, height, box->Size().z});
  box->SetCenter({0, -height / 2, 0});
}

float TextArea::WidthOf(const std::string& text) const {
  return TextLayout::Advance(text, {.Face = _letters, .Size = _characterSize, .Wrap = false, .Kerning = false});
}

// In pieces, between which the language lets a line end.
void TextArea::PlaceWord(const std::string& word, Place& place) {
  const bool isBold = word.starts_with('@');
  const std::string letters = word.substr(isBold ? 1 : 0);
  TextBreaker breaker(BreakKind::Line, Font::Language());
  size_t begin = 0;
  for (const uint32_t end : breaker.Find(letters)) {
    const std::string piece = letters.substr(begin, end - begin);
    begin = end;
    SceneObject& object = SceneObject::Create(piece, OwnObject());
    object.SetLayer(OwnObject().Layer());
    WorldText& text = object.AddComponent<WorldText>();
    text.Pivot = Alignment::MiddleLeft;
    text.Letters = _letters;
    text.CharacterSize = _characterSize;
    text.OwnColor = _letterColor;
    text.SetText(isBold ? "<b>" + piece + "</b>" : piece);
    _textMeshes.emplace_back(object);
    Put(object, WidthOf(text.Text()), place);
    if (isBold) object.SetLocalPosition(object.LocalPosition() + _boldTextOffset);
  }
  if (isBold) place.End = place.X += _boldTextOffset.x;
}

void TextArea::PlacePicture(size_t index, Place& place) {
  const Ref<SceneObject> picture = _textObjects[index];
  const Ref<Renderer> renderer = picture ? picture->GetBelow<Renderer>(Inactive::Include) : nullptr;
  if (!renderer) return;
  const float width = renderer->WorldBounds().Size().x / OwnObject().Scale().x;
  Put(*picture, width, place);
  picture->SetLocalPosition(picture->LocalPosition() + Vec3(width / 2, _textObjectOffsetY, 0));
}

void TextArea::Put(SceneObject& part, float width, Place& place) {
  if (!place.IsEmpty() && place.X + width > place.Width) {
    place.Break();
    place.X = place.Indent = GetLineBreakIndentation();
  }
  part.SetLocalPosition({place.X - place.Width / 2, -_lineHeight * (float(place.Line) + 0.5f), 0});
  place.End = place.X += width;
  place.Parts.emplace_back(part);
}
