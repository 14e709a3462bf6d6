/*
 * Gives each name one record, so that a Tag is just a pointer and comparing two compares pointers.
 * The table finds records by exact name when declaring and by capitals when looking up. Each
 * record also lists the objects that bear the tag, and ForEach visits a copy of that list. The
 * lock guards the table of names, not the lists of objects.
 */
#include "game/scene/tags/tag.h"

#include <algorithm>
#include <list>
#include <memory>
#include <mutex>
#include <ranges>
#include <unordered_map>

#include "game/scene/tags/character_tags.h"  // declared, even if no code speaks of them
#include "game/scene/tags/dish_tags.h"
#include "game/scene/tags/food_tags.h"
#include "game/scene/tags/prop_tags.h"
#include "loop/session.h"

// Names of tags have plain letters only.
static std::string Capitals(std::string_view text) {
  std::string capitals(text);
  for (char& letter : capitals)
    if (letter >= 'a' && letter <= 'z') letter = char(letter - 'a' + 'A');
  return capitals;
}

struct Tag::Name {
  std::string Text;
  std::list<Ref<Object>> Objects;
  // Lets Remove find an object's place without walking the list, which keeps the order of adding.
  std::unordered_map<int32_t, std::list<Ref<Object>>::iterator> Places;  // by instance id

  static Name& Declare(const std::string& text) {
    Table& table = All();
    const std::lock_guard lock(table.Lock);
    std::unique_ptr<Name>& name = table.Exact[text];
    if (!name) {
      name = std::make_unique<Name>();
      name->Text = text;
      // Does nothing if the capitals are taken: after "Prop", a tag "PROP" gets its own record,
      // but looking up "prop" still gives "Prop".
      table.Capitals.try_emplace(Capitals(text), name.get());
    }
    return *name;
  }
  static Name* Find(std::string_view text) {
    Table& table = All();
    const std::lock_guard lock(table.Lock);
    const auto found = table.Capitals.find(Capitals(text));
    return found == table.Capitals.end() ? nullptr : found->second;
  }

 private:
  struct Table {
    std::unordered_map<std::string, std::unique_ptr<Name>> Exact;
    std::unordered_map<std::string, Name*> Capitals;  // of those that differ only in letter case, the first
    std::mutex Lock;                                  // data is also read on other threads
  };
  static Table& All() {
    static Table table;
    static const SessionReset reset([] {
      // The records themselves stay, because tags in static sets point to them; just the objects
      // are let go.
      for (auto& [text, name] : table.Exact) {
        name->Places.clear();
        name->Objects.clear();
      }
    });
    return table;
  }
};

Tag::Tag(std::optional<std::string> value) {
  if (!value) throw NullArgumentError("value");
  // An empty name declares nothing and leaves the pointer null, which makes it equal to Tag().
  if (!value->empty()) _name = &Name::Declare(*value);
}

const std::string& Tag::Value() const {
  static const std::string nameless;
  return _name ? _name->Text : nameless;
}

std::optional<Tag> Tag::TryGetValue(std::string_view text) {
  Tag tag;
  tag._name = Name::Find(text);
  return tag._name ? std::optional(tag) : std::nullopt;
}

Tag Tag::FromText(std::string_view text) {
  if (text.empty()) return None;
  const std::optional<Tag> tag = TryGetValue(text);
  return tag ? *tag : throw InvalidCastError("Value: " + std::string(text));
}

std::optional<Tag> Tag::Find(const std::vector<Tag>& tags, std::string_view text, bool exactly) {
  const auto found = std::ranges::find_if(
      tags, [&](const Tag& tag) { return exactly ? tag.Value() == text : Capitals(tag.Value()) == Capitals(text); });
  return found == tags.end() ? std::nullopt : std::optional(*found);
}

std::vector<Tag> Tag::DeclareAll(std::string_view names) {
  std::vector<Tag> declared;
  // "Prop, Scenery" gives Prop at 0 and Scenery at 1, the same numbers that the enum of a set has.
  for (const auto name : std::views::split(names, std::string_view(", ")))
    declared.emplace_back(std::string(name.begin(), name.end()));
  return declared;
}

void Tag::Add(Ref<Object> object) const {
  if (!object || !_name) return;
  // An object that is already there keeps its place, and nothing is inserted.
  const auto [place, isNew] = _name->Places.try_emplace(object.InstanceId());
  if (isNew) place->second = _name->Objects.insert(_name->Objects.end(), object);
}

bool Tag::Remove(const Object& object) const {
  if (!_name) return false;
  const auto place = _name->Places.find(object.InstanceId());
  if (place == _name->Places.end()) return false;
  // The list entry goes first, as its iterator is kept in the map entry that goes next. Iterators
  // to other entries of a list stay valid.
  _name->Objects.erase(place->second);
  _name->Places.erase(place);
  return true;
}

bool Tag::Contains(const Object& object) const { return _name && _name->Places.contains(object.InstanceId()); }

int Tag::Count() const {
  // References that have become empty stay in the list but don't count.
  return _name ? int(std::ranges::count_if(_name->Objects, [](const Ref<Object>& object) { return bool(object); })) : 0;
}

// A stack shared by all walks. If an outer walk holds 0 to 3 and a visit begins one over 2
// objects, that one takes 3 to 5 and cuts the stack back to 3 when it ends. Walks therefore go by
// index, since growing may move the elements, and must end in the reverse order of their
// beginning.
static std::vector<Ref<Object>> s_walked;

Tag::Walk::Walk(const Tag& tag) : Begin(s_walked.size()) {
  if (tag._name) s_walked.insert(s_walked.end(), tag._name->Objects.begin(), tag._name->Objects.end());
  End = s_walked.size();
}
Tag::Walk::~Walk() { s_walked.resize(Begin); }
Ref<Object> Tag::Walk::At(size_t index) { return s_walked[index]; }

bool TextForm<Tag>::Read(std::string_view text, Tag& value) {
  // Empty text reads as the nameless tag and succeeds; an unknown name fails and leaves the value
  // untouched.
  const std::optional<Tag> tag = text.empty() ? Tag() : Tag::TryGetValue(text);
  if (tag) value = *tag;
  return tag.has_value();
}
