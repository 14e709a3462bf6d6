#pragma once
// What a screen is opened with: any values by name. What stands first wins.
//
//   FlowManager::Instance().TriggerAction("GO_TO_DRESS_UP", {{"DOLL", "Velvetine"}, {"AT", 0.5}});
//   const std::string doll = parameters.Get<std::string>("DOLL");     // "" when it is absent
//   const float place = parameters.Get<float>("AT", 1);
#include <any>
#include <initializer_list>
#include <map>
#include <string>
#include <string_view>
#include <utility>

class FlowParameters {
 public:
  FlowParameters() = default;
  FlowParameters(std::initializer_list<std::pair<const std::string, std::any>> values) {
    for (const auto& [key, value] : values) Add(key, value);
  }

  // An absent value gives the default, one of another type is an InvalidCastError.
  template <class T>
  T Get(std::string_view key, T defaultValue = T()) const {
    const std::any* value = Find(key);
    if (!value) return defaultValue;
    if (const T* held = std::any_cast<T>(value)) return *held;
    if constexpr (std::is_same_v<T, float>)
      if (const auto* whole = std::any_cast<int32_t>(value)) return float(*whole);
    ThrowWrongType(key, *value, typeid(T));
  }
  const std::any* Find(std::string_view key) const;  // null if absent
  template <class T>
  const T* Find(std::string_view key) const {  // null also for another type
    const std::any* value = Find(key);
    return value ? std::any_cast<T>(value) : nullptr;
  }

  bool Add(std::string key, std::any value);  // false: it has one
  void Add(const FlowParameters& values);
  void Set(std::string key, std::any value) { _values.insert_or_assign(std::move(key), Kept(std::move(value))); }

  auto begin() const { return _values.begin(); }
  auto end() const { return _values.end(); }

 private:
  static std::any Kept(std::any value);  // "Velvetine" as a std::string, 0.5 as a float
  [[noreturn]] static void ThrowWrongType(std::string_view key, const std::any& value, const std::type_info& wanted);
  std::map<std::string, std::any, std::less<>> _values;
};

std::string TextOf(const std::any& value);  // for messages
