/*
 * Maps C++ types to kinds at compile time. KindOf asks KindFor, which prefers a TextForm or
 * NumbersForm and otherwise falls back to detail::Chosen, where containers, references, events and
 * the rest are matched by their form. The classes in detail fill in the abstract shapes for one
 * type by casting the untyped pointer back to it. Kinds with values inside ask KindOf for the
 * inner kinds and hand the FieldCopy down as they copy, until references ask it for their twins.
 * Event arguments and method parameters share one passed form, so that a wired call can carry them
 * as untyped pointers.
 */
#pragma once
// Which FieldKind a C++ type has. KindOf<M>() answers for every type; specialise TextForm for one that data writes as a
// text, or KindFor for one that needs a kind of its own.
#include <array>
#include <concepts>
#include <limits>
#include <map>
#include <tuple>

#include "object/event.h"
#include "object/field_copy.h"
#include "object/field_kind.h"
#include "object/guid.h"
#include "object/maths.h"
#include "object/type_info.h"
#include "object/type_method.h"

// Declarations are enough to match these templates in detail::Chosen; the full definition is
// needed once a kind for such a type is instantiated.
template <class T>
class Handle;  // both in assets/
template <class T>
class AssetRef;

// Declared here because KindOf names it, and defined at the end, after the classes it chooses
// from.
template <class M>
struct KindFor;

// There is one static kind for each type, made at the first call and kept until the program ends,
// so pointers to kinds may be stored as PassedKinds does. Classes below Object are settled here,
// before KindFor: a TextForm for one of them would have no effect.
template <class M>
const FieldKind& KindOf() {
  if constexpr (std::is_base_of_v<Object, M>) {
    static const ObjectKind kind(typeid(M), sizeof(M));
    return kind;
  } else {
    // The constructors of the kinds in detail don't ask KindOf for inner kinds; Element, Inner and
    // the like do so when called. That way a record with a list of itself cannot re-enter this
    // initialisation. Keep it so in a new kind.
    static const typename KindFor<M>::Type kind;
    return kind;
  }
}

// Has no general definition, so the requires clause at KindFor fails for a type without a
// specialisation and the choice moves on. A specialisation must be visible before the type's kind
// is first instantiated.
template <class M>
struct TextForm;
template <>
struct TextForm<std::string> {
  static constexpr const char* Expected = "a text";
  static std::string Write(const std::string& value) { return value; }
  static bool Read(std::string_view text, std::string& value) { return value = text, true; }
};
template <>
struct TextForm<Guid> {
  static constexpr const char* Expected = "a GUID";
  static std::string Write(const Guid& value) { return value ? value.Text() : ""; }
  static bool Read(std::string_view text, Guid& value) {
    // An empty text reads as the empty Guid, the counterpart of Write. A text that Parse refuses
    // returns false and leaves the value as it was.
    const auto parsed = text.empty() ? Guid() : Guid::Parse(text);
    if (parsed) value = *parsed;
    return parsed.has_value();
  }
};
template <>
struct TextForm<NameHash> {
  static constexpr const char* Expected = "a name";
  static std::string Write(const NameHash& value);  // "#-12": the name itself is gone
  static bool Read(std::string_view text, NameHash& value);
};

// A type that is nothing but a few floats in a row.
template <class M>
struct NumbersForm;
// Parts must follow the order of the floats in memory, because NumbersKind::Numbers hands out the
// value itself as a row of floats. NumbersOf checks their number at compile time, but not their
// order.
template <>
struct NumbersForm<Vec2> {
  static constexpr auto Means = NumbersKind::Meaning::Vector;
  static constexpr std::string_view Parts[] = {"x", "y"};
};
template <>
struct NumbersForm<Vec3> {
  static constexpr auto Means = NumbersKind::Meaning::Vector;
  static constexpr std::string_view Parts[] = {"x", "y", "z"};
};
template <>
struct NumbersForm<Vec4> {
  static constexpr auto Means = NumbersKind::Meaning::Vector;
  static constexpr std::string_view Parts[] = {"x", "y", "z", "w"};
};
template <>
struct NumbersForm<Rect> {
  static constexpr auto Means = NumbersKind::Meaning::Vector;
  static constexpr std::string_view Parts[] = {"x", "y", "width", "height"};
};
template <>
struct NumbersForm<Quat> {
  static constexpr auto Means = NumbersKind::Meaning::Rotation;
  static constexpr std::string_view Parts[] = {"x", "y", "z", "w"};
};
template <>
struct NumbersForm<Color> {
  static constexpr auto Means = NumbersKind::Meaning::Color;
  static constexpr std::string_view Parts[] = {"r", "g", "b", "a"};
};

