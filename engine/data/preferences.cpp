#include "data/preferences.h"

#include <cmath>
#include <limits>

#include "data/files.h"
#include "data/json.h"
#include "data/text.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "loop/time.h"
#include "object/log.h"

namespace {
constexpr double SaveDelay = 0.5;  // seconds after the first change

struct {
  ValueMap Values;
  bool IsLoaded = false, IsChanged = false;
  double ChangeTime = 0;
} s_preferences;

std::string FilePath() { return Files::Profile() + "/preferences.json"; }

// What JSON has no word for stands as {"float": "NaN"}.
constexpr const char* FloatWord = "float";
constexpr std::pair<const char*, float> FloatWords[] = {
    {"NaN", std::numeric_limits<float>::quiet_NaN()},
    {"Infinity", std::numeric_limits<float>::infinity()},
    {"-Infinity", -std::numeric_limits<float>::infinity()},
};

Value ToJson(const Value& held) {
  const float* real = held.Get<float>();
  return !real || std::isfinite(*real) ? held : ValueMap{{FloatWord, NumberText(*real)}};
}

Value FromJson(const Value& read) {
  if (const ValueMap* map = read.Get<ValueMap>())
    for (const auto& [word, number] : FloatWords)
      if (*map == ValueMap{{FloatWord, word}}) return number;
  if (const int64_t* whole = read.Get<int64_t>(); whole && *whole == int32_t(*whole)) return int32_t(*whole);
  if (const double* real = read.Get<double>()) return float(*real);
  if (read.Get<std::string>()) return read;
  throw FormatError("Neither a number nor a text");
}

ValueMap Parse(std::string_view text) {
  const Value file = ParseJson(text);
  const ValueMap* members = file.Get<ValueMap>();
  if (!members) throw FormatError("Not an object");
  ValueMap values;
  for (const auto& [key, value] : *members) values.Set(key, FromJson(value));
  return values;
}

ValueMap& Values() {
  if (std::exchange(s_preferences.IsLoaded, true)) return s_preferences.Values;
  const auto text = Files::ReadText(FilePath());
  if (!text) return s_preferences.Values;
  try {
    s_preferences.Values = Parse(*text);
  } catch (const Error& error) {
    const std::string aside = Files::Profile() + "/preferences.damaged.json";
    Log::Error("The preferences are damaged and start anew; the old ones are kept as " + aside + ": " + error.what());
    Files::WriteText(aside, *text);
  }
  return s_preferences.Values;
}

void Change() {
  if (std::exchange(s_preferences.IsChanged, true)) return;
  s_preferences.ChangeTime = Time::RealTime();
}

void SaveWhenDue() {
  if (s_preferences.IsChanged && Time::RealTime() - s_preferences.ChangeTime >= SaveDelay) Preferences::Save();
}

void Forget() {
  Preferences::Save();
  s_preferences = {};
}

struct PreferencesEntry {};
const EngineEntry s_entry(typeid(Phases::EndOfFrame), EngineOrder::FinishedFrame, typeid(PreferencesEntry),
                          &SaveWhenDue);
const EnginePart s_part(20, nullptr, &Forget);
}  // namespace

namespace Preferences {
Value Find(std::string_view key) {
  const Value* value = Values().Find(key);
  return value ? *value : Value();
}

void Replace(std::string_view key, Value value) {
  Value* known = Values().Find(key);
  if (known && *known == value) return;
  Values().Set(key, std::move(value));
  Change();
}

void Delete(std::string_view key) {
  if (Values().Remove(key)) Change();
}

void DeleteAll() {
  if (Values().empty()) return;
  s_preferences.Values = {};
  Change();
}

void Save() {
  if (!std::exchange(s_preferences.IsChanged, false)) return;
  Request<> written = Files::WriteAsync(FilePath(), [] {
    ValueMap members;
    members.Reserve(s_preferences.Values.size());
    for (const auto& [key, value] : s_preferences.Values) members.Set(key, ToJson(value));
    const std::string text = WriteJson(members, 2) + "\n";
    return Bytes(text.begin(), text.end());
  }());
  static Object s_listener;
  written.Completed().Add(&s_listener, [](Request<> done) {
    if (done.State() != RequestState::Failed) return;
    Log::Exception(done.Error());
    Change();
  });
}
}  // namespace Preferences
