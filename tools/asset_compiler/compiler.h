#pragma once
// Compiler: turns the files of one folder into packed assets, and knows which of them need it.
//
// First every file declares its assets, then each is compiled if something has changed that went into it.
#include <atomic>
#include <map>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "tools/asset_compiler/code_stamps.h"
#include "tools/asset_compiler/compile_cache.h"
#include "tools/asset_compiler/source_kind.h"

class Compiler {
 public:
  static constexpr std::string_view GeneratedPrefix = "generated/";

  // `generated`: the folder of what is known as generated/... What is still to come there may be referred to, unless
  // all of it stands.
  Compiler(std::string sources, std::string cache, CodeStamps code, std::string generated, bool isAllGenerated);
  ~Compiler();

  std::vector<CompiledFile> Run();  // in the order of paths; some are missing if there are mistakes
  const Mistakes& Found() const { return _mistakes; }
  int CompiledCount() const { return _compiledCount; }
  bool HasOpenReferences() const { return _hasOpenReferences; }
  // After the run: another one whenever something has changed that a game could meet which begins with this file. What
  // is only seen or heard, pictures, meshes and sounds, does not count.
  std::string StampOfReach(const std::string& path) const;

  void LeaveTextsForPeople() const;  // after a run without mistakes

  // Adds to released_ids.txt what these folders have now: what children's saves may name from here on.
  void WriteReleasedIds(const std::vector<std::string>& folders) const;

 private:
  friend class SourceFile;
  struct Declared {
    AssetIdentity Identity;
    const TypeInfo* Type;
    const SourceFile* Home = nullptr;
    std::string Part = {};
  };
  struct Source {
    std::string Path;
    std::string File;  // where it lies; empty: Data is given
    Bytes Data;
    std::optional<Bytes> Settings;
    std::string Hash;
  };

  std::vector<Source> ListSources();
  std::vector<Source> FedSources(SourceFeed::Turn turn) const;
  std::vector<Source> GeneratedSources() const;
  void AddSources(std::vector<Source> sources);
  void CheckSpellings();
  void Declare(SourceFile& file);
  void Enter(const std::string& key, const Declared& asset, int line);
  void CheckReleasedIds();

  std::optional<Node> LoadText(std::string_view path);
  std::vector<Declared> Known(const std::string& key) const;
  std::string StampOfKey(const std::string& key) const;  // of what is declared there
  std::string StampOfFile(const std::string& path) const;
  std::string StampOfType(const std::string& name) const;
  void StampTypes();

  Node InputsOf(const SourceFile& file) const;
  std::optional<CompiledFile> FindCached(SourceFile& file) const;
  bool Compile(SourceFile& file) const;  // false: there are mistakes
  CompiledFile Store(SourceFile& file) const;

  std::string _folder;
  std::string _generated;
  bool _isAllGenerated;
  CompileCache _cache;
  CodeStamps _code;
  std::map<std::string, std::string, std::less<>> _typeStamps;  // by full name; "*.Ring": a method that some type has
  SourceFiles _files;
  std::map<std::string, SourceFile*, std::less<>> _byPath;
  std::unordered_map<std::string, std::vector<Declared>> _byKey;  // by path, and by GUID
  Mistakes _mistakes;
  std::unique_ptr<Extending> _extending;
  int _compiledCount = 0;
  mutable std::atomic<bool> _hasOpenReferences = false;
};
