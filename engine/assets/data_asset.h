#pragma once
#include "assets/asset.h"
#include "object/bytes.h"

// A file that the engine gives to the game as it is: configurations, texts, archives.
class DataAsset : public Asset {
 public:
  std::string_view Text() const { return AsText(_data); }
  ByteView Data() const { return _data; }
  void SetData(Bytes data) { _data = std::move(data); }

 private:
  Bytes _data;
};
