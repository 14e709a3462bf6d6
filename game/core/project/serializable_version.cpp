#include "game/core/project/serializable_version.h"

#include "object/type.h"

TYPE(SerializableVersion, "Vantor.ProjectMetadata.SerializableVersion") {
  type.ShortForm("Value", &SerializableVersion::Value);
  type.Field("IsDev", &SerializableVersion::IsDev);
}

SerializableVersion SerializableVersion::Parse(std::string_view text) {
  constexpr std::string_view Separators = "_-", Digits = "0123456789";
  std::string found(text.substr(0, text.find_first_of(Separators)));
  for (size_t start = 0; found.size() < text.size() && start <= text.size();) {
    const size_t end = std::min(text.find_first_of(Separators, start), text.size());
    const std::string_view piece = text.substr(start, end - start);
    start = end + 1;
    if (piece.find_first_not_of("0123456789.") != piece.npos) continue;
    found = piece;  // the last one wins
    if (!piece.empty() && piece.find_first_not_of(Digits) == piece.npos) found += ".00";
  }
  SerializableVersion version(Version::Parse(found).value_or(Version()));
  version.IsDev = text.ends_with(DevSuffix);
  return version;
}
