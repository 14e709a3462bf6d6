/*
 * Keeps texts among the preferences under hashed names and with encrypted values. Name, key and
 * vector all derive from the device's id, so reading takes the same id, and the same prefix and
 * suffix settings, as writing did.
 */
#include "game/persistence/saves/encrypted_player_preferences.h"

#include "data/crypto.h"
#include "data/preferences.h"
#include "device/host.h"

namespace {
constexpr size_t KeyLength = 10, BlockLength = 8;

std::string DeviceId() { return Host::Current().Device->UniqueId(); }

std::string HashedName(std::string_view key) {
  const BuildSettings& settings = Host::Current().Settings;
  const std::string name = settings.Get("preferences_prefix") + DeviceId() + std::string(key) +  //
                           settings.Get("preferences_suffix");
  return ToHex(Hash(Digest::Sha1, AsBytes(name)), true);
}

// Key and Vector are views into Device, which must therefore be declared first and stay where it
// is. The id needs at least 10 bytes; one of 32 gives bytes 0 to 9 as key and 22 to 29 as vector.
struct Cipher {
  std::string Device = DeviceId();
  ByteView Key = AsBytes(Device).first(KeyLength);
  ByteView Vector = AsBytes(Device).last(KeyLength).first(BlockLength);
  static constexpr int KeyBits = KeyLength * 8;
};
}  // namespace

namespace EncryptedPlayerPreferences {
std::optional<std::string> GetValue(std::string_view key) {
  const Value stored = Preferences::Find(HashedName(key));
  if (!stored.Get<std::string>()) return {};
  const Cipher cipher;
  const std::optional<Bytes> encrypted = FromBase64(*stored.Get<std::string>());
  const std::optional<Bytes> record =
      encrypted ? Rc2Decrypt(cipher.Key, Cipher::KeyBits, cipher.Vector, *encrypted) : std::nullopt;
  // A record is the key's length in digits, the value, then the device's id: for "FirstLaunch" the
  // value begins after the 2 bytes of "11".
  const size_t before = std::to_string(key.size()).size(), behind = cipher.Device.size();
  if (!record || record->size() < before + behind) throw FormatError("A hidden preference is damaged");
  return std::string(record->begin() + long(before), record->end() - long(behind));
}

void SetValue(std::string_view key, std::string_view value) {
  const Cipher cipher;
  const std::string record = std::to_string(key.size()).append(value) + cipher.Device;
  Preferences::Set(HashedName(key), ToBase64(Rc2Encrypt(cipher.Key, Cipher::KeyBits, cipher.Vector, AsBytes(record))));
}

void RemoveKey(std::string_view key) { Preferences::Delete(HashedName(key)); }
}  // namespace EncryptedPlayerPreferences
