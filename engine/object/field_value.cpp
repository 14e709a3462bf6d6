#include "object/field_value.h"

#include "object/object.h"
#include "object/type_info.h"

namespace {
using Naming = std::function<Value(const Object&)>;

Value RecordValue(const TypeInfo& type, const void* record, const Naming& name) {
  ValueMap map;
  for (const FieldInfo& field : type.Fields()) {
    if (field.Kind->As<EventKind>() || field.IsOtherForm()) continue;
    field.Look(record, [&](const void* value) { map.Set(field.Name, ToValue(*field.Kind, value, name)); });
  }
  return map;
}

Value MemberValue(const EnumerationKind& kind, const void* value) {
  const TypeInfo& info = kind.Info();
  const int64_t number = kind.Get(value);
  if (const std::string_view member = info.MemberName(number); !member.empty() && !info.HasFlags()) return member;
  if (!info.HasFlags()) return number;
  ValueList set;
  for (const TypeInfo::Member& member : info.Members())
    if (member.Value != 0 && (number & member.Value) == member.Value) set.push_back(member.Name);
  return set;
}
}  // namespace

Value ToValue(const FieldKind& kind, const void* value, const Naming& name) {
  void* const changeable = const_cast<void*>(value);  // the kinds' look-ups change nothing
  switch (kind.Shape) {
    case FieldShape::Switch: return *static_cast<const bool*>(value);
    case FieldShape::Number: {
      const auto* number = kind.As<NumberKind>();
      return number->IsWhole() ? Value(number->GetWhole(value)) : Value(number->Get(value));
    }
    case FieldShape::Text: return kind.As<TextKind>()->Get(value);
    case FieldShape::Enumeration: return MemberValue(*kind.As<EnumerationKind>(), value);
    case FieldShape::Numbers: {
      const auto* numbers = kind.As<NumbersKind>();
      ValueList list;
      for (size_t i = 0; i < numbers->Parts.size(); ++i) list.push_back(double(numbers->Numbers(value)[i]));
      return list;
    }
    case FieldShape::Record: return RecordValue(kind.As<RecordKind>()->Info(), value, name);
    case FieldShape::List: {
      ValueList list;
      kind.ForEachPart(changeable,
                       [&](void* part, const FieldKind& inner) { list.push_back(ToValue(inner, part, name)); });
      return list;
    }
    case FieldShape::Dictionary: {
      const auto* dictionary = kind.As<DictionaryKind>();
      ValueMap map;
      dictionary->ForEach(changeable, [&](const void* key, void* entry) {
        map.Set(ToValue(dictionary->Key(), key, name), ToValue(dictionary->Entry(), entry, name));
      });
      return map;
    }
    case FieldShape::Optional: {
      const auto* optional = kind.As<OptionalKind>();
      const void* inner = optional->Get(changeable);
      return inner ? ToValue(optional->Inner(), inner, name) : Value();
    }
    case FieldShape::Reference: {
      const Object* target = kind.As<ReferenceKind>()->Get(value);
      return target ? name(*target) : Value();
    }
    case FieldShape::AssetReference: {
      const std::optional<std::string> text = kind.As<AssetReferenceKind>()->Get(value);
      return text ? Value(*text) : Value();
    }
    case FieldShape::Owned: {
      const auto* owned = kind.As<OwnedKind>();
      const TypeInfo* type = owned->Held(value);
      if (!type) return {};
      ValueMap map{{"type", type->Name()}};
      const Value fields = RecordValue(*type, owned->Get(changeable), name);
      for (const auto& [key, field] : *fields.Get<ValueMap>()) map.Set(key, field);
      return map;
    }
    case FieldShape::Event:
    case FieldShape::Opaque: break;
  }
  return {};
}

bool FromValue(const FieldKind& kind, void* value, const Value& data) {
  if (data.IsNone()) return true;
  return data.Visit([&]<class T>(const T& held) {
    if constexpr (std::is_same_v<T, bool>) {
      if (!kind.As<SwitchKind>()) return false;
      *static_cast<bool*>(value) = held;
      return true;
    } else if constexpr (std::is_arithmetic_v<T>) {
      const auto* number = kind.As<NumberKind>();
      if (const auto* enumeration = kind.As<EnumerationKind>(); enumeration && std::is_integral_v<T>)
        return enumeration->Set(value, int64_t(held)), true;
      if (!number) return false;
      return std::is_integral_v<T> ? number->SetWhole(value, int64_t(held)) : number->Set(value, double(held));
    } else if constexpr (std::is_same_v<T, std::string>) {
      if (const auto* text = kind.As<TextKind>()) return text->Set(value, held);
      const auto* enumeration = kind.As<EnumerationKind>();
      const auto member = enumeration ? enumeration->Info().FindMember(held) : std::nullopt;
      if (member) enumeration->Set(value, *member);
      return member.has_value();
    } else {
      return false;
    }
  });
}
