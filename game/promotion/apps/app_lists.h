#pragma once
// Which games hub, button and tray show of those that a server lists, and in which order. They look alike, and are not:
// each treats games that the device has in its own way. None shows what may not be shown in the player's country.
//
//   const std::vector<std::string> apps = AppLists::ForHub(listed, {.MovesInstalled = true, .ShowsInstalled = false});
#include <string>
#include <vector>

namespace AppLists {
using Apps = std::vector<std::string>;
constexpr int Most = 32;  // whose icons are fetched and shown, however long a server's list is

struct Rules {
  bool MovesInstalled = true;   // behind the others
  bool ShowsInstalled = false;  // at all
  int MaxNbIconToShow = 0;      // 0: any number
};
Apps ForHub(Apps listed, const Rules& rules);
// Installed ones are dropped, unless fewer than `enough` are left: then they follow behind. Here "BEE_2" is another
// look of "BEE", and a name within another one counts as installed.
Apps ForButton(Apps listed, bool movesInstalled, int enough, int maximum);
// Each game once, and only if there are creatives for it. It may still be turned: then comes PlaceGuest.
Apps ForTray(const Apps& listed, const Rules& rules);

// "AAB" stands fifth, or last among fewer.
void PlaceGuest(Apps& apps);

std::string ListOfInstalledApps();  // "BEE,VIX"; empty while nobody knows
}  // namespace AppLists

// How a list goes on from one showing to the next.
enum class AppCycle { NoCycle = 0, SessionCycle = 1, ResumeCycle = 2 };
AppCycle CycleNamed(const std::string& name);  // in any case of letters; NoCycle if there is none
// The place in a list of `count` from which it goes on. In this run it has come to `present`; ResumeCycle knows better,
// by what is saved under that key.
int PlaceInCycle(AppCycle cycle, const std::string& saveKey, int present, int count);
