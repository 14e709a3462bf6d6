#pragma once
// Which notice is due, and what grown-ups have done with it.
#include <string>

#include "game/core/startup/module_initializer.h"
#include "game/grownups/legal/legal_popup_configuration.h"

namespace LegalRequirementsManager {
const Handle<LegalPopupConfiguration>& Configuration();  // none before its module has started

bool ShouldShowPopup();     // this notice was never confirmed
bool ShouldShowUpdate();    // a dated one is due, which was not confirmed
bool HasSeenLegalPrompt();  // any notice, ever
bool HasLocalizedString(const std::string& key);
void SaveLastShown();

void AddClick(LinkTag tag);
int TimesLinkWasClicked(LinkTag tag);  // since the program was started
}  // namespace LegalRequirementsManager

class LegalInitializer : public ModuleInitializer<> {
 protected:
  void InitializeModule() override;
  bool IsModuleInitialized() const override { return true; }
};
