#include "code.h"

#include <openssl/sha.h>

#include <algorithm>
#include <set>
#include <sstream>

#include "schema.h"

namespace {
constexpr const char* Notice = "// Written by tools/formatter_generator: change the schema instead.\n";

// A C++ text of these bytes; they are names.
std::string Text(const std::string& text) { return '"' + text + '"'; }

std::string Number(size_t number) { return std::to_string(number); }

void Include(std::ostream& out, const std::set<std::string>& headers) {
  for (const std::string& header : headers) out << "#include \"" << header << "\"\n";
}

// Where the class of a record stands, seen from a module's files.
std::string Header(const Record& record) {
  return record.Class.empty() ? ModuleFile(record.Module) + ".h" : record.Class;
}

class FormatterWriter {
 public:
  FormatterWriter(std::ostream& out, const Record& record)
      : _out(out), _record(record), _name(FormatterName(record.Name, record.FullName)) {}

  void Write() {
    Checks();
    if (_record.IsJsonOnly) return;
    _out << "struct " << _name << " final : FormatterOf<" << _record.Cpp << (_record.IsValue ? ", false" : "")
         << "> {\n";
    WriteSerialize();
    WriteDeserialize();
    _out << "};\n"
         << "void Pack(PackWriter& out, const " << _record.Cpp << "& record) { " << _name
         << "::Serialize(out, record); }\n"
         << "void Unpack(PackReader& in, " << _record.Cpp << "& record) {\n"
         << (_record.IsValue ? "  if (in.TryNil()) FailOnNil();\n  " : "  if (!in.TryNil()) ") << _name
         << "::Deserialize(in, record);\n}\n\n";
  }

 private:
  // A class that was written by hand must have what the schema says.
  void Checks() {
    if (_record.Class.empty()) return;
    for (const Member& member : _record.Own) {
      std::string type = "decltype(" + _record.Cpp + "::" + member.Name + ")";
      if (member.IsProperty) type = "decltype(std::declval<const " + _record.Cpp + "&>()." + member.Accessor() + "())";
      if (!member.IsRead) continue;
      _out << "static_assert(IsPackedLike<" << type << ", " << member.Type.Full() << ">, "
           << Text(_record.Cpp + "." + member.Name + " is no " + member.Type.Written) << ");\n";
    }
  }

  static std::string Get(const Member& member) {
    return "record." + (member.IsProperty ? member.Accessor() + "()" : member.Name);
  }

  void WriteSerialize() {
    _out << "  static void Serialize(PackWriter& out, const " << _record.Cpp << "& record) {\n"
         << "    BeforeSerialize(record);\n";
    std::vector<const Member*> read;
    for (const Member& member : _record.Members)
      if (member.IsRead) read.push_back(&member);
    if (_record.HasNumberKeys()) {
      int next = 0;
      _out << "    out.Array(" << (read.empty() ? 0 : read.back()->Key + 1) << ");\n";
      for (const Member* member : read) {
        for (; next < member->Key; ++next) _out << "    out.Nil();\n";
        _out << "    Pack(out, " << Get(*member) << ");\n";
        ++next;
      }
    } else {
      _out << "    out.Map(" << read.size() << ");\n";
      for (const Member* member : read)
        _out << "    out.Text(" << Text(member->Name) << "), Pack(out, " << Get(*member) << ");\n";
    }
    _out << "  }\n";
  }

  // The statements for one entry whose key is known.
  std::string Take(const Member& member, size_t place) const {
    const std::string value = "value" + Number(place);
    if (!_record.Constructor.empty())
      return "Unpack(in, " + value + ")" + (IsTaken(member) ? "" : ", has" + Number(place) + " = true");
    if (!member.IsSet) return "in.Skip()";
    if (!member.IsProperty) return "Unpack(in, " + Get(member) + ")";
    return "record.Set" + member.Accessor() + "(Unpacked<" + member.Type.Full() + ">(in))";
  }

