/*
 * Writes a list as one text, with an empty place for what doesn't convert.
 */
#include "game/core/values/tables.h"

#include "game/serialization/json/typed_reads.h"

std::string ToCommaSeparatedString(const ValueList& self) {
  std::string text;
  for (const Value& value : self) text += ConvertValue<std::string>(value).value_or("") + ',';
  if (!text.empty()) text.pop_back();
  return text;
}
