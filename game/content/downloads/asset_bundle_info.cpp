/*
 * Judges a bundle file by reading only its header and comparing the length named there with the
 * length on disk, so a file that came only in part is recognised without loading it.
 */
#include "game/content/downloads/asset_bundle_info.h"

#include "assets/container.h"
#include "game/content/downloads/asset_files.h"
#include "object/log.h"

AssetBundleInfo::AssetBundleInfo(const std::string& filePath) {
  const Bytes start = AssetFiles::ReadStart(filePath, ContainerHeader::Length);
  const std::optional<ContainerHeader> header = ContainerHeader::Read(start);
  if (!header) return;
  if (header->IsDeprecated)
    Log::Error("The bundle uses the deprecated raw layout and must be rebuilt in the current one (" + filePath + ")");
  _format = header->Format;
  const uint64_t size = Files::Size(filePath).value_or(0);
  _isValid = header->Size == size;
  // With 250 of 1000 named bytes here, the share is 0.25.
  if (header->Size > 0) _share = float(double(size) / double(header->Size));
}
