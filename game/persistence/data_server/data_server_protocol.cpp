/*
 * Writes the address of a query and takes a reply apart. Reading is lenient: only text that does
 * not decode is refused, while missing or mistyped parts leave their fields empty.
 */
#include "game/persistence/data_server/data_server_protocol.h"

#include <algorithm>

#include "game/serialization/json/typed_reads.h"
#include "game/serialization/json/vantor_json.h"
#include "net/url.h"

std::string DataServerUrl(const std::string& server, const DataServerParameters& parameters,
                          const std::vector<std::string>& keys, const DataServerParameters& extra) {
  // "query?" is added together with the first parameter and "&" with each later one, so the caller
  // must pass at least one parameter.
  std::string url = server, separator = "query?";
  for (const auto& [name, value] : parameters) {
    url += separator + name + "=" + Url::Escape(value);
    separator = "&";
  }
  std::string list = *VantorJson::JSONEncode(ValueList(keys.begin(), keys.end()));
  // Blanks go before escaping, which keeps the address short: ["Flow", "Ads"] becomes
  // ["Flow","Ads"]. A key must therefore contain none itself.
  std::erase(list, ' ');
  url += "&s=" + Url::Escape(list);
  for (const auto& [name, value] : extra) url += "&" + name + "=" + value;
  return url;
}

std::optional<DataServerReply> DataServerReply::Read(std::string_view text) {
  const Value decoded = VantorJson::JSONDecode(text);
  if (!VantorJson::LastDecodeSuccessful()) return std::nullopt;
  DataServerReply reply;
  if (const ValueMap* values = decoded.Get<ValueMap>()) reply.Values = *values;

  const Value* location = reply.Values.Find("IPLocationInfo");
  if (const ValueMap* where = location ? location->Get<ValueMap>() : nullptr) {
    reply.CountryCode = GetValue(*where, "country_iso_code", "");
    reply.RegionCode = GetValue(*where, "subdivision_1_name", "");
  } else {
    // This form is read only without a location map, and it leaves the region empty.
    reply.CountryCode = GetValue(reply.Values, "ClientCountryCode", "");
  }
  for (const Value& key : GetValue<ValueList>(GetValue<ValueMap>(reply.Values, "query"), "s"))
    if (const std::string* name = key.Get<std::string>()) reply.AnsweredKeys.push_back(*name);
  return reply;
}
