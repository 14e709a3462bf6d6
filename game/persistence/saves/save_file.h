#pragma once
// Where secure values live while the game runs, and how they reach the disk.
#include <string>
#include <string_view>

#include "data/value.h"
#include "loop/request.h"

class ISaveFile {
 public:
  virtual ~ISaveFile() = default;
  virtual const std::string& FilePath() const = 0;
  virtual bool ContainsKey(std::string_view key) const = 0;
  virtual void Load() = 0;  // from disk; throws when that fails
  virtual int32_t Load(std::string_view key, int32_t defaultValue) const = 0;
  virtual float Load(std::string_view key, float defaultValue) const = 0;
  virtual std::string Load(std::string_view key, const std::string& defaultValue) const = 0;
  virtual void Remove(std::string_view key) = 0;
  virtual void Save() = 0;  // to disk; throws when that fails
  // To be called once a frame: soon after a change writes itself and a copy in the background. Else nothing to wait
  // for.
  virtual Request<> SaveWhenDue(const std::string& copyPath) = 0;
  virtual void Save(std::string_view key, Value value) = 0;
};
