/*
 * Keeps the table of types and answers look-ups by C++ type, by name and by object. TYPE entries
 * only register themselves while static objects are built; the first look-up runs the
 * descriptions, merges in what bases describe, marks the types with hooks and plans how values are
 * copied. CopyFields, AfterLoad and BeforeStore then work from these results and take no lock
 * themselves. Entries are added but not removed, and they stay where they are, so a pointer to a
 * TypeInfo can be kept.
 */
#include "object/type_info.h"

#include <algorithm>
#include <cstring>
#include <deque>
#include <mutex>
#include <typeindex>
#include <unordered_map>

#include "object/log.h"
#include "object/type.h"

// All types. Descriptions run at the first look-up, when the static objects of all files stand.
class TypeTable {
 public:
  static TypeTable& Get() {
    static TypeTable* table = new TypeTable;  // outlives all static objects
    return *table;
  }

  TypeInfo& Add(std::string fullName, const TypeInfo::Traits& traits, void (*describe)(TypeInfo&)) {
    std::lock_guard lock(_lock);
    TypeInfo& info = _types.emplace_back();
    info._index = int(_types.size()) - 1;
    // The part before the last dot: "Vantor.VIX" for "Vantor.VIX.Lamp", empty without a dot. Must
    // be taken before the name is moved away; a description may replace it through Module.
    info._module = fullName.substr(0, fullName.rfind('.') == std::string::npos ? 0 : fullName.rfind('.'));
    info._fullName = std::move(fullName);
    info._traits = traits;
    info._describe = describe;
    // If a type is entered twice, both entries stay in _types, and look-ups by type give the later
    // one.
    _byType[*traits.Type] = &info;
    // Makes the next look-up prepare again and so take in the new entry.
    _isReady = false;
    return info;
  }

  // With the traits, also a type without description can be made.
  const TypeInfo& Of(const TypeInfo::Traits& traits) {
    std::lock_guard lock(_lock);
    Prepare();
    const auto known = _byType.find(*traits.Type);
    // A type that nobody described gets an entry with nothing to run, so its lists of fields and
    // methods stay empty.
    if (known == _byType.end()) return Add(TypeText(*traits.Type), traits, nullptr);
    // An entry first met through a bare type_info knows only its Type. The full traits go into the
    // same entry, so pointers handed out earlier see them too.
    if (!known->second->_traits.Kind) known->second->_traits = traits;
    return *known->second;
  }

  std::vector<const TypeInfo*> All() {
    std::lock_guard lock(_lock);
    Prepare();
    // Types are not removed, so equal sizes mean that the sorted list is up to date. Callers get a
    // copy, which a later rebuild does not disturb.
    if (_sorted.size() != _types.size()) {
      _sorted.clear();
      for (const TypeInfo& type : _types) _sorted.push_back(&type);
      std::sort(_sorted.begin(), _sorted.end(), [](auto* a, auto* b) { return a->FullName() < b->FullName(); });
    }
    return _sorted;
  }

  // A full name wins over a short one, and a short name counts only while exactly one type bears
  // it. Null means unknown or ambiguous; Ambiguity tells which.
  const TypeInfo* Find(std::string_view name) {
    std::lock_guard lock(_lock);
    Prepare();
    IndexNames();
    const auto whole = _byFullName.find(name);
    if (whole != _byFullName.end()) return whole->second;
    const auto bearers = _byName.find(name);
    return bearers != _byName.end() && bearers->second.size() == 1 ? bearers->second[0] : nullptr;
  }

  std::string Ambiguity(std::string_view name) {
    std::lock_guard lock(_lock);
    // Find comes first because it also indexes the names that are read next. The text is empty for
    // a name that is found or unknown; with A.Lamp and B.Lamp in the table, "Lamp" is answered
    // with: write A.Lamp or B.Lamp.
    if (Find(name) || !_byName.contains(name)) return {};
    std::string text = '"' + std::string(name) + "\" is ambiguous, write";
    const char* separator = " ";
    for (const TypeInfo* type : _byName[name]) {
      text.append(separator).append(type->FullName());
      separator = " or ";
    }
    return text;
  }

