/*
 * Lets field-driven code handle dates, loose JSON values and text-keyed maps. Each TextForm turns
 * a value into one text and back, the ValueMap form by reading through the Value form, and KindFor
 * makes a TextMap a dictionary kind that can be cleared, filled, walked and copied through untyped
 * pointers.
 */
#pragma once
// How authored data and JSON write the members of records that have no form of their own there.
#include "data/json.h"
#include "game/serialization/text_map.h"
#include "object/date_time.h"
#include "object/error.h"
#include "object/field_kinds.h"

template <>
struct TextForm<DateTime> {
  static constexpr const char* Expected = "a date";
  static std::string Write(DateTime value) { return value.Format("yyyy-MM-ddTHH:mm:ssZ"); }
  // A text that is no date leaves the value as it was.
  static bool Read(std::string_view text, DateTime& value) {
    const auto parsed = DateTime::Parse(text);
    if (parsed) value = *parsed;
    return parsed.has_value();
  }
};

template <>
struct TextForm<Value> {
  static constexpr const char* Expected = "JSON in a text";
  static std::string Write(const Value& value) { return WriteJson(value); }
  // The assignment comes after ParseJson has returned, so a text that throws FormatError leaves
  // the value untouched.
  static bool Read(std::string_view text, Value& value) {
    try {
      value = ParseJson(text);
      return true;
    } catch (const FormatError&) {
      return false;
    }
  }
};

template <>
struct TextForm<ValueMap> {
  static constexpr const char* Expected = "a JSON object in a text";
  static std::string Write(const ValueMap& value) { return WriteJson(value); }
  // Parses into a local first: "[1]" is JSON but no object, and is refused before the caller's map
  // changes.
  static bool Read(std::string_view text, ValueMap& value) {
    Value read;
    if (!TextForm<Value>::Read(text, read) || !read.Get<ValueMap>()) return false;
    value = std::move(*read.Get<ValueMap>());
    return true;
  }
};

namespace detail {
template <class T>
class TextMapOf final : public KindBase<TextMap<T>, DictionaryKind> {
 public:
  const FieldKind& Key() const override { return KindOf<std::string>(); }
  const FieldKind& Entry() const override { return KindOf<T>(); }
  void Clear(void* value) const override { this->Typed(value).Clear(); }
  // Null for a key that is already there, so the first of two equal keys keeps its entry.
  void* Add(void* value, const void* key) const override {
    const std::string& text = *static_cast<const std::string*>(key);
    return this->Typed(value).Find(text) ? nullptr : &this->Typed(value).Set(text, T());
  }
  void ForEach(void* value, const DictionaryKind::EntryVisitor& visit) const override {
    for (const auto& [key, entry] : this->Typed(value)) visit(&key, const_cast<T*>(&entry));
  }
  void Copy(void* to, const void* from, FieldCopy&) const override {  // records refer to no objects
    this->Typed(to) = this->Typed(from);
  }
};
}  // namespace detail

template <class T>
struct KindFor<TextMap<T>> {
  using Type = detail::TextMapOf<T>;
};
