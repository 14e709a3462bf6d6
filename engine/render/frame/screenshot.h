#pragma once
namespace Screenshots {
void Take();  // at the end of a frame: those that were asked for
}
