/*
 * Converts between described objects and JSON text, with a tree of Value in between. For writing,
 * Writer builds the tree by field kinds and VantorJson prints it; for reading, the bytes become
 * UTF-8, VantorJson decodes them and Reader fills the object in place. Reader::Read deals with the
 * "$" entries and ReadPlain with the value itself, and they call each other down the tree. Reader
 * keeps pointers into the tree, which has to outlive it. A mismatch throws FormatError, and what
 * was filled in before it stays.
 */
#include "game/serialization/json/json_serializer.h"

#include <map>
#include <span>

#include "game/core/values/texts.h"
#include "game/serialization/json/typed_reads.h"
#include "game/serialization/json/utf16.h"
#include "game/serialization/json/vantor_json.h"
#include "game/serialization/type_names.h"
#include "object/error.h"
#include "object/field_value.h"
#include "object/log.h"
#include "object/type.h"

namespace {
[[noreturn]] void Fail(const std::string& message) { throw FormatError(message); }

// "list<map<text>>"; records as saved files name them.
std::string NameOf(const FieldKind& kind) {
  if (const auto* record = kind.As<RecordKind>()) return TypeNames::Short(record->Info());
  // An optional value goes by the name of its content, since the text shows just that or null.
  if (const auto* optional = kind.As<OptionalKind>()) return NameOf(optional->Inner());
  if (const auto* list = kind.As<ListKind>()) return "list<" + NameOf(list->Element()) + ">";
  if (const auto* dictionary = kind.As<DictionaryKind>()) return "map<" + NameOf(dictionary->Entry()) + ">";
  return kind.As<TextKind>() ? "text" : TypeText(kind.Type);
}

class Writer {
 public:
  explicit Writer(const JsonSettings& settings) : _settings(settings) {}

  Value Write(const FieldKind& kind, const void* value) {
    void* const place = const_cast<void*>(value);  // the kinds' look-ups change nothing
    // Loose JSON goes out as it is, with no "$id" or "$type" put in front.
    if (kind.Type == typeid(Value)) return *static_cast<const Value*>(value);
    if (kind.Type == typeid(ValueMap)) return *static_cast<const ValueMap*>(value);
    if (const auto* optional = kind.As<OptionalKind>()) {
      const void* inner = optional->Get(place);
      return inner ? Write(optional->Inner(), inner) : Value();
    }
    if (const auto* record = kind.As<RecordKind>()) {
      ValueMap map = Begin(kind);
      for (const FieldInfo& field : record->Info().Fields())
        field.Look(value, [&](const void* part) { map.Set(field.Name, Write(*field.Kind, part)); });
      return map;
    }
    if (const auto* dictionary = kind.As<DictionaryKind>()) {
      ValueMap map = Begin(kind);
      dictionary->ForEach(place, [&](const void* key, void* entry) {
        map.Set(Write(dictionary->Key(), key), Write(dictionary->Entry(), entry));
      });
      return map;
    }
    if (const auto* list = kind.As<ListKind>()) {
      ValueMap map = Begin(kind);
      ValueList elements;
      for (size_t i = 0; i < list->Count(value); ++i) elements.push_back(Write(list->Element(), list->At(value, i)));
      // With both settings off nothing was put in front and a plain array is enough. Otherwise a
      // list of texts becomes {"$id": "2", "$type": "list<text>", "$values": ["Egg"]}.
      if (map.empty()) return elements;
      map.Set("$values", std::move(elements));
      return map;
    }
    return ToValue(kind, value, [](const Object&) { return Value(); });
  }

 private:
  ValueMap Begin(const FieldKind& kind) {
    ValueMap map;
    // The number is taken before the parts are written, so the outermost object has "1" and the
    // next one inside it "2".
    if (_settings.HasReferences) map.Set("$id", std::to_string(++_lastId));
    if (_settings.HasTypeNames) map.Set("$type", NameOf(kind));
    return map;
  }

  const JsonSettings& _settings;
  int _lastId = 0;
};

// The memory that a copy of it takes besides its own place.
size_t SizeOf(const Value& json) {
  size_t size = 0;
  if (const auto* text = json.Get<std::string>()) size = text->size();
  if (const auto* list = json.Get<ValueList>())
    for (const Value& element : *list) size += sizeof(Value) + SizeOf(element);
  if (const auto* map = json.Get<ValueMap>())
    for (const auto& [key, entry] : *map) size += sizeof(ValueMap::Entry) + SizeOf(key) + SizeOf(entry);
  return size;
}

// UTF-8, unless a mark in front says UTF-16.
std::string Utf8Text(ByteView bytes) {
  const std::string_view text = AsText(bytes);
  const bool isLittle = text.starts_with("\xFF\xFE");
  if (!isLittle && !text.starts_with("\xFE\xFF")) return std::string(TrimPrefix(text, "\xEF\xBB\xBF"));
  std::string converted;
  // Starts behind the two bytes of the mark; an odd byte at the end is dropped. E9 00 in little
  // order and 00 E9 in big order both give 0x00E9, "é".
  for (size_t i = 2; i + 1 < bytes.size(); i += 2)
    AppendUtf16Unit(converted, uint16_t(isLittle ? bytes[i + 1] << 8 | bytes[i] : bytes[i] << 8 | bytes[i + 1]));
  return JoinSurrogates(std::move(converted));
}

class Reader {
 public:
  // A few bytes can refer to much, or stand for a large record: what is made in all has to be in proportion to the
  // text.
  explicit Reader(size_t textSize) : _memoryLeft(std::max<size_t>(64 * textSize, 64 * 1024)) {}

