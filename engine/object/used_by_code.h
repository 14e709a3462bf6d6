#pragma once
// UsedByCode: the types that the program itself makes. The build asks, to find those that nobody uses.
#include <typeinfo>
#include <vector>

class UsedByCode {
 public:
  static std::vector<const std::type_info*>& All();  // filled before main begins

  template <class T>
  static void Note() {
    (void)s_isNoted<T>;
  }

 private:
  template <class T>
  static inline const bool s_isNoted = (All().push_back(&typeid(T)), true);
};
