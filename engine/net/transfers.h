#pragma once
// The thread that talks to servers. What it hands over is guarded by Lock; the main thread takes it once a frame.
#include <atomic>
#include <condition_variable>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

#include "object/bytes.h"

struct Transfer {
  // Fixed once it has begun.
  std::string Method, Url, PinnedKey;
  std::map<std::string, std::string> Headers;
  Bytes Body;
  int64_t MostBytesPerSecond = 0;  // 0: as fast as it goes

  // Guarded.
  bool HasAnswer = false;  // status, length and headers hold
  int64_t Status = 0, Length = -1;
  std::map<std::string, std::string> ReplyHeaders;
  Bytes Waiting;        // received, not yet taken
  bool IsHeld = false;  // the server waits until something is taken
  bool HasEnded = false;
  std::string StatusLine;  // "HTTP/1.1 404 Not Found"
  std::string Error;       // "" at a good end
};

class Transfers {
 public:
  static constexpr size_t MostWaiting = 1 << 20;  // bytes between network and game

  static Transfers& Get();
  static void End();  // of all of them, with the session
  ~Transfers();

  void Begin(std::shared_ptr<Transfer> transfer);
  void Resume(std::shared_ptr<Transfer> transfer);  // after something was taken
  void Stop(const std::shared_ptr<Transfer>& transfer);
  // The time of a handshake with a host in milliseconds; below 0 if there is none.
  void Ping(std::string host, std::function<void(double)> answer);
  static bool IsPinging() { return PingsUnderWay > 0; }
  void Trust(std::string authority);

  static inline std::atomic<int> PingsUnderWay = 0;
  std::mutex Lock;
  std::condition_variable Arrived;

 private:
  struct Running;
  Transfers();
  void Do(std::function<void()> command);
  void Work(std::stop_token stop);
  void Finish(void* handle, int result);

  std::vector<std::function<void()>> _commands;  // guarded by Lock
  std::map<void*, std::unique_ptr<Running>> _running;
  std::string _authority;
  void* _multi;
  std::jthread _thread;
};
