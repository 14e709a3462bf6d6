/*
 * Keeps named values in memory and moves them to and from a JSON file whose signature is a SHA-256
 * hash over the values, the format version and the texts of the seal. Load recomputes that hash
 * from what it read and takes the values over only after comparing it with the one stated. Both
 * ways of writing, Save and SaveWhenDue, get their content from ToText, which signs afresh.
 * Changes to single values mark _changes, and SaveWhenDue asks it when to write.
 */
#include "game/persistence/saves/signed_save_file.h"

#include <algorithm>

#include "data/crypto.h"
#include "data/files.h"
#include "data/text.h"
#include "game/core/services/format.h"
#include "game/serialization/json/typed_reads.h"
#include "game/serialization/json/vantor_json.h"

namespace {
// FileVersion goes into the text that is written and into the hash; a file that states
// UnsignedVersion can be taken over by Load and is then written again as FileVersion.
constexpr int FileVersion = 2, UnsignedVersion = 1;
}  // namespace

// The base class is built first, so the message is formatted while the arguments still hold their
// contents; only then are they moved into the members.
InvalidSignatureException::InvalidSignatureException(Bytes signature, std::optional<Bytes> expectedSignature,
                                                     std::string signedData)
    : Error(Format("Signature=\"{0}\", Expected=\"{1}\", SignedData=\"{2}\"", ToBase64(signature),
                   ToBase64(expectedSignature.value_or(Bytes())), signedData)),
      Signature(std::move(signature)),
      ExpectedSignature(std::move(expectedSignature)),
      SignedData(std::move(signedData)) {}

SignedSaveFile::SignedSaveFile(std::string filePath, Seal seal)
    : _filePath(std::move(filePath)), _seal(std::move(seal)) {}

// Keys must be texts, as those of a JSON object are. The sorted map gives Sign a fixed order,
// whatever the order of the table.
SignedSaveFile::Data SignedSaveFile::ToData(const ValueMap& table) {
  Data data;
  for (const auto& [key, value] : table) data.emplace(*key.Get<std::string>(), value);
  return data;
}

// Over texts, because a whole number reads back as a double.
Bytes SignedSaveFile::Sign(const Data& data, int version) const {
  // With the version 2 and the one value "Name" = "Ann" the hashed text is Prefix, "2NameAnn",
  // Device, Suffix. Changing the order or the text of any part makes existing files fail in Load.
  std::string input = _seal.Prefix + std::to_string(version);
  input.reserve(data.size() * 48);
  for (const auto& [key, value] : data) {
    input += key;
    const std::optional<std::string> text = ConvertValue<std::string>(value);
    // A value that does not convert to a text, such as a list, enters as its JSON.
    input += text ? *text : VantorJson::JSONEncode(value).value_or("");
  }
  return Hash(Digest::Sha256, AsBytes(input + _seal.Device + _seal.Suffix));
}

// Works on local copies until the signature is decided, so that a file that is refused leaves
// _data and _version as they were.
void SignedSaveFile::Load() {
  std::optional<std::string> text;
  try {
    text = Files::ReadText(_filePath);
  } catch (const IoError& error) {
    throw IoError(Format("Failed to read content from file (\"{0}\"): {1}", _filePath, error.what()));
  }
  if (!text) return;
  const Value decoded = VantorJson::JSONDecode(*text);
  const ValueMap* content = decoded.Get<ValueMap>();
  if (!content) return;

  const ValueMap part = GetValue(*content, "Signed", ValueMap());
  const ValueMap table = GetValue(part, "Data", ValueMap());
  const int version = GetValue(part, "Version", 0);
  Data data = ToData(table);

  const std::string stated = GetValue(*content, "Signature", "");
  // Stays empty when nothing is stated, and an empty optional equals no signature in the
  // comparison below.
  std::optional<Bytes> expected = stated.empty() ? std::nullopt : FromBase64(stated);
  // Uses the version that the file states, not FileVersion, because that number is part of what
  // was hashed.
  Bytes signature = Sign(data, version);
  const bool isVerified = expected == signature;
  const auto isNumber = [](const auto& entry) { return entry.second.template Get<double>() != nullptr; };
  // The first version signed numbers in a way that did not hold.
  const bool isExcused = version == UnsignedVersion && std::any_of(data.begin(), data.end(), isNumber);
  if (!isVerified && !isExcused) {
    _isTrusted = false;
    throw InvalidSignatureException(std::move(signature), std::move(expected), VantorJson::ToJson(table));
  }
  // What is signed anew must be what the file can hold: damaged characters change when they are written.
  _data = isVerified ? std::move(data) : ToData(VantorJson::HashtableFromJson(VantorJson::ToJson(table)));
  _isTrusted = isVerified;
  _version = version;
  // _data is already replaced here, and Save writes it in the current format. Listeners get
  // FileSaved instead of FileLoaded, and if the write throws, the values stay but IsTrusted is
  // false.
  if (!isVerified) return Save();
  FileLoaded(*this);
}

