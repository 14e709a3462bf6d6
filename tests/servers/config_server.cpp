/*
 * Answers requests for configurations over HTTP and signs the contents with the server's own RSA
 * key. Answer reads the list of keys from the parameter s and asks AnswerFor about each; that gets
 * the text from ContentOf and returns an error, a note that the asker's copy is current, or the
 * signed content. The tests steer this through setters, and TakeOwnTroubles does the same from a
 * request's parameters. All this state is shared under Lock: the setters and Answer take it, while
 * the private helpers take none and count on Answer holding it.
 */
#include "tests/servers/config_server.h"

#include <httplib.h>

#include <cstdio>

#include "authored/node_text.h"
#include "data/files.h"
#include "data/json.h"
#include "object/error.h"

namespace {
// The signature covers one "?" for each character outside ASCII.
std::string AsAscii(const std::string& text) {
  std::string ascii;
  for (char c : text) {
    const uint8_t byte = uint8_t(c);
    // In UTF-8 a byte from 0xC0 on begins a character and 0x80 to 0xBF continue one. The latter
    // are dropped, so the two bytes of "é" give a single "?".
    if (byte < 0x80)
      ascii += c;
    else if (byte >= 0xC0)
      ascii += '?';
  }
  return ascii;
}
}  // namespace

ConfigServer::ConfigServer() { Start(); }
// Stops here and not only in the base class, because a request still being answered uses this
// class's members, which are gone once this destructor is done.
ConfigServer::~ConfigServer() { Stop(); }

void ConfigServer::Set(const std::string& key, const std::string& json) {
  // Text that is no object fails at once in the test that sets it, and the earlier content stays.
  if (!ParseJson(json).Get<ValueMap>()) throw ArgumentError("json", "Expected an object");
  const std::lock_guard lock(Lock);
  _contents[key] = json;
}

void ConfigServer::SetFolder(const std::string& folder) {
  const std::lock_guard lock(Lock);
  _folder = folder;
}

void ConfigServer::SetLocation(const std::string& country, const std::string& region) {
  const std::lock_guard lock(Lock);
  _country = country, _region = region;
}

void ConfigServer::SignWrongly(bool wrongly) {
  const std::lock_guard lock(Lock);
  _signsWrongly = wrongly;
}

void ConfigServer::LeaveOut(const std::string& key) {
  const std::lock_guard lock(Lock);
  _leftOut = key;
}

void ConfigServer::TakeOwnTroubles(const httplib::Request& request) {
  // Both setters take Lock themselves, so this function takes it only after them. A parameter that
  // is missing reads as empty and thereby ends that trouble.
  SignWrongly(request.get_param_value("signature") == "wrong");
  LeaveOut(request.get_param_value("without"));
  const std::lock_guard lock(Lock);
  _troubleFolder = request.has_param("folder") ? Files::JoinInside(_folder, request.get_param_value("folder")) : "";
}

std::string ConfigServer::Signed(const std::string& json) const {
  // A wrong signature is a genuine one for another text, the same with "!" at its end.
  const std::string covered = AsAscii(json) + (_signsWrongly ? "!" : "");
  // A zero byte parts the text from its signature. It cannot stand unescaped in JSON, so the first
  // one is always the border.
  return json + std::string(1, '\0') + ToBase64(_key.Sign(Digest::Sha256, AsBytes(covered)));
}

std::string ConfigServer::ContentOf(const std::string& key) const {
  const auto read = [&](const std::string& folder) {
    return folder.empty() ? std::nullopt : Files::ReadText(Files::JoinInside(folder, key + ".json"));
  };
  // The first source that has the key wins: the trouble's folder, then what was Set, then the
  // usual folder.
  if (const auto troubled = read(_troubleFolder)) return *troubled;
  const auto content = _contents.find(key);
  return content != _contents.end() ? content->second : read(_folder).value_or("");
}

Value ConfigServer::AnswerFor(const std::string& key, const std::string& knownHash) const {
  const std::string json = ContentOf(key);
  if (json.empty()) return ValueMap{{"error", "No such key: " + key}};
  // Taken from the text as it was written, before its comments are dropped and ":hash" is added,
  // so it stays the same from one request to the next.
  const std::string hash = ToHex(Hash(Digest::Md5, AsBytes(json)));
  if (hash == knownHash) return ":hash:same";
  Mistakes mistakes;
  const std::optional<Node> authored = ParseAuthored(json, key + ".json", mistakes);  // with comments, as in assets/
  for (const std::string& line : mistakes.Lines()) std::fprintf(stderr, "%s\n", line.c_str());
  if (!authored) return ValueMap{{"error", mistakes.Lines()[0]}};
  Value content = ToValue(*authored);
  if (ValueMap* members = content.Get<ValueMap>(); members && !members->empty()) members->Set(":hash", hash);
  return Signed(WriteJson(content));
}

void ConfigServer::Answer(const httplib::Request& request, httplib::Response& response) {
  const std::lock_guard lock(Lock);
  const Value asked = ParseJson(request.get_param_value("s"));
  if (!asked.Get<ValueList>()) throw FormatError("Expected a list of keys");
  ValueMap reply{{"IPLocationInfo", ValueMap{{"country_iso_code", _country}, {"subdivision_1_name", _region}}}};
  ValueList answered;
  for (const Value& one : *asked.Get<ValueList>()) {
    if (!one.Get<std::string>()) throw FormatError("Expected a key");
    const std::string text = *one.Get<std::string>();
    // "Ads:HASH" gives the key "Ads" and the hash "HASH". "Flow" has no colon and gives an empty
    // hash, so its content is sent in full.
    const size_t colon = text.find(':');
    const std::string key = text.substr(0, colon), hash = colon == text.npos ? "" : text.substr(colon + 1);
    // The key is then missing from the contents and from the list under "query" alike.
    if (key == _leftOut) continue;
    reply.Set(key, AnswerFor(key, hash));
    answered.push_back(key);
  }
  reply.Set("query", ValueMap{{"s", answered}});
  response.set_content(WriteJson(reply), "application/json");
}