 private:
  // Goes on where it stopped, so no type is entered twice. The keys are views of the names inside
  // the entries, which hold because a deque does not move its elements when it grows at the end.
  // Of two types with the same full name, the first keeps it.
  void IndexNames() {
    for (; _named < _types.size(); ++_named) {
      const TypeInfo& type = _types[_named];
      _byFullName.emplace(type.FullName(), &type);
      _byName[type.Name()].push_back(&type);
    }
  }

  // The order matters: Complete needs the descriptions of the bases, the hook marks need the
  // fields and hooks taken over, and PlanCopy needs final field lists. When a later type brings
  // this to run again, stages and flags keep finished types from being done twice.
  void Prepare() {
    if (_isReady) return;
    _isReady = true;
    // By index: looking into a field's type may add that type.
    for (size_t i = 0; i < _types.size(); ++i) {
      TypeInfo& type = _types[i];
      if (type._stage != TypeInfo::Stage::Named) continue;
      type._stage = TypeInfo::Stage::Described;
      if (type._describe) type._describe(type);
    }
    for (size_t i = 0; i < _types.size(); ++i) Complete(_types[i]);
    // A type has hooks if a type inside has; types may hold themselves in lists, so this goes on until nothing changes.
    for (bool isChanged = true; isChanged;) {
      isChanged = false;
      for (size_t i = 0; i < _types.size(); ++i) {
        TypeInfo& type = _types[i];
        if (type._hasHooks) continue;
        type._hasHooks =
            !type._afterLoad.empty() || !type._beforeStore.empty() ||
            std::any_of(type._fields.begin(), type._fields.end(), [](auto& field) { return field.Kind->HasHooks(); });
        // The mark only turns from false to true, so the loop ends after the first round that
        // marks nothing.
        isChanged |= type._hasHooks;
      }
    }
    for (size_t i = 0; i < _types.size(); ++i) PlanCopy(_types[i]);
    _isReady = true;
  }

  // Takes over what the bases describe; what the type describes itself under the same name replaces it.
  void Complete(TypeInfo& type) {
    if (type._stage == TypeInfo::Stage::Whole) return;
    type._stage = TypeInfo::Stage::Whole;
    // The type's own items are set aside, so that those of its bases can stand first.
    auto own = std::exchange(type._fields, {});
    auto ownMethods = std::exchange(type._methods, {});
    auto ownAfterLoad = std::exchange(type._afterLoad, {});
    auto ownBeforeStore = std::exchange(type._beforeStore, {});
    auto ownAuthoring = std::exchange(type._authoring, {});
    // Copies the items, since the base keeps its own, and shifts each by where the base lies: a
    // field at 8 in a base at 16 ends up at 24.
    const auto takeOver = [](auto& to, const auto& from, ptrdiff_t offset, auto isReplaced) {
      for (auto item : from) {
        if (isReplaced(item)) continue;
        item._offset += offset;
        to.push_back(std::move(item));
      }
    };
    const auto in = [](const auto& items) {
      return [&items](const auto& item) {
        return std::any_of(items.begin(), items.end(), [&](auto& other) { return other.Name == item.Name; });
      };
    };
    const auto never = [](const auto&) { return false; };
    for (const TypeInfo::BaseInfo& baseInfo : type._bases) {
      const auto known = _byType.find(*baseInfo.Type);
      if (known == _byType.end()) continue;
      TypeInfo& base = *known->second;
      // A base may stand later in the table, so it is completed before it is read; one that is
      // whole already returns at once.
      Complete(base);
      takeOver(type._fields, base._fields, baseInfo.Offset, in(own));
      takeOver(type._methods, base._methods, baseInfo.Offset, in(ownMethods));
      // Hooks do not replace one another: those of the bases run, and then the type's own.
      takeOver(type._afterLoad, base._afterLoad, baseInfo.Offset, never);
      takeOver(type._beforeStore, base._beforeStore, baseInfo.Offset, never);
      takeOver(type._authoring, base._authoring, baseInfo.Offset, never);
      // An order of 0 counts as not given, so the first base with another one decides. The short
      // form is inherited the same way, with an empty name for not given.
      if (type._order == 0) type._order = base._order;
      if (type._shortForm.empty()) type._shortForm = base._shortForm;
    }
    takeOver(type._fields, own, 0, never);
    takeOver(type._methods, ownMethods, 0, never);
    takeOver(type._afterLoad, ownAfterLoad, 0, never);
    takeOver(type._beforeStore, ownBeforeStore, 0, never);
    takeOver(type._authoring, ownAuthoring, 0, never);
  }

