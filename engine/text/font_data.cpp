#include "text/font_data.h"

#include "assets/asset_format.h"
#include "assets/assets.h"
#include "data/files.h"
#include "object/type.h"
#include "text/font.h"

TYPE(FontData, "Vantor.Engine.FontData") {}

static const AssetFormat s_fontDataFormat = AssetFormat::For<FontData>(
    [](PackedData& data) { return [place = data.Place](FontData& font, const HeldAssets&) { font.Place = place; }; });

std::optional<FileRange> FontData::Locate(const std::string& file) {
  const Handle<FontData> packed = Packaged::Find<FontData>(Folder + file);
  return packed ? packed->Place : LocateInstalled(file);
}

std::optional<FileRange> FontData::LocateInstalled(const std::string& file) {
  for (const std::string& folder : Font::Folders)
    if (Files::Exists(folder + "/" + file)) return FileRange{folder + "/" + file};
  return {};
}
