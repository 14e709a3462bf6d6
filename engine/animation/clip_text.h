#pragma once
// Clips written by hand, as NAME.clip.json: for lids, menus and lamps, and for everything that models know nothing of.
//
//   { "wrap": "Once",
//     "events": [ { "time": 0.4, "call": "Ring", "with": 2 } ],
//     "tracks": {
//       "Lid":   { "rotation": { "ease": "OutBack", "0": [0, 0, 0], "0.4": [-80, 0, 0] }, "active": { "0": true } },
//       "Lamp":  { "Light.Intensity": { "0": 0, "0.5": 1 }, "Light.Tint": { "0": "#FFC080" } },
//       "Face":  { "morphs": { "smile": { "0": 0, "1": 1 } } } } }
//
// Tracks stand under the path of their object, "" for the playing object itself. Without an "ease" a value changes
// evenly from key to key; switches jump. It is as long as its last key unless it has a "length".
#include "animation/model_clips.h"
#include "authored/mistakes.h"
#include "authored/node.h"

ClipSource ReadClipText(const Node& text, Mistakes& mistakes);