  // Plain fields that lie side by side are copied in one go; records are copied as if their fields were the owner's.
  void PlanCopy(TypeInfo& type) {
    if (type._hasCopySteps) return;
    type._hasCopySteps = true;
    std::vector<TypeInfo::CopyStep> plain, others;
    for (const FieldInfo& field : type._fields) {
      // The fields that it restates are copied themselves.
      if (field.IsOtherForm()) continue;
      const auto offset = uint32_t(field._offset);
      if (field.IsProperty()) {
        // The offset is that of the base that described the property, because its getter and
        // setter expect that part. The step points at the field itself, so the list of fields must
        // not change after this.
        others.push_back({offset, 0, field.Kind, &field});
      } else if (field.Kind->IsPlain) {
        plain.push_back({offset, field.Kind->Size});
      } else if (const auto* record = field.Kind->As<RecordKind>()) {
        auto& inner = const_cast<TypeInfo&>(record->Info());
        // The inner plan is needed now, wherever the record stands in the table. Its steps are
        // shifted and joined to the owner's: a step at 4 in a record at 16 becomes one at 20.
        PlanCopy(inner);
        for (TypeInfo::CopyStep step : inner._copySteps) {
          step.Offset += offset;
          (step.Kind ? others : plain).push_back(step);
        }
      } else {
        others.push_back({offset, field.Kind->Size, field.Kind});
      }
    }
    std::sort(plain.begin(), plain.end(), [](auto& a, auto& b) { return a.Offset < b.Offset; });
    for (const TypeInfo::CopyStep& step : plain) {
      // Fields of 4 bytes at 8 and 12 become one step of 8 bytes at 8. After a gap a new step
      // starts, so bytes that no description covers are left alone.
      if (!type._copySteps.empty() && type._copySteps.back().Offset + type._copySteps.back().Size == step.Offset) {
        type._copySteps.back().Size += step.Size;
      } else {
        type._copySteps.push_back(step);
      }
    }
    // These come last, so a setter runs when the plain fields are already in place.
    type._copySteps.insert(type._copySteps.end(), others.begin(), others.end());
  }

  // Recursive, because Of calls Add and Ambiguity calls Find with the lock held, and descriptions
  // look up further types while Prepare runs.
  std::recursive_mutex _lock;
  std::deque<TypeInfo> _types;
  std::unordered_map<std::type_index, TypeInfo*> _byType;
  std::vector<const TypeInfo*> _sorted;
  std::unordered_map<std::string_view, const TypeInfo*> _byFullName;
  std::unordered_map<std::string_view, std::vector<const TypeInfo*>> _byName;
  size_t _named = 0;  // of _types, in both
  bool _isReady = false;
};

TypeEntry::TypeEntry(const char* fullName, const TypeInfo::Traits& traits, Describe describe) {
  TypeTable::Get().Add(fullName, traits, describe);
}

// A type derives from itself. Entries are compared by address, and the search goes up through the
// bases of bases.
bool TypeInfo::DerivesFrom(const TypeInfo& base) const {
  return this == &base ||
         std::ranges::any_of(_bases, [&](const BaseInfo& own) { return Types::Of(*own.Type).DerivesFrom(base); });
}

void TypeInfo::AddBase(const std::type_info& type, ptrdiff_t offset) { _bases.push_back({&type, offset}); }

FieldInfo& TypeInfo::AddField(const char* name, const FieldKind& kind, ptrdiff_t offset) {
  FieldInfo& added = _fields.emplace_back();
  added.Name = name;
  added.Kind = &kind;
  added._offset = offset;
  return added;
}

