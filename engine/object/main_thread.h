#pragma once
// The thread that all game logic runs on: the one that started the program.
bool OnMainThread();
