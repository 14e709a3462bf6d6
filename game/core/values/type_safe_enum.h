#pragma once
// TypeSafeEnum: an enumeration whose values are objects, and so can bear more than a number.
//
//   struct Season : TypeSafeEnum {
//     static const Season Spring, Winter;
//     using TypeSafeEnum::TypeSafeEnum;
//   };
//   const Season Season::Spring("Spring"), Season::Winter("Winter");      // each under the name of its field
//   const Season& now = TypeSafeEnum::CastedImplicitOperator<Season>("Winter");
//
// What data names, or needs nothing but a name, is a plain enumeration with a description.
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

class TypeSafeEnum {
 public:
  explicit TypeSafeEnum(std::string value = {});
  TypeSafeEnum(const TypeSafeEnum&) = delete;
  virtual ~TypeSafeEnum();

  const std::string& Value() const { return _value; }
  bool operator==(const TypeSafeEnum& other) const { return this == &other; }
  // All of this one's class, in the order of making; of several with one name the last.
  std::vector<const TypeSafeEnum*> Values() const;

  // An InvalidCastError for a name that no value bears.
  static const TypeSafeEnum& ImplicitOperator(std::string_view value);  // of any class, the one made last
  template <class T>
  static const T& CastedImplicitOperator(std::string_view value) {  // of exactly that class, the one made first
    return static_cast<const T&>(Named(typeid(T), value));
  }

 private:
  static const TypeSafeEnum& Named(const std::type_info& type, std::string_view value);
  std::string _value;
};
