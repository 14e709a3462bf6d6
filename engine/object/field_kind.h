#pragma once
// FieldKind: how a value of one C++ type is looked into without knowing the type.
//
// There is one for each type that a described field, event or method uses. Reading data, copying, animating and
// printing are each written once, against the few shapes below; the templates that fit C++ types to them are in
// field_kinds.h.
#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

class FieldCopy;
class Object;
class TypeInfo;
struct WiredCall;

enum class FieldShape : uint8_t {
  Switch,
  Number,
  Text,
  Enumeration,
  Numbers,
  Record,
  List,
  Dictionary,
  Optional,
  Reference,
  AssetReference,
  Owned,
  Event,
  Opaque
};

class FieldKind {
 public:
  virtual ~FieldKind() = default;

  const FieldShape Shape;
  const bool IsPlain;  // copied byte by byte
  const uint32_t Size;
  const std::type_info& Type;

  // As this shape's class, or null: kind.As<ListKind>().
  template <class K>
  const K* As() const {
    return Shape == K::Is ? static_cast<const K*>(this) : nullptr;
  }

  virtual void Copy(void* to, const void* from, FieldCopy& copy) const = 0;
  virtual std::shared_ptr<void> Make() const = 0;  // a value as constructed; null if that cannot be done
  virtual std::string Expected() const = 0;        // for messages: "a number", "a Mesh"

  // The values inside: elements, fields, what is owned. Keys of dictionaries are left out.
  using Visitor = std::function<void(void* part, const FieldKind& kind)>;
  virtual void ForEachPart(void* /*value*/, const Visitor& /*visit*/) const {}
  virtual bool HasHooks() const { return false; }  // whether something inside may have AfterLoad or BeforeStore

 protected:
  FieldKind(FieldShape shape, const std::type_info& type, size_t size, bool isPlain)
      : Shape(shape), IsPlain(isPlain), Size(uint32_t(size)), Type(type) {}
  static std::shared_ptr<void> Own(void* made, void (*destroy)(void*));
};

class SwitchKind : public FieldKind {  // a bool
 public:
  static constexpr FieldShape Is = FieldShape::Switch;

 protected:
  using FieldKind::FieldKind;
};

class NumberKind : public FieldKind {
 public:
  static constexpr FieldShape Is = FieldShape::Number;
  virtual bool IsWhole() const = 0;
  virtual double Get(const void* value) const = 0;
  virtual int64_t GetWhole(const void* value) const = 0;
  // False, and nothing changed, if the type cannot hold it.
  virtual bool Set(void* value, double number) const = 0;
  virtual bool SetWhole(void* value, int64_t number) const = 0;

 protected:
  using FieldKind::FieldKind;
};

class TextKind : public FieldKind {  // std::string, and what data writes as a text: see TextForm
 public:
  static constexpr FieldShape Is = FieldShape::Text;
  virtual std::string Get(const void* value) const = 0;
  virtual bool Set(void* value, std::string_view text) const = 0;  // false: not the right form

 protected:
  using FieldKind::FieldKind;
};

class EnumerationKind : public FieldKind {
 public:
  static constexpr FieldShape Is = FieldShape::Enumeration;
  const TypeInfo& Info() const;  // its members
  virtual int64_t Get(const void* value) const = 0;
  virtual void Set(void* value, int64_t member) const = 0;
  std::string Expected() const override;

 protected:
  using FieldKind::FieldKind;
};

// A few floats in a row: vectors, rectangles, rotations, colours.
class NumbersKind : public FieldKind {
 public:
  static constexpr FieldShape Is = FieldShape::Numbers;
  enum class Meaning { Vector, Rotation, Color };
  const Meaning Means;
  const std::vector<std::string_view> Parts;  // "x", "y", ...
  float* Numbers(void* value) const { return static_cast<float*>(value); }
  const float* Numbers(const void* value) const { return static_cast<const float*>(value); }
  std::string Expected() const override;

 protected:
  NumbersKind(const std::type_info& type, size_t size, Meaning meaning, std::vector<std::string_view> parts)
      : FieldKind(Is, type, size, true), Means(meaning), Parts(std::move(parts)) {}
};

class RecordKind : public FieldKind {  // a described class or struct
 public:
  static constexpr FieldShape Is = FieldShape::Record;
  const TypeInfo& Info() const;
  void Copy(void* to, const void* from, FieldCopy& copy) const override;
  std::string Expected() const override;
  void ForEachPart(void* value, const Visitor& visit) const override;
  bool HasHooks() const override;

 protected:
  using FieldKind::FieldKind;

 private:
  mutable std::atomic<const TypeInfo*> _info = nullptr;
};

class ObjectKind final : public RecordKind {  // a whole object
 public:
  ObjectKind(const std::type_info& type, size_t size) : RecordKind(Is, type, size, false) {}
  std::shared_ptr<void> Make() const override;
};

