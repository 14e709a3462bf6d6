/*
 * Fills described objects from a node tree, led by their type descriptions. ReadFields finds the
 * field for each entry, ReadField adds the checks that the field's notes ask for, and Read chooses
 * by the shape of the kind and comes back to itself through records, lists, dictionaries and owned
 * objects. They share _place, the path to the value being read, which Inside extends and Complain
 * puts before its text. What does not fit is told, and reading goes on with the next value.
 */
#include "authored/field_reader.h"

#include <algorithm>
#include <charconv>
#include <set>

#include "object/log.h"
#include "object/maths.h"
#include "object/type_method.h"

// The length is taken before the part is added, so that the place can be cut back to it. "Mug",
// "Layers" and "[2]" make "Mug.Layers[2]": an index gets no dot.
FieldReader::Inside::Inside(FieldReader& reader, std::string_view part)
    : _reader(reader), _length(reader._place.size()) {
  if (_length > 0 && !part.starts_with('[')) reader._place += '.';
  reader._place += part;
}

void FieldReader::Mistake(const Node&, std::string text) {
  // Static, so shared by all readers: the same text is logged once, however many objects or
  // readings run into it. The set keeps a copy, so the text may be moved afterwards.
  static std::set<std::string> s_told;
  if (!_name.empty()) text = _name + ": " + text;
  if (s_told.insert(text).second) Log::Warning(std::move(text));
}

void FieldReader::Complain(const Node& where, std::string_view what) {
  Mistake(where, (_place.empty() ? "" : _place + ": ") + std::string(what));
}

void FieldReader::Unfit(const Node& node, const std::string& expected) {
  Complain(node, "expected " + expected + ", got " + node.Shown());
}

void FieldReader::Unknown(const Node& where, const std::string& what, std::string_view name,
                          const std::vector<std::string_view>& known) {
  std::string text = "there is no " + what + " called \"" + std::string(name) + '"';
  // The first separator opens the list and the others continue it: ", only Color, Size". With
  // nothing known the sentence ends after the name.
  const char* separator = ", only ";
  for (const std::string_view one : known) {
    text.append(separator).append(one);
    separator = ", ";
  }
  Complain(where, text);
}

void FieldReader::UnknownType(const Node& where, const std::string& what, std::string_view name,
                              const std::vector<std::string_view>& known) {
  const std::string ambiguity = Types::Ambiguity(name);
  if (ambiguity.empty()) return Unknown(where, what, name, known);
  Complain(where, ambiguity);
}

// Keeps one throwing field or hook from ending the whole reading. What is not a std::exception
// passes through.
void FieldReader::Try(const Node& where, const std::function<void()>& run) {
  try {
    run();
  } catch (const std::exception& error) {
    Complain(where, error.what());
  }
}

Object* FieldReader::FindObject(const Node& path, const ReferenceKind&) {
  Complain(path, "only scene objects and their components can refer to others of their kind");
  return nullptr;
}
Object* FieldReader::FindCalled(const Node& call, std::string_view) {
  Complain(call, "only events of scene objects can be wired");
  return nullptr;
}

// Fields that the map does not name keep the value they had, so defaults set by the class survive.
// The type is reported to Uses even if the node turns out to be no map.
void FieldReader::ReadFields(const Node& map, const TypeInfo& type, void* object,
                             std::initializer_list<std::string_view> otherKeys) {
  Uses(type);
  if (!map.As<Node::Map>()) return Unfit(map, "{ ... } with fields of " + std::string(type.Name()));
  for (const Node::Entry& entry : map.Entries()) {
    // The caller handles these keys itself; without this test "type" would be told as an unknown
    // field.
    if (std::find(otherKeys.begin(), otherKeys.end(), entry.Key) != otherKeys.end()) continue;
    const FieldInfo* field = type.FindField(entry.Key);
    if (!field) {
      std::vector<std::string_view> known;
      for (const FieldInfo& other : type.Fields()) known.push_back(other.Name);
      Unknown(entry.Value, "field", entry.Key, known);
      continue;
    }
    const Inside inside(*this, entry.Key);
    // Each entry has its own Try, so a throw costs that entry and not those after it.
    Try(entry.Value, [&] { field->Edit(object, [&](void* value) { ReadField(entry.Value, *field, value); }); });
  }
}

