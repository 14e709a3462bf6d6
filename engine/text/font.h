#pragma once
// Fonts: chains of font files. Each letter comes from the first file that has it.
//
//   Handle<Font> font = Packaged::Find<Font>("Fonts/House");
//   style.Face = font;                                   // none: the font of the house
#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "assets/asset.h"
#include "object/described.h"

class FontFace;

struct FontFile {
  std::string File;  // below one of the font folders
  std::string Bold;  // a file of its own; none: the same
  int Face = 0;      // in files that hold several; -1: the one for the language

  bool operator==(const FontFile&) const = default;
};

class Font : public Asset {
  DESCRIBED;

 public:
  Font();  // the chain of the house, which covers all languages of the game
  static const Handle<Font>& Default();

  const std::vector<FontFile>& Files() const { return _files; }
  void SetFiles(std::vector<FontFile> files);

  // The first face with the letter; where none has it, the first of all, which shows a box.
  FontFace& FaceFor(char32_t letter, bool bold) const;
  FontFace& First(bool bold) const;

  // Which forms of Chinese letters are shown, and how lines are parted: "ja", "zh-Hant", "th".
  static const std::string& Language();
  static void SetLanguage(std::string language);
  static uint32_t LanguageVersion();  // another one after every change

  // Where the asset compiler finds the files that it packs, and programs without packed assets find theirs.
  static std::vector<std::string> Folders;

 private:
  FontFace* Face(size_t index, bool bold) const;

  std::vector<FontFile> _files;
  mutable std::vector<std::array<FontFace*, 2>> _faces;
  mutable std::vector<uint8_t> _known;  // by letter: the file that has it, counted from 1
  mutable uint32_t _languageVersion = 0;
};
