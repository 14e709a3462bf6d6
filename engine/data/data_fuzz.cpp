#include "data/archive.h"
#include "data/files.h"
#include "data/fuzz_fixture.h"
#include "data/json.h"
#include "data/message_pack.h"
#include "data/picture.h"
#include "data/preferences.h"
#include "data/xml.h"
#include "loop/session.h"
#include "object/log.h"

namespace {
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

const FuzzSubject s_messagePack({.Name = "MessagePack",
                                 .Read = [](ByteView data) { PackReader(data).Untyped(); },
                                 .Seeds = [] { return FuzzSeeds{SamplePack()}; }});

const FuzzSubject s_messagePackSkip({.Name = "MessagePackSkip",
                                     .Read = [](ByteView data) { PackReader(data).Skip(); },
                                     .Seeds = [] { return FuzzSeeds{SamplePack()}; }});

const FuzzSubject s_json(
    {.Name = "Json",
     .Read = [](ByteView data) { WriteJson(ParseJson(AsText(data))); },
     .Seeds = [] { return FuzzSeeds{FuzzText(R"({"a":[1,2.5e3,"\u00e9\ud83d\ude00",{"b":null}],"c":true})")}; }});

const FuzzSubject s_xml(
    {.Name = "Xml",
     .Read = [](ByteView data) { InnerText(LoadXml(AsText(data))); },
     .Seeds =
         [] { return FuzzSeeds{FuzzText("<?xml version=\"1.0\"?><a b=\"c\">&amp;<!-- x --><![CDATA[y]]><d/></a>")}; }});

const FuzzSubject s_tar({.Name = "Tar",
                         .Read = [](ByteView data) { ReadTar(data); },
                         .Seeds = [] { return FuzzSeeds{SampleTar()}; }});

const FuzzSubject s_picture(
    {.Name = "Picture",
     .Read = [](ByteView data) { DecodePicture(data); },
     .Seeds =
         [] {
           const Picture picture{9, 7, 4, Bytes(9 * 7 * 4, 77)};
           return FuzzSeeds{EncodePicture(picture, PictureFormat::Png), EncodePicture(picture, PictureFormat::Jpeg)};
         },
     .FreeMemory = size_t(LargestPicture) * LargestPicture * 4 + (1 << 20)});

const FuzzSubject s_preferences({.Name = "Preferences",
                                 .Read = ReadPreferences,
                                 .Seeds = [] { return FuzzSeeds{FuzzText(R"({"a":1,"b":2.5,"c":"d"})")}; },
                                 .HasOwnSessions = true});
}  // namespace
