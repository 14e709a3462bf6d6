/*
 * Feeds raw input to the parser of account tables and asks for each value it yields as each of the
 * three key types. A number's text must survive being converted a second time, or the process
 * aborts.
 */
#include <cstdlib>

#include "data/fuzz_fixture.h"
#include "game/persistence/cloud/cloud_request.h"

namespace {
// What the account server says that a family has: each value is taken in whatever type a table may declare.
void ReadAccount(ByteView data) {
  const std::optional<AccountValues> account = CloudRequest::ParseTable(AsText(data));
  if (!account) return;
  for (const auto& [key, value] : *account)
    for (const auto type : {KeyValueType::Int, KeyValueType::Float, KeyValueType::String}) {
      const std::optional<std::string> text = CloudRequest::ToText(value, type);
      // A string is exempt: its input is Base64 and its text is the decoded form, which need not
      // be Base64 again.
      if (text && type != KeyValueType::String && CloudRequest::ToText(*text, type) != text) std::abort();
    }
}

const FuzzSubject s_account({.Name = "AccountReply", .Read = ReadAccount, .Seeds = [] {
                               return FuzzSeeds{FuzzText(
                                   R"({"TableName":"House","SaveKeys":[{"KeyName":"A","Type":"INT","Value":"5"},)"
                                   R"({"KeyName":"B","Type":"UNKNOWN","Value":"Wm/DqQ=="},{"KeyName":"C","Value":0.5},)"
                                   R"({"KeyName":"D","Value":null},{"KeyName":"E","Value":[true]}]})")};
                             }});
}  // namespace
