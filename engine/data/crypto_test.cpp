#include "data/crypto.h"

#include <gtest/gtest.h>

#include <cstdlib>

#include "data/files.h"
#include "loop/session.h"
#include "object/error.h"

namespace {
Bytes FromHex(std::string_view text) {
  Bytes bytes;
  for (size_t i = 0; i < text.size(); i += 2)
    bytes.push_back(uint8_t(std::stoi(std::string(text.substr(i, 2)), nullptr, 16)));
  return bytes;
}
}  // namespace

TEST(Hash, KnownDigestsAndFiles) {
  Session session;
  const struct {
    Digest Kind;
    const char* Text;
  } cases[] = {{Digest::Md5, "900150983cd24fb0d6963f7d28e17f72"},
               {Digest::Sha1, "a9993e364706816aba3e25717850c26c9cd0d89d"},
               {Digest::Sha256, "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad"}};
  const std::string path = Files::Path(Folder::Cache) + "/abc";
  Files::WriteText(path, "abc");
  for (const auto& [kind, text] : cases) {
    EXPECT_EQ(ToHex(Hash(kind, AsBytes("abc"))), text);
    EXPECT_EQ(HashFile(kind, path), text);
  }
  EXPECT_EQ(Hash(Digest::Sha512, {}).size(), 64u);
  EXPECT_EQ(HashFile(Digest::Md5, path + "none"), "");
  EXPECT_EQ(ToHex(AsBytes("\xAB"), true), "AB");
}

TEST(Base64, IsStrict) {
  for (const auto& [plain, text] :
       {std::pair{"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"foob", "Zm9vYg=="}}) {
    EXPECT_EQ(ToBase64(AsBytes(plain)), text);
    EXPECT_EQ(AsText(*FromBase64(text)), plain);
  }
  for (const char* wrong : {"Zg=", "Zg", "Zg==\n", " Zm9v", "Zg==Zg==", "Z===", "Zm9_", "===="})
    EXPECT_FALSE(FromBase64(wrong)) << wrong;
}

TEST(Rc2, MatchesItsStandardAndReturns) {
  const struct {
    const char *Key, *Plain, *Cipher;
    int Bits;
  } cases[] = {{"0000000000000000", "0000000000000000", "ebb773f993278eff", 63},
               {"3000000000000000", "1000000000000001", "30649edf9be7d2c2", 64},
               {"88bca90e90875a", "0000000000000000", "6ccf4308974c267f", 64},
               {"88bca90e90875a7f0f79c384627bafb2", "0000000000000000", "2269552ab0f85ca6", 128}};
  const Bytes zero(8, 0);  // the first block in CBC mode is then the bare cipher's
  for (const auto& [key, plain, cipher, bits] : cases)
    EXPECT_EQ(ToHex(Rc2Encrypt(FromHex(key), bits, zero, FromHex(plain))).substr(0, 16), cipher);
  const Bytes ten = FromHex("61626364656667686970");
  const Bytes secret = Rc2Encrypt(ten, 80, zero, AsBytes("5hello"));
  EXPECT_EQ(AsText(*Rc2Decrypt(ten, 80, zero, secret)), "5hello");
  EXPECT_FALSE(Rc2Decrypt(FromHex("3000000000000000"), 64, zero, secret));
  EXPECT_FALSE(Rc2Decrypt(ten, 80, zero, AsBytes("123")));
}

TEST(Rsa, SignsAndVerifiesWithKeysFromXmlAndStores) {
  const RsaKey key = RsaKey::Generate();
  const Bytes data = FromHex("00ff10");
  const Bytes signature = key.Sign(Digest::Sha256, data);
  const RsaKey open = RsaKey::FromXml(key.PublicXml());
  EXPECT_EQ(open.PublicXml(), key.PublicXml());
  EXPECT_TRUE(open.Verify(Digest::Sha256, data, signature));
  EXPECT_FALSE(open.Verify(Digest::Sha1, data, signature));
  EXPECT_FALSE(open.Verify(Digest::Sha256, FromHex("00ff11"), signature));
  EXPECT_FALSE(open.Verify(Digest::Sha256, data, {}));
  EXPECT_THROW(open.Sign(Digest::Sha256, data), InvalidOperationError);
  EXPECT_THROW(RsaKey::FromXml("<RSAKeyValue><Modulus>!</Modulus></RSAKeyValue>"), FormatError);

  Session session;
  const std::string folder = Files::Path(Folder::Cache);
  Files::WriteText(folder + "/data", "payload");
  const std::string command = "cd " + folder +
                              " && openssl req -x509 -newkey rsa:2048 -nodes -keyout k -out c -subj /CN=x 2>/dev/null"
                              " && openssl pkcs12 -export -inkey k -in c -out store -passout pass:secret"
                              " && openssl dgst -sha1 -sign k -out signature data";
  ASSERT_EQ(std::system(command.c_str()), 0);
  const RsaKey stored = RsaKey::FromPkcs12(*Files::Read(folder + "/store"), "secret");
  EXPECT_EQ(stored.Sign(Digest::Sha1, AsBytes("payload")), Files::Read(folder + "/signature"));
  EXPECT_THROW(RsaKey::FromPkcs12(*Files::Read(folder + "/store"), "wrong"), FormatError);
}

// Saves hold these: a change here loses every prop of every room.
TEST(Guid, AFilesIdentityIsTheSameInEveryBuild) {
  EXPECT_EQ(GuidOfPath("props/mug/mug.template").Digits(), "9d7a43595bf5d3a59e08840e87c37684");
}
