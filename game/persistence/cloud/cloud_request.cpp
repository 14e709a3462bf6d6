/*
 * Turns calls to the account server into exchanges and works them off one by one in the update
 * loop. Put, Validate and DoesIdExist fill an Exchange and hand it to a queue that is made at
 * first use. Advance sends the front one, polls it until it has ended, and then lets Tell pick the
 * one handler that hears of it. A reply with a table is parsed in the background, and its exchange
 * has ended only when that is done too. Queue and logger are both reset with the session.
 */
#include "game/persistence/cloud/cloud_request.h"

#include <cmath>
#include <deque>

#include "data/crypto.h"
#include "data/json.h"
#include "data/preferences.h"
#include "data/text.h"
#include "game/core/time/update_runner.h"
#include "game/serialization/json/typed_reads.h"
#include "game/telemetry/vantor_telemetry.h"
#include "loop/session.h"
#include "loop/tasks.h"
#include "loop/time.h"
#include "object/log.h"

namespace {
// 1,048,576 bytes, for the whole reply.
constexpr size_t LongestReply = 1 << 20;
constexpr double Patience = 60;  // seconds without a byte

struct ReplySink : IHttpSink {
  std::string Text;
  uint64_t Announced = 0;

  void Length(uint64_t bytes) override { Announced = bytes; }
  bool Data(ByteView chunk) override {
    // The larger of the announced and the collected length counts: a reply that announces too much
    // is refused at its first chunk, and one that announces too little is refused once it has
    // grown past the limit.
    if (std::max<uint64_t>(Announced, Text.size() + chunk.size()) > LongestReply) return false;
    Text += AsText(chunk);
    return true;
  }
  float Progress() const override { return 0; }
};

// One call to the server with all that its answer needs. One of TakeId, TakeTable and TakeAnswer
// is set, and that alone decides how the reply is read.
struct Exchange {
  std::string Operation;
  std::shared_ptr<HttpRequest> Http;
  CloudRequest::Failed Failed;
  Handler<const std::string&> TakeId{};       // of a validation
  Handler<const AccountValues&> TakeTable{};  // of a read or an update
  Handler<bool> TakeAnswer{};                 // of a question
  Request<> Saved{};                          // is waited for
  TableKey Sent{};
  // Shared, because the background parse holds on to the text as well and must not depend on how
  // long the exchange lives.
  std::shared_ptr<ReplySink> Reply = std::make_shared<ReplySink>();
  double SentAt = 0, HeardAt = 0;
  uint64_t Heard = 0;                             // bytes
  Request<std::optional<AccountValues>> Table{};  // is read beside the game: it may be long

  void Send();
  bool HasEnded();
  void Tell() const;
  void Refuse(const std::string& complaint) const;
};

class CloudQueue : public Object {
 public:
  CloudQueue() { UpdateRunner::UpdateCallback.Add(this, &CloudQueue::Advance); }
  void Add(Exchange exchange) { _waiting.push_back(std::move(exchange)); }

