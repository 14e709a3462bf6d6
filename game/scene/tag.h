#pragma once
// A name by which objects are found and told apart: "Prop", "DrinkingVessel".
#include <functional>
#include <optional>
#include <string>

class Tag {
 public:
  Tag() = default;                                 // without a name
  explicit Tag(std::optional<std::string> value);  // none is a NullArgumentError

  const std::string& Value() const { return _value; }
  void SetValue(std::string value) { _value = std::move(value); }

  bool operator==(const Tag&) const = default;

 private:
  std::string _value;
};

template <>
struct std::hash<Tag> {
  size_t operator()(const Tag& tag) const { return std::hash<std::string>()(tag.Value()); }
};
