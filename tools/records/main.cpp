// records: looks into saved files and mends them.
//
//   records show FILE                    what a saved file holds, as JSON; one value behind the other
//   records list FILE                    the same, a line for each value with its path: for comparing and searching
//   records form TYPE                    what a record of that type holds when it is new
//   records replace FOLDER OLD NEW       one text by another, in a file or in all files of a folder
//   records staff STORE FILE             makes the file that opens the testers' dashboard, with the private key of a
//                                        PKCS#12 store, whose password it reads; says the setting that it fits
#include <iostream>

#include "data/crypto.h"
#include "data/files.h"
#include "data/json.h"
#include "data/message_pack.h"
#include "game/persistence/records/kept_file.h"
#include "game/platform/system/authentication_service.h"
#include "loop/session.h"
#include "object/error.h"
#include "object/log.h"
#include "tools/records/file_patcher.h"
#include "tools/records/json_utility.h"

namespace {
void Print(const Value& value, bool asList) {
  if (!asList || !value.Get<ValueMap>()) {
    std::cout << JsonUtility::Serialize(value) << '\n';
    return;
  }
  for (const auto& [path, leaf] : JsonUtility::FlattenJson(WriteJson(value)))
    std::cout << path << " = " << WriteJson(leaf) << '\n';
}

void Show(const std::string& path, bool asList) {
  const std::optional<std::string> text = Files::ReadText(path);  // also of a signed file, which begins with a mark
  if (!text) throw FileNotFoundError("There is no " + path);
  if (text->starts_with('{') && JsonUtility::IsValid(*text))
    return Print(ParseJson(text->substr(0, text->find('\0'))), asList);
  Bytes data(text->begin(), text->end());
  const KeptFile::Soundness state = KeptFile::Open(data);
  for (PackReader in(data); !in.AtEnd();) Print(in.Untyped(), asList);
  if (state == KeptFile::Soundness::Damaged) throw FormatError("It is damaged: its checksum is another one");
}

void MakeStaffFile(const std::string& store, const std::string& path) {
  const std::optional<Bytes> data = Files::Read(store);
  if (!data) throw FileNotFoundError("There is no " + store);
  std::string password;
  std::getline(std::cin, password);
  const RsaKey key = RsaKey::FromPkcs12(*data, password);
  Files::WriteText(path, SignedFileAuthenticationService::MakeFile(key));
  std::cout << "staff_key = " << key.PublicXml() << '\n';
}

void ShowForm(const std::string& name) {
  const TypeInfo* type = Types::Find(name);
  const std::shared_ptr<void> made = type && type->Kind() ? type->Kind()->Make() : nullptr;
  if (!made) throw ArgumentError("type", "There is no record of the type " + name);
  std::cout << JsonUtility::Serialize(*type, made.get()) << '\n';
}
}  // namespace

int main(int count, char** arguments) {
  const Session session;
  Log::Print = Log::Printing::Errors;
  const std::vector<std::string> words(arguments + 1, arguments + count);
  try {
    if (words.size() == 2 && (words[0] == "show" || words[0] == "list")) {
      Show(words[1], words[0] == "list");
    } else if (words.size() == 2 && words[0] == "form") {
      ShowForm(words[1]);
    } else if (words.size() == 4 && words[0] == "replace") {
      MessagePackFilePatcher::Replace(words[1], words[2], words[3]);
    } else if (words.size() == 3 && words[0] == "staff") {
      MakeStaffFile(words[1], words[2]);
    } else {
      std::cerr << "usage: records show FILE | list FILE | form TYPE | replace FOLDER OLD NEW | staff STORE FILE\n";
      return 2;
    }
  } catch (const Error& error) {
    std::cerr << error.what() << '\n';
    return 1;
  }
  return 0;
}
