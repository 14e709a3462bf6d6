#pragma once
// Small settings by name: whole numbers, floats and texts.
//
//   const float volume = Preferences::Get("Music.Volume", 1.0f);
//   Preferences::Set("Music.Volume", 0.5f);
//
// A setting that was written as another kind reads as the given default. Changes are on disk a second later at most,
// and always when the game is paused or ends. The file is readable JSON (5 is a whole number, 5.0 a float), so a
// profile can be written by hand. Its copy steps in when it is damaged or lost: whoever changes a single letter, or
// wants to start anew, deletes that, too.
#include <concepts>
#include <string>
#include <string_view>

#include "loop/request.h"
#include "object/value.h"

namespace Preferences {
template <class T>
concept Kind = std::same_as<T, int32_t> || std::same_as<T, float> || std::same_as<T, std::string>;

Value Find(std::string_view key);  // none if absent
void Replace(std::string_view key, Value value);

template <Kind T>
T Get(std::string_view key, T otherwise) {
  const Value value = Find(key);
  const T* held = value.Get<T>();
  return held ? *held : std::move(otherwise);
}
inline std::string Get(std::string_view key, const char* otherwise) { return Get<std::string>(key, otherwise); }

template <Kind T>
void Set(std::string_view key, T value) {
  Replace(key, Value(std::move(value)));
}
inline void Set(std::string_view key, const char* value) { Set<std::string>(key, value); }

void Delete(std::string_view key);
void DeleteAll();
Request<> Save();  // now; done when all of it is on disk
}  // namespace Preferences
