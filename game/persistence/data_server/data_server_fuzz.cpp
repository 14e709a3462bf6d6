/*
 * Defines two fuzz subjects, one for whole server replies and one for a signed copy in the cache.
 * Each reader feeds arbitrary bytes to the real parsing code and aborts when a promise is broken;
 * input that is merely refused is a normal end. The signed subject needs its seed function to run
 * first, since that puts the matching public key into the settings.
 */
#include <cstdlib>

#include "data/crypto.h"
#include "data/fuzz_fixture.h"
#include "data/json.h"
#include "device/host.h"
#include "game/persistence/configurations/dynamic_configuration.h"
#include "game/persistence/data_server/data_server_client.h"
#include "game/persistence/data_server/data_server_protocol.h"
#include "object/log.h"

namespace {
// A server's reply; what it says about each key is taken as if it were signed.
class FuzzedConfiguration : public FilterableConfiguration {
  std::string Key() const override { return "Fuzzed"; }
  void LoadFromJsonFile(const JsonFile&) override {}
};

void ReadServerReply(ByteView data) {
  const auto reply = DataServerReply::Read(AsText(data));
  if (!reply) return;
  Log::Print = Log::Printing::Nothing;
  for (const auto& [key, value] : reply->Values) {
    // Entries such as "query" are maps and carry no content, so they are passed over.
    if (!value.Get<std::string>()) continue;
    // No key pair has signed these texts, so one that passes the check is a failure.
    if (DataServerClient::VerifyData(*value.Get<std::string>())) std::abort();
    const Handle<JsonFile> content = MakeAsset<JsonFile>();
    content->ParseFromString(*value.Get<std::string>());
    const auto configuration = DynamicConfiguration::Create<FuzzedConfiguration>();
    const Handle<JsonFile> old = MakeAsset<JsonFile>();
    old->SetValues({{"Old", true}});
    // The good content is loaded before the fuzzed one, so that there is something to fall back
    // on.
    for (const Handle<JsonFile>& next : {old, content}) configuration->Reload(next);
    // A text that yields no values must not replace what was there: "Old" has to survive it.
    if (content->Values().empty() && !configuration->Configuration()->ContainsKey("Old")) std::abort();
  }
  AssetLife::FreeUnheld();
  // Printing was off for the loop only, as broken input would fill the log.
  Log::Print = Log::Printing::All;
}

// A configuration that an earlier run has kept: whole, or as good as none.
constexpr std::string_view SignedContent = R"({"Enabled":true, "List":[1, "two"], ":hash":"abc"})";

FuzzSeeds SampleSignedCopy() {
  const RsaKey server = RsaKey::Generate(1024);
  // The pair is new each time, so the public half must be set before any copy signed with the
  // private half can be verified.
  Host::Current().Settings.Set("configuration_key", server.PublicXml());
  return {FuzzText(std::string(SignedContent) + '\0' + ToBase64(server.Sign(Digest::Sha256, AsBytes(SignedContent))))};
}

void ReadSignedCopy(ByteView data) {
  DataServerClient::Cache().Write("Fuzzed", std::string(AsText(data)));
  const Handle<JsonFile> copy = DataServerClient::VerifiedCopy("Fuzzed");
  // No copy at all is fine, but one that is returned must match to the letter. The constant is
  // therefore spaced as ToJson writes it, with a blank after a comma and none after a colon.
  if (copy && copy->ToJson() != SignedContent) std::abort();
  AssetLife::FreeUnheld();
}

const FuzzSubject s_serverReply(
    {.Name = "ServerReply", .Read = ReadServerReply, .Seeds = [] {
       // The content of "A" names four kinds of filter, which gives mutations a valid start in
       // each of their formats.
       return FuzzSeeds{FuzzText(
           R"({"IPLocationInfo":{"country_iso_code":"CA"},"query":{"s":["A"]},"A":"{\"B\":1,\"Filters\":{)"
           R"(\"RegionFilter\":{\"Priority\":1,\"Content\":[{\"Countries\":[\"*\"],\"Overrides\":{\"B\":2}}]},)"
           R"(\"OSVersionFilter\":[{\"LessThan\":\"9\",\"AnyOSVersion\":[1]}],\"DateTimeFilter\":[)"
           R"({\"EndTime\":\"01/02/2030 00:00:00\"}],\"SaveManagerFilter\":[{\"AnyKeyValuePairs\":[)"
           R"({\"Key\":\"C\",\"ValueType\":\"Int\",\"ExpectedValue\":1}]}]}}\u0000c2ln"})")};
     }});

const FuzzSubject s_signedCopy({.Name = "SignedCopy", .Read = ReadSignedCopy, .Seeds = SampleSignedCopy});
}  // namespace
