#pragma once
// FontData: one font file as the asset compiler has packed it, to be mapped where it lies.
#include <optional>
#include <string>

#include "assets/asset.h"
#include "assets/container.h"

class FontData : public Asset {
 public:
  static constexpr const char* Folder = "font_files/";  // of their keys: "font_files/noto/NotoSans-Regular.ttf"

  // Where a font file lies: among the packed ones, or else in one of Font::Folders. Size 0: the whole file.
  static std::optional<FileRange> Locate(const std::string& file);
  static std::optional<FileRange> LocateInstalled(const std::string& file);

  FileRange Place;
};
