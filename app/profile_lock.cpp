#include "app/profile_lock.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <filesystem>
#include <thread>

#include "device/app.h"

ProfileLock::ProfileLock(const std::string& profile) {
  std::error_code ignored;
  std::filesystem::create_directories(profile, ignored);
  _file = open((profile + "/lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644);
  constexpr int Tries = 20;
  for (int i = 0; i < Tries; ++i) {
    struct flock lock {};
    lock.l_type = F_WRLCK;
    if (fcntl(_file, F_SETLK, &lock) == 0 || (errno != EACCES && errno != EAGAIN)) return;
    if (i == 0 && fcntl(_file, F_GETLK, &lock) == 0 && lock.l_type != F_UNLCK) App::CallToFront(lock.l_pid);
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
  }
  _isHeld = false;
}

ProfileLock::~ProfileLock() {
  if (_file >= 0) close(_file);
}