void FieldReader::ReadAsset(const Node& node, Object& asset) {
  const TypeInfo& type = Types::Of(asset);
  const Inside inside(*this, type.Name());
  void* whole = dynamic_cast<void*>(&asset);
  ReadFields(node, type, whole, {"type", "id", "name"});
  // AfterLoad comes once the fields are in, and also runs if some of them were wrong.
  Try(node, [&] { type.AfterLoad(whole); });
}

namespace {

bool ReadNumber(const Node& node, const NumberKind& kind, void* value) {
  // A whole number fits both sorts of field, a real one does not fit a whole field: 2.0 is refused
  // there if it was parsed as a double. Beyond that, the answer of SetWhole or Set decides.
  if (const int64_t* whole = node.As<int64_t>()) return kind.SetWhole(value, *whole);
  const double* real = node.As<double>();
  return real && !kind.IsWhole() && kind.Set(value, *real);
}

std::optional<int64_t> Flags(const Node& node, const TypeInfo& enumeration) {
  if (!node.As<Node::List>()) return std::nullopt;
  // Members of 1 and 4 make 5, and an empty list makes 0. One unknown name voids the whole sum
  // rather than leaving a part of it.
  int64_t sum = 0;
  for (const Node& item : node.Items()) {
    const auto member = enumeration.FindMember(item.Text());
    if (!member) return std::nullopt;
    sum |= *member;
  }
  return sum;
}

bool ReadEnumeration(const Node& node, const EnumerationKind& kind, void* value) {
  const TypeInfo& info = kind.Info();
  // An enumeration with flags wants a list even for a single member; one without them wants the
  // plain name.
  const auto member = info.HasFlags() ? Flags(node, info) : info.FindMember(node.Text());
  if (member) kind.Set(value, *member);
  return member.has_value();
}

// "#RRGGBB" or "#RRGGBBAA"
bool ReadColorText(std::string_view text, float* parts) {
  if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return false;
  uint32_t bits = 0;
  const auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), bits, 16);
  // from_chars stops at the first character that is no hex digit and calls that a success, so the
  // end has to be compared too: "#12345G" fails here.
  if (error != std::errc() || end != text.data() + text.size()) return false;
  // Six digits get a full alpha, so both lengths are cut up alike: "#FF8000" becomes FF8000FF,
  // which gives 1, 0.502, 0 and 1.
  if (text.size() == 7) bits = bits << 8 | 0xFF;
  for (int i = 0; i < 4; ++i) parts[i] = float(bits >> (24 - 8 * i) & 0xFF) / 255;
  return true;
}

bool ReadNumbers(const Node& node, const NumbersKind& kind, void* value) {
  using Meaning = NumbersKind::Meaning;
  float* parts = kind.Numbers(value);
  if (kind.Means == Meaning::Color && node.As<std::string>()) return ReadColorText(node.Text(), parts);
  // Numbers gather here first, so a list with a bad item leaves the value untouched. The last 1
  // makes a colour of three numbers opaque. There is room for four, so no kind may have more
  // Parts.
  float given[4] = {0, 0, 0, 1};
  const Node::List& items = node.Items();
  const size_t least = kind.Means == Meaning::Vector ? kind.Parts.size() : 3;
  if (items.size() < least || items.size() > kind.Parts.size()) return false;
  for (size_t i = 0; i < items.size(); ++i) {
    const std::optional<double> number = items[i].Number();
    if (!number) return false;
    given[i] = float(*number);
  }
  // Three numbers of a rotation are angles and have to be converted; four are the parts of the
  // quaternion and are copied as they stand.
  if (kind.Means == Meaning::Rotation && items.size() == 3) {
    *static_cast<Quat*>(value) = FromAngles({given[0], given[1], given[2]});
  } else {
    std::copy_n(given, kind.Parts.size(), parts);
  }
  return true;
}

// Keys of a map are texts, whatever the dictionary's keys are.
Node KeyNode(const std::string& key, const FieldKind& kind) {
  int64_t number = 0;
  const auto [end, error] = std::from_chars(key.data(), key.data() + key.size(), number);
  // The text has to be a number to its very end: "12" becomes 12, while "12a" stays a text, which
  // Read then finds unfit for a number.
  if (kind.As<NumberKind>() && error == std::errc() && end == key.data() + key.size()) return number;
  return key;
}

