#include "text/font.h"

#include <algorithm>

#include "loop/session.h"
#include "object/log.h"
#include "object/type.h"
#include "text/font_data.h"
#include "text/font_face.h"

TYPE(FontFile, "Vantor.Engine.FontFile") {
  type.ShortForm("File", &FontFile::File);
  type.Field("Bold", &FontFile::Bold);
  type.Field("Face", &FontFile::Face);
}
TYPE(Font, "Vantor.Engine.Font") {
  type.Base<Asset>();
  type.Field("Files", &Font::Files, &Font::SetFiles);
}

namespace {
constexpr size_t s_letters = 0x10000;

Handle<Font> s_default;
std::string s_language = "en";
uint32_t s_languageVersion = 1;
const EnginePart s_fontPart(
    PartOrder::Graphics,
    [] {
      if (s_language != "en") Font::SetLanguage("en");
    },
    [] { s_default = nullptr; });

// As the collected files of Chinese, Japanese and Korean letters number them.
int FaceForLanguage() {
  if (s_language.starts_with("ja")) return 0;
  if (s_language.starts_with("ko")) return 1;
  return s_language.find("Hant") != std::string::npos || s_language.ends_with("TW") ? 3 : 2;
}
}  // namespace

std::vector<std::string> Font::Folders{"/usr/share/fonts/truetype", "/usr/share/fonts/opentype"};

Font::Font()
    : _files{{"quicksand/Quicksand-Medium.ttf", "quicksand/Quicksand-Bold.ttf"},
             {"noto/NotoSans-Regular.ttf", "noto/NotoSans-Bold.ttf"},
             {"noto/NotoSansCJK-Regular.ttc", "noto/NotoSansCJK-Bold.ttc", -1},
             {"noto/NotoSansDevanagari-Regular.ttf", "noto/NotoSansDevanagari-Bold.ttf"},
             {"noto/NotoSansThai-Regular.ttf", "noto/NotoSansThai-Bold.ttf"},
             {"noto/NotoSansArabic-Regular.ttf", "noto/NotoSansArabic-Bold.ttf"},
             {"noto/NotoSansHebrew-Regular.ttf", "noto/NotoSansHebrew-Bold.ttf"}} {}

const Handle<Font>& Font::Default() {
  if (!s_default) s_default = MakeAsset<Font>("Default");
  return s_default;
}

const std::string& Font::Language() { return s_language; }
uint32_t Font::LanguageVersion() { return s_languageVersion; }
void Font::SetLanguage(std::string language) {
  if (language == s_language) return;
  s_language = std::move(language);
  ++s_languageVersion;
}

void Font::SetFiles(std::vector<FontFile> files) {
  _files = std::move(files);
  _languageVersion = 0;
}

FontFace* Font::Face(size_t index, bool bold) const {
  if (_languageVersion != s_languageVersion) {
    _languageVersion = s_languageVersion;
    _faces.assign(_files.size(), {});
    _known.assign(s_letters, 0);
  }
  FontFace*& face = _faces[index][bold];
  if (face) return face;
  const FontFile& file = _files[index];
  int number = file.Face < 0 ? FaceForLanguage() : file.Face;
  const std::string& name = bold && !file.Bold.empty() ? file.Bold : file.File;
  return face = FontFace::Open(FontData::Locate(name).value_or(FileRange{name}), number);
}

FontFace& Font::First(bool bold) const {
  for (size_t i = 0; i < _files.size(); ++i)
    if (FontFace* face = Face(i, bold)) return *face;
  if (this == Default().Get()) throw FileNotFoundError("There is no font on this machine");
  return Default()->First(bold);
}

FontFace& Font::FaceFor(char32_t letter, bool bold) const {
  FontFace& first = First(bold);
  const auto isOpen = [&](const auto& faces) { return faces[bold] != nullptr; };
  if (_files.empty() || std::none_of(_faces.begin(), _faces.end(), isOpen)) return Default()->FaceFor(letter, bold);
  if (letter < s_letters && !_known.empty() && _known[letter]) {
    if (FontFace* face = Face(_known[letter] - 1u, bold)) return *face;
  }
  for (size_t i = 0; i < _files.size(); ++i) {
    FontFace* face = Face(i, bold);
    if (!face || !face->Has(letter)) continue;
    if (letter < s_letters) _known[letter] = uint8_t(i + 1);
    return *face;
  }
  if (letter < s_letters && !_files.empty()) _known[letter] = 1;
  return first;
}
