#pragma once
// What is said to the account server. One request at a time, in the order of the calls; none is repeated.
//
//   CloudRequest::Read(url, user, "House", {this, &CloudSaving::OnRead}, {this, &CloudSaving::OnReadFailed});
//
// Exactly one of the two is told, in a later frame, unless its owner is gone. A server that says nothing for a minute
// counts as one that cannot be reached.
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "game/persistence/cloud/cloud_keys.h"
#include "net/http.h"
#include "object/value.h"

struct CloudRequestError {
  std::string ErrorMessage;
  HttpOutcome Result = HttpOutcome::ConnectionError;
  int64_t ResponseCode = -1;  // 0: there was none that can be used
  TableKey TableKeyUsed{};    // of a read or an update
};

// For testers: their console shows the engine's log.
class CloudSavingLogger {
 public:
  bool DisplayLogs = false;
  void Log(const std::string& message) const;
};

// A table of the account as it came: any key, any value.
using AccountValues = std::map<std::string, Value, std::less<>>;

namespace CloudRequest {
using Failed = Handler<const CloudRequestError&>;

// The public id that belongs to the private one, or "" if the server has none to give. Whoever has none and may not get
// a new one is told so at once, and the server is not asked.
void Validate(const std::string& url, const std::string& userId, const std::string& privateId,
              const std::string& accountTable, bool canAssignNewId, Handler<const std::string&> completed,
              Failed failed);
// All that the account has in a table.
void Read(const std::string& url, const std::string& userId, const std::string& table,
          Handler<const AccountValues&> completed, Failed failed);
// Writes the table's values into the account, and tells what it has taken. Leaves only when all that is saved is on
// disk: a device that is switched off now must know that it has changed something.
void Update(const std::string& url, const std::string& userId, const std::string& privateId,
            const std::string& accountTable, const TableKey& table, Handler<const AccountValues&> completed,
            Failed failed);

// Whether the account table has this public id. "consistentRead": also if it was written a moment ago.
void DoesIdExist(const std::string& url, const std::string& userId, const std::string& tableName, bool consistentRead,
                 Handler<bool> completed, Failed failed);

CloudSavingLogger& Logger();  // hears of each exchange

std::optional<AccountValues> ParseTable(std::string_view reply);  // none: it is no table
// A value of the account in the form of this type; none if it cannot be one.
std::optional<std::string> ToText(const Value& value, KeyValueType type);
}  // namespace CloudRequest
