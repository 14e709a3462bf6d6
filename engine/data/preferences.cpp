#include "data/preferences.h"

#include <cmath>
#include <filesystem>
#include <limits>
#include <optional>

#include "data/files.h"
#include "data/json.h"
#include "data/save_clock.h"
#include "data/text.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "object/guard.h"
#include "object/maths.h"

namespace {
struct Held {
  ValueMap Values;
  SaveClock Clock;
  Request<> Written;      // the latest
  std::string SumOfFile;  // of what that writes
};
std::optional<Held> s_held;  // once somebody has asked

std::string FilePath() { return Files::Profile() + "/preferences.json"; }
std::string CopyPath() { return Files::Profile() + "/preferences.copy"; }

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

std::string SumOf(const std::string& text) { return std::to_string(NameHash(text).Value); }
std::string SumOf(const std::optional<std::string>& text) { return text ? SumOf(*text) : "none"; }

std::optional<std::string> ReadSafely(const std::string& path) {
  std::optional<std::string> text;
  Guarded({}, [&] { text = Files::ReadText(path); });
  return text;
}

// Written before the file, which a kill may so leave as it was. It begins with a checksum of the rest, and one of what
// the file held until then.
struct KeptCopy {
  std::string Text, SumOfFormer;

  static std::optional<KeptCopy> Read() {
    const std::optional<std::string> file = ReadSafely(CopyPath());
    const size_t end = file ? file->find('\n') : std::string::npos;
    if (end == std::string::npos) return {};
    const std::string sums = file->substr(0, end);
    const size_t blank = std::min(sums.find(' '), sums.size());  // former versions wrote only the first
    KeptCopy copy{file->substr(end + 1), sums.substr(std::min(blank + 1, sums.size()))};
    return SumOf(copy.Text) == sums.substr(0, blank) ? std::optional(std::move(copy)) : std::nullopt;
  }
};

// One that has been written by hand differs from its copy in more than that.
bool IsWhatIsLeftOf(std::string_view whole, std::string_view rest) {
  if (rest.size() != whole.size()) return whole.starts_with(rest);
  size_t different = 0;
  for (size_t i = 0; i < whole.size(); ++i) different += whole[i] != rest[i];
  return different == 1;
}

ValueMap SetAside(const std::string& why, const std::optional<KeptCopy>& copy) {
  const std::string next = copy ? "their copy takes their place" : "start anew";
  std::error_code unknown;
  if (exists(std::filesystem::symlink_status(FilePath(), unknown))) {  // also a link to nowhere
    const std::string aside = Files::Profile() + "/preferences.damaged.json";
    Log::Error("The preferences are damaged, and " + next + "; the old ones are kept as " + aside + ": " + why);
    Guarded({}, [&] { Files::Rename(FilePath(), aside); });
  } else {
    Log::Error("The preferences are lost, and " + next);
  }
  if (!copy) return {};
  Guarded({}, [&] { Files::WriteText(FilePath(), copy->Text); });
  return Parse(copy->Text);
}

ValueMap Load() {
  const std::optional<KeptCopy> copy = KeptCopy::Read();
  try {
    const auto text = Files::ReadText(FilePath());
    if (copy && SumOf(text) == copy->SumOfFormer) return Parse(copy->Text);
    if (copy && !text) return SetAside("not a file", copy);
    if (copy && *text != copy->Text && IsWhatIsLeftOf(copy->Text, *text)) return SetAside("a byte differs", copy);
    return text ? Parse(*text) : ValueMap();
  } catch (const Error& error) {
    return SetAside(error.what(), copy);
  }
}

Held& All() {
  if (!s_held) s_held.emplace().Values = Load();
  return *s_held;
}

void SaveWhenDue() {
  if (s_held && s_held->Clock.IsDue()) Preferences::Save();
}

void Forget() {
  Preferences::Save();
  s_held.reset();
}

struct PreferencesEntry {};
const EngineEntry s_preferencesEntry(typeid(Phases::EndOfFrame), EngineOrder::FinishedFrame, typeid(PreferencesEntry),
                                     &SaveWhenDue);
const EnginePart s_preferencesPart(PartOrder::Preferences, nullptr, &Forget);
}  // namespace

namespace Preferences {
Value Find(std::string_view key) {
  const Value* value = All().Values.Find(key);
  return value ? *value : Value();
}

void Replace(std::string_view key, Value value) {
  Value* known = All().Values.Find(key);
  if (known && *known == value) return;
  s_held->Values.Set(key, std::move(value));
  s_held->Clock.Change();
}

void Delete(std::string_view key) {
  if (All().Values.Remove(key)) s_held->Clock.Change();
}

void DeleteAll() {
  if (All().Values.empty()) return;
  s_held->Values = {};
  s_held->Clock.Change();
}

Request<> Save() {
  if (!s_held) return {};
  if (!s_held->Clock.HasChanged()) return s_held->Written;
  ValueMap members;
  members.Reserve(s_held->Values.size());
  for (const auto& [key, value] : s_held->Values) members.Set(key, ToJson(value));
  const std::string text = WriteJson(members, 2) + "\n";
  const bool isKnown = s_held->Written.IsValid() && s_held->Written.State() != RequestState::Failed;
  const std::string former = isKnown ? s_held->SumOfFile : SumOf(ReadSafely(FilePath()));
  s_held->SumOfFile = SumOf(text);
  const std::string copy = s_held->SumOfFile + ' ' + former + '\n' + text;
  s_held->Written = Requests::WhenAll({Files::WriteAsync(CopyPath(), Bytes(copy.begin(), copy.end())),
                                       Files::WriteAsync(FilePath(), Bytes(text.begin(), text.end()))});
  s_held->Clock.Follow(s_held->Written);
  return s_held->Written;
}
}  // namespace Preferences
