#include "data/crypto.h"

#include <openssl/core_names.h>
#include <openssl/evp.h>
#include <openssl/param_build.h>
#include <openssl/pkcs12.h>
#include <openssl/provider.h>
#include <openssl/rsa.h>

#include <cstdio>

#include "data/files.h"
#include "data/xml.h"
#include "object/error.h"

namespace {
const EVP_MD* Algorithm(Digest kind) {
  switch (kind) {
    case Digest::Md5: return EVP_md5();
    case Digest::Sha1: return EVP_sha1();
    case Digest::Sha256: return EVP_sha256();
    case Digest::Sha512: return EVP_sha512();
  }
  throw ArgumentError("kind");
}

class Hasher {
 public:
  explicit Hasher(Digest kind) : _context(EVP_MD_CTX_new(), EVP_MD_CTX_free) {
    if (!_context || EVP_DigestInit_ex(_context.get(), Algorithm(kind), nullptr) != 1)
      throw NotSupportedError("This digest is not available");
  }
  void Add(ByteView data) { EVP_DigestUpdate(_context.get(), data.data(), data.size()); }
  Bytes Finish() {
    Bytes digest(EVP_MAX_MD_SIZE);
    unsigned length = 0;
    EVP_DigestFinal_ex(_context.get(), digest.data(), &length);
    digest.resize(length);
    return digest;
  }

