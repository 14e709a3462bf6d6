#pragma once
// Assets that hold each other in a circle never lose their last holder. This finds those that nobody else holds, by the
// handles in described fields, and frees them.
namespace UnusedAssets {
void FreeCircles();
}
