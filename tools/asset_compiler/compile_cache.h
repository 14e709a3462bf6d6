#pragma once
// CompileCache: the results of each source file as a small container, with a list of all that went into them.
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "assets/container.h"
#include "authored/node.h"

// The packed assets of one source file, as they lie in the cache.
struct CompiledFile {
  std::string Source, Container;  // paths
  std::vector<PackedAsset> Assets;
  std::string Stamp;  // another one whenever they differ in anything
};

class CompileCache {
 public:
  explicit CompileCache(std::string folder) : _folder(std::move(folder)) {}

  // Any thread. `name` tells the entries of one source apart; `isCurrent` is shown the inputs that were stored.
  std::optional<CompiledFile> Find(const std::string& source, const std::string& name,
                                   const std::function<bool(const Node& inputs)>& isCurrent) const;
  CompiledFile Store(const std::string& source, const std::string& name, const Node& inputs,
                     std::vector<PackedAsset> assets, std::vector<Bytes> contents) const;

 private:
  std::string _folder;
};

std::string StampOfBytes(ByteView data);