// What breaks a field's limits, in the value or anywhere inside.
std::string BrokenLimit(const FieldNotes& notes, const FieldKind& kind, void* value) {
  if (const auto* number = kind.As<NumberKind>(); number && notes.IsNonNegative && number->Get(value) < 0)
    return "it cannot be negative";
  if (const auto* numbers = kind.As<NumbersKind>(); numbers && notes.IsNonNegative) {
    const float* first = numbers->Numbers(value);
    if (std::any_of(first, first + numbers->Parts.size(), [](float part) { return part < 0; }))
      return "it cannot be negative";
  }
  if (const auto* owned = kind.As<OwnedKind>()) {
    const TypeInfo* held = owned->Held(value);
    // Compares the described type itself, so a class derived from an excepted one passes. An empty
    // owner holds null, which equals none of them.
    for (const std::type_info* exception : notes.ExceptionTypes)
      if (held == &Types::Of(*exception)) return "it cannot be a " + std::string(held->Name());
  }
  const auto* text = kind.As<TextKind>();
  if (text && notes.Enumeration && !Types::Of(*notes.Enumeration).FindMember(text->Get(value)))
    return "it must be the name of one of " + std::string(Types::Of(*notes.Enumeration).Name());
  std::string broken;
  // The notes belong to the field but hold for what lies inside it, so a list of lists is searched
  // to the bottom. Once something is found the remaining parts are skipped, and [1, -2, -3] is
  // told once.
  kind.ForEachPart(value, [&](void* part, const FieldKind& inner) {
    if (broken.empty()) broken = BrokenLimit(notes, inner, part);
  });
  return broken;
}

}  // namespace

void FieldReader::ReadField(const Node& node, const FieldInfo& field, void* value) {
  const FieldNotes& notes = field.Notes;
  const auto* number = field.Kind->As<NumberKind>();
  // An integer field whose notes name an enumeration may be given as a list of members. This has
  // to come before Read, which refuses a list for a number.
  if (notes.Enumeration && number && node.As<Node::List>()) {
    const TypeInfo& enumeration = Types::Of(*notes.Enumeration);
    Uses(enumeration);
    const auto sum = Flags(node, enumeration);
    if (!sum || !number->SetWhole(value, *sum)) Unfit(node, "members of " + std::string(enumeration.Name()));
    return;
  }
  Read(node, *field.Kind, value);
  if (!notes.IsNonNegative && !notes.Enumeration && notes.ExceptionTypes.empty()) return;
  // The value is already written when its limits are checked; a broken one is told but stays in
  // the field.
  if (const std::string broken = BrokenLimit(notes, *field.Kind, value); !broken.empty()) Complain(node, broken);
}

