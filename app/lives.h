#pragma once
// A scripted play may restart or kill the game. Each life is a process of its own with the same profile; this one
// starts them one after the other.
#include "app/options.h"
#include "app/play/player.h"
#include "data/date_time.h"

int PlayAllLives(const Options& options, int count, char** arguments);

// For the process of one life: where it begins, and how it hands over to the next one.
struct Life {
  size_t FirstLine = 0;
  DateTime Clock;  // goes on from one life to the next; unset in the first
};
Life ReadLife(const Options& options);
[[noreturn]] void EndLife(const Options& options, const NextLife& next);
