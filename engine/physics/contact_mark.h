#pragma once
template <class C, class Listener>
class ContactList;

// What a collider carries for the list of its contacts.
struct ContactMark {
  bool IsTouched = false;  // something about it changed since the last contacts
  bool Restarts = false;   // all its contacts end, even those that go on
};
