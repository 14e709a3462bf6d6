#pragma once
// A bag of values by name, for what an object keeps about itself. Reads never fail: a missing key, or a value of
// another kind, gives the type's default.
//
//   data.Set("FillLevel", 0.5f);
//   float level = data.Get<float>("FillLevel");       // 0 if it was never set, or set as a whole number
//   data.Remove("FillLevel");                         // "none" is stored by removing
//
// Values end up in saved files, where each kind of number is told from the others. So a bag takes only bool, int32_t,
// float, DateTime, texts and lists of texts; and references to objects, which are never saved.
#include <concepts>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/services/disposable.h"
#include "object/error.h"
#include "object/object.h"
#include "object/value.h"

namespace detail {
template <class T>
constexpr bool IsObjectRef = false;
template <class T>
constexpr bool IsObjectRef<Ref<T>> = true;
}  // namespace detail

template <class T>
concept BagValue =
    std::same_as<T, bool> || std::same_as<T, int32_t> || std::same_as<T, float> || std::same_as<T, DateTime> ||
    std::same_as<T, std::string> || std::same_as<T, std::vector<std::string>> || detail::IsObjectRef<T>;

class IGenericData {
 public:
  virtual ~IGenericData() = default;

  template <BagValue T>
  T Get(std::string_view key) const {
    if constexpr (detail::IsObjectRef<T>) {
      const auto found = _objects.find(key);
      return found == _objects.end() ? T() : found->second.As<std::remove_pointer_t<decltype(T().Get())>>();
    } else if constexpr (std::same_as<T, std::vector<std::string>>) {
      return GetEnumerableOfType<std::string>(key).value_or(T());
    } else {
      const Value* value = FindValue(key);
      const T* held = value ? value->template Get<T>() : nullptr;
      return held ? *held : T();
    }
  }

  template <BagValue T>
  void Set(std::string_view key, T value) {
    if constexpr (detail::IsObjectRef<T>) {
      RemoveValue(key);
      _objects.insert_or_assign(std::string(key), value.template As<Object>());
    } else {
      if (const auto object = _objects.find(key); object != _objects.end()) _objects.erase(object);
      if constexpr (std::same_as<T, std::vector<std::string>>) {
        SetValue(key, ValueList(value.begin(), value.end()));
      } else {
        SetValue(key, Value(std::move(value)));
      }
    }
  }

  // None unless it holds a list. An element of another type is an InvalidCastError.
  template <class T>
  std::optional<std::vector<T>> GetEnumerableOfType(std::string_view key) const {
    const Value* value = FindValue(key);
    const ValueList* list = value ? value->Get<ValueList>() : nullptr;
    if (!list) return std::nullopt;
    std::vector<T> elements;
    for (const Value& element : *list) {
      const T* held = element.Get<T>();
      if (!held) throw InvalidCastError("\"" + std::string(key) + "\" holds elements of another type");
      elements.push_back(*held);
    }
    return elements;
  }

  void Remove(std::string_view key);
  bool HasKey(std::string_view key) const { return FindValue(key) || _objects.contains(key); }

 protected:
  virtual const Value* FindValue(std::string_view key) const = 0;  // null if absent
  virtual void SetValue(std::string_view key, Value value) = 0;
  virtual void RemoveValue(std::string_view key) = 0;

  std::map<std::string, Ref<Object>, std::less<>> _objects;
};

// Takes part in an object's saved state: reads the bag it is given, and writes into it when it is told. It may hold the
// bag for as long as it likes; one that was replaced meanwhile is no longer saved.
class IGenericDataReceiver {
 public:
  virtual ~IGenericDataReceiver() = default;
  virtual std::shared_ptr<IGenericData> Data() const = 0;
  virtual void SetData(std::shared_ptr<IGenericData> data) = 0;
  virtual void DataOutOfScope() = 0;  // write your values into the bag now: it is about to be saved or dropped
};

class GenericData : public IGenericData, public IDisposable {
 public:
  const ValueMap& Data() const { return _data; }
  void SetData(ValueMap data) { _data = std::move(data); }
  void Dispose() override;

 protected:
  const Value* FindValue(std::string_view key) const override { return _data.Find(key); }
  void SetValue(std::string_view key, Value value) override { _data.Set(key, std::move(value)); }
  void RemoveValue(std::string_view key) override { _data.Remove(key); }

 private:
  ValueMap _data;
};
