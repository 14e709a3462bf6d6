#include "tests/servers/account_server.h"

#include <httplib.h>

#include <algorithm>

#include "data/crypto.h"
#include "data/json.h"
#include "object/error.h"
#include "object/guid.h"

namespace {
std::string TextOf(const ValueMap& map, const char* name) {
  const Value* value = map.Find(name);
  const std::string* text = value ? value->Get<std::string>() : nullptr;
  return text ? *text : "";
}

template <class T>
T& Need(Value* value, const char* what) {
  if (!value || !value->Get<T>()) throw FormatError(std::string("Expected ") + what);
  return *value->Get<T>();
}
}  // namespace

AccountServer::AccountServer() { Start(); }
AccountServer::~AccountServer() { Stop(); }

std::string AccountServer::AddUser(const std::string& privateId) {
  const std::lock_guard lock(Lock);
  return _users[privateId] = Guid::Make().Text();
}

Value AccountServer::Saved(const std::string& user, const std::string& table, const std::string& key) const {
  const std::lock_guard lock(Lock);
  const auto found = _saved.find(user + "/" + table);
  if (found == _saved.end() || !found->second.contains(key)) return {};
  const Value* value = found->second.at(key).Find("Value");
  return value ? *value : Value();
}

void AccountServer::Save(const std::string& user, const std::string& table, const std::string& key, Value value) {
  const std::lock_guard lock(Lock);
  _saved[user + "/" + table][key] = {{"KeyName", key}, {"Type", "UNKNOWN"}, {"Value", std::move(value)}};
}

void AccountServer::MisbehaveFor(const std::string& operation, const Trouble& trouble) {
  {
    const std::lock_guard lock(Lock);
    _troubledOperation = operation;
  }
  Misbehave(trouble);
}

void AccountServer::TakeOwnTroubles(const httplib::Request& request) {
  const std::lock_guard lock(Lock);
  _troubledOperation = request.get_param_value("for");
}

// Called under the lock.
bool AccountServer::IsTroubled(const httplib::Request& request) const {
  return request.path != "/saved" &&
         (_troubledOperation.empty() || request.target.find("operation=" + _troubledOperation) != std::string::npos ||
          request.body.find("\"operation\":\"" + _troubledOperation) != std::string::npos);
}

// What scripts ask for: the words of a text, the digits of a number.
std::string AccountServer::TellSaved(const std::string& user, const std::string& key) const {
  const std::lock_guard lock(Lock);
  for (const auto& [place, table] : _saved) {
    if (!place.starts_with(user + "/") || !table.contains(key)) continue;
    const std::string text = TextOf(table.at(key), "Value");
    if (TextOf(table.at(key), "Type") != "STRING") return text;
    return std::string(AsText(FromBase64(text).value_or(Bytes())));
  }
  return "nothing";
}

void AccountServer::Answer(const httplib::Request& request, httplib::Response& response) {
  if (request.path == "/saved")
    return response.set_content(TellSaved(request.get_param_value("userId"), request.get_param_value("key")),
                                "text/plain");
  if (request.method == "PUT") return response.set_content(AnswerTable(request.body), "application/json");
  const std::string operation = request.get_param_value("operation");
  if (operation == "validate") return response.set_content(Validate(request), "text/plain");
  const std::lock_guard lock(Lock);
  const std::string user = request.get_param_value("userId");
  const bool isKnown =
      std::any_of(_users.begin(), _users.end(), [&](const auto& known) { return known.second == user; });
  response.set_content(isKnown ? "True" : "False", "text/plain");
}

// The public id that belongs to the private one; a new one where that is allowed.
std::string AccountServer::Validate(const httplib::Request& request) {
  const std::string privateId = request.get_param_value("privateId");
  {
    const std::lock_guard lock(Lock);
    if (const auto user = _users.find(privateId); user != _users.end()) return user->second;
  }
  return request.get_param_value("canAssignNewId") == "True" ? AddUser(privateId) : "";
}

// All that the user has in the table, if the request names no keys.
std::string AccountServer::AnswerTable(const std::string& body) {
  Value parsed = ParseJson(body);
  const ValueMap& message = Need<ValueMap>(&parsed, "an object");
  const std::string user = TextOf(message, "userId"), table = TextOf(message, "tableName");
  const bool isUpdate = TextOf(message, "operation") == "update";
  Value content = ParseJson(TextOf(message, "content"));
  ValueList& keys = Need<ValueList>(Need<ValueMap>(&content, "a table").Find("SaveKeys"), "its keys");
  const std::lock_guard lock(Lock);
  if (isUpdate && (user.empty() || _users[TextOf(message, "privateId")] != user))
    throw FormatError("This is somebody else's account");
  Table& saved = _saved[user + "/" + table];
  if (!isUpdate && keys.empty())
    for (const auto& [name, entry] : saved) keys.emplace_back(entry);
  for (Value& entry : keys) {
    ValueMap& key = Need<ValueMap>(&entry, "a key");
    const std::string name = TextOf(key, "KeyName");
    if (isUpdate) {
      saved[name] = key;
    } else {
      const auto known = saved.find(name);
      const Value* value = known == saved.end() ? nullptr : known->second.Find("Value");
      key.Set("Value", value ? *value : Value());
    }
  }
  return WriteJson(content);
}