 private:
  void Advance();
  std::deque<Exchange> _waiting;
  std::optional<Exchange> _sent;
};

std::unique_ptr<CloudQueue> s_queue;
CloudSavingLogger s_logger;
const SessionReset s_queueReset([] {
  s_queue.reset();
  s_logger = {};
});

void Enqueue(Exchange exchange) {
  if (!s_queue) s_queue = std::make_unique<CloudQueue>();
  s_queue->Add(std::move(exchange));
}

// Takes one step in each update: it starts the next exchange, goes on waiting for the current one,
// or ends it.
void CloudQueue::Advance() {
  if (!_sent) {
    // A front exchange whose save is still running holds up all behind it; overtaking would break
    // the order of the calls.
    if (_waiting.empty() || !_waiting.front().Saved.IsDone()) return;
    Exchange next = std::move(_waiting.front());
    _waiting.pop_front();
    // If the save has failed, nothing is sent: the account would get a change that this device
    // could have forgotten after a restart.
    if (next.Saved.IsValid() && next.Saved.State() == RequestState::Failed)
      return next.Failed({"What has changed is not on disk yet", HttpOutcome::ConnectionError, 0, next.Sent});
    _sent = std::move(next);
    return _sent->Send();
  }
  if (!_sent->HasEnded()) return;
  // The slot is emptied before any handler runs, so a handler works with an exchange that the
  // queue has already let go.
  const Exchange ended = std::move(*_sent);
  _sent.reset();
  ended.Tell();
}

// What an error page is not.
bool IsId(std::string_view text) {
  constexpr size_t Longest = 64;
  // An empty text passes too, as it is the server's way to say that it has no id to give. An HTML
  // page fails at its first "<".
  return text.size() <= Longest && std::ranges::all_of(text, [](char letter) {
           return (letter >= '0' && letter <= '9') || (letter >= 'a' && letter <= 'z') ||
                  (letter >= 'A' && letter <= 'Z') || letter == '-' || letter == '_';
         });
}

void Exchange::Send() {
  // Two clocks: SentAt serves the reported duration, HeardAt the wait for the next byte.
  SentAt = Time::RealTime();
  HeardAt = Time::ExactNow();
  Http->Sink = Reply;
  Http->Send();
}

bool Exchange::HasEnded() {
  // Started once only, as Table is valid from then on. The parse gets its own reference to the
  // reply and touches nothing else of the exchange.
  if (Http->Outcome() == HttpOutcome::Success && TakeTable && !Table.IsValid())
    Table = RunInBackground([reply = Reply] { return CloudRequest::ParseTable(reply->Text); });
  // Where no parse was started, as for an id or a failed call, Table is still empty and there is
  // nothing to wait for.
  if (Http->Outcome() != HttpOutcome::Running) return Table.IsDone();
  // Any new byte starts the wait afresh. A reply that trickles in for five minutes is fine, while
  // one that pauses for 60 seconds is aborted.
  if (std::exchange(Heard, Http->Received()) != Http->Received()) HeardAt = Time::ExactNow();
  if (Time::ExactNow() - HeardAt < Patience) return false;
  Http->Abort();
  return true;
}

void Exchange::Tell() const {
  const bool hasSucceeded = Http->Outcome() == HttpOutcome::Success;
  VantorTelemetry::LogEvent("CloudSavingOperation", {{"duration", NumberText(float(Time::RealTime() - SentAt))},
                                                     {"operation", Operation},
                                                     {"success", hasSucceeded ? "True" : "False"}});
  const std::string table = Sent.TableName.empty() ? "" : " " + Sent.TableName;
  s_logger.Log(Operation + table + (hasSucceeded ? " has succeeded" : " has failed: " + Http->Error()));
  // Has to come before the readers below: the body of a failed call is not an answer.
  if (!hasSucceeded) return Failed({Http->Error(), Http->Outcome(), Http->Status(), Sent});
  if (TakeAnswer) {
    // Upper case makes "true" and "True" the same answer. Anything but the two words is refused,
    // not taken as a no.
    const std::string answer = Upper(Reply->Text);
    if (answer == "TRUE" || answer == "FALSE") return TakeAnswer(answer == "TRUE");
    return Refuse(
        "The server is not returning a valid response when performing the CloudRequest.DoesIdExist operation. Server "
        "sent back: ");
  }
  if (TakeId) return IsId(Reply->Text) ? TakeId(Reply->Text) : Refuse("What the account server sent is no id: ");
  // There is no result if the text was not a table. An empty table is a result and goes to the
  // handler.
  if (Table.Result()) return TakeTable(*Table.Result());
  Refuse("Server received table key data is unable to be deserialized. Raw data is: ");
}

void Exchange::Refuse(const std::string& complaint) const {
  constexpr size_t Shown = 200;
  // Cutting after 200 bytes can split a UTF-8 character, so the end is repaired before the text is
  // logged.
  const std::string why = complaint + RepairUtf8(Reply->Text.substr(0, Shown));
  Log::Error(why);
  // Status 0 although HTTP succeeded: CloudSaving then sees neither a server error nor a size
  // error, and may try again.
  Failed({why, HttpOutcome::DataError, 0, Sent});
}

// The same three words as in the description of KeyValueType.
const char* TypeText(KeyValueType type) {
  return type == KeyValueType::Int ? "INT" : type == KeyValueType::Float ? "FLOAT" : "STRING";
}

// All members are expected, also those that mean nothing to the account.
ValueMap ToJson(const KeyValue& entry) {
  // Strings travel as Base64 and numbers as plain text: "Hi" is sent as "SGk=", 5 as "5". ToText
  // undoes this for what comes back. A missing value is sent as an empty one.
  const std::string value = entry.Value.value_or("");
  return {{"KeyName", entry.KeyName},
          {"Type", TypeText(entry.Type)},
          {"Value", entry.Type == KeyValueType::String ? ToBase64(AsBytes(value)) : value},
          {"IsEncrypted", entry.IsEncrypted},
          {"ForceSend", entry.ForceSend},
          {"CancelRead", entry.CancelRead},
          {"Undeclared", false},
          {"IsWildcard", false},
          {"CanBeUploaded", entry.CanBeUploaded}};
}

// Shared by Read and Update, which differ in the operation, the ids, the keys and whether they
// wait for a save.
void Put(const std::string& url, const std::string& operation, const std::string& userId, const std::string& privateId,
         const std::string& accountTable, const TableKey& table, Handler<const AccountValues&> completed,
         CloudRequest::Failed failed, Request<> saved) {
  ValueList keys;
  for (const KeyValue& entry : table.SaveKeys) keys.emplace_back(ToJson(entry));
  // The table is written to JSON twice: "content" is a string that itself holds JSON, not a nested
  // object.
  const std::string body = WriteJson(
      ValueMap{{"operation", operation},
               {"userId", userId},
               {"privateId", privateId},
               {"accountTable", accountTable},
               {"tableName", table.TableName},
               {"content", WriteJson(ValueMap{{"TableName", table.TableName}, {"SaveKeys", std::move(keys)}})}});
  const auto request = HttpRequest::Make("PUT", url);
  request->Headers["Content-Type"] = "application/json";
  request->Body.assign(body.begin(), body.end());
  Enqueue({.Operation = operation,
           .Http = request,
           .Failed = failed,
           .TakeTable = completed,
           .Saved = std::move(saved),
           .Sent = table});
}
}  // namespace