  bool IsTaken(const Member& member) const {
    const auto& taken = _record.Constructor;
    return std::find(taken.begin(), taken.end(), member.Name) != taken.end();
  }

  void WriteDeserialize() {
    const std::vector<Member>& members = _record.Members;
    _out << "  static void Deserialize(PackReader& in, " << _record.Cpp << "& record) {\n";
    if (!_record.Constructor.empty()) {
      for (size_t i = 0; i < members.size(); ++i) {
        _out << "    " << members[i].Type.Full() << " value" << i << "{};\n";
        if (!IsTaken(members[i])) _out << "    bool has" << i << " = false;\n";
      }
    }
    if (_record.HasNumberKeys()) {
      _out << "    const uint32_t count = in.Array();\n"
           << "    for (uint32_t key = 0; key < count; ++key) {\n";
    } else {
      _out << "    static constexpr std::array<std::string_view, " << members.size() << "> s_keys{";
      for (const Member& member : members) _out << Text(member.Name) << ", ";
      _out << "};\n    RecordEntries entries(in, s_keys);\n    for (int key; entries.Next(key);) {\n";
    }
    _out << "      switch (key) {\n";
    for (size_t i = 0; i < members.size(); ++i)
      _out << "        case " << (members[i].Key >= 0 ? size_t(members[i].Key) : i) << ": " << Take(members[i], i)
           << "; break;\n";
    _out << "        default: in.Skip();\n      }\n    }\n    in.Leave();\n";
    if (!_record.Constructor.empty()) Construct();
    _out << "    AfterDeserialize(record);\n  }\n";
  }

  void Construct() {
    const std::vector<Member>& members = _record.Members;
    _out << "    record = " << _record.Cpp << "(";
    for (const std::string& name : _record.Constructor) {
      const auto member = std::find_if(members.begin(), members.end(), [&](auto& each) { return each.Name == name; });
      _out << (name == _record.Constructor[0] ? "" : ", ") << "std::move(value" << member - members.begin() << ")";
    }
    _out << ");\n";
    for (size_t i = 0; i < members.size(); ++i) {
      if (IsTaken(members[i])) continue;
      const std::string value = "std::move(value" + Number(i) + ")";
      _out << "    if (has" << i << ") record."
           << (members[i].IsProperty ? "Set" + members[i].Accessor() + "(" + value + ")"
                                     : members[i].Name + " = " + value)
           << ";\n";
    }
  }

  std::ostream& _out;
  const Record& _record;
  std::string _name;
};

void WriteDescription(std::ostream& out, const Record& record) {
  out << "TYPE(" << record.Cpp << ", " << Text(record.FullName) << ") {\n  type.Module(" << Text(record.Module) << ", "
      << Text(record.Version) << ");\n";
  if (record.Base) out << "  type.Base<" << record.Base->Cpp << ">();\n";
  for (const Member& member : record.Own) {
    const std::string place = "&" + record.Cpp + "::";
    if (!member.IsProperty)
      out << "  type.Field(" << Text(member.Name) << ", " << place << member.Name << ");\n";
    else if (member.IsRead && member.IsSet)
      out << "  type.Field(" << Text(member.Name) << ", " << place << member.Accessor() << ", " << place << "Set"
          << member.Accessor() << ");\n";
  }
  out << "}\n";
}
}  // namespace

std::string FormatterName(const std::string& name, const std::string& fullName) {
  uint8_t digest[SHA256_DIGEST_LENGTH];
  SHA256(reinterpret_cast<const uint8_t*>(fullName.data()), fullName.size(), digest);
  uint32_t number = 0;
  for (int i = 0; i < SHA256_DIGEST_LENGTH; ++i) number ^= uint32_t(digest[i]) << i % 4 * 8;
  std::string whole = name + "Formatter" + std::to_string(number);
  std::erase(whole, '`');
  return whole;
}

