#pragma once
// Where secure values live while the game runs, and how they reach the disk.
#include <string>
#include <string_view>

#include "data/value.h"

class ISaveFile {
 public:
  virtual ~ISaveFile() = default;
  virtual const Value* Find(std::string_view key) const = 0;  // null if absent
  virtual void Save(std::string_view key, Value value) = 0;
  virtual void Remove(std::string_view key) = 0;
  virtual bool Save() = 0;  // to disk
};
