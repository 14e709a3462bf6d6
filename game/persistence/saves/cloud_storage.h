#pragma once
// The slot for a store's own cloud. No store that the game comes from has one: nothing is kept there, and whoever asks
// gets his default. What follows a family to its next device is CloudSaving's.
#include <string>
#include <string_view>

struct CloudStorage {
  bool IsCloudAvailable() const { return true; }
  void Init() {}
  bool Sync() { return true; }
  bool ContainsKey(std::string_view key) const { return false; }
  template <class T>
  void Save(std::string_view key, const T& value) {}
  template <class T>
  T Load(std::string_view key, T defaultValue) const {
    return defaultValue;
  }
  void ClearCloudAccount() {}
};
