#include "game/grownups/gate/user_info.h"

#include <algorithm>

#include "game/persistence/saves/save_manager.h"
#include "game/platform/clock/validated_time.h"
#include "loop/session.h"
#include "object/error.h"

namespace {
constexpr const char* BirthYearKey = "BIRTHYEAR";
std::optional<UserInfo> s_userInfo;
const SessionReset s_userInfoReset([] { s_userInfo.reset(); });
}  // namespace

UserInfo& UserInfo::Instance() {
  if (!s_userInfo) {
    s_userInfo.emplace();
    if (!SaveManager::IsInstanceNull()) s_userInfo->Load(SaveManager::Instance());
  }
  return *s_userInfo;
}

void UserInfo::Load(SaveManager& manager) { BirthYear = manager.Load(BirthYearKey, 0); }
void UserInfo::Save(SaveManager& manager) const { manager.Save(BirthYearKey, BirthYear); }

// A tablet whose battery was empty begins in 1970. A child that is asked for its age then would be a grown-up as soon
// as the clock is right.
int UserInfo::CurrentYear() {
  constexpr int Earliest = 2026;  // nobody has played before
  return std::max(ValidatedTime::LocalTime().Year(), Earliest);
}

int UserInfo::GetAgeInYears(int birthYear) {
  if (birthYear < 0) throw RangeError("birthYear", "birthYear cannot be negative.");
  return std::max(0, CurrentYear() - birthYear);
}
