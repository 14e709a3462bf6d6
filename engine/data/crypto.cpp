#include "data/crypto.h"

#include <openssl/evp.h>

#include <cstdio>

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

std::string HashFile(Digest kind, const std::string& path) {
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