void FieldReader::Read(const Node& node, const FieldKind& kind, void* value) {
  bool fits = true;
  // Null means two things here. Switches, numbers, texts, enumerations, vectors, records and
  // events stay as they are; lists and dictionaries are emptied, and owned, optional and
  // referenced values are reset to none.
  switch (kind.Shape) {
    case FieldShape::Switch:
      if (const bool* given = node.As<bool>()) {
        *static_cast<bool*>(value) = *given;
      } else {
        fits = node.IsNull();
      }
      break;
    case FieldShape::Number: fits = node.IsNull() || ReadNumber(node, *kind.As<NumberKind>(), value); break;
    case FieldShape::Text:
      fits = node.IsNull() || (node.As<std::string>() && kind.As<TextKind>()->Set(value, node.Text()));
      break;
    case FieldShape::Enumeration:
      Uses(kind.As<EnumerationKind>()->Info());
      fits = node.IsNull() || ReadEnumeration(node, *kind.As<EnumerationKind>(), value);
      break;
    case FieldShape::Numbers: fits = node.IsNull() || ReadNumbers(node, *kind.As<NumbersKind>(), value); break;
    case FieldShape::Record: return ReadRecord(node, *kind.As<RecordKind>(), value);
    case FieldShape::List: return ReadList(node, *kind.As<ListKind>(), value);
    case FieldShape::Dictionary: return ReadDictionary(node, *kind.As<DictionaryKind>(), value);
    case FieldShape::Owned: return ReadOwned(node, *kind.As<OwnedKind>(), value);
    case FieldShape::Optional: {
      const auto* optional = kind.As<OptionalKind>();
      if (node.IsNull()) return optional->Reset(value);
      void* inner = optional->Get(value);
      // A value that is already there is read into, not replaced, so a map with one field leaves
      // its other fields alone.
      return Read(node, optional->Inner(), inner ? inner : optional->Emplace(value));
    }
    case FieldShape::Reference: {
      const auto* reference = kind.As<ReferenceKind>();
      Object* target = nullptr;
      fits = node.IsNull() || node.As<std::string>();
      // An empty text names nothing: it gives a null reference without a search or a complaint.
      if (!node.Text().empty())
        target = reference->IsAsset ? FindAsset(node, *reference) : FindObject(node, *reference);
      reference->Set(value, target);
      break;
    }
    case FieldShape::AssetReference: {
      const auto* reference = kind.As<AssetReferenceKind>();
      fits = node.IsNull() || node.As<std::string>();
      if (const std::string* path = node.As<std::string>()) {
        // An empty path is stored as it is, since there is no file to look up. It stays distinct
        // from null, which stores no path at all.
        reference->Set(value, path->empty() ? *path : AssetKey(node, *reference));
      } else {
        reference->Set(value, std::nullopt);
      }
      break;
    }
    case FieldShape::Event:
      fits = node.IsNull() || node.As<Node::List>();
      for (const Node& call : node.Items()) ReadCall(call, *kind.As<EventKind>(), value);
      break;
    case FieldShape::Opaque: fits = false; break;
  }
  if (!fits) Unfit(node, kind.Expected());
}

void FieldReader::ReadRecord(const Node& node, const RecordKind& kind, void* value) {
  if (node.IsNull()) return;
  const TypeInfo& type = kind.Info();
  const FieldInfo* shortForm = type.ShortForm();
  const auto isField = [&](const Node::Entry& entry) { return type.FindField(entry.Key) != nullptr; };
  const bool isWhole = std::any_of(node.Entries().begin(), node.Entries().end(), isField);
  const bool takesMap = shortForm && (shortForm->Kind->As<DictionaryKind>() || shortForm->Kind->As<RecordKind>() ||
                                      shortForm->Kind->As<OwnedKind>());
  // A single key that names a field makes the node the whole record. Otherwise the node is the
  // value of the short form, except for a map that such a field cannot take; ReadFields then tells
  // its keys as unknown. With Color as the short form, "#FF0000" sets Color and leaves the other
  // fields alone.
  if (!shortForm || isWhole || (node.As<Node::Map>() && !takesMap)) return ReadFields(node, type, value);
  shortForm->Edit(value, [&](void* inner) { Read(node, *shortForm->Kind, inner); });
}

void FieldReader::ReadList(const Node& node, const ListKind& kind, void* value) {
  if (!node.IsNull() && !node.As<Node::List>()) return Unfit(node, kind.Expected());
  const Node::List& items = node.Items();
  // Going through 0 drops the old elements, so that new ones do not keep fields of those that
  // stood at the same index.
  kind.Resize(value, 0);
  kind.Resize(value, items.size());
  // Some lists cannot grow to what was asked. The count after Resize shows it, and At must not be
  // called beyond it.
  if (items.size() > kind.Count(value))
    return Unfit(node, "a list of no more than " + std::to_string(kind.Count(value)));
  for (size_t i = 0; i < items.size(); ++i) {
    const Inside inside(*this, "[" + std::to_string(i) + "]");
    Read(items[i], kind.Element(), kind.At(value, i));
  }
}

