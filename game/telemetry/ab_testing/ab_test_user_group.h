#pragma once
// The variant of a test that the configuration server has chosen for this child's game. Kept in the signed save file.
#include <string>
#include <vector>

struct ABTestUserGroup {
  std::string Name, Variant;
  std::vector<std::string> ConfigsAffected;  // whose contents differ in it

  bool IsComplete() const { return !Name.empty() && !Variant.empty() && !ConfigsAffected.empty(); }
  std::string ConfigsText() const;  // "Flow,Ads"

  static bool HasExistingData();
  static ABTestUserGroup Load();
  void Save() const;
  static void Remove();
};
