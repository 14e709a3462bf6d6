#pragma once
// The schema of saved records, read and checked.
//
//   "Vantor.VIX.Inventory.OrderedItemData": {          the full name; "+" joins a nested class to its owner
//     "module": "Vantor.VIX.Inventory",                what type names in files call its home,
//     "version": "1.0.0.0",                            and that one's version; 0.0.0.0 unless it says otherwise
//     "base": "ItemData",                              whose members come first
//     "class": "game/items/ordered_item.h",            written by hand there; without it the tool writes the struct
//     "constructor": "ID, Source",                     made after reading, from these members
//     "is": "value",                                   never nil; or "json": only JSON has it, so it gets no formatter
//     "members": { "Source": "text", ... } }           in the order of the file
//
// A member is "[key:] [get] [set] type". With whole numbers as keys the record is written as an array. "get" and "set"
// stand for a property: Source() and SetSource().
//
// Types: text, bool, int, float, time, guid, vector3, vector4, rotation, bounds, asset, any; records by their short
// names; list<T>; map<T>, whose keys are texts and keep their order. Texts, lists, maps and records may be none.
//
// A class with `OnBeforeSerialize() const` or `OnAfterDeserialize()` is told when it is written and when it is read.
#include <map>
#include <string>
#include <vector>

struct Mistake {
  int Line;
  std::string Text;
};

struct MemberType {
  std::string Written;  // as in the schema
  std::string Cpp;      // without std::optional
  bool MayBeNone = false;
  std::string Full() const { return MayBeNone ? "std::optional<" + Cpp + ">" : Cpp; }
};

struct Member {
  std::string Name;
  int Line = 0;
  int Key = -1;  // -1: its name is the key
  bool IsProperty = false, IsRead = true, IsSet = true;
  MemberType Type;
  std::string Accessor() const;  // "HashCode" for "_hashCode"
};

struct Record {
  std::string FullName, Name, Cpp;  // "A.Outer+Data", "Data", "OuterData"
  int Line = 0;
  std::string Module, Version = "0.0.0.0", Class;
  const Record* Base = nullptr;
  bool IsValue = false, IsJsonOnly = false, IsBase = false;
  std::vector<std::string> Constructor;
  std::vector<Member> Own, Members;  // Members: with those of the bases, which come first
  std::vector<const Record*> Needs;  // records that must stand before this one in a header

  bool HasNumberKeys() const { return !Members.empty() && Members[0].Key >= 0; }
};

struct Collection {
  std::string Cpp, Module;  // of the first record that has one
};

class Schema {
 public:
  explicit Schema(const std::string& text);  // throws a Mistake
  Schema(const Schema&) = delete;

  const std::vector<Record>& Records() const { return _records; }              // in the order of the file
  const std::vector<Collection>& Collections() const { return _collections; }  // inside members
  std::vector<const Record*> Sorted() const;                                   // each behind what it needs

 private:
  struct Node;
  struct Reader;
  void ReadRecord(const Node& node, Record& record);
  void ReadMember(const Node& node, Record& record);
  MemberType ReadType(const std::string& text, int line, Record& user);
  void Complete(Record& record);

  std::vector<Record> _records;
  std::map<std::string, Record*> _byName;
  std::vector<Collection> _collections;
};
