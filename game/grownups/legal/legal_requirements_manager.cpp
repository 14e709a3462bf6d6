/*
 * Decides whether a legal notice is due, by comparing the loaded configuration with what the save
 * data says was confirmed. LegalInitializer has to load the configuration first; until then the
 * two ShouldShow questions answer no. SaveLastShown records a confirmation, which those questions
 * read the next time. Clicks on links are counted in memory and never saved.
 */
#include "game/grownups/legal/legal_requirements_manager.h"

#include <map>

#include "data/preferences.h"
#include "game/content/localization/localization_service.h"
#include "game/core/services/core_services.h"
#include "game/persistence/saves/save_manager.h"
#include "game/platform/system/platform_service.h"
#include "loop/session.h"
#include "object/type.h"

TYPE(LegalInitializer, "Vantor.Legal.Initialization.LegalInitializer") {}

namespace {
constexpr const char *LastVersion = "LastShownAppVersion", *LastNotice = "LastShownConfigKey";
Handle<LegalPopupConfiguration> s_legal;
std::map<LinkTag, int> s_clicks;
// Configuration and clicks belong to one session and must not leak into the next.
const SessionReset s_legalReset([] {
  s_legal = nullptr;
  s_clicks.clear();
});

std::string Saved(const char* key) { return SaveManager::Instance().Load(key, ""); }

// Reads `s_legal` unchecked, so callers test it first. One translated message of the two is
// enough.
bool HasMessage() {
  return LegalRequirementsManager::HasLocalizedString(s_legal->MessageKey) ||
         LegalRequirementsManager::HasLocalizedString(s_legal->ModernMessageKey);
}
}  // namespace

void LegalInitializer::InitializeModule() {
  s_legal = DynamicConfiguration::Create<LegalPopupConfiguration>();
  s_legal->Load();
  OnSuccess();
}

namespace LegalRequirementsManager {
const Handle<LegalPopupConfiguration>& Configuration() { return s_legal; }

bool ShouldShowPopup() {
  // If "A" was confirmed and the configuration now says "B", the notice is due again.
  return s_legal && s_legal->Enabled && HasMessage() && Saved(LastNotice) != s_legal->MessageKey;
}

bool ShouldShowUpdate() {
  return s_legal && s_legal->Enabled && HasMessage() &&
         !SaveManager::Instance().Load(s_legal->GetCurrentUpdateSaveKey(), false) &&
         DateTime::Now().ToLocal().Date() >= s_legal->UpdateNoticeDate();
}

bool HasSeenLegalPrompt() { return !Saved(LastVersion).empty() || !Saved(LastNotice).empty(); }

bool HasLocalizedString(const std::string& key) {
  const std::string text = key.empty() ? "" : TranslatedText(key, "");
  // A translation equal to its key counts as missing, so a notice is not shown with a bare key for
  // its words.
  return !text.empty() && text != key;
}

// Needs a loaded configuration: `s_legal` is used without a check.
void SaveLastShown() {
  SaveManager& saves = SaveManager::Instance();
  const auto application = CoreServices::Get<IApplicationService>();
  saves.Save(LastVersion, application ? application->Version() : "");
  saves.Save(LastNotice, s_legal->MessageKey);
  if (s_legal->UseNewPopup) saves.Save(s_legal->GetCurrentUpdateSaveKey(), true);
  Preferences::Save();  // now: nobody should have to confirm twice because the game ended soon
}

void AddClick(LinkTag tag) { ++s_clicks[tag]; }
int TimesLinkWasClicked(LinkTag tag) {
  // Looks without inserting, so asking about a link adds no entry.
  const auto found = s_clicks.find(tag);
  return found == s_clicks.end() ? 0 : found->second;
}
}  // namespace LegalRequirementsManager
