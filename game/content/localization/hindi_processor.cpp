// The layout of the Remington keys: a letter, or a group of them, and what stands for it. Pairs are applied one after
// the other, so a group comes before every shorter one that it begins with.
#include <algorithm>
#include <iterator>

#include "game/content/localization/text_processors.h"
#include "game/serialization/json/utf16.h"

namespace HindiProcessor {
namespace {
using Text = std::u16string;
constexpr char16_t Offset = 0xD000;

struct Pair {
  const char16_t *Letters, *Keys;
};
constexpr Pair Pairs[] = {{u"‘", u"^"},
                          {u"’", u"*"},
                          {u"“", u"Þ"},
                          {u"”", u"ß"},
                          {u"(", u"¼"},
                          {u")", u"½"},
                          {u"{", u"¿"},
                          {u"}", u"À"},
                          {u"=", u"¾"},
                          {u"।", u"A"},
                          {u"?", u"\\"},
                          {u"-", u"&"},
                          {u"µ", u"&"},
                          {u"॰", u"Œ"},
                          {u", ", u"]"},
                          {u". ", u"- "},
                          {u"\u094D ", u"~ "},
                          {u"०", u"å"},
                          {u"१", u"ƒ"},
                          {u"२", u"„"},
                          {u"३", u"…"},
                          {u"४", u"†"},
                          {u"५", u"‡"},
                          {u"६", u"ˆ"},
                          {u"७", u"‰"},
                          {u"८", u"Š"},
                          {u"९", u"‹"},
                          {u"x", u"Û"},
                          // Letters with a dot below
                          {u"\u092B\u093C\u094D", u"¶"},
                          {u"\u0915\u093C", u"d"},
                          {u"\u0916\u093C", u"[k"},
                          {u"\u0917\u093C", u"x"},
                          {u"\u091C\u093C\u094D", u"T"},
                          {u"\u091C\u093C", u"t"},
                          {u"\u0921\u093C", u"M+"},
                          {u"\u0922\u093C", u"<+"},
                          {u"\u092B\u093C", u"Q"},
                          {u"\u092F\u093C", u";"},
                          {u"\u0931", u"j"},
                          {u"\u0928\u093C", u"u"},
                          // Groups
                          {u"त्त्", u"Ù"},
                          {u"त्त", u"Ùk"},
                          {u"क्त", u"Dr"},
                          {u"दृ", u"–"},
                          {u"कृ", u"—"},
                          {u"ह्न", u"à"},
                          {u"ह्य", u"á"},
                          {u"हृ", u"â"},
                          {u"ह्म", u"ã"},
                          {u"ह्र", u"ºz"},
                          {u"ह्", u"º"},
                          {u"द्द", u"í"},
                          {u"क्ष्", u"{"},
                          {u"क्ष", u"{k"},
                          {u"त्र्", u"«"},
                          {u"त्र", u"="},
                          {u"ज्ञ", u"K"},
                          {u"छ्य", u"Nî"},
                          {u"ट्य", u"Vî"},
                          {u"ठ्य", u"Bî"},
                          {u"ड्य", u"Mî"},
                          {u"ढ्य", u"<î"},
                          {u"द्य", u"|"},
                          {u"द्व", u"}"},
                          {u"श्र", u"J"},
                          {u"ट्र", u"Vª"},
                          {u"ड्र", u"Mª"},
                          {u"ढ्र", u"<ª"},
                          {u"छ्र", u"Nª"},
                          {u"क्र", u"Ø"},
                          {u"फ्र", u"Ý"},
                          {u"द्र", u"æ"},
                          {u"प्र", u"ç"},
                          {u"ग्र", u"xz"},
                          {u"रु", u"#"},
                          {u"रू", u":"},
                          {u"\u094D\u0930", u"z"},
                          // Vowels
                          {u"ओ", u"vks"},
                          {u"औ", u"vkS"},
                          {u"आ", u"vk"},
                          {u"अ", u"v"},
                          {u"ई", u"bZ"},
                          {u"इ", u"b"},
                          {u"उ", u"m"},
                          {u"ऊ", u"Å"},
                          {u"ऐ", u",s"},
                          {u"ए", u","},
                          {u"ऋ", u"_"},
                          // Consonants, each half before its whole
                          {u"क्", u"D"},
                          {u"क", u"d"},
                          {u"क्क", u"ô"},
                          {u"ख्", u"["},
                          {u"ख", u"[k"},
                          {u"ग्", u"X"},
                          {u"ग", u"x"},
                          {u"घ्", u"?"},
                          {u"घ", u"?k"},
                          {u"ङ", u"³"},
                          {u"चै", u"pkS"},
                          {u"च्", u"P"},
                          {u"च", u"p"},
                          {u"छ", u"N"},
                          {u"ज्", u"T"},
                          {u"ज", u"t"},
                          {u"झ्", u"÷"},
                          {u"झ", u">"},
                          {u"ञ", u"¥"},
                          {u"ट्ट", u"ê"},
                          {u"ट्ठ", u"ë"},
                          {u"ट", u"V"},
                          {u"ठ", u"B"},
                          {u"ड्ड", u"ì"},
                          {u"ड्ढ", u"ï"},
                          {u"ड", u"M"},
                          {u"ढ", u"<"},
                          {u"ण्", u"."},
                          {u"ण", u".k"},
                          {u"त्", u"R"},
                          {u"त", u"r"},
                          {u"थ्", u"F"},
                          {u"थ", u"Fk"},
                          {u"द्ध", u")"},
                          {u"द", u"n"},
                          {u"ध्", u"/"},
                          {u"ध", u"/k"},
                          {u"न्", u"U"},
                          {u"न", u"u"},
                          {u"प्", u"I"},
                          {u"प", u"i"},
                          {u"फ्", u"¶"},
                          {u"फ", u"Q"},
                          {u"ब्", u"C"},
                          {u"ब", u"c"},
                          {u"भ्", u"H"},
                          {u"भ", u"Hk"},
                          {u"म्", u"E"},
                          {u"म", u"e"},
                          {u"य्", u"¸"},
                          {u"य", u";"},
                          {u"र", u"j"},
                          {u"ल्", u"Y"},
                          {u"ल", u"y"},
                          {u"ळ", u"G"},
                          {u"व्", u"O"},
                          {u"व", u"o"},
                          {u"श्", u"'"},
                          {u"श", u"'k"},
                          {u"ष्", u"\""},
                          {u"ष", u"\"k"},
                          {u"स्", u"L"},
                          {u"स", u"l"},
                          {u"ह", u"g"},
                          // Signs
                          {u"ऑ", u"v‚"},
                          {u"\u0949", u"‚"},
                          {u"\u094B", u"ks"},
                          {u"\u094C", u"kS"},
                          {u"\u093E", u"k"},
                          {u"\u0940", u"h"},
                          {u"\u0941", u"q"},
                          {u"\u0942", u"w"},
                          {u"\u0943", u"`"},
                          {u"\u0947", u"s"},
                          {u"\u0948", u"S"},
                          {u"\u0902", u"a"},
                          {u"\u0901", u"¡"},
                          {u"\u0903", u"%"},
                          {u"\u0945", u"W"},
                          {u"\u093D", u"·"},
                          {u"\u094D ", u"~ "},
                          {u"\u094D", u"~"}};
static_assert(std::size(Pairs) == 170);

constexpr Pair Dotted[] = {{u"\u0958", u"\u0915\u093C"}, {u"\u0959", u"\u0916\u093C"}, {u"\u095A", u"\u0917\u093C"},
                           {u"\u095B", u"\u091C\u093C"}, {u"\u095C", u"\u0921\u093C"}, {u"\u095D", u"\u0922\u093C"},
                           {u"\u0929", u"\u0928\u093C"}, {u"\u095E", u"\u092B\u093C"}, {u"\u095F", u"\u092F\u093C"},
                           {u"\u0930\u093C", u"\u0931"}};

constexpr char16_t ShortI = u'\u093F', Virama = u'\u094D', Ra = u'\u0930';

Text Shift(Text text) {
  for (char16_t& unit : text) unit = char16_t(unit + Offset);
  return text;
}

void Replace(Text& text, const Text& old, const Text& with) {
  if (old.empty()) return;
  for (size_t at = text.find(old); at != text.npos; at = text.find(old, at + with.size()))
    text.replace(at, old.size(), with);
}

// Straight marks open and close in turn; one without a partner opens.
void PairMarks(Text& text, char16_t mark, const Text& opening, const Text& closing) {
  bool opens = true;
  for (size_t at = text.find(mark); at != text.npos; at = text.find(mark, at + 1), opens = !opens)
    text.replace(at, 1, opens ? opening : closing);
}

// The short i is written before the letters that it follows.
void MoveShortI(Text& text) {
  const char16_t sign = char16_t(u'f' + Offset);
  for (size_t at = text.find(ShortI, 1); at != text.npos; at = text.find(ShortI, at + 1)) {
    size_t start = at - 1;
    while (start > 1 && text[start - 1] == Virama) start -= 2;
    text.erase(at, 1);
    text.insert(start, 1, sign);
  }
}

// The r of a syllable's beginning is written behind it.
void MoveReph(Text& text) {
  constexpr std::u16string_view Signs =
      u"\u093E\u093F\u0940\u0941\u0942\u0943\u0947\u0948\u094B\u094C\u0902\u0901\u0945:";
  const Text reph = {Ra, Virama};
  for (size_t at = text.find(reph, 1); at != text.npos; at = text.find(reph, at)) {
    size_t end = std::min(at + 3, text.size());
    while (end < text.size() && Signs.find(text[end]) != Signs.npos) ++end;
    text.insert(end, 1, char16_t(u'Z' + Offset));
    text.erase(at, 2);
  }
}

Text ToUnits(const std::string& text) {
  Text units;
  for (size_t i = 0; i < text.size();) {
    const uint8_t first = uint8_t(text[i++]);
    const int more = first < 0x80 ? 0 : first < 0xE0 ? 1 : first < 0xF0 ? 2 : 3;
    uint32_t code = more == 0 ? first : first & (63u >> more);
    for (int k = 0; k < more && i < text.size(); ++k) code = code << 6 | (uint8_t(text[i++]) & 63u);
    if (code >= 0x10000) {
      units += char16_t(0xD800 + ((code - 0x10000) >> 10));
      code = 0xDC00 + (code & 0x3FF);
    }
    units += char16_t(code);
  }
  return units;
}

std::string ToText(const Text& units) {
  std::string text;
  for (const char16_t unit : units) AppendUtf16Unit(text, unit);
  return JoinSurrogates(std::move(text));
}

// "{0}" stays as it is: the table has other uses for braces.
void Protect(Text& text, bool isProtected) {
  constexpr std::pair<char16_t, char16_t> Braces[] = {{u'{', u'\1'}, {u'}', u'\7'}};
  for (char16_t& unit : text)
    for (const auto& [brace, mark] : Braces)
      if (unit == (isProtected ? brace : mark)) unit = isProtected ? mark : brace;
}
}  // namespace

std::string Process(const std::string& value) {
  Text text = ToUnits(value);
  Protect(text, true);
  PairMarks(text, u'\'', Shift(u"^"), Shift(u"*"));
  PairMarks(text, u'"', Shift(u"Þ"), Shift(u"ß"));
  for (const Pair& pair : Dotted) Replace(text, pair.Letters, pair.Keys);
  MoveShortI(text);
  MoveReph(text);
  for (const Pair& pair : Pairs) Replace(text, pair.Letters, Shift(pair.Keys));
  Protect(text, false);
  return ToText(text);
}

std::string Revert(const std::string& value) {
  Text text = ToUnits(value);
  Protect(text, true);
  for (const Pair& pair : Pairs) Replace(text, Shift(pair.Keys), pair.Letters);
  Replace(text, u"  ", u"");
  Protect(text, false);
  return ToText(text);
}
}  // namespace HindiProcessor
