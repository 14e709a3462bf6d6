/*
 * Builds the addresses of files on the content server and the relative paths of bundles, out of
 * the configuration asset, the setting "content_server" and the current platform. GetContentPath
 * puts a bundle below the folder of its platform and leaves other names alone; GetRemoteUri makes
 * an address of a path. Without the asset, Authored answers with default values, so the static
 * getters still work.
 */
#include "game/content/downloads/asset_locator.h"

#include "device/host.h"
#include "game/core/services/core_services.h"
#include "game/platform/system/platform_service.h"
#include "net/url.h"
#include "object/type.h"

// A corner is the sum of its two sides: TopRight is 1 + 2 = 3, BottomLeft is 4 + 8 = 12.
TYPE(AssetDownloaderEditorAnchor, "Vantor.Downloads.AssetDownloaderEditorAnchor") {
  using enum AssetDownloaderEditorAnchor;
  type.Member("Center", Center);
  type.Member("Top", Top);
  type.Member("Right", Right);
  type.Member("TopRight", TopRight);
  type.Member("Bottom", Bottom);
  type.Member("BottomRight", BottomRight);
  type.Member("Left", Left);
  type.Member("TopLeft", TopLeft);
  type.Member("BottomLeft", BottomLeft);
}
TYPE(AssetDownloaderConfiguration, "Vantor.Downloads.AssetDownloaderConfiguration") {
  type.Base<Asset>();
  type.Field("UseSubDirectory", &AssetDownloaderConfiguration::_useSubDirectory);
  type.Field("SubDirectory", &AssetDownloaderConfiguration::_subDirectory);
  type.Field("CustomContentDirectory", &AssetDownloaderConfiguration::_customContentDirectory);
  type.Field("ContentDirectory", &AssetDownloaderConfiguration::_contentDirectory);
  type.Field("SignedCookiePairs", &AssetDownloaderConfiguration::_signedCookiePairs);
  type.Field("ShowButton", &AssetDownloaderConfiguration::_showButton);
  type.Field("ButtonAnchor", &AssetDownloaderConfiguration::_buttonAnchor);
}

const AssetDownloaderConfiguration& AssetDownloaderConfiguration::Authored() {
  // Static, because the caller receives a reference that has to outlive this call.
  static const AssetDownloaderConfiguration s_none;
  const Ref<AssetDownloaderConfiguration> authored = Instance();
  return authored ? *authored : s_none;
}

std::string AssetDownloaderConfiguration::RemoteHost() {
  const AssetDownloaderConfiguration& authored = Authored();
  std::string host = Host::Current().Settings.Get("content_server");
  while (host.ends_with('/')) host.pop_back();
  // An empty host stays empty even if a sub directory is set, since callers take "" to mean that
  // there is no server. Otherwise "server//" with "beta" becomes "server/beta".
  if (!host.empty() && authored._useSubDirectory && !authored._subDirectory.empty())
    host += "/" + authored._subDirectory;
  return host;
}

std::string AssetDownloaderConfiguration::ContentDirectory() {
  const std::string folder = Authored()._customContentDirectory ? Authored()._contentDirectory : "";
  // A name that begins with a dot, such as "../other", falls back to "Content" like an empty one.
  return folder.empty() || folder.front() == '.' ? "Content" : folder;
}

namespace AssetLocator {
namespace {
// Without a platform service the folder is that of Linux.
std::string PlatformPrefix() {
  const Ref<PlatformService> platform = CoreServices::Get<PlatformService>();
  const RuntimePlatform type = platform ? platform->Type() : RuntimePlatform::Linux;
  return std::string("Bundles/") + PlatformDirectoryResolver::GetPlatformName(type);
}
}  // namespace

std::string GetRemoteUri(std::string_view path) {
  std::string uri = AssetDownloaderConfiguration::RemoteHost() + "/" + Host::Current().Device->AppVersion() + "/dev";
  // Each part between slashes is escaped by itself, so that the slashes remain separators.
  for (size_t start = 0; start <= path.size();) {
    const size_t end = std::min(path.find('/', start), path.size());
    uri += "/" + Url::Escape(std::string(path.substr(start, end - start)));
    start = end + 1;
  }
  return uri;
}

std::string GetBundlePath(std::string_view path) {
  const std::string prefix = PlatformPrefix();
  // A path that already holds the prefix comes back unchanged, so calling this twice does no harm.
  return path.find(prefix) != path.npos ? std::string(path) : prefix + "/" + std::string(path);
}

std::string GetContentPath(const std::string& fileName) {
  return fileName.ends_with(".bundle") ? GetBundlePath(fileName) : fileName;
}

bool IsBundle(std::string_view path) { return path.starts_with("Bundles"); }
bool BundleIsForCurrentPlatform(std::string_view path) { return path.starts_with(PlatformPrefix()); }
}  // namespace AssetLocator