void CloudSavingLogger::Log(const std::string& message) const {
  // The leading colons are needed: inside this class, Log alone means this method.
  if (DisplayLogs) ::Log::Message("CloudSaving: " + message);
}

namespace CloudRequest {
CloudSavingLogger& Logger() { return s_logger; }

void DoesIdExist(const std::string& url, const std::string& userId, const std::string& tableName, bool consistentRead,
                 Handler<bool> completed, Failed failed) {
  // Refusals are logged and told before the call returns; nothing is queued.
  const auto refuse = [&](const char* why) {
    Log::Error(why);
    failed({why, HttpOutcome::ConnectionError, 0});
  };
  if (userId.empty()) return refuse("Invalid userId used when performing the CloudRequest.DoesIdExist operation.");
  if (!completed)
    return refuse(
        "Invalid completed callback used when performing the CloudRequest.DoesIdExist operation. You must listen for a "
        "response from the server.");
  const auto request =
      HttpRequest::Make("GET", url + "?userId=" + userId + "&operation=doesidexist&accountTable=" + tableName +
                                   "&consistentRead=" + (consistentRead ? "True" : "False"));
  Enqueue({.Operation = "doesidexist", .Http = request, .Failed = failed, .TakeAnswer = completed});
}

void Validate(const std::string& url, const std::string& userId, const std::string& privateId,
              const std::string& accountTable, bool canAssignNewId, Handler<const std::string&> completed,
              Failed failed) {
  if (userId.empty() && !canAssignNewId) return completed("");
  const auto request = HttpRequest::Make(
      "GET", url + "?userId=" + userId + "&operation=validate&privateId=" + privateId +
                 "&accountTable=" + accountTable + "&canAssignNewId=" + (canAssignNewId ? "True" : "False"));
  Enqueue({.Operation = "validate", .Http = request, .Failed = failed, .TakeId = completed});
}

void Read(const std::string& url, const std::string& userId, const std::string& table,
          Handler<const AccountValues&> completed, Failed failed) {
  // Only the table's name is sent, without keys, and the empty request at the end means that no
  // save is waited for.
  Put(url, "read", userId, "", "", {.TableName = table}, completed, failed, {});
}

void Update(const std::string& url, const std::string& userId, const std::string& privateId,
            const std::string& accountTable, const TableKey& table, Handler<const AccountValues&> completed,
            Failed failed) {
  // The save is started here, at the time of the call, and Advance holds the exchange back until
  // it is done.
  Put(url, "update", userId, privateId, accountTable, table, completed, failed, Preferences::Save());
}

// Text that is no JSON, or has no SaveKeys list, gives none. Single entries are more lenient: one
// without a name or with a null value is skipped and the rest stays. If a name comes twice, the
// last value counts. The server's "Type" is ignored, since the key tables of the game decide that.
std::optional<AccountValues> ParseTable(std::string_view reply) try {
  const Value table = ParseJson(reply);
  const ValueMap* members = table.Get<ValueMap>();
  const Value* keys = members ? members->Find("SaveKeys") : nullptr;
  if (!keys || !keys->Get<ValueList>()) return {};
  AccountValues values;
  for (const Value& key : *keys->Get<ValueList>()) {
    const ValueMap* entry = key.Get<ValueMap>();
    const Value* name = entry ? entry->Find("KeyName") : nullptr;
    const Value* value = entry ? entry->Find("Value") : nullptr;
    if (name && name->Get<std::string>() && value && !value->IsNone()) values[*name->Get<std::string>()] = *value;
  }
  return values;
} catch (const FormatError&) {
  return {};
}

std::optional<std::string> ToText(const Value& value, KeyValueType type) {
  if (type == KeyValueType::Int) {
    // Numbers are written anew and not passed through, because CloudSaving compares values as
    // text: both sides need the same spelling.
    const auto number = ConvertValue<int32_t>(value);
    return number ? std::optional(std::to_string(*number)) : std::nullopt;
  }
  if (type == KeyValueType::Float) {
    const auto number = ConvertValue<float>(value);
    // Infinity and NaN count as no value.
    return number && std::isfinite(*number) ? std::optional(NumberText(*number)) : std::nullopt;
  }
  // A string has to arrive as Base64 text; a bare number or broken Base64 gives none.
  const std::string* text = value.Get<std::string>();
  const std::optional<Bytes> bytes = text ? FromBase64(*text) : std::nullopt;
  return bytes ? std::optional(RepairUtf8(AsText(*bytes))) : std::nullopt;
}
}  // namespace CloudRequest
