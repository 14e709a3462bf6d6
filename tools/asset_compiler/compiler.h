#pragma once
// Compiler: turns the files of one folder into packed assets, and knows which of them need it.
//
// First every file declares its assets, then each is compiled if something has changed that went into it. The results
// of a file, with a list of what they depend on, are kept in the cache folder as a small container.
#include <map>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "tools/asset_compiler/source_kind.h"

// The packed assets of one source file, as they lie in the cache.
struct CompiledFile {
  std::string Source;  // its path
  std::shared_ptr<AssetContainer> Results;
};

class Compiler {
 public:
  Compiler(std::string sources, std::string cache);
  ~Compiler();

  std::vector<CompiledFile> Run();  // in the order of paths; some are missing if there are mistakes
  const Mistakes& Found() const { return _mistakes; }
  int CompiledCount() const { return _compiledCount; }

  // released_ids.txt, with all templates that there are now: what children's saves may name from here on.
  void WriteReleasedIds() const;

 private:
  friend class SourceFile;
  struct Declared {
    AssetIdentity Identity;
    const TypeInfo* Type;
    const SourceFile* Home;
  };

  void ReadSources();
  void Declare();
  void CheckReleasedIds();
  void Enter(const std::string& key, const Declared& asset);
  std::optional<Node> LoadText(std::string_view path);
  std::string StampOf(const std::string& key) const;  // of what is declared there

  std::string CachePath(const SourceFile& file) const;
  std::shared_ptr<AssetContainer> FindCached(const SourceFile& file) const;
  std::shared_ptr<AssetContainer> Compile(SourceFile& file);
  std::shared_ptr<AssetContainer> Store(SourceFile& file) const;

  std::string _folder, _cache, _typesStamp;
  std::vector<std::unique_ptr<SourceFile>> _files;
  std::map<std::string, SourceFile*, std::less<>> _byPath;
  std::unordered_map<std::string, std::vector<Declared>> _byKey;  // by path, and by GUID
  Mistakes _mistakes;
  std::unique_ptr<Extending> _extending;
  int _compiledCount = 0;
};