  void Read(const FieldKind& kind, void* place, const Value& json) {
    if (const auto* optional = kind.As<OptionalKind>()) {
      if (json.IsNone()) return optional->Reset(place);
      return Read(optional->Inner(), optional->Emplace(place), json);
    }
    const ValueMap* map = json.Get<ValueMap>();
    // Entries such as "$type" count only at the start. Behind an ordinary key they are entries
    // like others: a loose map keeps them.
    if (!map || map->empty() || !IsMeta(*map->begin())) return ReadPlain(kind, place, json, 0);

    // A reference reads the earlier JSON once more into this place, which gives a copy and no
    // shared object. Its size is spent first, because a few bytes can repeat a long text many
    // times.
    if (map->begin()->first == "$ref") {
      const auto known = _known.find(Text(map->begin()->second));
      if (known == _known.end()) Fail("\"$ref\" to nothing that stands before it");
      Spend(SizeOf(*known->second));
      return Read(kind, place, *known->second);
    }
    size_t metas = 0;
    const Value* id = nullptr;
    for (const auto& entry : *map) {
      if (!IsMeta(entry)) break;
      ++metas;
      if (entry.first == "$id") id = &entry.second;
      if (entry.first == "$type") CheckType(kind, Text(entry.second));
      // The list stands inside the object, and entries behind it are not looked at. The whole
      // object is remembered, so a later "$ref" unwraps it in the same way.
      if (entry.first == "$values") {
        ReadPlain(kind, place, entry.second, 0);
        return Know(id, json);
      }
    }
    ReadPlain(kind, place, json, metas);
    // Only now can the id be referred to. If it were known earlier, an object that refers to
    // itself would be read without end.
    Know(id, json);
  }

 private:
  void Spend(size_t memory) {
    // Compared before the subtraction, since an unsigned count would wrap round instead of going
    // below zero.
    if (memory > _memoryLeft) Fail("The text stands for far more than it holds");
    _memoryLeft -= memory;
  }

  static bool IsMeta(const ValueMap::Entry& entry) {
    const auto* key = entry.first.Get<std::string>();
    return key && (*key == "$id" || *key == "$type" || *key == "$ref" || *key == "$values");
  }

  static std::string Text(const Value& json) {
    const auto text = ConvertValue<std::string>(json);
    return text ? *text : std::string();
  }

  void Know(const Value* id, const Value& json) {
    if (id) _known[Text(*id)] = &json;
  }

  // A name fits if it is the one Writer would write, or one that TypeNames finds for the same
  // record. Loose JSON takes any name.
  static void CheckType(const FieldKind& kind, const std::string& name) {
    if (kind.Type == typeid(Value) || kind.Type == typeid(ValueMap)) return;
    const auto* record = kind.As<RecordKind>();
    if (name != NameOf(kind) && !(record && TypeNames::Find(name) == &record->Info()))
      Fail("\"" + name + "\" where " + NameOf(kind) + " is expected");
  }

