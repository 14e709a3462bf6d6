#pragma once
// VUIText: the label of all screens. With a key it speaks the family's language, and follows when that changes.
//
//   "VUIText": { "Text": "Doll House", "LocalizationKey": "APP_TITLE" }
//
//   label->SetValue(child.Name);               // as it is to be shown, whatever the language
//
// The text in the data is shown while there is no translation.
#include <optional>

#include "canvas/canvas.h"
#include "canvas/label.h"
#include "game/ui/buttons/ivui_button.h"

class ILocalizationService;
class Locale;

enum class FontStyle { Normal, Bold, Italic, BoldAndItalic };

class VUIText : public Label, public IVUIElement, public ICanvasElement {
  DESCRIBED;

 public:
  const std::string& LocalizationKey() const { return _localizationKey; }
  void SetLocalizationKey(std::string key);
  bool IsLocalized() const { return !_localizationKey.empty(); }

  const std::string& GetValue() const { return Text(); }
  void SetValue(std::string value);

  FontStyle GetStyle() const;  // as it is shown
  void SetStyle(FontStyle style);
  using Label::SetStyle;

 protected:
  void OnWake() override { RememberAuthored(); }
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLayoutCompleted() override;

 private:
  void OnLocaleUpdated() { UpdateLocalization(); }
  void RememberAuthored();  // once, before a language has changed anything
  void Listen();
  void StopListening();
  void UpdateLocalization();
  void UpdateFace(const ILocalizationService& service);

  std::string _localizationKey, _defaultValue;
  bool _isUppercase = false, _isAuthoredKnown = false;
  FontStyle _fontStyle = FontStyle::Normal;   // as authored
  std::optional<Handle<Font>> _previousFont;  // the authored one, while another replaces it
};
