#pragma once
// The end of the display, as when its user logs out: the game keeps everything and ends with it.
void WatchDisplay();
