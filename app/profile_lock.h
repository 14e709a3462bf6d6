#pragma once
// A profile belongs to one game; two would overwrite each other's saves.
//
//   const ProfileLock lock(Files::Profile());
//   if (!lock.IsHeld()) return;                  // the game that has it has come to the front
#include <string>

class ProfileLock {
 public:
  // Waits a moment for a game that is just ending. Signals must be caught already: the next start sends one.
  explicit ProfileLock(const std::string& profile);
  ~ProfileLock();
  ProfileLock(const ProfileLock&) = delete;

  bool IsHeld() const { return _isHeld; }  // also where nobody can write

 private:
  int _file;
  bool _isHeld = true;
};
