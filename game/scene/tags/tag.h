#pragma once
// Tag: a name by which objects are told apart and found.
//
//   if (tags->Contains(PropTags::Fridge)) ...
//   Tag(PropTags::Fridge).ForEach<SceneObject>([](Ref<SceneObject> fridge) { ... });     // all that stand there now
//
// Two tags of one name are the same tag, wherever they come from; copying and comparing them costs nothing. Each folder
// declares those that it speaks of, and data may name only what is declared:
//
//   TAG_SET(TheatreTags, Prop, Scenery);        // in the header; TheatreTags::Prop is the tag "Prop"
#include <compare>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "object/object.h"

class Tag {
 public:
  static const Tag None;  // "None": what an empty text in data means

  Tag() = default;                                 // without a name: nothing is found under it
  explicit Tag(std::optional<std::string> value);  // also declares it. None is a NullArgumentError
  template <class Set>
  requires requires(Set declared) { TagsOf(declared); }
  Tag(Set declared) : Tag(TagsOf(declared)[size_t(declared)]) {}

  const std::string& Value() const;
  void SetValue(std::string value) { *this = Tag(std::move(value)); }

  // The declared tag that a text from outside means, whatever its letter case.
  static std::optional<Tag> TryGetValue(std::string_view text);
  static Tag FromText(std::string_view text);  // an unknown one is an InvalidCastError
  // The same among those of one set.
  template <class Set>
  static std::optional<Tag> TryGetByType(std::string_view text) {
    return Find(TagsOf(Set()), text, false);
  }
  // By its exact name.
  template <class Set>
  static std::optional<Tag> TryGetCastedValue(std::string_view text) {
    return Find(TagsOf(Set()), text, true);
  }
  template <class Set>
  static Tag CastedImplicitOperator(std::string_view text) {
    const std::optional<Tag> tag = TryGetCastedValue<Set>(text);
    return tag ? *tag : throw InvalidCastError("Value: " + std::string(text));
  }

  static std::vector<Tag> DeclareAll(std::string_view names);  // "Prop, Scenery"

  friend bool operator==(const Tag&, const Tag&) = default;
  friend std::strong_ordering operator<=>(const Tag& a, const Tag& b) { return a.Value() <=> b.Value(); }

  // The objects that bear the tag now, each once. SceneObjectTags and ComponentTag see to it.
  void Add(Ref<Object> object) const;
  bool Remove(const Object& object) const;
  bool Contains(const Object& object) const;
  int Count() const;

  // Those of one class or interface, in the order of adding, as they stand when the walk begins.
  template <class T, class F>
  void ForEach(F visit) const {
    const Walk walk(*this);
    for (size_t i = walk.Begin; i < walk.End; ++i)
      if (const Ref<T> object = walk.At(i).template As<T>()) visit(object);
  }
  template <class T>
  std::vector<Ref<T>> GetElements() const {
    std::vector<Ref<T>> elements;
    ForEach<T>([&](Ref<T> element) { elements.push_back(element); });
    return elements;
  }

 private:
  static std::optional<Tag> Find(const std::vector<Tag>& tags, std::string_view text, bool exactly);
  struct Name;
  struct Walk {  // keeps the objects aside while they are visited; walks may nest
    explicit Walk(const Tag& tag);
    ~Walk();
    Walk(const Walk&) = delete;
    static Ref<Object> At(size_t index);
    size_t Begin, End;
  };
  Name* _name = nullptr;
};
inline const Tag Tag::None("None");

// TagsOf(TheatreTags()) are all tags of a set.
#define TAG_SET(Set, ...)                                                   \
  enum class Set { __VA_ARGS__ };                                           \
  inline const std::vector<Tag>& TagsOf(Set) {                              \
    static const std::vector<Tag> declared = Tag::DeclareAll(#__VA_ARGS__); \
    return declared;                                                        \
  }                                                                         \
  inline const bool Set##Declared = !TagsOf(Set()).empty()

TAG_SET(TheatreTags, Prop, Scenery);

template <>
struct std::hash<Tag> {
  size_t operator()(const Tag& tag) const { return std::hash<std::string>()(tag.Value()); }
};

// Data writes a tag as its name.
template <class M>
struct TextForm;
template <>
struct TextForm<Tag> {
  static constexpr const char* Expected = "the name of a tag";
  static std::string Write(const Tag& value) { return value.Value(); }
  static bool Read(std::string_view text, Tag& value);
};
