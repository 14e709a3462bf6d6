/*
 * Fills the letters of a dialog with the words it was opened with. OnWake blanks them all;
 * OnViewLoaded then reads each text, translates it if asked to, and writes those that are not
 * empty.
 */
#include "game/ui/flow/dialog_view.h"

#include "game/content/localization/localization_service.h"
#include "object/type.h"
#include "text/world_text.h"

TYPE(DialogView, "Vantor.Flow.DialogView") {
  type.Base<View>();
  type.Field("Title", &DialogView::_title);
  type.Field("Message", &DialogView::_message);
  type.Field("SingleMessage", &DialogView::_singleMessage);
  type.Field("YesButton", &DialogView::_yesButton);
  type.Field("NoButton", &DialogView::_noButton);
}

void DialogView::OnWake() {
  View::OnWake();
  // SetText skips empty texts, so without this, letters that get no words would go on showing
  // those of the scene.
  for (const Ref<WorldText>& letters : {_title, _message, _singleMessage, _yesButton, _noButton})
    if (letters) letters->SetText("");
}

void DialogView::OnViewLoaded(const FlowParameters& parameters) {
  View::OnViewLoaded(parameters);
  const bool* isLocalized = parameters.Find<bool>("IS_LOCALIZED");
  const auto text = [&](std::string_view key) {
    const std::string own = GetText(parameters, key);
    // The given text is itself the key, with its line breaks already converted by GetText. An
    // empty one is not looked up.
    return isLocalized && *isLocalized && !own.empty() ? TranslatedText(own, own) : own;
  };
  const std::string title = text("TITLE"), message = text("MESSAGE");
  // True when exactly one of the two is empty, so the sum is simply the other one.
  if (title.empty() != message.empty()) {
    SetText(_singleMessage, title + message);
  } else {
    SetText(_title, title);
    SetText(_message, message);
  }
  SetText(_yesButton, text("YES_BUTTON"));
  SetText(_noButton, text("NO_BUTTON"));
}

std::string DialogView::GetText(const FlowParameters& parameters, std::string_view key) const {
  const std::string* given = parameters.Find<std::string>(key);
  std::string text = given ? *given : "";
  // Turns a backslash followed by n into a real line break. In a\nb the pair at 1 becomes one
  // character, and the search goes on at 2.
  for (size_t at = 0; (at = text.find("\\n", at)) != std::string::npos; ++at) text.replace(at, 2, "\n");
  return text;
}

void DialogView::SetText(Ref<WorldText> letters, const std::string& text) {
  if (letters && !text.empty()) letters->SetText(text);
}
