#pragma once
// The tab "Engine Console": the last lines of the log, with their colours. It hears them from when it is first opened,
// or, if it is asked to, from the game's launch on.
#include <deque>

#include "game/dashboard/content_tab.h"
#include "object/log.h"

class EngineConsoleTab : public ContentTab {
 public:
  static constexpr const char* TabName = "Engine Console";

  void Load() override;

  static void SetListening(bool isListening);
  static const std::deque<LogLine>& Lines();  // the oldest first
  static int LineCount();                     // ever heard
  static int Limit();
  static void SetLimit(int limit);
  static void Clear();
};
