#include "game/grownups/settings/external_logo.h"

#include "data/json.h"
#include "game/serialization/json/typed_reads.h"
#include "object/error.h"
#include "object/log.h"

ExternalLogo ExternalLogo::Read(const ValueMap& configuration, const ExternalLogo& otherwise) {
  const Value* value = configuration.Find("ESRB");
  const std::string* text = value ? value->Get<std::string>() : nullptr;
  if (!text) return otherwise;
  Value record;
  try {
    record = ParseJson(*text);
  } catch (const FormatError& error) {
    Log::Warning(std::string("The configured \"ESRB\" cannot be read: ") + error.what());
  }
  const ValueMap* values = record.Get<ValueMap>();
  if (!values) return otherwise;
  return {GetValue(*values, "Show", false), GetValue(*values, "CanTap", false), GetValue(*values, "Url", ""),
          GetValue(*values, "UseAgeGate", false)};
}
