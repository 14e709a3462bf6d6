#pragma once
// Digests, Base64, ciphers and signatures.
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "object/bytes.h"
#include "object/guid.h"

enum class Digest { Md5, Sha1, Sha256, Sha512 };

Bytes Hash(Digest kind, ByteView data);
std::string HashFile(Digest kind, const std::string& path);  // lower-case hex; "" if there is no such file
Guid GuidOfPath(std::string_view path);                      // the identity of a file that states none
std::string ToHex(ByteView data, bool upper = false);

// The standard alphabet, padded. Decoding refuses everything else, blanks too.
std::string ToBase64(ByteView data);
std::optional<Bytes> FromBase64(std::string_view text);

// RC2 in CBC mode with PKCS#7 padding, as old preferences have it. `keyBits` is the effective length of the key.
Bytes Rc2Encrypt(ByteView key, int keyBits, ByteView vector, ByteView data);
std::optional<Bytes> Rc2Decrypt(ByteView key, int keyBits, ByteView vector, ByteView data);  // none: not with this key

// Signs and verifies with RSA, PKCS#1 version 1.5.
class RsaKey {
 public:
  static RsaKey FromXml(
      std::string_view text);  // public: <RSAKeyValue> with Modulus and Exponent; other elements may follow
  static RsaKey FromPkcs12(ByteView store, const std::string& password);  // private
  static RsaKey Generate(int bits = 2048);

  bool Verify(Digest kind, ByteView data, ByteView signature) const;
  Bytes Sign(Digest kind, ByteView data) const;
  std::string PublicXml() const;

 private:
  struct Parts;
  explicit RsaKey(std::shared_ptr<const Parts> parts) : _parts(std::move(parts)) {}
  std::shared_ptr<const Parts> _parts;
};
