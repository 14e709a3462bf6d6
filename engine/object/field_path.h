#pragma once
// Writing single fields by path, as animation does: "Weight", "Targets[0].Weight", "Tint.a", "Offset".
//
//   if (auto path = FieldPath::Find(Types::Of(*lamp), "Targets[0].Weight")) path->Write(lampObject, {&weight, 1});
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "object/type_info.h"

class FieldPath {
 public:
  // Only paths that end in a number, a switch, a vector, a rotation or a colour, or in one part of these.
  static std::optional<FieldPath> Find(const TypeInfo& type, std::string_view path);

  size_t Count() const { return _count; }  // how many floats it takes

  // `object` is a whole object of the type. False if the path leads beyond the end of a list, or into nothing.
  bool Read(const void* object, std::span<float> numbers) const;
  bool Write(void* object,
             std::span<const float> numbers) const;  // switches are on from 0.5; whole numbers are rounded

 private:
  struct Step {
    const FieldInfo* Field = nullptr;  // else an element of a list, or what an optional holds
    size_t Index = 0;
  };
  bool Reach(size_t step, void* value, const FieldKind* kind, const std::function<void(void*)>& use) const;

  std::vector<Step> _steps;
  const FieldKind* _end = nullptr;
  size_t _part = 0, _count = 0;
};