std::string ModuleFile(const std::string& module) {
  std::string name = module.substr(module.find('.') + 1);
  for (char& letter : name) letter = letter == '.' ? '_' : char(std::tolower(letter));
  return name;
}

std::vector<std::string> Modules(const Schema& schema) {
  std::vector<std::string> modules;
  for (const Record& record : schema.Records())
    if (std::find(modules.begin(), modules.end(), record.Module) == modules.end()) modules.push_back(record.Module);
  return modules;
}

std::string UmbrellaCode(const Schema& schema) {
  std::ostringstream out;
  out << "#pragma once\n" << Notice;
  for (const std::string& module : Modules(schema)) out << "#include \"records/" << ModuleFile(module) << ".h\"\n";
  return out.str();
}

std::string HeaderCode(const Schema& schema, const std::string& module) {
  std::ostringstream out;
  out << "#pragma once\n" << Notice;
  std::set<std::string> headers{
      "assets/asset.h", "assets/asset_ref.h", "object/guid.h", "object/value.h", "game/serialization/text_map.h",
      "object/maths.h"};
  const std::vector<const Record*> sorted = schema.Sorted();
  for (const Record* record : sorted)
    if (record->Module == module && record->Class.empty())
      for (const Record* needed : record->Needs)
        if (!needed->Class.empty() || needed->Module != module) headers.insert(Header(*needed));
  out << "#include <optional>\n#include <string>\n#include <vector>\n\n";
  Include(out, headers);
  for (const Record* record : sorted) {
    if (record->Module != module || !record->Class.empty()) continue;
    out << "\nstruct " << record->Cpp << (record->Base ? " : " + record->Base->Cpp : "") << " {\n";
    if (record->IsBase && !record->Base) out << "  virtual ~" << record->Cpp << "() = default;\n";
    for (const Member& member : record->Own) out << "  " << member.Type.Full() << ' ' << member.Name << "{};\n";
    out << "};\n";
  }
  return out.str();
}

std::string FormatterCode(const Schema& schema, const std::string& module) {
  std::vector<const Record*> records, rows;
  std::set<const Record*> used;
  for (const Record& record : schema.Records()) {
    if (record.Module != module) continue;
    records.push_back(&record);
    if (!record.IsJsonOnly) rows.push_back(&record);
    used.insert(&record);
    for (const Record* holder = &record; holder; holder = holder->Base)
      used.insert(holder->Needs.begin(), holder->Needs.end());
  }

  std::ostringstream out;
  std::set<std::string> headers{"game/serialization/field_forms.h", "game/serialization/packing.h",
                                "game/serialization/type_names.h", "object/type.h"};
  for (const Record* record : used) headers.insert(Header(*record));
  out << Notice;
  Include(out, headers);
  out << '\n';
  for (const Record& record : schema.Records())
    if (used.contains(&record) && !record.IsJsonOnly)
      out << "void Pack(PackWriter& out, const " << record.Cpp << "& record);\n"
          << "void Unpack(PackReader& in, " << record.Cpp << "& record);\n";
  out << '\n';
  for (const Record* record : records) FormatterWriter(out, *record).Write();

  std::string own = module;  // the modules' files are compiled as one
  std::replace(own.begin(), own.end(), '.', '_');
  out << "static const FormatterTable s_formattersOf" << own << "{\n";
  for (const Record* row : rows)
    out << "    FormatterRow::Of<" << row->Cpp << ", " << FormatterName(row->Name, row->FullName) << ">(),\n";
  for (const Collection& collection : schema.Collections())
    if (collection.Module == module)
      out << "    FormatterRow::Of<" << collection.Cpp << ", FormatterOf<" << collection.Cpp << ">>(),\n";
  out << "};\nstatic const SavedTypes s_savedTypesOf" << own << "{\n";
  for (const Record* row : rows) out << "    &typeid(" << row->Cpp << "),\n";
  out << "};\n\n";
  for (const Record* record : records) WriteDescription(out, *record);
  return out.str();
}
