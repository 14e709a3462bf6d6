#pragma once
// The signed file of secure values: one JSON object with a signature that binds them to this device and this build.
//
//   SignedSaveFile file(path, {.Prefix = prefix, .Device = Host::Current().Device->UniqueId(), .Suffix = suffix});
//   file.Load();                                     // throws InvalidSignatureException when somebody changed it
//   file.Save("Coins", 5);                           // in memory
//   file.Save();                                     // all of it to disk, in one step
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "data/save_clock.h"
#include "loop/request.h"
#include "object/error.h"
#include "object/event.h"
#include "object/value.h"

class InvalidSignatureException : public Error {
 public:
  InvalidSignatureException(Bytes signature, std::optional<Bytes> expectedSignature, std::string signedData);

  Bytes Signature;                         // of what the file holds
  std::optional<Bytes> ExpectedSignature;  // that the file states; none when it has none that can be read
  std::string SignedData;                  // its values as JSON
};

class SignedSaveFile {
 public:
  // Texts that the signature covers beside the values.
  struct Seal {
    std::string Prefix, Device, Suffix;
  };
  SignedSaveFile(std::string filePath, Seal seal);

  Event<SignedSaveFile&> FileLoaded, FileSaved;  // once it is verified, and on disk
  Event<SignedSaveFile&, const std::string&> KeyRemoved, ValueSet;

  // Whether what it holds is what a verified file holds or held.
  bool IsTrusted() const { return _isTrusted; }

  const std::string& FilePath() const { return _filePath; }
  int Version() const { return _version; }  // of the format, as it was read or written last
  bool ContainsKey(std::string_view key) const { return _data.contains(key); }
  // A missing file and one that holds no JSON object leave everything as it is. Throws IoError too.
  void Load();
  int32_t Load(std::string_view key, int32_t defaultValue) const;
  float Load(std::string_view key, float defaultValue) const;
  std::string Load(std::string_view key, const std::string& defaultValue) const;
  void Remove(std::string_view key);
  void Save();  // to disk; throws when that fails
  // To be called once a frame: soon after a change writes itself and a copy in the background. Else nothing to wait
  // for.
  Request<> SaveWhenDue(const std::string& copyPath);
  void Save(std::string_view key, Value value);
  std::string ToText() const;  // the file's content

  // All values at once; no key is told.
  ValueMap SignedData() const;
  void SetSignedData(const ValueMap& table);
  void Clear() { SetSignedData({}); }

 private:
  using Data = std::map<std::string, Value, std::less<>>;
  static Data ToData(const ValueMap& table);
  Bytes Sign(const Data& data, int version) const;
  template <class T>
  T Read(std::string_view key, const T& defaultValue) const;

  std::string _filePath;
  Seal _seal;
  Data _data;
  SaveClock _changes;
  int _version = 2;
  bool _isTrusted = false;
};
