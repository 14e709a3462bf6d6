#pragma once
// Kinds of source files, and what becomes of them. An area of the engine or the game adds its own in a file
// NAME_compile.cpp of its folder, which only the asset compiler links:
//
//   void CompileRecipe(SourceFile& file) { file.Add("Vantor.Recipe", PackRecipe(file.Text())); }
//   const SourceKind s_recipes({.Suffix = ".recipe", .Types = {"Vantor.Recipe"}, .Compile = &CompileRecipe});
//
// Results are kept until something changes that went into them: the file, its settings, what it looked up, the
// descriptions of the types that it names, their authoring hooks, or the code of its kind (the file that registers it,
// and what that includes).
#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "assets/asset.h"
#include "assets/container.h"
#include "authored/extending.h"
#include "authored/node.h"
#include "object/type.h"

class Compiler;
class SourceFile;

// What several kinds make, or look for.
constexpr const char *TemplateType = "Vantor.Engine.Template", *TextureType = "Vantor.Engine.Texture",
                     *MaterialType = "Vantor.Engine.Material", *ClipEnding = ".ogg", *AssetEnding = ".asset.json";

// An asset that a file says it will have, before anything is compiled, so that others can refer to it.
struct DeclaredAsset {
  std::string Type;  // full name
  std::string Part;  // "Mug" of "props/mug/mug.glb#Mug"; empty: the file itself
};

struct SourceKindInfo {
  const char* Suffix;
  std::vector<const char*> Types;  // what each file of the kind has; its main asset first
  std::function<std::vector<DeclaredAsset>(SourceFile& file)> Declare = {};  // instead, when that differs
  void (*Compile)(SourceFile& file) = nullptr;
  bool OnWorkers = false;    // it touches no objects of the engine
  bool StatesId = false;     // the text itself may have an "id"; for other files their settings do
  bool HasFullPath = false;  // its key keeps the ending, as in "mug.glb"
  std::optional<Node> (*AsObject)(SourceFile& file) = nullptr;  // what `extends` finds in it
  Handle<Asset> (*AsAsset)(const SourceFile& file,
                           const std::string& part) = nullptr;  // what authoring hooks may look at
  bool IsMedia = false;        // its results go by the code of packers alone, as those of workers do
  const char* Home = nullptr;  // the source that registers it; known by itself
};

// Several kinds may share an ending: each adds its own assets. Of several endings the longest counts.
struct SourceKind {
  explicit SourceKind(SourceKindInfo info, const char* home = __builtin_FILE());
  static std::vector<SourceKindInfo>& All();
  static std::vector<const SourceKindInfo*> Of(std::string_view path);
};

// What no file can tell by itself: looks at all of them in each run, after they were compiled.
using SourceFiles = std::vector<std::unique_ptr<SourceFile>>;
const SourceFile* SourceAt(const SourceFiles& files, std::string_view path);  // null: there is none
struct SourceCheck {
  using Run = void (*)(const SourceFiles& files, Mistakes& mistakes);
  explicit SourceCheck(Run check);
  static std::vector<Run>& All();
};

// Looks at each scene object of a template or scene, with all that it inherits, before it is compiled. `isPlaced`: the
// root of a template, which stands wherever somebody puts it.
struct ObjectCheck {
  using Run = void (*)(SourceFile& file, const Node& object, bool isPlaced);
  explicit ObjectCheck(Run check);
  static std::vector<Run>& All();
};

// Files that count as sources though they do not lie in assets/: asked for in each run, before anything is declared.
struct FedFile {
  std::string Path;
  std::string File, Text;  // where it lies, or else what it says
};
struct SourceFeed {
  enum Turn { First, Second };  // the second ones find among the sources what the first have fed
  using Run = std::vector<FedFile> (*)(const SourceFiles& files);
  explicit SourceFeed(Run feed, Turn turn = Second);
  static std::vector<Run>& All(Turn turn);
};

// A file of assets/ while it is compiled.
class SourceFile {
 public:
  const std::string& Path() const { return _path; }  // "props/mug/mug.png"
  const std::string& Key() const { return _key; }    // "props/mug/mug"
  ByteView Data() const { return *_data; }
  std::string_view Text() const { return AsText(*_data); }
  const Node& Settings() const { return _settings; }  // of PATH.import.json; a map, empty if there is none

  // The text with everything that it inherits. None if it cannot be read; then that has been told.
  std::optional<Node> Authored() { return AuthoredOf(_path); }
  std::optional<Node> AuthoredOf(const std::string& path);  // of another one; none if there is no such file

  bool HasFile(const std::string& path) const;                      // another one, while assets are declared
  std::vector<std::string> FilesIn(const std::string& folder);      // paths, also from below it
  std::optional<std::string_view> TextOf(const std::string& path);  // of another one that goes into this one's results
  AssetIdentity Own(const std::string& type, const std::string& part = {}) const;

  // What a reference in this file means: by GUID or path, of the first type that fits. Null: there is none such.
  using Fits = std::function<bool(const TypeInfo& type)>;
  std::optional<AssetIdentity> Find(std::string_view key, const Fits& fits);
  // The asset itself, for authoring hooks; empty for all that they have no use for.
  Handle<Asset> Show(const AssetIdentity& asset);
  std::vector<AssetIdentity> FindAll(std::string_view key);  // whatever their types
  // What else is known by that key, for messages: "a Texture".
  std::string Describe(std::string_view key);

  void Uses(const TypeInfo& type);
  const std::vector<DeclaredAsset>& Declared() const { return _declared; }
  const std::set<std::string>& UsedTypes() const { return _types; }  // full names, once it is compiled
  void UsesMethod(std::string_view name);                            // of whatever type has it

  // One of the declared assets. `held`: what the data names as #0, #1... Raw data is stored as it is, to be read in
  // place.
  void Add(const std::string& type, Bytes data, std::vector<AssetIdentity> held = {}, const std::string& part = {},
           bool isRaw = false);
  void Mistake(const Node& where, std::string text);
  void Mistake(int line, std::string text);
  void Mistake(const Mistakes& all) { _mistakes.Add(all); }

 private:
  friend class Compiler;
  std::string KeyOf(const std::string& part) const { return part.empty() ? _key : _key + '#' + part; }

  std::string _path, _key, _hash;  // _hash: of the file and its settings
  std::shared_ptr<const Bytes> _data;
  Node _settings = Node::Map();
  Compiler* _compiler = nullptr;
  const SourceKindInfo* _kind = nullptr;
  std::vector<DeclaredAsset> _declared;
  std::optional<Guid> _id;  // when the file states one

  std::set<std::string> _sources, _lookups, _types;  // other files, keys and types that the results depend on
  mutable std::set<std::string> _noticed;            // files whose mere presence decides what it declares
  std::string _stamp;                                // of the results, once they are known
  std::vector<PackedAsset> _results;
  std::vector<Bytes> _contents;
  Mistakes _mistakes;
};
