#pragma once
// AppPage: where a tap on one of the maker's games leads outside of this one, and how the maker learns where it came
// from. Only after a grown-up's answer: exit_gate.h.
//
//   const AppPage page{.StoreKey = app.StoreKey, .Url = app.Url, .Medium = "Ico", .Place = "Dra_LandingPage",
//                      .Source = "Drawer"};
//   activity.PromptStore(page.CampaignName());                     // "VN_VIX_T1EN_P00_Ico_Dra_LandingPage"
//   page.Open();
#include <string>

struct AppPage {
  std::string StoreKey;
  std::string Url;     // opened in place of the store's page
  std::string Medium;  // what was tapped: "Ico", "Img", "Vid"
  std::string Place;   // the end of the campaign's name
  std::string Source;

  std::string CampaignName() const;
  void Open() const;
};
