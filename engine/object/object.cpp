#include "object/object.h"

#include <cassert>
#include <cstdlib>
#include <cstring>
#include <limits>

#include "object/log.h"
#include "object/main_thread.h"

// Each living object holds one slot of a table; a Ref remembers slot and id and is alive while they agree.
// Free slots form a list inside the table: a negative entry names the next free one.
namespace {
constexpr uint32_t FirstSlots = 256;
constinit int32_t s_firstLives[FirstSlots] = {};
constinit uint32_t s_slotCount = FirstSlots;
constinit uint32_t s_usedSlots = 1;  // slot 0 is what empty references point to
constinit uint32_t s_freeSlot = 0;
constinit int32_t s_lastId = 0;

uint32_t TakeSlot() {
  if (s_freeSlot != 0) {
    uint32_t slot = s_freeSlot;
    s_freeSlot = uint32_t(-detail::s_lives[slot] - 1);
    return slot;
  }
  if (s_usedSlots == s_slotCount) {
    auto* larger = static_cast<int32_t*>(std::malloc(sizeof(int32_t) * s_slotCount * 2));
    if (!larger) throw std::bad_alloc();
    std::memcpy(larger, detail::s_lives, sizeof(int32_t) * s_slotCount);
    if (detail::s_lives != s_firstLives) std::free(detail::s_lives);
    detail::s_lives = larger;
    s_slotCount *= 2;
  }
  return s_usedSlots++;
}
}  // namespace

namespace detail {
constinit int32_t* s_lives = s_firstLives;

void ThrowMissing(const std::type_info& type) {
  throw MissingObjectError("The " + TypeText(type) + " is missing: never assigned, or destroyed");
}
}  // namespace detail

Object::Object() {
  assert(OnMainThread());
  _slot = TakeSlot();
  assert(s_lastId < std::numeric_limits<int32_t>::max());
  _id = ++s_lastId;
  detail::s_lives[_slot] = _id;
}

Object::~Object() { Retire(); }

bool Object::IsRetired() const { return detail::s_lives[_slot] != _id; }

void Object::Retire() {
  if (IsRetired()) return;
  detail::s_lives[_slot] = -int32_t(s_freeSlot) - 1;
  s_freeSlot = _slot;
}
