#include "tests/servers/account_server.h"

#include <httplib.h>

#include <algorithm>

#include "data/guid.h"
#include "data/json.h"
#include "object/error.h"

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
  const auto found = _saved.find(user + "/" + table + "/" + key);
  return found == _saved.end() ? Value() : found->second;
}

void AccountServer::Save(const std::string& user, const std::string& table, const std::string& key, Value value) {
  const std::lock_guard lock(Lock);
  _saved[user + "/" + table + "/" + key] = std::move(value);
}

void AccountServer::Answer(const httplib::Request& request, httplib::Response& response) {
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

std::string AccountServer::AnswerTable(const std::string& body) {
  Value parsed = ParseJson(body);
  const ValueMap& message = Need<ValueMap>(&parsed, "an object");
  const std::string user = TextOf(message, "userId"), table = TextOf(message, "tableName");
  const bool isUpdate = TextOf(message, "operation") == "update";
  Value content = ParseJson(TextOf(message, "content"));
  for (Value& entry : Need<ValueList>(Need<ValueMap>(&content, "a table").Find("SaveKeys"), "its keys")) {
    ValueMap& key = Need<ValueMap>(&entry, "a key");
    const std::string name = TextOf(key, "KeyName");
    if (isUpdate)
      Save(user, table, name, key.Find("Value") ? *key.Find("Value") : Value());
    else
      key.Set("Value", Saved(user, table, name));
  }
  return WriteJson(content);
}
