#pragma once
// What the game and the configuration server say to each other:
//
//   GET SERVER/query?v=1.0.0&b=Vantor&a=VIX&p=GooglePlay&s=["Flow","Ads:HASH"]&ab=...        (values escaped)
//
//   {"IPLocationInfo": {"country_iso_code": "CA", "subdivision_1_name": "Quebec"},
//    "query": {"s": ["Flow", "Ads"]},                  the keys that it answers
//    "Flow": "{...}\0SIGNATURE",                       their contents, signed
//    "Ads": ":hash:same"}                              what we know is still right; or {"error": "..."}
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "object/value.h"

using DataServerParameters = std::vector<std::pair<std::string, std::string>>;  // name, value

struct DataServerReply {
  static constexpr const char* HashSame = ":hash:same";
  static constexpr const char* ErrorKey = "error";

  std::string CountryCode, RegionCode;  // empty if it does not tell
  std::vector<std::string> AnsweredKeys;
  ValueMap Values;

  static std::optional<DataServerReply> Read(std::string_view text);  // none for a damaged one
};

// `extra` are escaped by whoever gives them, the others here.
std::string DataServerUrl(const std::string& server, const DataServerParameters& parameters,
                          const std::vector<std::string>& keys, const DataServerParameters& extra);