namespace detail {

// Gives a shape what follows from M alone: its type, its size, how to make one, and typed access.
// Typed checks nothing, so the pointer must really point to an M.
template <class M, class Kind>
class KindBase : public Kind {
 public:
  std::shared_ptr<void> Make() const override {
    if constexpr (std::is_default_constructible_v<M> && !std::is_abstract_v<M>) {
      // The wrapper lets arrays be made as well: `new` of an E[N] would give an E* and call for
      // delete[]. The braces zero numbers, and the pointer serves as one to the value because
      // Value is the sole member.
      struct Made {
        M Value{};
      };
      return this->Own(new Made, [](void* made) { delete static_cast<Made*>(made); });
    } else {
      return nullptr;
    }
  }

 protected:
  // Numbers and enumerations count as plain here. Lists and records don't, even if they hold
  // nothing but numbers, and so have to go through Copy.
  KindBase() : Kind(Kind::Is, typeid(M), sizeof(M), std::is_arithmetic_v<M> || std::is_enum_v<M>) {}
  // For shapes whose own constructors settle shape and plainness, as NumbersKind and ReferenceKind
  // do.
  template <class... A>
  explicit KindBase(const std::type_info& type, A&&... arguments) : Kind(type, std::forward<A>(arguments)...) {}

  static M& Typed(void* value) { return *static_cast<M*>(value); }
  static const M& Typed(const void* value) { return *static_cast<const M*>(value); }
};

// Copied as C++ copies it.
template <class M, class Kind>
class ValueKind : public KindBase<M, Kind> {
 public:
  void Copy(void* to, const void* from, FieldCopy&) const override { this->Typed(to) = this->Typed(from); }

 protected:
  using KindBase<M, Kind>::KindBase;
};

class SwitchOf final : public ValueKind<bool, SwitchKind> {
 public:
  std::string Expected() const override { return "true or false"; }
};

template <class M>
class NumberOf final : public ValueKind<M, NumberKind> {
 public:
  bool IsWhole() const override { return std::is_integral_v<M>; }
  // A 64-bit integer beyond 2^53 may be rounded here, while GetWhole of a fraction cuts it off:
  // 2.9 gives 2. IsWhole tells which of the two fits.
  double Get(const void* value) const override { return double(this->Typed(value)); }
  int64_t GetWhole(const void* value) const override { return int64_t(this->Typed(value)); }
  bool Set(void* value, double number) const override {
    if constexpr (std::is_integral_v<M>) {
      // The bound lies just below 2^63, so the cast to int64_t is defined, and NaN fails the
      // comparison. For a uint8_t, 2.5 is refused here, while 300 gets as far as SetWhole and is
      // refused there.
      return std::abs(number) < 9.2e18 && number == std::trunc(number) && SetWhole(value, int64_t(number));
    } else {
      this->Typed(value) = M(number);
      return true;
    }
  }
  bool SetWhole(void* value, int64_t number) const override {
    if constexpr (std::is_integral_v<M>) {
      // Compares by value whatever the signs of the types are: -1 does not fit an unsigned type,
      // though a plain cast would wrap it round. Floating types skip the check and may round, so
      // 16777217 becomes 16777216 in a float.
      if (!std::in_range<M>(number)) return false;
    }
    this->Typed(value) = M(number);
    return true;
  }
  std::string Expected() const override {
    if constexpr (!std::is_integral_v<M>) return "a number";
    // Types of one byte name their limits: a uint8_t expects "a whole number from 0 to 255".
    if constexpr (sizeof(M) == 1)
      return "a whole number from " + std::to_string(int(std::numeric_limits<M>::min())) + " to " +
             std::to_string(int(std::numeric_limits<M>::max()));
    return std::is_unsigned_v<M> ? "a whole number, not below 0" : "a whole number";
  }
};

template <class M>
class EnumerationOf final : public ValueKind<M, EnumerationKind> {
 public:
  int64_t Get(const void* value) const override { return int64_t(this->Typed(value)); }
  // Does not check that the number is one of the members in Info(); a caller that cares has to
  // look it up first.
  void Set(void* value, int64_t member) const override { this->Typed(value) = M(member); }
};

template <class M>
class TextOf final : public ValueKind<M, TextKind> {
 public:
  std::string Get(const void* value) const override { return TextForm<M>::Write(this->Typed(value)); }
  bool Set(void* value, std::string_view text) const override { return TextForm<M>::Read(text, this->Typed(value)); }
  std::string Expected() const override { return TextForm<M>::Expected; }
};

template <class M>
class NumbersOf final : public ValueKind<M, NumbersKind> {
 public:
  // Padding or a further member would shift the row of floats, so it fails to compile. For Vec3
  // that means 3 parts of 4 bytes, 12 in all.
  static_assert(sizeof(M) == std::size(NumbersForm<M>::Parts) * sizeof(float));
  NumbersOf()
      : ValueKind<M, NumbersKind>(typeid(M), sizeof(M), NumbersForm<M>::Means,
                                  std::vector(std::begin(NumbersForm<M>::Parts), std::end(NumbersForm<M>::Parts))) {}
};

// Copying comes from RecordKind, which goes by the described fields rather than by the assignment
// of M; this adds Make.
template <class M>
class RecordOf final : public KindBase<M, RecordKind> {};

template <class M>
class OpaqueOf final : public KindBase<M, OpaqueKind> {
 public:
  // The target keeps what it has.
  void Copy(void*, const void*, FieldCopy&) const override {}
};

template <class M, class E, bool Fixed>
class ListOf final : public KindBase<M, ListKind> {
  static_assert(!std::is_same_v<M, std::vector<bool>>, "its elements have no places of their own: take another list");

