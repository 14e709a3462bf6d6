/*
 * Keeps two lists, elements and reserved screen areas, and looks both up by id without regard to
 * letter case. Elements may be listed more than once, and the first match wins; a reservation's id
 * has to be unique among the living ones. Entries whose object has died stay in the lists and are
 * skipped by lookups and by the calls that show or hide several elements.
 */
#include "game/ui/elements/ui_service.h"

#include <algorithm>

#include "data/text.h"

namespace {
// Turns a Ref into a reference, or throws with the argument's name. The calls for a single object
// go through it, whereas those that take a list pass over empty entries.
template <class T>
T& Required(const Ref<T>& argument, const char* name) {
  if (!argument) throw NullArgumentError(name);
  return *argument;
}
bool IsSame(std::string_view a, std::string_view b) { return Compare(a, b, TextOrder::IgnoreCase) == 0; }
bool Has(const UIElements& elements, const Ref<IUIElement>& element) {
  return std::find(elements.begin(), elements.end(), element) != elements.end();
}
}  // namespace

// There is no test for duplicates: an element added twice needs two Removes.
void UIService::Add(Ref<IUIElement> element) { _elements.emplace_back(Required(element, "element")); }

void UIService::Add(Ref<IScreenSpaceReservation> reservation) {
  const std::string id = Required(reservation, "reservation").ID();
  if (FindReservation(id)) throw ArgumentError("reservation", "There is one with the id \"" + id + '"');
  _screenSpaceReservations.push_back(reservation);
}

Ref<IUIElement> UIService::Get(std::string_view id) const {
  for (const Ref<IUIElement>& element : _elements)
    if (element && IsSame(element->ID(), id)) return element;
  return {};
}

// Takes out the first entry of this very object, not of its id; an unknown one is ignored.
void UIService::Remove(Ref<IUIElement> element) {
  Required(element, "element");
  const auto found = std::find(_elements.begin(), _elements.end(), element);
  if (found != _elements.end()) _elements.erase(found);
}

// The pointer leads into the vector, so it holds only until the list next grows or shrinks.
Ref<IScreenSpaceReservation>* UIService::FindReservation(std::string_view id) {
  for (Ref<IScreenSpaceReservation>& reservation : _screenSpaceReservations)
    if (reservation && IsSame(reservation->ID(), id)) return &reservation;
  return nullptr;
}

// Goes by id, so a different reservation with the same id removes the listed one too.
void UIService::Remove(Ref<IScreenSpaceReservation> reservation) {
  const std::string id = Required(reservation, "reservation").ID();
  std::erase_if(_screenSpaceReservations, [&](const auto& other) { return other && IsSame(other->ID(), id); });
}

void UIService::Hide(Ref<IUIElement> element) { Required(element, "element").Hide(); }
void UIService::Show(Ref<IUIElement> element) { Required(element, "element").Show(); }

// What an element does when it appears or leaves may change the lists: walk over copies. Some may have died.
void UIService::Hide(const UIElements& elements) {
  for (const Ref<IUIElement>& element : UIElements(elements))
    if (element) element->Hide();
}
void UIService::Show(const UIElements& elements) {
  for (const Ref<IUIElement>& element : UIElements(elements))
    if (element) element->Show();
}
void UIService::HideAll() { Hide(_elements); }
void UIService::ShowAll() { Show(_elements); }

void UIService::HideAllExcept(const UIElements& exceptions) {
  UIElements hidden;
  // Tests the collected ones as well, so an element listed twice is hidden once: tray, panel, tray
  // without panel gives just tray. HideAll would tell tray twice.
  for (const Ref<IUIElement>& element : _elements)
    if (!Has(exceptions, element) && !Has(hidden, element)) hidden.push_back(element);
  Hide(hidden);
}

bool UIService::RefreshOccupiedSpace(Ref<IScreenSpaceReservation> reservation) {
  Ref<IScreenSpaceReservation>* found = FindReservation(Required(reservation, "reservation").ID());
  // Overwrites the entry in place, which keeps its position in the order of adding. An id that is
  // not listed is not added, and the answer is false.
  if (found) *found = reservation;
  return found != nullptr;
}

void UIService::Dispose() {
  _elements.clear();
  _screenSpaceReservations.clear();
}
