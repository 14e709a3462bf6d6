#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "data/files.h"
#include "data/json.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "net/http.h"
#include "net/network.h"
#include "net/url.h"
#include "tests/servers/account_server.h"
#include "tests/servers/config_server.h"
#include "tests/servers/content_server.h"
#include "tests/servers/eventually.h"
#include "tests/servers/time_server.h"

using testing::HasSubstr;

namespace {
std::string Ask(const std::string& method, const std::string& url, const std::string& body = {}) {
  const auto request = HttpRequest::Make(method, url);
  request->Body.assign(body.begin(), body.end());
  request->Send();
  for (int frame = 0; frame < 1200 && request->Outcome() == HttpOutcome::Running; ++frame)
    FrameLoop::RunFrame(1 / 60.0f);
  return std::string(AsText(request->Reply()));
}
}  // namespace

TEST(ConfigServer, SignsWhatItSendsAndKnowsWhatIsUnchanged) {
  Session session;
  ConfigServer server;
  server.Set("Flow", R"({"Title":"caf\u00e9"})");
  const auto ask = [&](const std::string& keys) {
    return ParseJson(Ask("GET", server.Url() + "query?v=1.0&s=" + Url::Escape(keys)));
  };
  const Value reply = ask(R"(["Flow","None"])");
  const ValueMap& answers = *reply.Get<ValueMap>();
  const std::string payload = *answers.Find("Flow")->Get<std::string>();
  const size_t end = payload.find('\0');
  const RsaKey key = RsaKey::FromXml(server.PublicKeyXml());
  const Value content = ParseJson(payload.substr(0, end));
  const std::string hash = *content.Get<ValueMap>()->Find(":hash")->Get<std::string>();
  const std::string covered = "{\"Title\":\"caf?\",\":hash\":\"" + hash + "\"}";
  EXPECT_TRUE(key.Verify(Digest::Sha256, AsBytes(covered), *FromBase64(payload.substr(end + 1))));
  EXPECT_TRUE(answers.Find("None")->Get<ValueMap>()->Find("error"));
  EXPECT_EQ(*ask("[\"Flow:" + hash + "\"]").Get<ValueMap>()->Find("Flow"), Value(":hash:same"));
}

TEST(AccountServer, HandsOutIdsAndKeepsTables) {
  Session session;
  AccountServer server;
  const std::string validate = server.Url() + "?userId=&operation=validate&privateId=me&accountTable=a&canAssignNewId=";
  EXPECT_EQ(Ask("GET", validate + "False"), "");
  const std::string user = Ask("GET", validate + "True");
  EXPECT_EQ(Ask("GET", validate + "False"), user);
  EXPECT_EQ(Ask("GET", server.Url() + "?userId=" + user + "&operation=doesidexist"), "True");
  EXPECT_EQ(Ask("GET", server.Url() + "?userId=stranger&operation=doesidexist"), "False");

  // A table goes there and back as JSON inside of a text. Gives the values that return.
  const auto put = [&](const char* operation, const std::string& who, const ValueMap& values) {
    ValueList keys;
    for (const auto& [name, value] : values)
      keys.push_back(ValueMap{{"KeyName", name}, {"Value", value}, {"IsEncrypted", false}});
    const std::string table = WriteJson(ValueMap{{"TableName", "t"}, {"SaveKeys", keys}});
    const Value reply = ParseJson(Ask(
        "PUT", server.Url(),
        WriteJson(ValueMap{
            {"operation", operation}, {"userId", who}, {"privateId", "me"}, {"tableName", "t"}, {"content", table}})));
    ValueList returned;
    for (const Value& key : *reply.Get<ValueMap>()->Find("SaveKeys")->Get<ValueList>())
      returned.push_back(*key.Get<ValueMap>()->Find("Value"));
    return returned;
  };
  const std::string name = ToBase64(AsBytes("Zoé"));
  EXPECT_EQ(put("update", user, {{"Name", name}, {"Coins", "5"}}), (ValueList{name, "5"}));
  EXPECT_EQ(server.Saved(user, "t", "Name"), Value(name));
  EXPECT_EQ(put("read", user, {{"Name", ""}, {"Coins", 0}, {"Never", 0}}), (ValueList{name, "5", Value()}));
  EXPECT_EQ(put("read", user, {}), (ValueList{"5", name})) << "all that it has";
  EXPECT_EQ(put("read", "stranger", {{"Name", ""}}), ValueList{Value()});
  EXPECT_EQ(
      Ask("PUT", server.Url(),
          WriteJson(ValueMap{
              {"operation", "update"}, {"userId", user}, {"privateId", "you"}, {"content", R"({"SaveKeys":[]})"}})),
      "This is somebody else's account");
  EXPECT_EQ(Ask("PUT", server.Url(), R"({"content": "{}"})"), "Expected its keys");
}

TEST(ContentServer, ServesSeveralFoldersAndNothingBesideThem) {
  Session session;
  const std::string folder = Files::Path(Folder::Cache) + "/served";
  for (const auto& [file, text] : {std::pair("ours/a", "ours"), {"theirs/a", "theirs"}, {"theirs/b", "b"}, {"c", "c"}})
    Files::WriteText(folder + "/" + file, text);
  ContentServer server({folder + "/missing", folder + "/ours", folder + "/theirs"});
  EXPECT_EQ(Ask("GET", server.Url() + "a"), "ours");
  EXPECT_EQ(Ask("GET", server.Url() + "b"), "b");
  for (const char* other : {"c", "%2e%2e/c"}) EXPECT_THAT(Ask("GET", server.Url() + other), HasSubstr("NoSuchKey"));
}

TEST(TimeServer, TellsTheTimeAsFarAsItShould) {
  Session session;
  TimeServer server;
  const DateTime time = *DateTime::FromDate(2030, 1, 2, 3, 4, 5);
  server.SetTime(time);
  UdpSocket socket("127.0.0.1", server.Port());
  const auto ask = [&](int frames = 1200) -> std::optional<uint32_t> {
    Bytes question(48);
    question[0] = 0x23;
    socket.Send(question);
    for (int frame = 0; frame < frames; ++frame) {
      FrameLoop::RunFrame(1 / 60.0f);
      if (const auto reply = socket.Receive())
        return (*reply)[40] << 24 | (*reply)[41] << 16 | (*reply)[42] << 8 | (*reply)[43];
    }
    return {};
  };
  EXPECT_EQ(ask(), uint32_t(time.ToUnix() + 2'208'988'800.0));
  server.Misbehave(TimeAnswer::Zero);
  EXPECT_EQ(ask(), 0u);
  server.Misbehave(TimeAnswer::None);
  EXPECT_EQ(ask(10), std::nullopt);
  EXPECT_TRUE(Eventually([&] { return server.Requests() == 3; }));
}
