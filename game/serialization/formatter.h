#pragma once
// IFormatter: how the values of one type stand in MessagePack; and the table of them all.
//
//   if (const IFormatter* formatter = FormatterTable::Find(typeid(ItemData))) formatter->Write(out, &item);
//
// Records and the collections inside them get theirs from tools/formatter_generator, standard values from packing.cpp.
// Enumerations, lists, dictionaries and optional values without a row are written by their elements.
#include <initializer_list>
#include <typeinfo>

class PackReader;
class PackWriter;

class IFormatter {
 public:
  virtual ~IFormatter() = default;
  virtual void Write(PackWriter& out, const void* value) const = 0;  // null: nil
  virtual bool Read(PackReader& in, void* value) const = 0;          // false: nil, and the value stays as it was
};

struct FormatterRow {
  const std::type_info* Type;
  const IFormatter* Formatter;  // one for all values of the type, for ever

  template <class T, class F>
  static FormatterRow Of() {
    static const F s_formatter;
    return {&typeid(T), &s_formatter};
  }
};

// Adds its rows when the program starts.
class FormatterTable {
 public:
  FormatterTable(std::initializer_list<FormatterRow> rows);
  static const IFormatter* Find(const std::type_info& type);  // null: none
};
