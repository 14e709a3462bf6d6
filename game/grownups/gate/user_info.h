#pragma once
// UserInfo: the player's year of birth, as a gate has asked for it.
//
//   if (UserInfo::Instance().IsUnderage()) ...
#include "object/object.h"

class SaveManager;

class UserInfo {
 public:
  static UserInfo& Instance();  // with what is saved, once there is a save manager

  int AdulthoodAge = 0;  // 0: nobody counts as grown up
  int BirthYear = 0;

  int Age() const { return GetAgeInYears(BirthYear); }
  bool IsUnderage() const { return AdulthoodAge < 1 || Age() < 1 || Age() < AdulthoodAge; }
  void Load(SaveManager& manager);
  void Save(SaveManager& manager) const;

  static int CurrentYear();                 // of the validated clock, and never one before this game
  static int GetAgeInYears(int birthYear);  // 0 for a year to come; a RangeError for one below 0
};
