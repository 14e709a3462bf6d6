#pragma once
// Where the content server has a file. Its scheme, host and port are the setting "content_server".
#include <string>
#include <string_view>
#include <vector>

#include "game/core/services/singleton.h"

enum class AssetDownloaderEditorAnchor {
  Center = 0,
  Top = 1,
  Right = 2,
  TopRight = 3,
  Bottom = 4,
  BottomRight = 6,
  Left = 8,
  TopLeft = 9,
  BottomLeft = 12
};

class AssetDownloaderConfiguration : public ScriptableSingleton<AssetDownloaderConfiguration> {
  DESCRIBED;

 public:
  static ResourcePathAttribute ResourcePath() { return {"AssetDownloader/AssetDownloaderConfiguration"}; }

  // Also without the asset.
  static std::string RemoteHost();        // without a "/" at its end; "": nothing is ever fetched
  static std::string ContentDirectory();  // a folder of its own among the persistent files, so that no room lies in it
  static const std::vector<std::string>& SignedCookiePairs() { return Authored()._signedCookiePairs; }
  static bool ShowButton() { return Authored()._showButton; }  // of developers: where do bundles come from?
  static AssetDownloaderEditorAnchor ButtonAnchor() { return Authored()._buttonAnchor; }

 private:
  static const AssetDownloaderConfiguration& Authored();

  bool _useSubDirectory = false, _customContentDirectory = false;
  std::string _subDirectory, _contentDirectory;
  std::vector<std::string> _signedCookiePairs;
  bool _showButton = true;
  AssetDownloaderEditorAnchor _buttonAnchor = AssetDownloaderEditorAnchor::TopRight;
};

namespace AssetLocator {
std::string GetRemoteUri(std::string_view path);  // SERVER/1.4.0/dev/PATH

std::string GetBundlePath(std::string_view path);         // "toys.bundle" is "Bundles/Linux/toys.bundle"
std::string GetContentPath(const std::string& fileName);  // the same for bundles alone
bool IsBundle(std::string_view path);
bool BundleIsForCurrentPlatform(std::string_view path);
}  // namespace AssetLocator