MethodInfo& TypeInfo::AddMethod(const char* name, const std::vector<const FieldKind*>& parameters) {
  MethodInfo& added = _methods.emplace_back();
  added.Name = name;
  added.Parameters = parameters;
  return added;
}

void TypeInfo::AddMember(const char* name, int64_t value) { _members.push_back({name, value}); }

std::string_view TypeInfo::Name() const {
  const std::string_view name = _fullName;
  // Separators inside template arguments do not count: "A.List<B.Mug>" is searched only up to the
  // "<" and gives "List<B.Mug>".
  const size_t separator = name.substr(0, name.find('<')).find_last_of(".:");
  return name.substr(separator == name.npos ? 0 : separator + 1);
}

const FieldInfo* TypeInfo::FindField(std::string_view name) const {
  for (const FieldInfo& field : _fields)
    if (field.Name == name) return &field;
  return nullptr;
}

const MethodInfo* TypeInfo::FindMethod(std::string_view name) const {
  for (const MethodInfo& method : _methods)
    if (method.Name == name) return &method;
  return nullptr;
}

// An optional, because 0 and negative numbers can be members as well.
std::optional<int64_t> TypeInfo::FindMember(std::string_view name) const {
  for (const Member& member : _members)
    if (member.Name == name) return member.Value;
  return std::nullopt;
}

// Among members of equal value the first described gives the name. A sum of flags that is no
// member itself gives an empty text.
std::string_view TypeInfo::MemberName(int64_t value) const {
  for (const Member& member : _members)
    if (member.Value == value) return member.Name;
  return {};
}

// Follows the plan of PlanCopy: a step without Kind is raw bytes, one with only a Kind is copied
// by that kind, and one with a Property goes through getter and setter. Both pointers must be the
// start of an object of this type.
void TypeInfo::CopyFields(void* to, const void* from, FieldCopy& copy) const {
  char* const target = static_cast<char*>(to);
  const char* const source = static_cast<const char*>(from);
  for (const CopyStep& step : _copySteps) {
    if (!step.Kind) {
      std::memcpy(target + step.Offset, source + step.Offset, step.Size);
    } else if (!step.Property) {
      step.Kind->Copy(target + step.Offset, source + step.Offset, copy);
    } else {
      // The value read passes through the kind's Copy like that of an ordinary field, and the
      // setter gets the second value, which it may move from.
      const auto read = step.Kind->Make(), written = step.Kind->Make();
      step.Property->_get(source + step.Offset, read.get());
      step.Kind->Copy(written.get(), read.get(), copy);
      step.Property->_set(target + step.Offset, written.get());
    }
  }
}

void TypeInfo::Run(const std::vector<HookInfo>& hooks, void* object, Authoring* authoring) {
  // A hook casts its pointer to the class that described it, so it must get that part of the
  // object: for a base at 16, the address 16 bytes further on.
  for (const HookInfo& hook : hooks) hook.Call(static_cast<char*>(object) + hook._offset, authoring);
}

namespace {
// Goes down through containers until it meets records and calls `hooks` on each, which then
// carries on inside the record. Kinds without hooks are cut off early, which saves walking long
// lists.
void RunInside(void* part, const FieldKind& kind, void (TypeInfo::*hooks)(void*) const) {
  if (!kind.HasHooks()) return;
  if (const auto* record = kind.As<RecordKind>()) return (record->Info().*hooks)(part);
  kind.ForEachPart(part, [&](void* inner, const FieldKind& innerKind) { RunInside(inner, innerKind, hooks); });
}
}  // namespace

// Works from the inside out, so a type's own hook finds the values in its fields finished.
// Properties have no place in the object and are passed over.
void TypeInfo::AfterLoad(void* object) const {
  if (!_hasHooks) return;
  for (const FieldInfo& field : _fields)
    if (!field.IsProperty()) RunInside(static_cast<char*>(object) + field._offset, *field.Kind, &TypeInfo::AfterLoad);
  Run(_afterLoad, object);
}

void TypeInfo::BeforeStore(void* object) const {
  if (!_hasHooks) return;
  // The other way round than AfterLoad: the owner may still change its fields before their own
  // hooks run.
  Run(_beforeStore, object);
  for (const FieldInfo& field : _fields)
    if (!field.IsProperty()) RunInside(static_cast<char*>(object) + field._offset, *field.Kind, &TypeInfo::BeforeStore);
}

