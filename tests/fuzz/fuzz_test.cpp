// Whatever reads bytes from outside gets damaged ones: it answers with an error or with nothing, and takes no more
// memory than they could need. FUZZ_SECONDS=60 looks longer, from another start each time.
#include <gtest/gtest.h>

#include <chrono>
#include <cstdlib>
#include <fstream>
#include <random>

#include "assets/container.h"
#include "audio/audio_fixture.h"
#include "data/crypto.h"
#include "data/files.h"
#include "data/json.h"
#include "data/message_pack.h"
#include "data/picture.h"
#include "data/preferences.h"
#include "data/tar.h"
#include "data/xml.h"
#include "device/host.h"
#include "game/characters/character_proxy_data.h"
#include "game/characters/customization_set.h"
#include "game/grownups/device/rate_this_app_manager.h"
#include "game/grownups/gate/age_gate_configuration.h"
#include "game/grownups/legal/legal_popup_configuration.h"
#include "game/grownups/pages/native_web_view_manager.h"
#include "game/grownups/settings/settings_configuration.h"
#include "game/items/inventory/item_collection.h"
#include "game/persistence/configurations/dynamic_configuration.h"
#include "game/persistence/data_server/data_server_client.h"
#include "game/persistence/data_server/data_server_protocol.h"
#include "game/persistence/records/record_store.h"
#include "game/persistence/saves/signed_save_file.h"
#include "game/platform/clock/ntp_datagram.h"
#include "game/serialization/json/json_file.h"
#include "game/serialization/json/json_serializer.h"
#include "game/serialization/json/vantor_json.h"
#include "game/serialization/records.h"
#include "game/serialization/typeless.h"
#include "game/telemetry/install_referrer.h"
#include "loop/session.h"
#include "net/url.h"
#include "object/error.h"
#include "object/log.h"
#include "text/text_mesh.h"
#include "video/film_fixture.h"
#include "video/film_reader.h"

extern "C" {
#include <libavutil/crc.h>
}

#ifdef __SANITIZE_ADDRESS__  // the compiler brings the function, but not its header
extern "C" int __sanitizer_install_malloc_and_free_hooks(void (*allocated)(const volatile void*, size_t),
                                                         void (*freed)(const volatile void*));
#endif

