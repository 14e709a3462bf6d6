#pragma once
// Tells the time by datagrams, as time servers on the network do.
#include <atomic>
#include <cstdint>
#include <thread>

#include "object/date_time.h"

enum class TimeAnswer { Right, None, Zero, Foreign };  // Foreign: in answer to somebody else's question

class TimeServer {
 public:
  TimeServer();
  ~TimeServer();

  uint16_t Port() const { return _port; }  // on 127.0.0.1
  void Misbehave(TimeAnswer answer) { _answer = answer; }
  void SetTime(DateTime time) { _time = time.Ticks; }  // unset: the machine's
  int Requests() const { return _requests; }

 private:
  void Work();

  int _socket;
  uint16_t _port = 0;
  std::atomic<TimeAnswer> _answer = TimeAnswer::Right;
  std::atomic<int64_t> _time = 0;
  std::atomic<int> _requests = 0;
  std::atomic<bool> _isEnding = false;
  std::thread _thread;
};
