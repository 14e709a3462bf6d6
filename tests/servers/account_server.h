#pragma once
// Accounts that keep tables of saved values, in memory: GET ?operation=validate or doesidexist, PUT read or update. For
// play scripts also GET saved?userId=..&key=.., which gives a value as the game saved it.
//
// A trouble may be for one operation alone: trouble account_server "status=503&for=read".
#include <map>
#include <string>

#include "object/value.h"
#include "tests/servers/local_server.h"

class AccountServer : public LocalServer {
 public:
  AccountServer();
  ~AccountServer() override;

  void MisbehaveFor(const std::string& operation, const Trouble& trouble);
  std::string AddUser(const std::string& privateId);                                             // gives the public id
  Value Saved(const std::string& user, const std::string& table, const std::string& key) const;  // as it was sent
  void Save(const std::string& user, const std::string& table, const std::string& key, Value value);

 protected:
  void Answer(const httplib::Request& request, httplib::Response& response) override;
  void TakeOwnTroubles(const httplib::Request& request) override;
  bool IsTroubled(const httplib::Request& request) const override;

 private:
  std::string Validate(const httplib::Request& request);
  std::string AnswerTable(const std::string& body);
  std::string TellSaved(const std::string& user, const std::string& key) const;

  using Table = std::map<std::string, ValueMap>;  // key -> all that was sent of it
  std::map<std::string, std::string> _users;      // private id -> public id
  std::map<std::string, Table> _saved;            // "user/table"
  std::string _troubledOperation;                 // "": all
};