// A copy: changes to it reach the file's values only through SetSignedData.
ValueMap SignedSaveFile::SignedData() const {
  ValueMap table;
  table.Reserve(_data.size());
  for (const auto& [key, value] : _data) table.Set(key, value);
  return table;
}

// Counts as a change even if the new values equal the old ones.
void SignedSaveFile::SetSignedData(const ValueMap& table) {
  _data = ToData(table);
  _changes.Change();
}

// The version stated and the version signed must be the same number, or Load would compute another
// hash. _version plays no part, so the text is in the current format whatever was read before.
std::string SignedSaveFile::ToText() const {
  return VantorJson::ToJson({{"Signed", ValueMap{{"Data", SignedData()}, {"Version", FileVersion}}},
                             {"Signature", ToBase64(Sign(_data, FileVersion))}});
}

void SignedSaveFile::Save() {
  // Cleared before the write, so that an exception leaves it false; it is set again only once the
  // file is written.
  _isTrusted = false;
  try {
    Files::WriteText(_filePath, ToText(), true);
  } catch (const IoError& error) {
    throw IoError(Format("Failed to write content to file (\"{0}\"): {1}", _filePath, error.what()));
  }
  _isTrusted = true;
  _version = FileVersion;
  // Comes after the write, so a failed one does not forget the changes.
  _changes.Forget();
  FileSaved(*this);
}

// No handler runs when a battery is pulled.
Request<> SignedSaveFile::SaveWhenDue(const std::string& copyPath) {
  // Without a due change neither text nor hash is made, which keeps the call cheap enough for each
  // frame.
  if (!_changes.IsDue()) return {};
  const std::string text = std::string(Files::Utf8Mark).append(ToText());
  // Made once, so that the file and its copy get the same bytes and the same signature.
  const Bytes content(text.begin(), text.end());
  const Request<> written = Files::WriteAsync(_filePath, content);
  // Only the write of the file itself is followed and returned; nothing here waits for the copy.
  _changes.Follow(written);
  _version = FileVersion;
  Files::WriteAsync(copyPath, content);
  return written;
}

int32_t SignedSaveFile::Load(std::string_view key, int32_t defaultValue) const { return Read(key, defaultValue); }
float SignedSaveFile::Load(std::string_view key, float defaultValue) const { return Read(key, defaultValue); }
std::string SignedSaveFile::Load(std::string_view key, const std::string& defaultValue) const {
  return Read(key, defaultValue);
}

// The default stands in both for a missing key and for a value that does not convert to T.
template <class T>
T SignedSaveFile::Read(std::string_view key, const T& defaultValue) const {
  const auto found = _data.find(key);
  return found == _data.end() ? defaultValue : ConvertValue<T>(found->second).value_or(defaultValue);
}

// An unknown key is neither a change nor an event.
void SignedSaveFile::Remove(std::string_view key) {
  const auto found = _data.find(key);
  if (found == _data.end()) return;
  _data.erase(found);
  _changes.Change();
  KeyRemoved(*this, std::string(key));
}

void SignedSaveFile::Save(std::string_view key, Value value) {
  // Numbers come back from JSON as doubles, so a float is widened before it is held: 0.1f becomes
  // about 0.100000001.
  if (const float* number = value.Get<float>()) value = double(*number);
  // What is signed must be what the file can hold.
  if (const std::string* text = value.Get<std::string>()) value = RepairUtf8(*text);
  // A new key starts with an empty value here, which the comparison then sees as the old one.
  Value& held = _data[RepairUtf8(key)];
  if (held != value) _changes.Change();
  held = std::move(value);
  // Raised after the value is in place, and also when it equals the old one.
  ValueSet(*this, std::string(key));
}
