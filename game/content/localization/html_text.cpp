#include "game/content/localization/html_text.h"

#include <algorithm>
#include <charconv>
#include <iterator>

#include "game/serialization/json/utf16.h"

namespace {
struct Named {
  std::string_view Name, Letter;
};
// Those that texts for families need; all others have numbers.
constexpr Named Names[] = {
    {"amp", "&"},    {"lt", "<"},     {"gt", ">"},     {"quot", "\""},  {"apos", "'"},   {"nbsp", " "},
    {"hellip", "…"}, {"ndash", "–"},  {"mdash", "—"},  {"lsquo", "‘"},  {"rsquo", "’"},  {"ldquo", "“"},
    {"rdquo", "”"},  {"sbquo", "‚"},  {"bdquo", "„"},  {"laquo", "«"},  {"raquo", "»"},  {"copy", "©"},
    {"reg", "®"},    {"trade", "™"},  {"euro", "€"},   {"times", "×"},  {"deg", "°"},    {"iexcl", "¡"},
    {"iquest", "¿"}, {"szlig", "ß"},  {"agrave", "à"}, {"aacute", "á"}, {"acirc", "â"},  {"atilde", "ã"},
    {"auml", "ä"},   {"aring", "å"},  {"aelig", "æ"},  {"ccedil", "ç"}, {"egrave", "è"}, {"eacute", "é"},
    {"ecirc", "ê"},  {"euml", "ë"},   {"igrave", "ì"}, {"iacute", "í"}, {"icirc", "î"},  {"iuml", "ï"},
    {"ntilde", "ñ"}, {"ograve", "ò"}, {"oacute", "ó"}, {"ocirc", "ô"},  {"otilde", "õ"}, {"ouml", "ö"},
    {"oslash", "ø"}, {"oelig", "œ"},  {"ugrave", "ù"}, {"uacute", "ú"}, {"ucirc", "û"},  {"uuml", "ü"},
    {"Agrave", "À"}, {"Aacute", "Á"}, {"Acirc", "Â"},  {"Atilde", "Ã"}, {"Auml", "Ä"},   {"Aring", "Å"},
    {"AElig", "Æ"},  {"Ccedil", "Ç"}, {"Egrave", "È"}, {"Eacute", "É"}, {"Ecirc", "Ê"},  {"Ntilde", "Ñ"},
    {"Oacute", "Ó"}, {"Ouml", "Ö"},   {"Oslash", "Ø"}, {"OElig", "Œ"},  {"Uacute", "Ú"}, {"Uuml", "Ü"}};

// The letter that `name` stands for; empty if it is none.
std::string Letter(std::string_view name) {
  if (!name.starts_with('#')) {
    const auto found =
        std::find_if(std::begin(Names), std::end(Names), [&](auto& known) { return known.Name == name; });
    return found == std::end(Names) ? std::string() : std::string(found->Letter);
  }
  name.remove_prefix(1);
  const bool isHex = name.starts_with('x') || name.starts_with('X');
  if (isHex) name.remove_prefix(1);
  uint32_t code = 0;
  const auto read = std::from_chars(name.data(), name.data() + name.size(), code, isHex ? 16 : 10);
  if (name.empty() || read.ec != std::errc() || read.ptr != name.data() + name.size() || code == 0 || code > 0x10FFFF)
    return {};
  std::string letter;
  if (code >= 0x10000) {
    AppendUtf16Unit(letter, uint16_t(0xD800 + ((code - 0x10000) >> 10)));
    code = 0xDC00 + (code & 0x3FF);
  }
  AppendUtf16Unit(letter, uint16_t(code));
  return JoinSurrogates(letter);
}
}  // namespace

std::string DecodeHtml(std::string_view text) {
  std::string decoded;
  while (true) {
    const size_t mark = std::min(text.find('&'), text.size());
    decoded += text.substr(0, mark);
    if (mark == text.size()) return decoded;
    text.remove_prefix(mark + 1);
    const size_t end = text.find(';');
    const std::string letter = end == text.npos ? std::string() : Letter(text.substr(0, end));
    if (letter.empty()) {
      decoded += '&';
    } else {
      decoded += letter;
      text.remove_prefix(end + 1);
    }
  }
}
