#include "object/field_path.h"

#include <charconv>
#include <cmath>

std::optional<FieldPath> FieldPath::Find(const TypeInfo& type, std::string_view path) {
  FieldPath found;
  const TypeInfo* record = &type;
  const FieldKind* kind = nullptr;
  const auto enter = [&](const FieldKind& inner) {
    kind = &inner;
    while (const auto* optional = kind->As<OptionalKind>()) {
      found._steps.push_back({});
      kind = &optional->Inner();
    }
  };
  while (!path.empty()) {
    if (path[0] == '[') {
      const auto* list = kind ? kind->As<ListKind>() : nullptr;
      size_t index = 0;
      const auto [end, error] = std::from_chars(path.data() + 1, path.data() + path.size(), index);
      if (!list || error != std::errc() || end == path.data() + path.size() || *end != ']') return std::nullopt;
      found._steps.push_back({nullptr, index});
      enter(list->Element());
      path.remove_prefix(size_t(end + 1 - path.data()));
      if (!path.empty() && path[0] == '.') path.remove_prefix(1);
      continue;
    }
    const size_t end = std::min(path.find_first_of(".["), path.size());
    const std::string_view name = path.substr(0, end);
    path.remove_prefix(std::min(end + (end < path.size() && path[end] == '.'), path.size()));
    if (const auto* inner = kind ? kind->As<RecordKind>() : nullptr) record = &inner->Info();
    if (const auto* numbers = kind ? kind->As<NumbersKind>() : nullptr) {
      for (size_t part = 0; part < numbers->Parts.size(); ++part)
        if (numbers->Parts[part] == name) found._part = part, found._count = 1;
      if (found._count == 0 || !path.empty()) return std::nullopt;
      break;
    }
    const FieldInfo* field = record ? record->FindField(name) : nullptr;
    if (!field) return std::nullopt;
    found._steps.push_back({field});
    enter(*field->Kind);
    record = nullptr;
  }
  if (!kind) return std::nullopt;
  if (const auto* whole = kind->As<RecordKind>(); whole && whole->Info().ShortForm()) {  // "Sources[0]" is its weight
    found._steps.push_back({whole->Info().ShortForm()});
    enter(*whole->Info().ShortForm()->Kind);
  }
  found._end = kind;
  if (found._count == 0) {
    if (const auto* numbers = kind->As<NumbersKind>()) {
      found._count = numbers->Parts.size();
    } else if (kind->As<NumberKind>() || kind->As<SwitchKind>()) {
      found._count = 1;
    } else {
      return std::nullopt;
    }
  }
  return found;
}

bool FieldPath::Reach(size_t step, void* value, const FieldKind* kind, const std::function<void(void*)>& use) const {
  if (step == _steps.size()) return use(value), true;
  if (const FieldInfo* field = _steps[step].Field) {
    bool isReached = false;
    field->Edit(value, [&](void* inner) { isReached = Reach(step + 1, inner, field->Kind, use); });
    return isReached;
  }
  if (const auto* optional = kind->As<OptionalKind>()) {
    void* inner = optional->Get(value);
    return inner && Reach(step + 1, inner, &optional->Inner(), use);
  }
  const auto* list = kind->As<ListKind>();
  if (_steps[step].Index >= list->Count(value)) return false;
  return Reach(step + 1, list->At(value, _steps[step].Index), &list->Element(), use);
}

bool FieldPath::Read(const void* object, std::span<float> numbers) const {
  return Reach(0, const_cast<void*>(object), nullptr, [&](void* value) {
    if (const auto* several = _end->As<NumbersKind>()) {
      std::copy_n(several->Numbers(value) + _part, _count, numbers.begin());
    } else if (const auto* number = _end->As<NumberKind>()) {
      numbers[0] = float(number->Get(value));
    } else {
      numbers[0] = *static_cast<bool*>(value) ? 1.0f : 0.0f;
    }
  });
}

bool FieldPath::Write(void* object, std::span<const float> numbers) const {
  return Reach(0, object, nullptr, [&](void* value) {
    if (const auto* several = _end->As<NumbersKind>()) {
      std::copy_n(numbers.begin(), _count, several->Numbers(value) + _part);
    } else if (const auto* number = _end->As<NumberKind>()) {
      number->Set(value, number->IsWhole() ? std::round(numbers[0]) : numbers[0]);
    } else {
      *static_cast<bool*>(value) = numbers[0] >= 0.5f;
    }
  });
}
