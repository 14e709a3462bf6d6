/*
 * Works out from the keys of the open views, the lowest first, and an action which views leave,
 * how many stay and how deep popups and the overlay lie. Nothing here keeps state or touches a
 * view: FlowManager takes the indices from WhoLeaves and runs the sequences itself.
 */
#include "game/ui/flow/flow_rules.h"

#include <algorithm>

namespace FlowRules {
namespace {
int IndexOf(const Keys& open, std::string_view key) {
  const auto found = std::find(open.begin(), open.end(), key);
  // An empty key is never found, so an action without a view has no target.
  return key.empty() || found == open.end() ? -1 : int(found - open.begin());
}

bool IsViewWillUnload(const Keys& open, int view, const ActionNode& action) {
  const bool isTop = view + 1 == int(open.size());
  // For a popup action towards A with A, B, C open, the last test below decides: B and C lie above
  // the target and go.
  if (!action.Popup && !action.View.empty()) return true;
  if (!action.Popup && isTop) return true;
  const int target = IndexOf(open, action.View);
  const bool makesWay = action.UnstackPreviousPopup && open.size() >= 2;  // the lowest view stays
  return (isTop && (action.View.empty() || makesWay)) || (action.UnstackAllPopup && view > 0) ||
         (action.Reload && open[size_t(view)] == action.View) || (target >= 0 && target < view);
}
}  // namespace

Leaving WhoLeaves(const Keys& open, const ActionNode& action) {
  Leaving leaving;
  // False only for a plain change to a view not yet open, with two or more open: nobody is asked,
  // and the display starts at once.
  const bool asks = IndexOf(open, action.View) >= 0 || open.size() < 2 || action.Popup || action.View.empty() ||
                    action.UnstackAllPopup || action.UnstackPreviousPopup;
  if (!asks) return leaving;
  for (int i = 0; i < int(open.size()); ++i)
    if ((action.Reload || open[size_t(i)] != action.View) && IsViewWillUnload(open, i, action))
      leaving.Closing.push_back(i);
  leaving.LosesFocus = leaving.Closing.empty() && !open.empty() && !action.View.empty() && action.View != open.back();
  return leaving;
}

int HowManyStay(const Keys& open, const ActionNode& action, std::string_view target) {
  const int count = int(open.size());
  const int known = IndexOf(open, target);
  // With A, B, C open and B as the target, two stay; a reload keeps only A, so that B is made
  // anew.
  if (known >= 0) return action.Reload ? known : known + 1;
  if (!action.Popup) return 0;
  if (action.UnstackAllPopup && count >= 2) return 1;
  if (action.UnstackPreviousPopup && count >= 2) return count - 1;
  return count;
}

float PopupDepth(const FlowDepths& depths, int openViews) {
  return depths.Popup + depths.PopupOffset * float(openViews);
}

float OverlayDepth(const FlowDepths& depths, const ViewNode* target, float topDepth) {
  if (!target && depths.OverlayOffset == 0) return depths.Overlay;
  // The top depth plus the offset, but never beyond Overlay: 50 + 5 with Overlay at 40 gives 40.
  return std::min(topDepth + (target ? target->OverlayOffset : depths.OverlayOffset), depths.Overlay);
}
}  // namespace FlowRules