namespace {
size_t s_largest = 0;  // allocation since it was last reset

void WatchMemory() {
#ifdef __SANITIZE_ADDRESS__
  static const int s_installed = __sanitizer_install_malloc_and_free_hooks(
      [](const volatile void*, size_t size) { s_largest = std::max(s_largest, size); }, [](const volatile void*) {});
  (void)s_installed;
#endif
}

using Several = std::vector<Bytes>;

struct Subject {
  const char* Name;
  void (*Read)(ByteView);
  Several (*Seeds)();
  size_t FreeMemory = 64 * 1024;  // what may be taken for the smallest input
};

Bytes FromText(std::string_view text) { return Bytes(text.begin(), text.end()); }

Bytes SamplePack() {
  PackWriter out;
  out.Untyped(
      ValueMap{{"a", ValueList{1, 2.5, "text", Bytes{1, 2}}}, {"b", DateTime{1}}, {"c", ValueMap{{1, Value()}}}});
  return out.Take();
}

Bytes SampleTar() {
  TarWriter out;
  out.Add("folder/file", Bytes(600, 1));
  out.Add("other", {});
  return out.Finish();
}

void ReadPreferences(ByteView data) {
  const Session session;
  Log::Print = Log::Printing::Nothing;
  Files::Write(Files::Profile() + "/preferences.json", data);
  Preferences::Get("a", 1);
  Log::Print = Log::Printing::All;
}

// The first version's files count without a signature, so that damage gets further.
void ReadSaveFile(ByteView data) {
  const std::string path = Files::Path(Folder::Cache) + "/damaged.ssf";
  Files::Write(path, data);
  SignedSaveFile file(path, {});
  file.Save("kept", 1);
  try {
    file.Load();
    file.Load("a", 0);
    SignedSaveFile again(path, {});
    if (file.IsTrusted()) again.Load();  // what it wrote anew verifies
  } catch (const InvalidSignatureException&) {
    if (file.Load("kept", 0) != 1) std::abort();
  }
}

// Every kind of record behind its type's name.
Several SampleRecords() {
  Several samples;
  const std::string folder = "tests/fixtures/records/";
  for (const std::string& file : Files::List(folder)) {
    const TypeInfo* type = file.ends_with(".bytes") ? Types::Find(file.substr(0, file.size() - 6)) : nullptr;
    if (!type) continue;
    ByteStream stream;
    MessagePackSerializer().WriteObject(stream, TypeNames::Long(*type));
    stream.Write(*Files::Read(folder + file));
    samples.push_back(stream.Take());
  }
  return samples;
}

void ReadRecords(ByteView data) {
  ByteStream stream(Bytes(data.begin(), data.end()));
  while (!stream.AtEnd()) ReadTypeless<ObjectProxyData>(MessagePackSerializer(), stream);
}

void ReadOutfit(ByteView data) {
  ByteStream stream(Bytes(data.begin(), data.end()));
  CustomizationSet outfit;
  MessagePackSerializer().Read(stream, Types::Of<CustomizationSet>(), &outfit);
  outfit.CustomizationGuids();
}

// A tray with a cup on it that holds a spoon.
Several SampleThings() {
  const auto make = [](const char* name, std::shared_ptr<ObjectProxyData> child) {
    const auto thing = std::make_shared<ProxyGenericData>();
    thing->Name = name;
    thing->ID = SerializableGuid(Guid::FromPath(name));
    thing->AssetReference = AssetRef<>(Guid::FromPath("content"));
    if (child) {
      thing->Children->push_back({child->ID, thing->AssetReference});
      thing->ChildrenData.push_back(child);
    }
    return thing;
  };
  return {ObjectProxyData::Serialize(*make("Tray", make("Cup", make("Spoon", nullptr))))};
}

void ReadThings(ByteView data) {
  Log::Print = Log::Printing::Nothing;
  const auto thing = ObjectProxyData::Deserialize(data);
  if (!thing) return;
  ObjectProxyData::RemoveInvalidChildren(*thing);
  ObjectProxyData::Deserialize(ObjectProxyData::Serialize(*thing));
}

void ReadCollection(ByteView data) {
  ByteStream stream(Bytes(data.begin(), data.end())), written;
  ItemCollection::Read(stream)->Write(written);
}

// What an earlier run left to be finished, for three files of a room.
Several SampleRoomJournal() {
  PackWriter out;
  out.Map(3);
  out.Text("ObjectProxyData/a.bytes"), out.Binary(Bytes(70, 1));
  out.Text("ProxyDescriptorList/b.bytes"), out.Binary(Bytes(9, 2));
  out.Text("ObjectProxyData/c.bytes"), out.Nil();
  return {out.Take()};
}

void ReadRoomJournal(ByteView data) {
  const Session session;
  Log::Print = Log::Printing::Nothing;
  Files::Write(Files::Path(Folder::Persistent) + "/Unfinished.bytes", data);
  for (const std::string& name : RecordStore::List("")) RecordStore::Read(name);
  RecordStore::Finish();
  Log::Print = Log::Printing::All;
}

Several SampleConfigurations() {
  return {FromText(R"({"$id":"1","Combinations":[{"Input":["Egg",null],"Output":{"$values":["a"]}},{"$ref":"2"}]})"),
          FromText(R"({"Parameters":{"Mug":{"TrayOrder":3,,"$type":"x"}},"a\u00e9":[NaN,-1.5e3,true]} 2)")};
}

void ReadConfiguration(ByteView data) {
  try {
    JsonSerializer().FromBytes<ConfigurationSurrogate>(data);
  } catch (const Error&) {
  }
  JsonSerializer().FromBytes<ItemDefinitionsConfigurationData>(data);
}

void ReadJsonFile(ByteView data) {
  MakeAsset<JsonFile>()->ParseFromString(AsText(data));
  AssetLife::FreeUnheld();
}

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
    if (!value.Get<std::string>()) continue;
    if (DataServerClient::VerifyData(*value.Get<std::string>())) std::abort();
    const Handle<JsonFile> content = MakeAsset<JsonFile>();
    content->ParseFromString(*value.Get<std::string>());
    const auto configuration = DynamicConfiguration::Create<FuzzedConfiguration>();
    const Handle<JsonFile> old = MakeAsset<JsonFile>();
    old->SetValues({{"Old", true}});
    for (const Handle<JsonFile>& next : {old, content}) configuration->Reload(next);
    if (content->Values().empty() && !configuration->Configuration()->ContainsKey("Old")) std::abort();
  }
  AssetLife::FreeUnheld();
  Log::Print = Log::Printing::All;
}