 private:
  std::unique_ptr<EVP_MD_CTX, void (*)(EVP_MD_CTX*)> _context;
};

constexpr char Base64Digits[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

int Base64Value(char c) {
  if (c >= 'A' && c <= 'Z') return c - 'A';
  if (c >= 'a' && c <= 'z') return c - 'a' + 26;
  if (c >= '0' && c <= '9') return c - '0' + 52;
  if (c == '+') return 62;
  if (c == '/') return 63;
  return -1;
}
}  // namespace

Bytes Hash(Digest kind, ByteView data) {
  Hasher hasher(kind);
  hasher.Add(data);
  return hasher.Finish();
}

Guid GuidOfPath(std::string_view path) {
  const Bytes digest = Hash(Digest::Sha256, AsBytes(path));
  std::array<uint8_t, 16> bytes;
  std::copy_n(digest.begin(), bytes.size(), bytes.begin());
  return Guid(bytes);
}

std::string HashFile(Digest kind, const std::string& path) {
  Files::Finish(path);
  const std::unique_ptr<FILE, int (*)(FILE*)> file(std::fopen(path.c_str(), "rbe"), std::fclose);
  if (!file) return {};
  Hasher hasher(kind);
  Bytes buffer(256 * 1024);
  while (const size_t count = std::fread(buffer.data(), 1, buffer.size(), file.get()))
    hasher.Add({buffer.data(), count});
  if (std::ferror(file.get())) throw IoError("Reading " + path + " failed");
  return ToHex(hasher.Finish());
}

std::string ToHex(ByteView data, bool upper) {
  const char* digits = upper ? "0123456789ABCDEF" : "0123456789abcdef";
  std::string text;
  text.reserve(data.size() * 2);
  for (uint8_t byte : data) {
    text += digits[byte >> 4];
    text += digits[byte & 15];
  }
  return text;
}

std::string ToBase64(ByteView data) {
  std::string text;
  text.reserve((data.size() + 2) / 3 * 4);
  for (size_t i = 0; i < data.size(); i += 3) {
    const size_t left = data.size() - i;
    const uint32_t group = data[i] << 16 | (left > 1 ? data[i + 1] << 8 : 0) | (left > 2 ? data[i + 2] : 0);
    text += Base64Digits[group >> 18];
    text += Base64Digits[group >> 12 & 63];
    text += left > 1 ? Base64Digits[group >> 6 & 63] : '=';
    text += left > 2 ? Base64Digits[group & 63] : '=';
  }
  return text;
}

std::optional<Bytes> FromBase64(std::string_view text) {
  if (text.size() % 4) return {};
  Bytes data;
  data.reserve(text.size() / 4 * 3);
  for (size_t i = 0; i < text.size(); i += 4) {
    const bool isLast = i + 4 == text.size();
    const int padding = isLast && text[i + 3] == '=' ? (text[i + 2] == '=' ? 2 : 1) : 0;
    uint32_t group = 0;
    for (int k = 0; k < 4; ++k) {
      const int value = k >= 4 - padding ? 0 : Base64Value(text[i + k]);
      if (value < 0) return {};
      group = group << 6 | uint32_t(value);
    }
    data.push_back(uint8_t(group >> 16));
    if (padding < 2) data.push_back(uint8_t(group >> 8));
    if (padding < 1) data.push_back(uint8_t(group));
  }
  return data;
}

namespace {
// RC2 lives among the outdated algorithms, which the rest of the program shall not get by accident.
OSSL_LIB_CTX* OldAlgorithms() {
  static OSSL_LIB_CTX* context = [] {
    OSSL_LIB_CTX* made = OSSL_LIB_CTX_new();
    if (!OSSL_PROVIDER_load(made, "legacy") || !OSSL_PROVIDER_load(made, "default"))
      throw NotSupportedError("RC2 is not available");
    return made;
  }();
  return context;
}

std::optional<Bytes> Rc2(bool encrypt, ByteView key, int keyBits, ByteView vector, ByteView data) {
  constexpr size_t Block = 8;
  if (key.empty() || key.size() > 128) throw ArgumentError("key");
  if (vector.size() != Block) throw ArgumentError("vector");
  const std::unique_ptr<EVP_CIPHER, void (*)(EVP_CIPHER*)> cipher(EVP_CIPHER_fetch(OldAlgorithms(), "RC2-CBC", nullptr),
                                                                  EVP_CIPHER_free);
  const std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
  size_t bits = size_t(keyBits);
  const OSSL_PARAM settings[] = {OSSL_PARAM_construct_size_t(OSSL_CIPHER_PARAM_RC2_KEYBITS, &bits),
                                 OSSL_PARAM_construct_end()};
  // The effective length must be known before the key, or it is ignored.
  if (!cipher || !EVP_CipherInit_ex2(context.get(), cipher.get(), nullptr, nullptr, encrypt, nullptr) ||
      !EVP_CIPHER_CTX_set_key_length(context.get(), int(key.size())) ||
      !EVP_CIPHER_CTX_set_params(context.get(), settings) ||
      !EVP_CipherInit_ex2(context.get(), nullptr, key.data(), vector.data(), encrypt, nullptr))
    throw NotSupportedError("RC2 does not work with this key");
  Bytes result(data.size() + Block);
  int length = 0, last = 0;
  if (!EVP_CipherUpdate(context.get(), result.data(), &length, data.data(), int(data.size())) ||
      !EVP_CipherFinal_ex(context.get(), result.data() + length, &last))
    return {};
  result.resize(size_t(length + last));
  return result;
}
}  // namespace

Bytes Rc2Encrypt(ByteView key, int keyBits, ByteView vector, ByteView data) {
  return Rc2(true, key, keyBits, vector, data).value();
}

std::optional<Bytes> Rc2Decrypt(ByteView key, int keyBits, ByteView vector, ByteView data) {
  return Rc2(false, key, keyBits, vector, data);
}

struct RsaKey::Parts {
  std::unique_ptr<EVP_PKEY, void (*)(EVP_PKEY*)> Key;
};

namespace {
using Number = std::unique_ptr<BIGNUM, void (*)(BIGNUM*)>;
using DigestContext = std::unique_ptr<EVP_MD_CTX, void (*)(EVP_MD_CTX*)>;

Number ReadNumber(pugi::xml_node parent, const char* name) {
  const auto bytes = FromBase64(parent.child_value(name));
  if (!bytes || bytes->empty()) throw FormatError(std::string("An RSA key without ") + name);
  return {BN_bin2bn(bytes->data(), int(bytes->size()), nullptr), BN_free};
}

std::string NumberAsBase64(EVP_PKEY* key, const char* parameter) {
  BIGNUM* number = nullptr;
  EVP_PKEY_get_bn_param(key, parameter, &number);
  const Number owned(number, BN_free);
  Bytes bytes(size_t(BN_num_bytes(number)));
  BN_bn2bin(number, bytes.data());
  return ToBase64(bytes);
}
}  // namespace

RsaKey RsaKey::FromXml(std::string_view text) {
  const pugi::xml_document document = LoadXml(text);
  const pugi::xml_node root = document.child("RSAKeyValue");
  const Number modulus = ReadNumber(root, "Modulus"), exponent = ReadNumber(root, "Exponent");
  const std::unique_ptr<OSSL_PARAM_BLD, void (*)(OSSL_PARAM_BLD*)> builder(OSSL_PARAM_BLD_new(), OSSL_PARAM_BLD_free);
  OSSL_PARAM_BLD_push_BN(builder.get(), OSSL_PKEY_PARAM_RSA_N, modulus.get());
  OSSL_PARAM_BLD_push_BN(builder.get(), OSSL_PKEY_PARAM_RSA_E, exponent.get());
  const std::unique_ptr<OSSL_PARAM, void (*)(OSSL_PARAM*)> numbers(OSSL_PARAM_BLD_to_param(builder.get()),
                                                                   OSSL_PARAM_free);
  const std::unique_ptr<EVP_PKEY_CTX, void (*)(EVP_PKEY_CTX*)> context(
      EVP_PKEY_CTX_new_from_name(nullptr, "RSA", nullptr), EVP_PKEY_CTX_free);
  EVP_PKEY* key = nullptr;
  if (EVP_PKEY_fromdata_init(context.get()) != 1 ||
      EVP_PKEY_fromdata(context.get(), &key, EVP_PKEY_PUBLIC_KEY, numbers.get()) != 1)
    throw FormatError("Not an RSA key");
  return RsaKey(std::make_shared<Parts>(Parts{{key, EVP_PKEY_free}}));
}

RsaKey RsaKey::FromPkcs12(ByteView store, const std::string& password) {
  const uint8_t* data = store.data();
  const std::unique_ptr<PKCS12, void (*)(PKCS12*)> opened(d2i_PKCS12(nullptr, &data, long(store.size())), PKCS12_free);
  EVP_PKEY* key = nullptr;
  X509* certificate = nullptr;
  if (!opened || !PKCS12_parse(opened.get(), password.c_str(), &key, &certificate, nullptr))
    throw FormatError("Not a key store, or another password");
  X509_free(certificate);
  if (!key || !EVP_PKEY_is_a(key, "RSA")) throw FormatError("A key store without an RSA key");
  return RsaKey(std::make_shared<Parts>(Parts{{key, EVP_PKEY_free}}));
}

RsaKey RsaKey::Generate(int bits) {
  return RsaKey(std::make_shared<Parts>(Parts{{EVP_RSA_gen(unsigned(bits)), EVP_PKEY_free}}));
}

bool RsaKey::Verify(Digest kind, ByteView data, ByteView signature) const {
  const DigestContext context(EVP_MD_CTX_new(), EVP_MD_CTX_free);
  return EVP_DigestVerifyInit(context.get(), nullptr, Algorithm(kind), nullptr, _parts->Key.get()) == 1 &&
         EVP_DigestVerify(context.get(), signature.data(), signature.size(), data.data(), data.size()) == 1;
}

Bytes RsaKey::Sign(Digest kind, ByteView data) const {
  const DigestContext context(EVP_MD_CTX_new(), EVP_MD_CTX_free);
  size_t size = size_t(EVP_PKEY_get_size(_parts->Key.get()));
  Bytes signature(size);
  if (EVP_DigestSignInit(context.get(), nullptr, Algorithm(kind), nullptr, _parts->Key.get()) != 1 ||
      EVP_DigestSign(context.get(), signature.data(), &size, data.data(), data.size()) != 1)
    throw InvalidOperationError("Signing needs a private key");
  signature.resize(size);
  return signature;
}

std::string RsaKey::PublicXml() const {
  return "<RSAKeyValue><Modulus>" + NumberAsBase64(_parts->Key.get(), OSSL_PKEY_PARAM_RSA_N) + "</Modulus><Exponent>" +
         NumberAsBase64(_parts->Key.get(), OSSL_PKEY_PARAM_RSA_E) + "</Exponent></RSAKeyValue>";
}
