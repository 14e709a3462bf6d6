/*
 * Filters and reorders the app names that a server lists, separately for hub, button and tray, and
 * finds the place from which a repeated showing goes on. The three builders work on lists of their
 * own and leave the caller's as it was. They share the availability check and the limit, but the
 * order of moving and cutting differs, and that order decides which apps survive a short limit.
 */
#include "game/promotion/apps/app_lists.h"

#include <algorithm>
#include <set>

#include "data/text.h"
#include "game/persistence/saves/save_manager.h"
#include "game/promotion/network/creatives_configuration.h"
#include "game/promotion/network/distribution_configuration.h"
#include "game/promotion/network/installed_apps.h"
#include "game/promotion/network/vantor_network_service.h"

namespace AppLists {
namespace {
// Also a negative number, which keeps none.
void Limit(Apps& apps, int maximum) {
  if (maximum != 0 && apps.size() > size_t(std::max(maximum, 0))) apps.resize(size_t(std::max(maximum, 0)));
}

void DropBlocked(Apps& apps) {
  std::erase_if(apps, [](const std::string& app) { return !VantorNetworkDistributionUtility::IsAppAvailable(app); });
}

bool IsNotInstalled(const std::string& app) { return !AppFilter::IsAppInstalled(app); }
}  // namespace

Apps ForHub(Apps listed, const Rules& rules) {
  DropBlocked(listed);
  if (!rules.ShowsInstalled) std::erase_if(listed, AppFilter::IsAppInstalled);
  // Stable, so that the server's order holds within both groups. As this comes before the limit,
  // installed apps are the first to be cut.
  if (rules.MovesInstalled) std::stable_partition(listed.begin(), listed.end(), IsNotInstalled);
  // After the partition, which would otherwise move an installed "AAB" away from its place. The
  // limit still applies to it: a maximum of 4 cuts it off in fifth place.
  PlaceGuest(listed);
  Limit(listed, rules.MaxNbIconToShow);
  return listed;
}

Apps ForButton(Apps listed, bool movesInstalled, int enough, int maximum) {
  if (movesInstalled) {
    const std::string installed = ListOfInstalledApps();
    const auto first = std::stable_partition(listed.begin(), listed.end(), [&](const std::string& app) {
      // Without an underscore, find gives npos and substr keeps the whole name.
      return installed.find(app.substr(0, app.find('_'))) == installed.npos;
    });
    // With `enough` at 3, four apps that are not installed out of six push the other two out; with
    // only two such apps all six stay.
    if (first - listed.begin() >= enough) listed.erase(first, listed.end());
  }
  DropBlocked(listed);
  Limit(listed, maximum);
  return listed;
}

Apps ForTray(const Apps& listed, const Rules& rules) {
  Apps apps;
  std::set<std::string> known;
  for (const std::string& app : listed) {
    if (!rules.ShowsInstalled && AppFilter::IsAppInstalled(app)) continue;
    if (!VantorNetworkDistributionUtility::IsAppAvailable(app)) continue;
    // The insert comes last, so only apps that passed all checks are remembered. A repeated name
    // fails it, and the first one keeps its place.
    if (VantorNetworkCreativesConfiguration::GetAppMetadata(app) && known.insert(app).second) apps.push_back(app);
  }
  // Cut before moving, unlike in ForHub. With a limit of 2 and A, B, C listed, of which A is
  // installed but may be shown, the tray has B, A where the hub has B, C.
  Limit(apps, rules.MaxNbIconToShow);
  if (rules.MovesInstalled) std::stable_partition(apps.begin(), apps.end(), IsNotInstalled);
  return apps;
}

void PlaceGuest(Apps& apps) {
  const auto guest = std::find(apps.begin(), apps.end(), "AAB");
  if (guest == apps.end()) return;
  apps.erase(guest);
  // Measured after the erase: of three apps two are left, so it goes in at index 2, the end.
  apps.insert(apps.begin() + std::min<ptrdiff_t>(4, std::ssize(apps)), "AAB");
}

std::string ListOfInstalledApps() {
  return VantorNetworkService::IsReady() ? VantorNetworkService::UserTelemetry().ListOfInstalledApps : "";
}
}  // namespace AppLists

AppCycle CycleNamed(const std::string& name) {
  const auto is = [&](const char* other) { return Compare(name, other, TextOrder::IgnoreCase) == 0; };
  return is("ResumeCycle") ? AppCycle::ResumeCycle : is("SessionCycle") ? AppCycle::SessionCycle : AppCycle::NoCycle;
}

int PlaceInCycle(AppCycle cycle, const std::string& saveKey, int present, int count) {
  if (cycle == AppCycle::NoCycle) return 0;
  if (cycle == AppCycle::ResumeCycle) present = SaveManager::Instance().Load(saveKey, present);
  // A place beyond a list that has become shorter starts over: 4 of 3 gives 0. An empty list gives
  // 0 too, so check for that before using it as an index.
  return present >= 0 && present < count ? present : 0;
}
