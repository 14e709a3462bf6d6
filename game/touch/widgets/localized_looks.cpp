// What stands in the room and depends on the family's language: the font of a WorldText, the picture of a VantorSprite.
#include "game/content/localization/localization_service.h"
#include "game/content/localization/string_tables.h"
#include "game/core/services/core_services.h"
#include "game/touch/widgets/bounded_text.h"
#include "game/visuals/sprites/vantor_sprite.h"
#include "object/type.h"

// Gives the WorldText beside it the font of the language, and a LocalizedText its words anew when that changes.
class LocalizedFontText : public Component {
  DESCRIBED;

 public:
  void SetCharacterSize(float size);  // before the font's own scale

 protected:
  void OnWake() override;
  void OnDestroyed() override;

 private:
  void UpdateFont();
  Vec3 _defaultObjectScale{1, 1, 1}, _originalPosition;
  Handle<Font> _initialFont;
  float _characterSize = 0, _characterSizeMin = 0;
  Ref<WorldText> _textMesh;
  Ref<BoundedText> _boundedText;
};

// Shows the picture whose name ends with the language: "title_en", or "title_EN" as in older atlases; else "title_".
class LocalizedSprite : public Component {
  DESCRIBED;

 public:
  void Localize(const std::string& spriteBaseName);

 protected:
  void OnWake() override;
  void OnDestroyed() override;

 private:
  void Refresh();
  std::string _spriteBaseName, _fallbackLanguage;  // where the atlas has none of the family's languages
  Ref<VantorSprite> _sprite;
};

TYPE(LocalizedFontText, "Vantor.UI.Components.LocalizedFontText") {
  type.Base<Component>();
  type.Field("DefaultObjectScale", &LocalizedFontText::_defaultObjectScale);
}
TYPE(LocalizedSprite, "Vantor.UI.Components.LocalizedSprite") {
  type.Base<Component>();
  type.Field("SpriteBaseName", &LocalizedSprite::_spriteBaseName);
  type.Field("FallbackLanguage", &LocalizedSprite::_fallbackLanguage);
}

void LocalizedFontText::OnWake() {
  _originalPosition = OwnObject().LocalPosition();
  _textMesh = GetComponent<WorldText>();
  _boundedText = GetComponent<BoundedText>();
  if (!_textMesh) return;
  _initialFont = _textMesh->Letters;
  _characterSize = _boundedText ? _boundedText->DefaultCharacterSize() : _textMesh->CharacterSize;
  if (_boundedText) _characterSizeMin = _boundedText->CharacterSizeMin;
  if (const auto service = CoreServices::Get<ILocalizationService>())
    service->LocaleUpdated.Add(this, &LocalizedFontText::UpdateFont);
  UpdateFont();
}

void LocalizedFontText::OnDestroyed() {
  if (const auto service = CoreServices::Get<ILocalizationService>()) service->LocaleUpdated.RemoveAll(this);
}

void LocalizedFontText::SetCharacterSize(float size) {
  if (!_textMesh) return;
  _characterSize = size;
  UpdateFont();
}

// Always from what was authored, so that nothing adds up from language to language.
void LocalizedFontText::UpdateFont() {
  const auto service = CoreServices::Get<ILocalizationService>();
  if (!service) return;
  std::optional<LocalizedFont> font = service->GetFont(service->GetLocale(), _initialFont.Get());
  if (!font || !font->Face) font = {.Face = _initialFont, .Offset = {}};
  _textMesh->Letters = font->Face;
  _textMesh->CharacterSize = _characterSize * font->Scale;
  OwnObject().SetLocalPosition(_originalPosition + font->Offset);
  OwnObject().SetLocalScale(_defaultObjectScale);
  if (!_boundedText) return;
  _boundedText->CharacterSizeMin = _characterSizeMin * font->Scale;
  _boundedText->SetDefaultCharacterSize(_characterSize * font->Scale);
  if (const Ref<LocalizedText> words = _boundedText.As<LocalizedText>()) words->RefreshText();
  _boundedText->ForceRefresh();
}

void LocalizedSprite::OnWake() {
  _sprite = GetComponent<VantorSprite>();
  if (const auto service = CoreServices::Get<ILocalizationService>())
    service->LocaleUpdated.Add(this, &LocalizedSprite::Refresh);
  Refresh();
}

void LocalizedSprite::OnDestroyed() {
  if (const auto service = CoreServices::Get<ILocalizationService>()) service->LocaleUpdated.RemoveAll(this);
}

void LocalizedSprite::Localize(const std::string& spriteBaseName) {
  _spriteBaseName = spriteBaseName;
  Refresh();
}

void LocalizedSprite::Refresh() {
  if (!_sprite || _spriteBaseName.empty()) return;
  std::vector<std::string> endings;
  if (const auto service = CoreServices::Get<ILocalizationService>())
    for (const Locale& locale : service->GetFallbacks(service->GetLocale()))
      for (const std::string& name : {StringTables::LegacyFolder(locale), locale.ID()}) endings.push_back(name);
  endings.push_back(_fallbackLanguage);
  endings.emplace_back();
  for (const std::string& ending : endings)
    if (_sprite->HasSprite(_spriteBaseName + ending)) return _sprite->SwitchSprite(_spriteBaseName + ending);
}