  // `skipped`: entries at the start that say something about the value.
  void ReadPlain(const FieldKind& kind, void* place, const Value& json, size_t skipped) {
    const auto expect = [&](bool isRight) {
      if (!isRight) Fail("Expected " + kind.Expected() + ", got " + VantorJson::JSONEncode(json).value_or("a date"));
    };
    const ValueMap* map = json.Get<ValueMap>();
    if (kind.Type == typeid(Value) || kind.Type == typeid(ValueMap)) {
      if (json.IsNone()) return;
      expect(kind.Type == typeid(Value) || map);
      Value rest = json;
      // Removes from the last to the first. The names come from the original map, whose positions
      // stay put while the copy shrinks.
      for (; skipped; --skipped) rest.Get<ValueMap>()->Remove(*map->begin()[skipped - 1].first.Get<std::string>());
      if (kind.Type == typeid(Value)) {
        *static_cast<Value*>(place) = std::move(rest);
      } else {
        *static_cast<ValueMap*>(place) = std::move(*rest.Get<ValueMap>());
      }
    } else if (const auto* record = kind.As<RecordKind>()) {
      if (json.IsNone()) return;
      expect(map);
      for (const auto& [key, entry] : std::span(map->begin() + skipped, map->end()))
        if (const FieldInfo* field = record->Info().FindField(Text(key)))
          field->Edit(place, [&, &value = entry](void* part) { Read(*field->Kind, part, value); });
    } else if (const auto* dictionary = kind.As<DictionaryKind>()) {
      dictionary->Clear(place);
      if (json.IsNone()) return;
      expect(map);
      // Paid before any entry is made, so that an excessive text fails early.
      Spend(map->size() * dictionary->Entry().Size);
      for (const auto& [key, entry] : std::span(map->begin() + skipped, map->end())) {
        // The key is made and read by its own kind, so a dictionary's keys need not be texts.
        const std::shared_ptr<void> name = dictionary->Key().Make();
        Read(dictionary->Key(), name.get(), key);
        // Add gives null for a key it does not take, and that entry is passed over.
        if (void* added = dictionary->Add(place, name.get())) Read(dictionary->Entry(), added, entry);
      }
    } else if (const auto* list = kind.As<ListKind>()) {
      const ValueList* elements = json.Get<ValueList>();
      expect(elements || json.IsNone());
      const size_t count = elements ? elements->size() : 0;
      Spend(count * list->Element().Size);
      list->Resize(place, count);
      // A list may keep another count than it was asked for; elements without a place are dropped.
      for (size_t i = 0; i < std::min(count, list->Count(place)); ++i)
        Read(list->Element(), list->At(place, i), (*elements)[i]);
    } else {
      expect(ReadSimple(kind, place, json));
    }
  }

  // False if the value does not fit; ReadPlain then throws with the expected form. Texts and asset
  // references come before the test for null because they deal with null themselves: in a list of
  // texts it reads as "".
  static bool ReadSimple(const FieldKind& kind, void* place, const Value& json) {
    if (const auto* text = kind.As<TextKind>()) {
      const auto read = ConvertValue<std::string>(json);
      return read && text->Set(place, *read);
    }
    if (const auto* reference = kind.As<AssetReferenceKind>()) return reference->Set(place, Text(json)), true;
    if (json.IsNone()) return false;
    if (kind.As<SwitchKind>()) return Set(ConvertValue<bool>(json), *static_cast<bool*>(place));
    if (const auto* number = kind.As<NumberKind>()) {
      const auto read = ConvertValue<double>(json);
      return read && number->Set(place, *read);
    }
    if (const auto* enumeration = kind.As<EnumerationKind>()) {
      const ValueList* flags = json.Get<ValueList>();  // a sum of members, as it is written
      // Flags may come as a list of member names, which is joined into one text and parsed; an
      // empty list is 0.
      const auto member = !flags ? detail::ToMember(json, enumeration->Info())
                          : flags->empty()
                              ? std::optional<int64_t>(0)
                              : detail::ParseMember(ToCommaSeparatedString(*flags), enumeration->Info(), false);
      if (member) enumeration->Set(place, *member);
      return member.has_value();
    }
    const auto* numbers = kind.As<NumbersKind>();
    const ValueList* parts = json.Get<ValueList>();
    // The count has to match exactly: two numbers do not fill a value of three parts.
    if (!numbers || !parts || parts->size() != numbers->Parts.size()) return false;
    for (size_t i = 0; i < parts->size(); ++i)
      if (!Set(ConvertValue<float>((*parts)[i]), numbers->Numbers(place)[i])) return false;
    return true;
  }

  template <class T>
  static bool Set(const std::optional<T>& read, T& place) {
    if (read) place = *read;
    return read.has_value();
  }

  // Bytes that may still be made. A text of 100 bytes starts with the least amount, 65,536, and
  // one of 10,000 bytes with 640,000.
  size_t _memoryLeft;
  std::map<std::string, const Value*> _known;  // by "$id", once they are complete
};
}  // namespace

// A null graph is written as null. The stream is touched only after the whole text exists, so a
// value without a JSON form leaves nothing half written.
void JsonSerializer::Write(ByteStream& stream, const TypeInfo& type, const void* graph) const {
  const Value json = graph ? Writer(_settings).Write(*type.Kind(), graph) : Value();
  const std::optional<std::string> text = VantorJson::JSONEncode(json, _settings.IsIndented);
  if (!text) throw NotSupportedError(std::string(type.FullName()) + " holds what JSON has no form for");
  stream.Write(AsBytes(*text));
}

bool JsonSerializer::Read(ByteStream& stream, const TypeInfo& type, void* graph) const {
  const std::string text = Utf8Text(stream.Rest());
  stream.Skip(stream.Rest().size());
  const Value json = VantorJson::JSONDecode(text);
  // Both calls tell of the last decoding, so they have to come before another one.
  if (!VantorJson::LastDecodeSuccessful()) Fail("Not JSON: " + VantorJson::GetLastErrorSnippet());
  // Null in the text: false, and the graph stays untouched.
  if (json.IsNone()) return false;
  Reader(text.size()).Read(*type.Kind(), graph, json);
  return true;
}
