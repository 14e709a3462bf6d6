#pragma once
// Digests, Base64, ciphers and signatures.
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "data/bytes.h"

enum class Digest { Md5, Sha1, Sha256, Sha512 };

Bytes Hash(Digest kind, ByteView data);
std::string HashFile(Digest kind, const std::string& path);  // lower-case hex; "" if there is no such file
std::string ToHex(ByteView data, bool upper = false);

// The standard alphabet, padded. Decoding refuses everything else, blanks too.
std::string ToBase64(ByteView data);
std::optional<Bytes> FromBase64(std::string_view text);