 public:
  const FieldKind& Element() const override { return KindOf<E>(); }
  bool IsFixed() const override { return Fixed; }
  size_t Count(const void* value) const override {
    if constexpr (Fixed) {
      // An array stores no count, so it follows from the sizes: an int[3] of 12 bytes has 12 / 4 =
      // 3 elements.
      return sizeof(M) / sizeof(E);
    } else {
      return this->Typed(value).size();
    }
  }
  void Resize(void* value, size_t count) const override {
    // Does nothing for a fixed list, so callers must ask IsFixed and compare Count themselves.
    if constexpr (!Fixed) this->Typed(value).resize(count);
  }
  // The index must be below Count. In a vector the place holds until a Resize moves the elements.
  void* At(void* value, size_t index) const override { return &this->Typed(value)[index]; }
  void Copy(void* to, const void* from, FieldCopy& copy) const override {
    M& target = this->Typed(to);
    const M& source = this->Typed(from);
    // Numbers and strings hold nothing to renew, so C++ may copy them in one go. Other elements go
    // through their kind, since a reference may sit somewhere inside them.
    if constexpr (!Fixed && (std::is_arithmetic_v<E> || std::is_same_v<E, std::string>)) {
      target = source;
    } else {
      if constexpr (!Fixed) target.resize(source.size());
      const FieldKind& element = Element();
      for (size_t i = 0; i < Count(from); ++i) element.Copy(&target[i], &source[i], copy);
    }
  }
};

// Tells a list of pairs from a real map, as the two need different ways to add a key.
template <class T>
struct IsPairList : std::false_type {};
template <class K, class V>
struct IsPairList<std::vector<std::pair<K, V>>> : std::true_type {};

// std::map, std::unordered_map, or a list of pairs, which keeps the order.
template <class M, class K, class V>
class DictionaryOf final : public KindBase<M, DictionaryKind> {
 public:
  const FieldKind& Key() const override { return KindOf<K>(); }
  const FieldKind& Entry() const override { return KindOf<V>(); }
  void Clear(void* value) const override { this->Typed(value).clear(); }
  // The list of pairs is searched from the start, so filling it with n keys takes about n * n / 2
  // comparisons. Adding to it may move the earlier entries, so use the returned place before the
  // next Add. In both branches a known key leaves its entry untouched.
  void* Add(void* value, const void* key) const override {
    M& map = this->Typed(value);
    const K& wanted = *static_cast<const K*>(key);
    if constexpr (IsPairList<M>::value) {
      for (const auto& [known, entry] : map)
        if (known == wanted) return nullptr;
      return &map.emplace_back(wanted, V()).second;
    } else {
      auto [place, isNew] = map.try_emplace(wanted);
      return isNew ? &place->second : nullptr;
    }
  }
  void ForEach(void* value, const DictionaryKind::EntryVisitor& visit) const override {
    for (auto& [key, entry] : this->Typed(value)) visit(&key, &entry);
  }
  void Copy(void* to, const void* from, FieldCopy& copy) const override {
    M& target = this->Typed(to);
    // Empties the target before the source is read, so the two must be different objects.
    target.clear();
    for (const auto& [key, entry] : this->Typed(from)) {
      // Keys go through their kind too, so a reference used as a key is renewed. If two keys end
      // up equal the first one stays: the pairs ("a", 1), ("a", 2) are copied as ("a", 1).
      K newKey{};
      Key().Copy(&newKey, &key, copy);
      if (void* place = Add(&target, &newKey)) Entry().Copy(place, &entry, copy);
    }
  }
};

template <class V>
class OptionalOf final : public KindBase<std::optional<V>, OptionalKind> {
 public:
  const FieldKind& Inner() const override { return KindOf<V>(); }
  void* Get(void* value) const override { return this->Typed(value) ? &*this->Typed(value) : nullptr; }
  void* Emplace(void* value) const override { return &this->Typed(value).emplace(); }
  void Reset(void* value) const override { this->Typed(value).reset(); }
  // Emplace drops the old value and constructs a new one, so nothing of what the target held
  // before remains.
  void Copy(void* to, const void* from, FieldCopy& copy) const override {
    const std::optional<V>& source = this->Typed(from);
    if (source) {
      Inner().Copy(Emplace(to), &*source, copy);
    } else {
      Reset(to);
    }
  }
};

template <class T>
class ReferenceOf final : public KindBase<Ref<T>, ReferenceKind> {
  static_assert(sizeof(T) > 0, "include the header of the class that is referred to");
  using Base = KindBase<Ref<T>, ReferenceKind>;

