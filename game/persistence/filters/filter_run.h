#pragma once
// Conditional values inside a configuration:
//
//   { "Interval": 60,
//     "Filters": {
//       "RegionFilter": { "Priority": 1, "Content": [
//         { "Countries": ["CA"], "Overrides": { "Interval": 30 } } ] } } }
//
// Each entry whose condition holds replaces whole values at the top of the content. Later entries win over earlier
// ones, and filters of a higher priority over those of a lower one.
#include "object/event.h"

class FilterableConfiguration;
class JsonFile;

void ProcessFilters(const JsonFile& content, FilterableConfiguration& configuration);  // fills its overrides

// Makes all configurations filter anew when something that their filters ask for has changed.
namespace FilterStatusHandler {
void RegisterCallback(Handler<> reload);
void UpdateFilterStatuses();
}  // namespace FilterStatusHandler
