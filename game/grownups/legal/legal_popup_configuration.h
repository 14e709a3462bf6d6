#pragma once
// Whether grown-ups have to confirm a notice before the game begins, and what it says: "LegalPopup". The key of its
// message is its identity: another key is another notice. "Update" brings one on a certain day.
//
//   { "Enabled": true, "UseNewPopup": true, "MessageKey": "LEGAL_2026", "Update": { "NoticeDate": "2026-05-01" },
//     "Links": [{ "Text": "PRIVACY", "LinkTag": "PrivacyPolicy", "URL": { "DEFAULT": "https://..." } }] }
#include <string>
#include <vector>

#include "game/content/localization/localized_url.h"
#include "game/grownups/settings/external_logo.h"
#include "game/persistence/configurations/dynamic_configuration.h"

enum class LinkTag { Undefined = 0, PrivacyPolicy = 1, Eula = 2 };

struct PopupItem {
  std::string TextKey;  // also the name of its links inside the message
  bool UseAgeGate = true;
  LinkTag Tag = LinkTag::Undefined;
  LocalizedUrl UrlMap;
};

class LegalPopupConfiguration : public FilterableConfiguration {
 public:
  std::string Key() const override { return "LegalPopup"; }

  bool Enabled = false;
  bool UseNewPopup = false;  // links stand inside the message, and a gate before it
  std::string TitleKey, MessageKey, ModernMessageKey;
  bool ShowCloseButton = false, UseAgeGate = false, LinksUseAgeGate = false;
  ExternalLogo EsrbLogo;
  std::vector<PopupItem> Links;

  DateTime UpdateNoticeDate() const;  // on the wall; yesterday if none is stated
  std::string GetUpdateMessageKey() const;
  std::string GetCurrentUpdateSaveKey() const;  // under which it is noted that this one was seen

 protected:
  void LoadFromJsonFile(const JsonFile& json) override;

 private:
  ValueMap _update;
};