// All that grown-ups read, and what a server may change about it.
void ReadGrownUps(ByteView data) {
  Log::Print = Log::Printing::Nothing;
  const Handle<JsonFile> file = MakeAsset<JsonFile>();
  file->ParseFromString(AsText(data));
  const auto load = [&]<class T>(Handle<T> configuration) {
    configuration->Reload(file);
    return configuration;
  };
  load(DynamicConfiguration::Create<AgeGateConfiguration>())->GetLocationOverride("Settings");
  load(DynamicConfiguration::Create<SettingsConfiguration>())->GetUrl(SettingsUrlType::PrivacyPolicy);
  load(DynamicConfiguration::Create<HelpConfiguration>())->HelpAndFaqUrl();
  load(DynamicConfiguration::Create<CreditsConfiguration>());
  load(DynamicConfiguration::Create<PrivacyPolicyConfiguration>())->Text();
  load(DynamicConfiguration::Create<LegalPopupConfiguration>())->UpdateNoticeDate();
  load(DynamicConfiguration::Create<RateThisAppConfiguration>())->ProductPage();
  load(DynamicConfiguration::Create<NativeWebViewConfiguration>())->Allows("https://example.org");
  AssetLife::FreeUnheld();
  Log::Print = Log::Printing::All;
}

Several SampleGrownUps() {
  return {
      FromText(
          R"({"DefaultAgeGateChallengeType":"Shape","AgeGateOverrides":{"Settings":"Shape"},"ExitGateImages":["A"],)"
          R"("DisabledSections":["CREDITS"],"ESRB":"{\"Show\":true,\"Url\":\"u\"}","VantorUrl":{"DEFAULT":"u"}})"),
      FromText(R"({"HowToPlay":[{"Question":"a","Answer":"b","Platforms":["ANDROID"]}],"en":{"Content":["a",1]},)"
               R"("Credits":[{"Name":"a","Entries":["b"],"Children":[{"Name":"c"}]}]})"),
      FromText(R"({"Update":{"NoticeDate":"2026-05-01"},"Links":[{"Text":"a","LinkTag":"Eula","URL":{"DEFAULT":"u"}}],)"
               R"("Url":{"DEFAULT":"https://a.b?c"},"MinLoopsLifetime":6,"Whitelist":["a.b"],"Blacklist":[]})")};
}

// A configuration that an earlier run has kept: whole, or as good as none.
constexpr std::string_view SignedContent = R"({"Enabled":true, "List":[1, "two"], ":hash":"abc"})";

Several SampleSignedCopy() {
  const RsaKey server = RsaKey::Generate(1024);
  Host::Current().Settings.Set("configuration_key", server.PublicXml());
  return {FromText(std::string(SignedContent) + '\0' + ToBase64(server.Sign(Digest::Sha256, AsBytes(SignedContent))))};
}

void ReadSignedCopy(ByteView data) {
  DataServerClient::Cache().Write("Fuzzed", std::string(AsText(data)));
  const Handle<JsonFile> copy = DataServerClient::VerifiedCopy("Fuzzed");
  if (copy && copy->ToJson() != SignedContent) std::abort();
  AssetLife::FreeUnheld();
}

// Pages with a wrong sum are passed over; with a right one the damage reaches the decoder.
Bytes WithRightPageSums(ByteView data) {
  constexpr size_t SumPlace = 22, HeadSize = 27;
  Bytes file(data.begin(), data.end());
  for (size_t page = 0; (page = AsText(file).find("OggS", page)) != std::string_view::npos; ++page) {
    if (page + HeadSize > file.size()) break;
    const size_t parts = file[page + HeadSize - 1];
    size_t end = page + HeadSize + parts;
    for (size_t i = 0; i < parts && end <= file.size(); ++i) end += file[page + HeadSize + i];
    if (end > file.size()) break;
    std::fill_n(&file[page + SumPlace], 4, 0);
    const uint32_t sum = av_crc(av_crc_get_table(AV_CRC_32_IEEE), 0, &file[page], end - page);
    for (size_t i = 0; i < 4; ++i) file[page + SumPlace + i] = uint8_t(sum >> (24 - 8 * i));
  }
  return file;
}

void ReadSound(SoundReader&& reader) {
  std::vector<float> samples(size_t(1000 * reader.Info().Channels));
  for (const int64_t first : {int64_t(0), int64_t(3000), reader.Info().Samples - 1, int64_t(500)}) {
    reader.Read(first, samples);
    if (!std::all_of(samples.begin(), samples.end(), [](float sample) { return std::isfinite(sample); })) std::abort();
  }
}

void ReadClip(ByteView data) {
  Log::Print = Log::Printing::Nothing;
  ReadSound(SoundReader(MediaFile::Of(WithRightPageSums(data))));
}

void ReadFilm(ByteView data) {
  Log::Print = Log::Printing::Nothing;
  const std::shared_ptr<const MediaFile> file = MediaFile::Of(Bytes(data.begin(), data.end()));
  FilmReader reader(file);
  reader.At(0.1);
  for (int i = 0; i < 4; ++i) reader.Next();
  if (!reader.Info().Tracks.empty()) ReadSound(SoundReader(file, 0));
}

// The first bytes choose the style and the box.
void LayOutText(ByteView data) {
  if (data.size() < 4) return;
  const auto has = [&](int bit) { return bool(data[0] >> bit & 1); };
  const TextStyle style{.Size = float(data[1] % 40),
                        .Bold = has(0),
                        .Rich = !has(1),
                        .Wrap = !has(2),
                        .Truncate = has(3),
                        .Align = Alignment(data[1] % 9),
                        .AlignByGeometry = has(4),
                        .BestFit = has(5)};
  const std::string_view text = AsText(data.subspan(4));
  const Vec2 box(has(6) ? Unlimited : float(data[2]) - 10, has(7) ? Unlimited : float(data[3]) - 10);
  TextLayout layout;
  layout.Build(text, style, box);
  for (const TextGlyph& glyph : layout.Glyphs())
    ASSERT_TRUE(size_t(glyph.Letter) < text.size() && std::isfinite(glyph.Origin.x + glyph.Origin.y));
  for (const TextLine& line : layout.Lines()) ASSERT_LE(size_t(line.First), text.size());
  layout.LinkAt(layout.CaretAt(layout.LetterAt({data[2], -data[3]})));
  std::vector<StreamVertex> corners;
  AddLetters(layout, {}, 1, {}, corners);
}

Several SampleTexts() {
  return {FromText("\x01\x14\x50\x50The <b>owl <i>fi</b></i>\t<color=#7A4B2A><link=\"a\">sleeps</link></color>.\r\n"),
          FromText("\x38\x15\x30\x90猫头鹰。<b>उल्लू</b> है। นกฮูกกำลัง אבג (12) <i>مرحبا</i>\u200F e\u0301\U0001F989")};
}

ContainerIndex SampleIndex() {
  const AssetIdentity mug{Guid::FromPath("mug"), "Vantor.Engine.Template"}, song{Guid::FromPath("song"), "Song"};
  return {"toys.bundle",
          "stamp",
          {{.Path = "mug", .Identity = mug, .Held = {song}, .Size = 300}, {"song", song, {}, true}}};
}

std::string WriteContainer(ContainerIndex index) {
  const std::string path = Files::Path(Folder::Cache) + "/damaged.bundle";
  const Bytes content = ContainerWriter::Deflate(Bytes(300, 7));
  ContainerWriter::Write(path, index, std::vector<ByteView>(index.Assets.size(), content));
  return path;
}

void ReadAllOf(const std::string& path) {
  const auto container = AssetContainer::Open(path);
  for (const PackedAsset& asset : container->Index().Assets) container->Read(asset);
}

void ReadContainer(ByteView data) {
  const std::string path = Files::Path(Folder::Cache) + "/damaged.bundle";
  std::ofstream(path, std::ios::binary) << AsText(data);
  ReadAllOf(path);
}

constexpr size_t LargestPictureSize = size_t(LargestPicture) * LargestPicture * 4 + (1 << 20);

const Subject s_subjects[] = {
    {"MessagePack", [](ByteView data) { PackReader(data).Untyped(); }, [] { return Several{SamplePack()}; }},
    {"MessagePackSkip", [](ByteView data) { PackReader(data).Skip(); }, [] { return Several{SamplePack()}; }},
    {"Json", [](ByteView data) { WriteJson(ParseJson(AsText(data))); },
     [] { return Several{FromText(R"({"a":[1,2.5e3,"\u00e9\ud83d\ude00",{"b":null}],"c":true})")}; }},
    {"Xml", [](ByteView data) { InnerText(LoadXml(AsText(data))); },
     [] { return Several{FromText("<?xml version=\"1.0\"?><a b=\"c\">&amp;<!-- x --><![CDATA[y]]><d/></a>")}; }},
    {"Tar", [](ByteView data) { ReadTar(data); }, [] { return Several{SampleTar()}; }},
    {"Container", ReadContainer, [] { return Several{*Files::Read(WriteContainer(SampleIndex()))}; }},
    // With a check sum that agrees, so that its lies get further.
    {"ContainerIndex", [](ByteView data) { ReadAllOf(WriteContainer(ContainerIndex::Unpack(data))); },
     [] { return Several{SampleIndex().Pack()}; }, size_t(1) << 20},
    {"Picture", [](ByteView data) { DecodePicture(data); },
     [] {
       const Picture picture{9, 7, 4, Bytes(9 * 7 * 4, 77)};
       return Several{EncodePicture(picture, PictureFormat::Png), EncodePicture(picture, PictureFormat::Jpeg)};
     },
     LargestPictureSize},
    {"Clip", ReadClip,
     [] {
       return Several{AudioFixture::Encode(6000), AudioFixture::Encode(5000, 2, 44100)};
     },
     size_t(16) << 20},
    {"Text", LayOutText, SampleTexts, size_t(8) << 20},  // the glyph page
    {"Film", ReadFilm,
     [] {
       return Several{FilmFixture::Encode(6, {"eng"}), FilmFixture::Encode(6, {}, {.IsBusy = true})};
     },
     LargestPictureSize},
    {"Url",
     [](ByteView data) {
       if (const auto url = Url::Parse(AsText(data))) url->Resolve(Url::Unescape(AsText(data)));
     },
     [] { return Several{FromText("https://user@example.org:80/a/%2e%2e/b?c=d#e")}; }},
    {"ServerReply", ReadServerReply,
     [] {
       return Several{FromText(
           R"({"IPLocationInfo":{"country_iso_code":"CA"},"query":{"s":["A"]},"A":"{\"B\":1,\"Filters\":{)"
           R"(\"RegionFilter\":{\"Priority\":1,\"Content\":[{\"Countries\":[\"*\"],\"Overrides\":{\"B\":2}}]},)"
           R"(\"OSVersionFilter\":[{\"LessThan\":\"9\",\"AnyOSVersion\":[1]}],\"DateTimeFilter\":[)"
           R"({\"EndTime\":\"01/02/2030 00:00:00\"}],\"SaveManagerFilter\":[{\"AnyKeyValuePairs\":[)"
           R"({\"Key\":\"C\",\"ValueType\":\"Int\",\"ExpectedValue\":1}]}]}}\u0000c2ln"})")};
     }},
    {"SignedCopy", ReadSignedCopy, SampleSignedCopy},
    {"InstallReferrer", [](ByteView data) { GooglePlayInstallReferrerDetails::Parse(AsText(data)); },
     [] {
       return Several{FromText(R"({"installReferrer":"a=b&c=d","installBeginTimestampSeconds":1700000000,)"
                               R"("referrerClickTimestampSeconds":1699999999,"googlePlayInstant":false})")};
     }},
    {"SaveFile", ReadSaveFile,
     [] {
       return Several{
           FromText(R"({"Signed":{"Data":{"a":1, "b":"\u00e9", "c":[2]}, "Version":1}, "Signature":"AA=="})"),
           FromText("{\"Signed\":{\"Data\":{\"a\":1, \"\xff\":\"\x80\"}, \"Version\":1}}")};
     }},
    {"TimeDatagram", [](ByteView data) { NtpDatagram(data).Answer(); },
     [] { return Several{Bytes(NtpDatagram::Size, 0x24)}; }},
    {"Records", ReadRecords, SampleRecords},
    {"Outfit", ReadOutfit, [] { return Several{*Files::Read("tests/fixtures/records/CustomizationSet.bytes")}; }},
    {"Things", ReadThings, SampleThings},
    {"ItemCollection", ReadCollection, [] { return Several{*Files::Read("tests/fixtures/records/PropsKitchen.bin")}; }},
    {"RoomJournal", ReadRoomJournal, SampleRoomJournal},
    {"JsonSerializer", ReadConfiguration, SampleConfigurations},
    {"VantorJson", [](ByteView data) { VantorJson::JSONEncode(VantorJson::JSONDecode(AsText(data)), true); },
     SampleConfigurations},
    {"JsonFile", ReadJsonFile, SampleConfigurations},
    {"GrownUps", ReadGrownUps, SampleGrownUps},
    {"Preferences", ReadPreferences, [] { return Several{FromText(R"({"a":1,"b":2.5,"c":"d"})")}; }},
};

class Damage {
 public:
  explicit Damage(uint32_t seed) : _random(seed) {}

  Bytes operator()(Bytes data) {
    for (size_t count = 1 + Below(4); count; --count) Once(data);
    return data;
  }

 private:
  size_t Below(size_t end) { return end ? _random() % end : 0; }

  void Once(Bytes& data) {
    constexpr uint8_t Telling[] = {0,   1,   0x7F, 0x80, 0xFF, 0xC9, 0xDD, 0xDF, '"',
                                   '{', '[', '<',  '&',  '%',  '.',  '/',  '\\'};
    const size_t at = Below(data.size()), length = std::min(Below(16) + 1, data.size() - at);
    const auto begin = data.begin() + long(at);
    switch (Below(6)) {
      case 0:
        if (!data.empty()) data[at] ^= uint8_t(1 << Below(8));
        break;
      case 1:
        if (!data.empty()) data[at] = Telling[Below(std::size(Telling))];
        break;
      case 2: data.erase(begin, begin + long(length)); break;
      case 3: data.insert(begin, 1 + Below(200), Telling[Below(std::size(Telling))]); break;
      case 4: data.resize(at); break;
      case 5: {
        const Bytes part(begin, begin + long(length));
        data.insert(data.begin() + long(Below(data.size() + 1)), part.begin(), part.end());
        break;
      }
    }
  }

  std::minstd_rand _random;
};

struct FuzzTest : testing::TestWithParam<Subject> {};
}  // namespace

TEST_P(FuzzTest, EndsInAnErrorOrNothing) {
  const auto& subject = GetParam();
  const char* wish = std::getenv("FUZZ_SECONDS");
  const double seconds = wish ? std::atof(wish) : 0.3;
  Damage damage(wish ? std::random_device()() : 1);
  WatchMemory();
  // Those that are read once a run make a session for each reading; the others need one profile.
  std::optional<Session> session;
  if (subject.Read != ReadPreferences && subject.Read != ReadRoomJournal) session.emplace();

  const std::vector<Bytes> seeds = subject.Seeds();
  const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
  for (size_t round = 0; std::chrono::steady_clock::now() < end; ++round) {
    const Bytes data = round < seeds.size() ? seeds[round] : damage(seeds[round % seeds.size()]);
    s_largest = 0;
    try {
      subject.Read(data);
    } catch (const Error&) {
    }
    ASSERT_LE(s_largest, std::max(subject.FreeMemory, 64 * data.size())) << testing::PrintToString(data);
  }
}

INSTANTIATE_TEST_SUITE_P(All, FuzzTest, testing::ValuesIn(s_subjects),
                         [](const auto& subject) { return std::string(subject.param.Name); });
