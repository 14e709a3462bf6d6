#pragma once
// Which of the maker's games a device has.
//
//   if (AppFilter::IsAppInstalled("BEE")) ...
//
// For each game it is kept since when it is there, and since when it is gone.
#include <string>

#include "object/value.h"

namespace AppFilter {
bool IsAppInstalled(const std::string& app);  // as the record says; false before there is one
}

// Packages with the letters of their apps. The network's configuration adds to them.
namespace VantorStudiosAndroidPackageIds {
ValueMap& DefaultPackageMapping();
}

class AppsQueryService {
 public:
  std::string GetListOfInstalledApps();                 // "BEE,VIX"; also brings the kept dates up to date
  std::string QuerySchemeToAppAcronym(ValueMap& apps);  // the same list for any table. The studio's own app leaves it

 private:
  void NoteInstallation(const std::string& app, bool isInstalled);

  bool _isStatusUpdated = false;  // the dates are looked at once a run
  std::string _history;           // "BEE_2026-12-18_Installed;MLN_NotInstalled_NotInstalled"
};
