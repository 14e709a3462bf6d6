#pragma once
// Whether a file is a whole asset bundle, told by its header alone. Any thread.
#include <cstdint>
#include <string>

class AssetBundleInfo {
 public:
  explicit AssetBundleInfo(const std::string& filePath);

  int32_t Format() const { return _format; }  // of the container; 0: unknown
  bool IsValid() const { return _isValid; }   // its header is known, and names the length that it has
  float Share() const { return _share; }      // that is here, of the length that its header names; 0: unknown

 private:
  int32_t _format = 0;
  bool _isValid = false;
  float _share = 0;
};
