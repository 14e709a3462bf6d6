/*
 * Keeps the values by name and brings them to a few types on the way in, since both Add and Set
 * pass them through Kept. Reading can then ask for std::string or float, whichever way the caller
 * wrote the value.
 */
#include "game/ui/flow/flow_parameters.h"

#include "data/text.h"
#include "object/error.h"
#include "object/log.h"

const std::any* FlowParameters::Find(std::string_view key) const {
  const auto found = _values.find(key);
  return found == _values.end() ? nullptr : &found->second;
}

bool FlowParameters::Add(std::string key, std::any value) {
  return _values.emplace(std::move(key), Kept(std::move(value))).second;
}

std::any FlowParameters::Kept(std::any value) {
  // std::any_cast matches exact types only. Unconverted, "Velvetine" would fail Get<std::string>
  // and 0.5 would fail Get<float>.
  if (const auto* literal = std::any_cast<const char*>(&value)) return std::string(*literal);
  if (const auto* number = std::any_cast<double>(&value)) return float(*number);
  return value;
}

void FlowParameters::Add(const FlowParameters& values) {
  for (const auto& [key, value] : values._values) Add(key, value);
}

void FlowParameters::ThrowWrongType(std::string_view key, const std::any& value, const std::type_info& wanted) {
  throw InvalidCastError("The parameter \"" + std::string(key) + "\" is a " + TypeText(value.type()) + ", not a " +
                         TypeText(wanted));
}

std::string TextOf(const std::any& value) {
  if (!value.has_value()) return "null";
  if (const auto* text = std::any_cast<std::string>(&value)) return *text;
  if (const auto* whole = std::any_cast<int32_t>(&value)) return std::to_string(*whole);
  if (const auto* number = std::any_cast<float>(&value)) return NumberText(*number);
  if (const auto* truth = std::any_cast<bool>(&value)) return *truth ? "True" : "False";
  // Other types show their type's name, not their value; an int64_t is one of them.
  return TypeText(value.type());
}
