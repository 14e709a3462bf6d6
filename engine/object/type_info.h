#pragma once
// What the program knows about one of its own types, and the table of them all.
//
//   for (const TypeInfo* type : Types::All<ISolver>()) solvers.push_back(type->Make<ISolver>());
//
// Names found in files only ever select from this table.
#include <array>
#include <atomic>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "object/object.h"
#include "object/type_field.h"
#include "object/type_method.h"

class Authoring;

class TypeInfo {
 public:
  std::string_view FullName() const { return _fullName; }  // "Vantor.VIX.Lamp"
  std::string_view Name() const;                           // "Lamp"
  std::string_view Module() const { return _module; }      // "Vantor.VIX", unless the description names another
  std::string_view ModuleVersion() const { return _version; }
  bool IsDescribed() const { return _describe != nullptr; }  // else it has a name and nothing more
  int Index() const { return _index; }                       // 0, 1, 2...: for tables with a place for each type

  // Whether it is that class, derives from it or implements it; there is nothing to declare.
  template <class Base>
  bool Is() const;
  bool DerivesFrom(const TypeInfo& base) const;  // by its description; also of itself

  // Concrete classes with a constructor without parameters can be made by name.
  bool IsConcrete() const { return _traits.Make != nullptr; }
  template <class Base>
  std::unique_ptr<Base> Make() const;

  // In the order of the description, those of base classes first. Events are fields too.
  const std::vector<FieldInfo>& Fields() const { return _fields; }
  const FieldInfo* FindField(std::string_view name) const;
  const FieldInfo* ShortForm() const { return FindField(_shortForm); }  // the one that may stand for the whole value
  const std::vector<MethodInfo>& Methods() const { return _methods; }
  const MethodInfo* FindMethod(std::string_view name) const;
  const FieldKind* Kind() const { return _traits.Kind; }  // of a value of this type

  struct Member {
    std::string Name;
    int64_t Value;
  };
  const std::vector<Member>& Members() const { return _members; }  // of an enumeration, in declared order
  bool HasFlags() const { return _hasFlags; }                      // its values are sums of members
  std::optional<int64_t> FindMember(std::string_view name) const;  // exactly this name
  std::string_view MemberName(int64_t value) const;                // empty if no member has it

  int Order() const { return _order; }                      // in each pass of the frame
  uint32_t Callbacks() const { return _traits.Callbacks; }  // that a component class overrides, a bit each

  // `object` is a whole object of this type, here and below.
  void CopyFields(void* to, const void* from, FieldCopy& copy) const;
  void AfterLoad(void* object) const;    // of all values inside, then its own
  void BeforeStore(void* object) const;  // its own, then of all values inside
  bool HasHooks() const { return _hasHooks; }
  void Author(void* object, Authoring& authoring) const;  // in the asset compiler only

  // What the compiler knows about a type; taken down by TYPE.
  struct Traits {
    const std::type_info* Type = nullptr;
    const FieldKind* Kind = nullptr;
    void (*ThrowNull)() = nullptr;
    void (*Throw)(void* object) = nullptr;
    void* (*Make)() = nullptr;
    Object* (*AsObject)(void* object) = nullptr;
    uint32_t Callbacks = 0;
  };

 private:
  friend class TypeTable;
  template <class T>
  friend class Description;
  enum class Stage : uint8_t { Named, Described, Whole };  // Whole: with what its bases describe
  using Hook = std::function<void(void* owner, Authoring* authoring)>;
  struct HookInfo {
    Hook Call;
    ptrdiff_t _offset = 0;  // of the base class that has it
  };
  struct BaseInfo {
    const std::type_info* Type;
    ptrdiff_t Offset;
  };
  struct CopyStep {
    uint32_t Offset = 0, Size = 0;
    const FieldKind* Kind = nullptr;  // null: Size bytes as they are
    const FieldInfo* Property = nullptr;
  };
  void AddBase(const std::type_info& type, ptrdiff_t offset);
  FieldInfo& AddField(const char* name, const FieldKind& kind, ptrdiff_t offset = 0);
  MethodInfo& AddMethod(const char* name, const std::vector<const FieldKind*>& parameters);
  void AddMember(const char* name, int64_t value);
  static void Run(const std::vector<HookInfo>& hooks, void* object, Authoring* authoring = nullptr);

  std::string _fullName, _module, _version;
  Traits _traits;
  void (*_describe)(TypeInfo&) = nullptr;
  Stage _stage = Stage::Named;
  bool _hasFlags = false, _hasHooks = false, _hasCopySteps = false;
  int _index = 0, _order = 0;
  std::string _shortForm;
  std::vector<BaseInfo> _bases;
  std::vector<FieldInfo> _fields;
  std::vector<MethodInfo> _methods;
  std::vector<Member> _members;
  std::vector<HookInfo> _afterLoad, _beforeStore, _authoring;
  std::vector<CopyStep> _copySteps;
};

namespace Types {
// The most derived type. One without description answers too, with its name in the code.
const TypeInfo& Of(const Object& object);
const TypeInfo& Of(const std::type_info& type);

// By full name, or by short name if only one type bears it.
const TypeInfo* Find(std::string_view name);
// Why Find has nothing though there are types of that short name: "Mover" is ambiguous, write A.Mover or B.Mover.
std::string Ambiguity(std::string_view name);

std::vector<const TypeInfo*> All();  // sorted by full name
// Says yes to the types that some call of All<Base>() in the program finds; filled before main begins.
std::vector<bool (*)(const TypeInfo&)>& LookedFor();
template <class Base>
inline const bool s_isLookedFor = (LookedFor().push_back([](const TypeInfo& type) { return type.Is<Base>(); }), true);
template <class Base>
std::vector<const TypeInfo*> All() {  // the concrete classes of a base or interface
  (void)s_isLookedFor<Base>;
  std::vector<const TypeInfo*> found = All();
  std::erase_if(found, [](const TypeInfo* type) { return !type->IsConcrete() || !type->Is<Base>(); });
  return found;
}

// Mistakes in descriptions that the compiler cannot see; a test and the asset compiler ask for them.
std::vector<std::string> Faults();
}  // namespace Types

template <class Base>
bool TypeInfo::Is() const {
  static std::array<std::atomic<uint8_t>, 4096> s_known;  // 0: not asked yet, 1: no, 2: yes
  const size_t place = size_t(_index) % s_known.size();
  const bool isKept = size_t(_index) < s_known.size();
  if (isKept && s_known[place] != 0) return s_known[place] == 2;
  bool is = false;
  if (_traits.ThrowNull) {
    try {
      _traits.ThrowNull();
    } catch (const Base*) {
      is = true;
    } catch (...) {
    }
  }
  if (isKept) s_known[place] = is ? 2 : 1;
  return is;
}

template <class Base>
std::unique_ptr<Base> TypeInfo::Make() const {
  if (!IsConcrete()) throw InvalidOperationError(_fullName + " cannot be made by name");
  if (!Is<Base>()) throw InvalidCastError(_fullName + " is no " + std::string(Types::Of(typeid(Base)).FullName()));
  void* object = _traits.Make();
  if constexpr (std::is_base_of_v<Object, Base>) {
    return std::unique_ptr<Base>(static_cast<Base*>(_traits.AsObject(object)));
  } else {
    try {
      _traits.Throw(object);
    } catch (Base* base) {
      return std::unique_ptr<Base>(base);
    }
    return nullptr;
  }
}
