#include "game/content/localization/text_processors.h"

std::string WithWordBreaks(std::string text, const Locale& locale) {
  constexpr std::string_view Mark = "\xE2\x90\xA0", ZeroWidthSpace = "\xE2\x80\x8B";
  const std::string language = locale.GetLanguage().GetTag();
  if (language != "ja" && language != "ko" && language != "th" && language != "zh") return text;
  for (size_t mark = text.find(Mark); mark != text.npos; mark = text.find(Mark, mark))
    text.replace(mark, Mark.size(), ZeroWidthSpace);
  return text;
}
