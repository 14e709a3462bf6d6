#pragma once
// DESCRIBED; inside a class opens its private members to its description (see type.h). It is all that a header needs.
template <class T>
struct TypeDescriber;

#define DESCRIBED  \
  template <class> \
  friend struct ::TypeDescriber
