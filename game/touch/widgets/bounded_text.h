#pragma once
// BoundedText: keeps the WorldText beside it inside the BoxCollider beside it. Lines break where the language allows
// it; letters shrink until all of it fits.
//
//   "WorldText": { "CharacterSize": 40, "Pivot": "MiddleCenter" }, "BoxCollider": { "Size": [300, 90, 1] },
//   "BoundedText": { "IsMultiline": true, "MultilineCharacterSizeStep": 1 }
//
// LocalizedText gets its words from the texts of the family's language.
#include <string>

#include "object/event.h"
#include "text/world_text.h"

class BoundedText : public Component {
  DESCRIBED;

 public:
  Event<> TextRefreshed;
  bool IsMultiline = false;
  float CharacterSizeMin = 0.02f;

  const std::string& CurrentText() const { return _currentText; }  // with its line breaks
  void UpdateText(const std::string& text);
  void SetTextColor(const Color& color);
  void ForceRefresh();  // from the default size on
  // The size of the letters where all fits.
  float DefaultCharacterSize();
  void SetDefaultCharacterSize(float size);

 protected:
  void OnStart() override { Initialize(); }
  void OnLateUpdate() override;
  void Initialize();

 private:
  void Refresh();
  std::string Fitted(const std::string& text, Vec2 box);

  float _multilineCharacterSizeStep = 0.5f;
  Color _textColor{0, 0, 0, 1};
  bool _ignoreTextColor = false;  // then the text keeps its own
  Ref<WorldText> _textMesh;
  float _defaultCharacterSize = 0;
  std::string _text, _currentText;  // as it was set, as it is shown
  bool _isInitialized = false;
};

class LocalizedText : public BoundedText {
  DESCRIBED;

 public:
  std::string DefaultText;  // where there is no translation
  void SetKey(std::string key);
  const std::string& LocalizedKey() const { return _localizedKey; }
  void RefreshText();

 protected:
  void OnStart() override;

 private:
  std::string _localizedKey;
};

namespace LocalizedTextUtility {
// The text in lines of at most that width, by the rules of the language. One piece that is wider stands alone.
std::string FormatMultiline(const std::string& text, float lineWidth, const TextStyle& style);
}  // namespace LocalizedTextUtility