class ListKind : public FieldKind {
 public:
  static constexpr FieldShape Is = FieldShape::List;
  virtual const FieldKind& Element() const = 0;
  virtual bool IsFixed() const = 0;  // an array: its length cannot change
  virtual size_t Count(const void* value) const = 0;
  virtual void Resize(void* value, size_t count) const = 0;
  virtual void* At(void* value, size_t index) const = 0;
  const void* At(const void* value, size_t index) const { return At(const_cast<void*>(value), index); }
  std::string Expected() const override { return "a list"; }
  void ForEachPart(void* value, const Visitor& visit) const override;
  bool HasHooks() const override { return Element().HasHooks(); }

 protected:
  using FieldKind::FieldKind;
};

class DictionaryKind : public FieldKind {
 public:
  static constexpr FieldShape Is = FieldShape::Dictionary;
  using EntryVisitor = std::function<void(const void* key, void* value)>;
  virtual const FieldKind& Key() const = 0;
  virtual const FieldKind& Entry() const = 0;
  virtual void Clear(void* value) const = 0;
  virtual void* Add(void* value, const void* key) const = 0;  // the new entry's place; null if the key is taken
  virtual void ForEach(void* value, const EntryVisitor& visit) const = 0;
  std::string Expected() const override { return "keys with values"; }
  void ForEachPart(void* value, const Visitor& visit) const override;
  bool HasHooks() const override { return Entry().HasHooks(); }

 protected:
  using FieldKind::FieldKind;
};

class OptionalKind : public FieldKind {
 public:
  static constexpr FieldShape Is = FieldShape::Optional;
  virtual const FieldKind& Inner() const = 0;
  virtual void* Get(void* value) const = 0;      // null: none
  virtual void* Emplace(void* value) const = 0;  // as constructed
  virtual void Reset(void* value) const = 0;
  std::string Expected() const override { return Inner().Expected(); }
  void ForEachPart(void* value, const Visitor& visit) const override;
  bool HasHooks() const override { return Inner().HasHooks(); }

 protected:
  using FieldKind::FieldKind;
};

// Ref<T>, and Handle<T>, which also keeps its asset loaded.
class ReferenceKind : public FieldKind {
 public:
  static constexpr FieldShape Is = FieldShape::Reference;
  const bool IsAsset;
  virtual Object* Get(const void* value) const = 0;         // null: none, or gone
  virtual bool Set(void* value, Object* target) const = 0;  // false: the target is of another type
  virtual bool Accepts(const TypeInfo& type) const = 0;
  virtual const TypeInfo& Target() const = 0;
  std::string Expected() const override;

 protected:
  ReferenceKind(const std::type_info& type, size_t size, bool isAsset)
      : FieldKind(Is, type, size, false), IsAsset(isAsset) {}
};

// AssetRef<T>: names an asset that is loaded when asked for.
class AssetReferenceKind : public FieldKind {
 public:
  static constexpr FieldShape Is = FieldShape::AssetReference;
  virtual std::optional<std::string> Get(const void* value) const = 0;
  virtual void Set(void* value, std::optional<std::string> text) const = 0;
  virtual bool Accepts(const TypeInfo& type) const = 0;
  virtual const TypeInfo& Target() const = 0;
  std::string Expected() const override;

 protected:
  using FieldKind::FieldKind;
};

// std::unique_ptr<Base> or std::shared_ptr<Base>: an object of any class below a base or interface.
class OwnedKind : public FieldKind {
 public:
  static constexpr FieldShape Is = FieldShape::Owned;
  virtual bool Accepts(const TypeInfo& type) const = 0;
  virtual const TypeInfo& Target() const = 0;
  // The whole object, of the type Held names; null: none.
  virtual void* Get(void* value) const = 0;
  virtual const TypeInfo* Held(const void* value) const = 0;
  virtual void* MakeHeld(void* value, const TypeInfo& type) const = 0;
  virtual void Reset(void* value) const = 0;
  std::string Expected() const override;
  void ForEachPart(void* value, const Visitor& visit) const override;
  bool HasHooks() const override { return true; }

 protected:
  using FieldKind::FieldKind;
};

class EventKind : public FieldKind {
 public:
  static constexpr FieldShape Is = FieldShape::Event;
  virtual const std::vector<const FieldKind*>& Arguments() const = 0;
  virtual void Wire(void* event, const WiredCall& call) const = 0;
  std::string Expected() const override { return "a list of calls"; }

 protected:
  using FieldKind::FieldKind;
};

// What only passes through: arguments of types that data cannot write.
class OpaqueKind : public FieldKind {
 public:
  static constexpr FieldShape Is = FieldShape::Opaque;
  std::string Expected() const override { return "nothing that data can hold"; }

 protected:
  using FieldKind::FieldKind;
};
