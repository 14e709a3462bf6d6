/*
 * Holds what kinds do at run time without knowing the C++ type: wording what they expect for
 * messages, walking the parts inside a value, and reaching a described field through Edit and
 * Look. Kinds of described types get their TypeInfo from Types::Of. Records walk their fields with
 * Look, which hands over plain fields and properties alike.
 */
#include "object/field_kind.h"

#include <charconv>

#include "object/field_kinds.h"
#include "object/type_info.h"

std::string TextForm<NameHash>::Write(const NameHash& value) { return "#" + std::to_string(value.Value); }

// Takes "#-12", as Write gives it, back as the number -12. In "#-12a" the parsing stops before the
// end, so the whole text is taken as a name.
bool TextForm<NameHash>::Read(std::string_view text, NameHash& value) {
  int32_t number = 0;
  const char* const end = text.data() + text.size();
  const bool isNumber = text.starts_with('#') && std::from_chars(text.data() + 1, end, number).ptr == end;
  value = isNumber ? NameHash(number) : NameHash(text);
  return true;
}

// The header declares the same list extern. A type declared there but not instantiated here would
// leave its users nothing to link to.
template const FieldKind& KindOf<bool>();
template const FieldKind& KindOf<int>();
template const FieldKind& KindOf<float>();
template const FieldKind& KindOf<std::string>();
template const FieldKind& KindOf<std::vector<std::string>>();
template const FieldKind& KindOf<Vec2>();
template const FieldKind& KindOf<Vec3>();
template const FieldKind& KindOf<Color>();

std::shared_ptr<void> ObjectKind::Make() const {
  if (!Info().IsConcrete()) return nullptr;
  Object* const made = Info().Make<Object>().release();
  // The pointer handed out is the start of the whole object, which may differ from its Object
  // part, so the deleter keeps the Object pointer to delete through.
  return {dynamic_cast<void*>(made), [made](void*) { delete made; }};
}

std::shared_ptr<void> FieldKind::Own(void* made, void (*destroy)(void*)) { return {made, destroy}; }

namespace {
std::string WithArticle(std::string_view name) {
  const bool isVowel = !name.empty() && std::string_view("AEIOU").find(name[0]) != std::string_view::npos;
  return (isVowel ? "an " : "a ") + std::string(name);
}
}  // namespace

const TypeInfo& EnumerationKind::Info() const { return Types::Of(Type); }

std::string EnumerationKind::Expected() const {
  std::string text = Info().HasFlags() ? "a list of" : "one of";
  const char* separator = " ";
  for (const TypeInfo::Member& member : Info().Members()) {
    text += separator + member.Name;
    separator = ", ";
  }
  return text;
}

std::string NumbersKind::Expected() const {
  if (Means == Meaning::Color) return "a colour: 3 or 4 numbers or \"#RRGGBBAA\"";
  // A rotation has four Parts, yet data gives three angles, so the count below would mislead.
  if (Means == Meaning::Rotation) return "a rotation: 3 angles in degrees";
  return std::to_string(Parts.size()) + " numbers";
}

const TypeInfo& RecordKind::Info() const {
  // Looked up at first use and kept. Threads arriving together may both look it up; the atomic
  // keeps that from being a data race.
  const TypeInfo* info = _info;
  if (!info) _info = info = &Types::Of(Type);
  return *info;
}
void RecordKind::Copy(void* to, const void* from, FieldCopy& copy) const { Info().CopyFields(to, from, copy); }
std::string RecordKind::Expected() const { return "the fields of " + WithArticle(Info().Name()); }
bool RecordKind::HasHooks() const { return Info().HasHooks(); }
// A property's part is a temporary that Look drops after the visit, so writes to it don't reach
// the object.
void RecordKind::ForEachPart(void* value, const Visitor& visit) const {
  for (const FieldInfo& field : Info().Fields())
    field.Look(value, [&](const void* part) { visit(const_cast<void*>(part), *field.Kind); });
}

void ListKind::ForEachPart(void* value, const Visitor& visit) const {
  for (size_t i = 0; i < Count(value); ++i) visit(At(value, i), Element());
}

void DictionaryKind::ForEachPart(void* value, const Visitor& visit) const {
  ForEach(value, [&](const void*, void* entry) { visit(entry, Entry()); });
}

void OptionalKind::ForEachPart(void* value, const Visitor& visit) const {
  if (void* inner = Get(value)) visit(inner, Inner());
}

std::string ReferenceKind::Expected() const { return WithArticle(Target().Name()); }
std::string AssetReferenceKind::Expected() const { return WithArticle(Target().Name()); }
std::string OwnedKind::Expected() const { return "{ \"type\": ... } with " + WithArticle(Target().Name()); }

void OwnedKind::ForEachPart(void* value, const Visitor& visit) const {
  const TypeInfo* type = Held(value);
  if (type && type->Kind()) visit(Get(value), *type->Kind());
}

// A plain field is used in place. For a property the getter fills a temporary, `use` works on
// that, and the setter stores it even if nothing changed.
void FieldInfo::Edit(void* object, const std::function<void(void* value)>& use) const {
  char* owner = static_cast<char*>(object) + _offset;
  if (!IsProperty()) return use(owner);
  const std::shared_ptr<void> value = Kind->Make();
  _get(owner, value.get());
  use(value.get());
  _set(owner, value.get());
}

void FieldInfo::Look(const void* object, const std::function<void(const void* value)>& use) const {
  const char* owner = static_cast<const char*>(object) + _offset;
  if (!IsProperty()) return use(owner);
  const std::shared_ptr<void> value = Kind->Make();
  _get(owner, value.get());
  use(value.get());
}