void FieldReader::ReadDictionary(const Node& node, const DictionaryKind& kind, void* value) {
  if (!node.IsNull() && !node.As<Node::Map>() && !node.As<Node::List>()) return Unfit(node, "{ key: value, ... }");
  kind.Clear(value);
  const auto add = [&](const Node& key, const Node& entry) {
    const Inside inside(*this, "[" + key.Shown() + "]");
    // The entry's place exists once Add has the finished key, so the key is read into storage of
    // its own first. Add gives null for a key that is already there; the earlier entry then stays.
    const std::shared_ptr<void> newKey = kind.Key().Make();
    Read(key, kind.Key(), newKey.get());
    if (void* place = kind.Add(value, newKey.get())) {
      Read(entry, kind.Entry(), place);
    } else {
      Complain(key, "this key stands there already");
    }
  };
  for (const Node::Entry& entry : node.Entries()) {
    Node key = KeyNode(entry.Key, kind.Key());
    // A key made from text has no place of its own and borrows that of its value, so that
    // complaints point somewhere.
    key.SetPlace(entry.Value);
    add(key, entry.Value);
  }
  for (const Node& pair : node.Items()) {
    if (pair.Items().size() == 2) {
      add(pair.Items()[0], pair.Items()[1]);
    } else {
      Unfit(pair, "[key, value]");
    }
  }
}

void FieldReader::ReadOwned(const Node& node, const OwnedKind& kind, void* value) {
  if (node.IsNull()) return kind.Reset(value);
  const Node* name = node.Find("type");
  if (!node.As<Node::Map>() || (!name && !kind.Accepts(kind.Target()))) return Unfit(node, kind.Expected());
  const TypeInfo* type = name ? Types::Find(name->Text()) : &kind.Target();
  if (!type || !kind.Accepts(*type)) {
    std::vector<std::string_view> known;
    for (const TypeInfo* other : Types::All())
      if (other->IsDescribed() && kind.Accepts(*other)) known.push_back(other->Name());
    // `name` cannot be null here: without it the type is the target, and the test above has
    // already made sure that the kind accepts that.
    return UnknownType(*name, std::string(kind.Target().Name()), name->Text(), known);
  }
  ReadFields(node, *type, kind.MakeHeld(value, *type), {"type"});
}

void FieldReader::ReadCall(const Node& call, const EventKind& kind, void* event) {
  const Node* called = call.Find("call");
  // The last dot parts the method from the path: "Door/Hinge.Open" gives "Door/Hinge" and "Open".
  // No "call" at all and a text without a dot end in the same complaint.
  const size_t dot = called ? called->Text().rfind('.') : std::string_view::npos;
  if (dot == std::string_view::npos) return Unfit(called ? *called : call, "\"call\": \"path/Component.Method\"");
  // A strange key is told, but the call is still wired.
  for (const Node::Entry& entry : call.Entries())
    if (entry.Key != "on" && entry.Key != "call" && entry.Key != "with")
      Complain(entry.Value, "a call has no \"" + entry.Key + '"');

  Object* target = FindCalled(*called, called->Text().substr(0, dot));
  if (!target) return;
  const TypeInfo& type = Types::Of(*target);
  Uses(type);
  const std::string name(called->Text().substr(dot + 1));
  const MethodInfo* method = type.FindMethod(name);
  if (!method) {
    std::vector<std::string_view> known;
    for (const MethodInfo& other : type.Methods()) known.push_back(other.Name);
    return Unknown(*called, "method of " + std::string(type.Name()), name, known);
  }

  WiredCall wired{*target, method, nullptr};
  // A constant takes the place of what the event gives, so the event's arguments are not compared
  // then; the method must have exactly one parameter. Without a constant, a method with no
  // parameters fits whatever the event gives.
  if (const Node* constant = call.Find("with")) {
    if (method->Parameters.size() != 1) return Complain(*constant, called->Shown() + " takes no such value");
    const FieldKind& parameter = *method->Parameters[0];
    wired.Constant = parameter.Make();
    const Inside inside(*this, "with");
    if (!wired.Constant) return Unfit(*constant, parameter.Expected());
    Read(*constant, parameter, wired.Constant.get());
  } else if (!method->Parameters.empty() && !method->Takes(kind.Arguments())) {
    return Complain(*called, called->Shown() + " takes " + method->Parameters[0]->Expected() +
                                 ", which the event does not give; say it in \"with\"");
  }
  // The returns above all come before this, so a call whose target, method or arguments do not
  // match leaves the event untouched.
  kind.Wire(event, wired);
}
