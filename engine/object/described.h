#pragma once
// DESCRIBED; inside a class opens its private members to its description (see type.h). It is all that a header needs.
template <class T>
struct TypeDescriber;
template <class T>
struct OverriddenCallbacks;  // which of the engine's callbacks T overrides; defined beside those callbacks

#define DESCRIBED                \
  template <class>               \
  friend struct ::TypeDescriber; \
  template <class>               \
  friend struct ::OverriddenCallbacks
