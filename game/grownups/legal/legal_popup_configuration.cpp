/*
 * Reads the legal notice's settings from JSON and answers questions about its dated update.
 * Loading replaces the previous values, with a default for each missing one. The "Update" part is
 * kept as a raw map, because the date and the save key both depend on whether "NoticeDate" is
 * there at all.
 */
#include "game/grownups/legal/legal_popup_configuration.h"

#include "game/serialization/json/typed_reads.h"
#include "object/type.h"

// These names are what the JSON may state as "LinkTag"; the prompt also uses them in telemetry and
// to name its link objects.
TYPE(LinkTag, "Vantor.Legal.LinkTag") {
  type.Member("Undefined", LinkTag::Undefined);
  type.Member("PrivacyPolicy", LinkTag::PrivacyPolicy);
  type.Member("Eula", LinkTag::Eula);
}

void LegalPopupConfiguration::LoadFromJsonFile(const JsonFile& json) {
  const ValueMap& values = json.Values();
  Enabled = GetValue(values, "Enabled", false);
  UseNewPopup = GetValue(values, "UseNewPopup", false);
  TitleKey = GetValue(values, "TitleKey", "");
  MessageKey = GetValue(values, "MessageKey", "");
  ModernMessageKey = GetValue(values, "ModernMessageKey", "LEGAL_POPUP_FIRST_MESSAGE");
  ShowCloseButton = GetValue(values, "ShowCloseButton", false);
  UseAgeGate = GetValue(values, "UseAgeGate", true);
  LinksUseAgeGate = GetValue(values, "LinksUseAgeGate", true);
  EsrbLogo = ExternalLogo::Read(values, {.Show = true, .CanTap = true, .UseAgeGate = true});
  _update = GetValue(values, "Update", ValueMap());
  // A reload would otherwise add its links to the earlier ones.
  Links.clear();
  for (const Value& element : GetValue(values, "Links", ValueList())) {
    const ValueMap* item = element.Get<ValueMap>();
    // An entry that is not an object is skipped, and the others still load.
    if (!item) continue;
    Links.push_back({GetValue(*item, "Text", ""), GetValue(*item, "UseAgeGate", true),
                     GetValue(*item, "LinkTag", LinkTag::Undefined), LocalizedUrl(GetValue(*item, "URL", ValueMap()))});
  }
}

DateTime LegalPopupConfiguration::UpdateNoticeDate() const {
  const Value* date = _update.Find("NoticeDate");
  // A day back from now lies before today's midnight at any hour, so an undated update passes the
  // comparison with today's date.
  if (!date) return {DateTime::Now().ToLocal().Ticks - DateTime::TicksPerDay};
  const std::string* text = date->Get<std::string>();
  return text ? DateTime::Parse(*text).value_or(DateTime()) : DateTime();  // what cannot be read is due
}

std::string LegalPopupConfiguration::GetUpdateMessageKey() const { return GetValue(_update, "UpdateMessageKey", ""); }

std::string LegalPopupConfiguration::GetCurrentUpdateSaveKey() const {
  // Built from the text as written, so another "NoticeDate" gives another key, and a confirmation
  // of the old one does not count for it.
  return _update.Find("NoticeDate") ? "Update-" + GetValue(_update, "NoticeDate", "") : "";
}
