#pragma once
// RoadToMap: whoever is on the way to the map may first be led through a word to the parents, and in the very first run
// a film. Each comes at most once a run, and only if there is something to show; otherwise its scene is not even
// loaded.
//
//   RoadToMap::Open();                               // as soon as anything may ever show
//   if (RoadToMap::IsWarningDue()) return;           // nothing shows by itself before the parents have been told
#include <string>
#include <string_view>

#include "object/event.h"

namespace RoadToMap {
extern Event<> OnDidPassAdWarningView;  // parents have been told, or asked

void Open();
bool IsWarningDue();

// What parents see first when they are told. None: there is nothing to tell.
enum class Word { None, Question, Message };
Word FirstWord();
bool KnowsYearOfBirth();

constexpr const char* IntroLocation = "IntroVideo";

// For the screens on this road: to the map, or to the next of them. Returns false while the flow cannot take it.
constexpr const char* ToMap = "GO_TO_MAIN_MENU";
bool LeadOn(const std::string& action = ToMap);
void HideCurtain();  // of a room that was left
}  // namespace RoadToMap
