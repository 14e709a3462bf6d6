/*
 * Two texts are kept: the one that was set and the one that is shown, with line breaks and blanks
 * adjusted to the box. Refresh makes the second from the first, starting from the default size, so
 * a shorter text gets its large letters back. The public calls that need the WorldText initialize
 * first, so they also work before OnStart. LocalizedText merely chooses the words and passes them
 * to UpdateText.
 */
#include "game/touch/widgets/bounded_text.h"

#include <algorithm>

#include "data/text.h"
#include "game/content/localization/localization_service.h"
#include "object/type.h"
#include "physics/collider.h"

TYPE(BoundedText, "Vantor.UI.Components.Text.BoundedText") {
  type.Base<Component>();
  type.Field("IsMultiline", &BoundedText::IsMultiline);
  type.Field("CharacterSizeMin", &BoundedText::CharacterSizeMin);
  type.Field("MultilineCharacterSizeStep", &BoundedText::_multilineCharacterSizeStep);
  type.Field("TextColor", &BoundedText::_textColor);
  type.Field("IgnoreTextColor", &BoundedText::_ignoreTextColor);
  type.Event("TextRefreshed", &BoundedText::TextRefreshed);
  type.Method("UpdateText", &BoundedText::UpdateText);
}
TYPE(LocalizedText, "Vantor.UI.Components.Text.LocalizedText") {
  type.Base<BoundedText>();
  type.Field("DefaultText", &LocalizedText::DefaultText);
  type.Field("LocalizedKey", &LocalizedText::_localizedKey);
  type.Method("SetKey", &LocalizedText::SetKey);
}

namespace {
// Without wrapping, since the breaks are already in the text when it is measured.
TextStyle StyleOf(const WorldText& text, float size) {
  return {.Face = text.Letters, .Size = size, .Rich = text.Rich, .Wrap = false, .Align = text.Pivot, .Kerning = false};
}

Vec2 Measure(const std::string& text, const TextStyle& style) {
  TextLayout layout;
  layout.Build(text, style, {0, 0});
  return layout.Extent();
}

// The result is a view into the caller's text, which must outlive it.
std::string_view WithoutBlanksAtEnd(std::string_view line) {
  while (line.ends_with(' ') || line.ends_with('\n')) line.remove_suffix(1);
  return line;
}
}  // namespace

void BoundedText::Initialize() {
  if (_isInitialized) return;
  // Set before the search: if there is no WorldText now, later calls do not look for one again.
  _isInitialized = true;
  _textMesh = GetComponent<WorldText>();
  if (!_textMesh) return;
  // Taken before any shrinking, since Refresh starts from it each time.
  if (_defaultCharacterSize == 0) _defaultCharacterSize = _textMesh->CharacterSize;
  if (!_ignoreTextColor) _textMesh->OwnColor = _textColor;
  _text = _textMesh->Text();
  Refresh();
}

void BoundedText::UpdateText(const std::string& text) {
  Initialize();
  if (!_textMesh || text == _text) return;
  _text = text;
  Refresh();
}

void BoundedText::SetTextColor(const Color& color) {
  _textColor = color;
  _ignoreTextColor = false;
  Initialize();
  if (_textMesh) _textMesh->OwnColor = color;
}

void BoundedText::ForceRefresh() {
  Initialize();
  if (_textMesh) Refresh();
}

float BoundedText::DefaultCharacterSize() {
  Initialize();
  return _defaultCharacterSize;
}
void BoundedText::SetDefaultCharacterSize(float size) {
  Initialize();
  // Shows with the next refresh; ForceRefresh brings it about at once.
  _defaultCharacterSize = size;
}

// Others may write to the text itself.
void BoundedText::OnLateUpdate() {
  // Compared with the shown text, so the line breaks added here do not pass for a change by
  // others.
  if (!_textMesh || _textMesh->Text() == _currentText) return;
  _text = _textMesh->Text();
  Refresh();
}

void BoundedText::Refresh() {
  // Without a box this size stands; with one, Fitted replaces it.
  _textMesh->CharacterSize = _defaultCharacterSize;
  const Ref<BoxCollider> box = GetComponent<BoxCollider>();
  _currentText = box ? Fitted(_text, Vec2(box->Size())) : _text;
  _textMesh->SetText(_currentText);
  TextRefreshed();
}

// Text and box stand on one object, and share its scale.
std::string BoundedText::Fitted(const std::string& text, Vec2 box) {
  float size = _defaultCharacterSize;
  std::string lines = text;
  if (IsMultiline) {
    // Smaller letters put more words on a line, so the breaks are found anew for each size.
    const auto layOut = [&] {
      lines = LocalizedTextUtility::FormatMultiline(text, box.x, StyleOf(*_textMesh, size));
      return Measure(lines, StyleOf(*_textMesh, size)).y;
    };
    // From 40 with a step of 1 it tries 39, 38 and so on, until the height fits or the minimum is
    // reached. Without a positive step the loop would not end.
    while (layOut() > box.y && size > CharacterSizeMin && _multilineCharacterSizeStep > 0)
      size = std::max(CharacterSizeMin, size - _multilineCharacterSizeStep);
  } else {
    std::ranges::replace(lines, '\n', ' ');
  }
  const float width = Measure(lines, StyleOf(*_textMesh, size)).x;
  // A width of 400 in a box of 300 turns size 40 into 30. The inner minimum keeps a default size
  // that is already below CharacterSizeMin from growing. Multiline text needs this too, for a
  // single word wider than the box.
  if (width > box.x) size = std::max(std::min(CharacterSizeMin, size), size * box.x / width);
  _textMesh->CharacterSize = size;
  return lines;
}

void LocalizedText::OnStart() {
  BoundedText::OnStart();
  RefreshText();
}

void LocalizedText::SetKey(std::string key) {
  _localizedKey = std::move(key);
  RefreshText();
}

void LocalizedText::RefreshText() {
  const std::string text = TranslatedText(_localizedKey, _localizedKey);
  // Getting the key itself back counts as having no translation.
  UpdateText(text.empty() || text == _localizedKey ? DefaultText : text);
}

std::string LocalizedTextUtility::FormatMultiline(const std::string& text, float lineWidth, const TextStyle& style) {
  TextBreaker breaker(BreakKind::Line, Font::Language());
  std::string lines, line;
  size_t begin = 0;
  const auto close = [&] {
    lines += std::string(WithoutBlanksAtEnd(line)) + '\n';
    line.clear();
  };
  for (const uint32_t end : breaker.Find(text)) {
    const std::string piece = text.substr(begin, end - begin);
    // A tag may contain a place to break. Its piece is then held back and grows until the ">" is
    // in it, so that no line ends inside a tag.
    const size_t tag = style.Rich ? piece.rfind('<') : std::string::npos;  // "a < b" is none
    if (tag != std::string::npos && piece.find('>', tag) == std::string::npos &&
        text.find('>', end) != std::string::npos)
      continue;
    begin = end;
    const std::string longer = line + piece;
    // Blanks at the end do not count towards the width. If "aa bb" fits and "aa bb cc" does not,
    // the line closes after "bb".
    if (!line.empty() && TextLayout::Advance(WithoutBlanksAtEnd(longer), style) > lineWidth) close();
    line += piece;
    if (piece.ends_with('\n')) close();
  }
  // Whatever was held back or follows the last break still belongs to the text.
  lines += line + text.substr(begin);
  return std::string(WithoutBlanksAtEnd(lines));
}
