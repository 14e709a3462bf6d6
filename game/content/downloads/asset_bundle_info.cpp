#include "game/content/downloads/asset_bundle_info.h"

#include <fstream>

#include "assets/container.h"
#include "data/files.h"
#include "object/log.h"

AssetBundleInfo::AssetBundleInfo(const std::string& filePath) {
  Bytes start(ContainerHeader::Length);
  std::ifstream file(filePath, std::ios::binary);
  file.read(reinterpret_cast<char*>(start.data()), std::streamsize(start.size()));
  start.resize(size_t(file.gcount()));
  const std::optional<ContainerHeader> header = ContainerHeader::Read(start);
  if (!header) return;
  if (header->IsDeprecated)
    Log::Error("The bundle uses the deprecated raw layout and must be rebuilt in the current one (" + filePath + ")");
  _format = header->Format;
  const uint64_t size = Files::Size(filePath).value_or(0);
  _isValid = header->Size == size;
  if (header->Size > 0) _share = float(double(size) / double(header->Size));
}