 public:
  ReferenceOf() : Base(typeid(Ref<T>), sizeof(Ref<T>), false) {}
  Object* Get(const void* value) const override {
    return const_cast<Object*>(this->Typed(value).template As<const Object>().Get());
  }
  // A target of another type empties the reference and returns false. Null empties it as well but
  // returns true, since having no target is a valid choice.
  bool Set(void* value, Object* target) const override {
    T* wanted = dynamic_cast<T*>(target);
    this->Typed(value) = wanted;
    return wanted || !target;
  }
  // T may be const, as in a reference to a const object, while descriptions are for the bare
  // class. Target needs no such step because typeid ignores const.
  bool Accepts(const TypeInfo& type) const override { return type.Is<std::remove_const_t<T>>(); }
  const TypeInfo& Target() const override { return Types::Of(typeid(T)); }
  void Copy(void* to, const void* from, FieldCopy& copy) const override {
    this->Typed(to) = copy.Renew(this->Typed(from));
  }
};

template <class H, class T>
class AssetHandleOf final : public KindBase<H, ReferenceKind> {
  static_assert(sizeof(T) > 0, "include the header of the asset that is held");

 public:
  AssetHandleOf() : KindBase<H, ReferenceKind>(typeid(H), sizeof(H), true) {}
  Object* Get(const void* value) const override {
    return const_cast<std::remove_const_t<T>*>(this->Typed(value).Get());
  }
  // Empties the handle on a target of another type, as ReferenceOf does.
  bool Set(void* value, Object* target) const override {
    T* wanted = dynamic_cast<T*>(target);
    this->Typed(value) = H(wanted);
    return wanted || !target;
  }
  bool Accepts(const TypeInfo& type) const override { return type.Is<std::remove_const_t<T>>(); }
  const TypeInfo& Target() const override { return Types::Of(typeid(T)); }
  void Copy(void* to, const void* from, FieldCopy&) const override { this->Typed(to) = this->Typed(from); }
};

template <class R, class T>
class AssetReferenceOf final : public KindBase<R, AssetReferenceKind> {
 public:
  // Gives no text for an empty reference; Set turns no text back into an empty reference.
  std::optional<std::string> Get(const void* value) const override {
    return this->Typed(value) ? this->Typed(value).Text() : std::nullopt;
  }
  void Set(void* value, std::optional<std::string> text) const override {
    this->Typed(value) = text ? R(std::move(text)) : R();
  }
  bool Accepts(const TypeInfo& type) const override { return type.Is<T>(); }
  const TypeInfo& Target() const override { return Types::Of(typeid(T)); }
  // A reference of its own: releasing the copy's load leaves the original's alone.
  void Copy(void* to, const void* from, FieldCopy&) const override {
    const R& source = this->Typed(from);
    this->Typed(to) = source ? R(source.Text()) : R();
  }
};

template <class B>
class OwnedOf final : public KindBase<std::unique_ptr<B>, OwnedKind> {
 public:
  bool Accepts(const TypeInfo& type) const override { return type.IsConcrete() && type.Is<B>(); }
  const TypeInfo& Target() const override { return Types::Of(typeid(B)); }
  // B may be a second base that lies inside the object. The cast finds where the whole object
  // begins, which is the address that goes with the type from Held. Without virtual functions
  // there is no such lookup, and the pointer is taken as it is.
  void* Get(void* value) const override {
    B* held = this->Typed(value).get();
    if constexpr (std::is_polymorphic_v<B>) {
      return dynamic_cast<void*>(held);
    } else {
      return held;
    }
  }
  const TypeInfo* Held(const void* value) const override {
    const std::unique_ptr<B>& owner = this->Typed(value);
    if (!owner) return nullptr;
    const B& held = *owner;
    // Through a reference, typeid gives the class of the actual object if B is polymorphic, and
    // otherwise B itself.
    return &Types::Of(typeid(held));
  }
  // The object held before is destroyed on the assignment, which ends pointers from an earlier
  // Get.
  void* MakeHeld(void* value, const TypeInfo& type) const override {
    this->Typed(value) = type.Make<B>();
    return Get(value);
  }
  void Reset(void* value) const override { this->Typed(value).reset(); }
  void Copy(void* to, const void* from, FieldCopy& copy) const override {
    const TypeInfo* type = Held(from);
    if (!type) return Reset(to);
    type->CopyFields(MakeHeld(to, *type), Get(const_cast<void*>(from)), copy);
  }
};

// How an event's argument or a method's parameter is passed along: an object that must be there as a Ref, the rest as
// it is.
template <class A, class D = std::remove_cvref_t<A>>
using Passed = std::conditional_t<std::is_base_of_v<Object, D>, Ref<D>, D>;

// Returns a reference to the argument itself where the type is passed as it is, so the argument
// must outlive the use. For an object it returns a new Ref; the cast drops const because Passed
// names the bare class.
template <class A>
decltype(auto) Pass(const std::remove_reference_t<A>& argument) {
  if constexpr (std::is_same_v<Passed<A>, std::remove_cvref_t<A>>) {
    return static_cast<const std::remove_reference_t<A>&>(argument);
  } else {
    return Passed<A>(const_cast<std::remove_cvref_t<A>&>(argument));
  }
}

// A method gets what was passed along as it wants it.
template <class A>
decltype(auto) Unpass(const void* value) {
  using D = std::remove_cvref_t<A>;
  // The pointer must lead to a Passed<A>, the form that Pass produces, and not to an A: for an
  // object parameter that is a Ref, which the first branch follows to the object.
  const auto* passed = static_cast<const Passed<A>*>(value);
  if constexpr (!std::is_same_v<Passed<A>, D>) {
    return static_cast<std::remove_reference_t<A>&>(**passed);
  } else if constexpr (std::is_lvalue_reference_v<A>) {
    // A parameter taken by reference gets the passed value itself, while the branch below makes a
    // copy for one taken by value.
    return const_cast<A>(*passed);
  } else {
    return D(*passed);
  }
}

// One list for each set of argument types, in their order, so the kind at an index describes the
// value at the same index.
template <class... Args>
const std::vector<const FieldKind*>& PassedKinds() {
  static const std::vector<const FieldKind*> kinds{&KindOf<Passed<Args>>()...};
  return kinds;
}

// Turns a wired call into a function that an event can hold. Its type also marks the handler:
// EventOf::Copy finds the calls it can copy by it.
template <class... Args>
struct WiredHandler {
  WiredCall Call;
  // The Refs that Pass makes live until this whole expression ends, so the addresses taken in Run
  // stay valid throughout the call.
  void operator()(Args... args) const { Run(Pass<Args>(args)...); }
  template <class... P>
  void Run(const P&... passed) const {
    // The null at the end keeps the array from having no elements when the event has no arguments.
    const void* values[] = {static_cast<const void*>(&passed)..., nullptr};
    Call.Run(PassedKinds<Args...>(), values);
  }
};

template <class... Args>
class EventOf final : public KindBase<Event<Args...>, EventKind> {
 public:
  const std::vector<const FieldKind*>& Arguments() const override { return PassedKinds<Args...>(); }
  void Wire(void* event, const WiredCall& call) const override {
    // The target of the call is given as the owner of the handler.
    this->Typed(event).AddWired({call.Target.Get(), WiredHandler<Args...>{call}});
  }
  void Copy(void* to, const void* from, FieldCopy& copy) const override {
    for (const AnyHandler& handler : this->Typed(from).Wired()) {
      // Gives null for a handler that holds another function, and that one is skipped. The others
      // are wired anew with a call renewed for the copy.
      const auto* wired = Handler<Args...>::template FunctionOf<WiredHandler<Args...>>(handler);
      if (wired) Wire(to, wired->Call.Renewed(copy));
    }
  }
};

// What no specialisation matches, such as a raw pointer or a union, passes through as opaque. The
// more special pattern wins: a vector is a class too, yet becomes a list and not a record, and a
// vector of pairs becomes a dictionary.
template <class M>
struct Chosen {
  using Type = OpaqueOf<M>;
};
template <class M>
requires std::is_arithmetic_v<M>
struct Chosen<M> {
  using Type = NumberOf<M>;
};
// A bool is arithmetic as well; this full specialisation goes before the constrained one.
template <>
struct Chosen<bool> {
  using Type = SwitchOf;
};
template <class M>
requires std::is_enum_v<M>
struct Chosen<M> {
  using Type = EnumerationOf<M>;
};
template <class M>
requires std::is_class_v<M>
struct Chosen<M> {
  using Type = RecordOf<M>;
};
template <class E>
struct Chosen<std::vector<E>> {
  using Type = ListOf<std::vector<E>, E, false>;
};
template <class E, size_t N>
struct Chosen<std::array<E, N>> {
  using Type = ListOf<std::array<E, N>, E, true>;
};
template <class E, size_t N>
struct Chosen<E[N]> {
  using Type = ListOf<E[N], E, true>;
};
template <class K, class V>
struct Chosen<std::vector<std::pair<K, V>>> {
  using Type = DictionaryOf<std::vector<std::pair<K, V>>, K, V>;
};
template <class K, class V, class... Rest>
struct Chosen<std::map<K, V, Rest...>> {
  using Type = DictionaryOf<std::map<K, V, Rest...>, K, V>;
};
template <class K, class V, class... Rest>
struct Chosen<std::unordered_map<K, V, Rest...>> {
  using Type = DictionaryOf<std::unordered_map<K, V, Rest...>, K, V>;
};
template <class V>
struct Chosen<std::optional<V>> {
  using Type = OptionalOf<V>;
};
template <class T>
struct Chosen<Ref<T>> {
  using Type = ReferenceOf<T>;
};
template <class T>
struct Chosen<Handle<T>> {
  using Type = AssetHandleOf<Handle<T>, T>;
};
template <class T>
struct Chosen<AssetRef<T>> {
  using Type = AssetReferenceOf<AssetRef<T>, T>;
};
template <class B>
struct Chosen<std::unique_ptr<B>> {
  using Type = OwnedOf<B>;
};
template <class... Args>
struct Chosen<Event<Args...>> {
  using Type = EventOf<Args...>;
};

}  // namespace detail

template <class M>
struct KindFor : detail::Chosen<M> {};
template <class M>
requires requires { TextForm<M>::Expected; }
// Goes before Chosen, which would take std::string for a record, being a class.
struct KindFor<M> {
  using Type = detail::TextOf<M>;
};
template <class M>
requires requires { NumbersForm<M>::Means; }
// A type with both a TextForm and a NumbersForm would fit two specialisations with neither ahead,
// and fail to compile.
struct KindFor<M> {
  using Type = detail::NumbersOf<M>;
};
template <>
struct KindFor<Int2> {
  using Type = detail::ListOf<Int2, int, true>;
};

// What most types are described with, compiled once.
extern template const FieldKind& KindOf<bool>();
extern template const FieldKind& KindOf<int>();
extern template const FieldKind& KindOf<float>();
extern template const FieldKind& KindOf<std::string>();
extern template const FieldKind& KindOf<std::vector<std::string>>();
extern template const FieldKind& KindOf<Vec2>();
extern template const FieldKind& KindOf<Vec3>();
extern template const FieldKind& KindOf<Color>();
