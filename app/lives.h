#pragma once
// A scripted play may restart or kill the game, or go on with another tablet. Each life is a process of its own; this
// one starts them one after the other. All lives of a tablet have the same profile.
#include "app/options.h"
#include "app/play/player.h"
#include "object/date_time.h"

using LiveOnce = int (*)(int count, char** arguments);  // what `main` does with the arguments of one life
int PlayAllLives(const Options& options, int count, char** arguments, LiveOnce live);

// For the process of one life: where it begins, and how it hands over to the next one.
struct Life {
  size_t FirstLine = 0;
  DateTime Clock;  // goes on from one life to the next; unset in the first
  std::string Tablet = "one";
};
Life ReadLife(const Options& options);
[[noreturn]] void EndLife(const Options& options, const NextLife& next);
