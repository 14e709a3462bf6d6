#pragma once
// FieldReader fills described fields from nodes. The asset compiler and the game read through it alike: the compiler to
// report all mistakes with their lines, the game to skip and log what does not fit.
//
// Absent fields keep the constructor's value, null means none. How the rest is written: field_reader.cpp, kind by kind.
#include <initializer_list>
#include <string>
#include <string_view>

#include "authored/node.h"
#include "object/field_kind.h"
#include "object/type_info.h"

class FieldReader {
 public:
  explicit FieldReader(std::string name = {}) : _name(std::move(name)) {}  // of what is read, for the log
  virtual ~FieldReader() = default;

  // `object` is a whole object of that type. `otherKeys` mean something to the caller. AfterLoad is the caller's, too.
  void ReadFields(const Node& map, const TypeInfo& type, void* object,
                  std::initializer_list<std::string_view> otherKeys = {});
  void Read(const Node& node, const FieldKind& kind, void* value);

  // A whole settings asset, AfterLoad included. The asset compiler also runs its authoring hook, and writes into the
  // node what that has changed.
  void ReadAsset(const Node& node, Object& asset);
  void ReadAuthoredAsset(Node& node, Object& asset);

 protected:
  // Logged, each one once; the compiler collects them instead.
  virtual void Mistake(const Node& where, std::string text);

  // The description of this type decides what is read next.
  virtual void Uses(const TypeInfo& type) {}

  // What a text stands for. They say themselves what is wrong; null then, or if only the text is to be checked.
  virtual Object* FindAsset(const Node& path, const ReferenceKind& wanted) = 0;
  virtual std::string AssetKey(const Node& path, const AssetReferenceKind& wanted) = 0;
  virtual Object* FindObject(const Node& path, const ReferenceKind& wanted);
  virtual Object* FindCalled(const Node& call, std::string_view path);  // the component or scene object of that path

  // { "call": "../Door/StateToggle.SetStateIndex", "with": 2 }
  void ReadCall(const Node& call, const EventKind& kind, void* event);

  // The place in the text, for messages: "MeshRenderer.Materials[1]".
  class Inside {
   public:
    Inside(FieldReader& reader, std::string_view part);
    ~Inside() { _reader._place.resize(_length); }

   private:
    FieldReader& _reader;
    size_t _length;
  };
  void Complain(const Node& where, std::string_view what);    // "MeshRenderer.Mesh: what"
  void Unfit(const Node& node, const std::string& expected);  // "MeshRenderer.Mesh: expected a Mesh, got 12"
  // "...: there is no field called "Lable", only Label, Height"
  void Unknown(const Node& where, const std::string& what, std::string_view name,
               const std::vector<std::string_view>& known = {});
  void UnknownType(const Node& where, const std::string& what, std::string_view name,
                   const std::vector<std::string_view>& known = {});
  // Runs code of the described class; its error is one more mistake.
  void Try(const Node& where, const std::function<void()>& run);
  void RunAuthoring(const Node& data, Object& object);

 private:
  void ReadField(const Node& node, const FieldInfo& field, void* value);
  void ReadRecord(const Node& node, const RecordKind& kind, void* value);
  void ReadList(const Node& node, const ListKind& kind, void* value);
  void ReadDictionary(const Node& node, const DictionaryKind& kind, void* value);
  void ReadOwned(const Node& node, const OwnedKind& kind, void* value);

  std::string _name, _place;
};
