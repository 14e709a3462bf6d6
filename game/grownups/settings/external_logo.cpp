/*
 * Reads the logo's record from JSON text inside a larger configuration, or returns the caller's
 * fallback.
 */
#include "game/grownups/settings/external_logo.h"

#include "game/serialization/json/typed_reads.h"
#include "game/serialization/json/vantor_json.h"

ExternalLogo ExternalLogo::Read(const ValueMap& configuration, const ExternalLogo& otherwise) {
  const Value* value = configuration.Find("ESRB");
  const std::string* text = value ? value->Get<std::string>() : nullptr;
  const Value record = text ? VantorJson::JSONDecode(*text) : Value();
  const ValueMap* values = record.Get<ValueMap>();
  // A key that is present but holds no JSON object in a text is noted as misread; a missing key is
  // not.
  if (value && !values) MisreadKeys::Add("ESRB");
  if (!values) return otherwise;
  return {GetValue(*values, "Show", false), GetValue(*values, "CanTap", false), GetValue(*values, "Url", ""),
          GetValue(*values, "UseAgeGate", false)};
}
