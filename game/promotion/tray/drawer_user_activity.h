#pragma once
// DrawerUserActivity: what a family does with the drawer on the landing page, and three reports about it.
//
//   DrawerUserActivity::AddTelemetry("entry_point", "LandingPage");
//   DrawerUserActivity::IconTapped("PUD", "PUD_Icon_1.png");
//   DrawerUserActivity::CloseVNLandingPage();                      // "CloseLandingPage"; then it forgets all
#include <string>

namespace DrawerUserActivity {
void AddTelemetry(const std::string& key, std::string value);
void IconTapped(const std::string& app, const std::string& icon);
void AddDrawerAppTappedPosition(int position);  // from 1 on
void PromptStore(const std::string& campaign);  // a page opens

void OpenVNDrawer();        // the drawer has opened
void OpenVNPromptDrawer();  // and a page from it
void CloseVNLandingPage();
}  // namespace DrawerUserActivity