// Unlike AfterLoad and BeforeStore, this does not go into the fields.
void TypeInfo::Author(void* object, Authoring& authoring) const { Run(_authoring, object, &authoring); }

const TypeInfo& Types::Of(const Object& object) {
  // A look-up in the table takes longer than copying a small component.
  struct Known {
    const std::type_info* Type = nullptr;
    const TypeInfo* Info = nullptr;
  };
  // One cache for each thread, so a hit needs no lock. Types that fall on the same place push each
  // other out, which costs another look-up but never gives a wrong answer, since the type is
  // compared first.
  thread_local std::array<Known, 512> s_known;
  const std::type_info& type = typeid(object);
  Known& place = s_known[(reinterpret_cast<uintptr_t>(&type) / alignof(std::type_info)) % s_known.size()];
  if (place.Type != &type) place = {&type, &Of(type)};
  return *place.Info;
}

const TypeInfo& Types::Of(const std::type_info& type) {
  // Without Kind, which tells the table that these traits are incomplete and may be replaced
  // later.
  TypeInfo::Traits traits;
  traits.Type = &type;
  return TypeTable::Get().Of(traits);
}

const TypeInfo& Types::detail::Known(const TypeInfo::Traits& traits) { return TypeTable::Get().Of(traits); }

const TypeInfo* Types::Find(std::string_view name) { return TypeTable::Get().Find(name); }
std::string Types::Ambiguity(std::string_view name) { return TypeTable::Get().Ambiguity(name); }

std::vector<bool (*)(const TypeInfo&)>& Types::LookedFor() {
  // Made at the first call, so static objects in other files can add to it whatever the order in
  // which they are built.
  static std::vector<bool (*)(const TypeInfo&)> tests;
  return tests;
}

std::vector<const TypeInfo*> Types::All() { return TypeTable::Get().All(); }

namespace {
// What no data can be read into, somewhere inside a field of this kind.
std::string Unreadable(const FieldKind& kind) {
  // Does not look into the record's fields: a described record has its own entry, and Faults
  // checks them there.
  if (const auto* record = kind.As<RecordKind>()) return record->Info().IsDescribed() ? "" : TypeText(kind.Type);
  if (const auto* list = kind.As<ListKind>()) return Unreadable(list->Element());
  if (const auto* optional = kind.As<OptionalKind>()) return Unreadable(optional->Inner());
  if (const auto* dictionary = kind.As<DictionaryKind>())
    return Unreadable(dictionary->Key()) + Unreadable(dictionary->Entry());
  if (const auto* enumeration = kind.As<EnumerationKind>())
    return enumeration->Info().IsDescribed() ? "" : TypeText(kind.Type);
  return kind.As<OpaqueKind>() ? TypeText(kind.Type) : "";
}
}  // namespace

std::vector<std::string> Types::Faults() {
  std::vector<std::string> faults;
  const TypeInfo* last = nullptr;
  for (const TypeInfo* type : All()) {
    const std::string name(type->FullName());
    // All sorts by full name, so entries that share one are neighbours.
    if (last && last->FullName() == name && type->IsDescribed()) faults.push_back(name + " is described twice");
    last = type;
    std::vector<std::string_view> names;
    for (const FieldInfo& field : type->Fields()) {
      if (const std::string unreadable = Unreadable(*field.Kind); !unreadable.empty())
        faults.push_back(name + "." + field.Name + ": " + unreadable + " has no description");
      // A type's own field has replaced those of its bases, so a repeated name comes from the type
      // itself or from two of its bases.
      if (std::find(names.begin(), names.end(), field.Name) != names.end())
        faults.push_back(name + "." + field.Name + " is described twice");
      names.push_back(field.Name);
      const std::string& condition = field.Notes.ConditionalFieldName;
      // Fields taken over from bases count too.
      if (!condition.empty() && !type->FindField(condition))
        faults.push_back(name + "." + field.Name + " depends on \"" + condition + "\", which is no field");
    }
  }
  return faults;
}
