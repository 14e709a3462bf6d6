/*
 * Keeps a list of all living enumeration objects, which constructors join and destructors leave,
 * and answers look-ups by searching it. Names need not be unique, so the direction of each search
 * decides which object wins.
 */
#include "game/core/values/type_safe_enum.h"

#include "object/error.h"

namespace {
// Made on first use, so that values defined as statics in any file can register before main,
// whatever the order of initialisation.
std::vector<const TypeSafeEnum*>& All() {
  static std::vector<const TypeSafeEnum*> s_all;
  return s_all;
}

[[noreturn]] void FailOnName(std::string_view value) {
  throw InvalidCastError("No value is called \"" + std::string(value) + "\"");
}
}  // namespace

TypeSafeEnum::TypeSafeEnum(std::string value) : _value(std::move(value)) { All().push_back(this); }
TypeSafeEnum::~TypeSafeEnum() { std::erase(All(), this); }

std::vector<const TypeSafeEnum*> TypeSafeEnum::Values() const {
  std::vector<const TypeSafeEnum*> values;
  for (const TypeSafeEnum* one : All()) {
    // Compares exact classes, so values of a derived class are left out.
    if (typeid(*one) != typeid(*this)) continue;
    // A later value of the same name replaces the earlier one and takes its place at the end.
    std::erase_if(values, [&](const TypeSafeEnum* earlier) { return earlier->_value == one->_value; });
    values.push_back(one);
  }
  return values;
}

const TypeSafeEnum& TypeSafeEnum::ImplicitOperator(std::string_view value) {
  for (auto one = All().rbegin(); one != All().rend(); ++one)
    if ((*one)->_value == value) return **one;
  FailOnName(value);
}

const TypeSafeEnum& TypeSafeEnum::Named(const std::type_info& type, std::string_view value) {
  for (const TypeSafeEnum* one : All())
    if (typeid(*one) == type && one->_value == value) return *one;
  FailOnName(value);
}
