#pragma once
// Accounts that keep tables of saved values, in memory: GET ?operation=validate or doesidexist, PUT read or update.
#include <map>
#include <string>

#include "data/value.h"
#include "tests/servers/local_server.h"

class AccountServer : public LocalServer {
 public:
  AccountServer();
  ~AccountServer() override;

  std::string AddUser(const std::string& privateId);                                             // gives the public id
  Value Saved(const std::string& user, const std::string& table, const std::string& key) const;  // as it was sent
  void Save(const std::string& user, const std::string& table, const std::string& key, Value value);

 protected:
  void Answer(const httplib::Request& request, httplib::Response& response) override;

 private:
  std::string Validate(const httplib::Request& request);
  std::string AnswerTable(const std::string& body);

  std::map<std::string, std::string> _users;  // private id -> public id
  std::map<std::string, Value> _saved;        // "user/table/key"
};
