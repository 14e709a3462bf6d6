#pragma once
// Whether a file is a whole asset bundle, told by its header alone. Any thread.
#include <cstdint>
#include <string>

class AssetBundleInfo {
 public:
  explicit AssetBundleInfo(const std::string& filePath);

  int32_t Format() const { return _format; }  // of the container; 0: unknown
  bool IsValid() const { return _isValid; }   // its header is known, and names the length that it has

 private:
  int32_t _format = 0;
  bool _isValid = false;
};
