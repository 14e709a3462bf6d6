// records: looks into saved files and mends them.
//
//   records show FILE                    what a saved file holds, as JSON; one value behind the other
//   records list FILE                    the same, a line for each value with its path: for comparing and searching
//   records form TYPE                    what a record of that type holds when it is new
//   records replace FOLDER OLD NEW       one text by another, in a file or in all files of a folder
//   records staff STORE FILE             makes the file that opens the testers' dashboard, with the private key of a
//                                        PKCS#12 store, whose password it reads; says the setting that it fits
//   records pack FOLDER FILE             a profile as one zip archive, without its cache
//   records unpack FILE FOLDER           and a profile again, in a new folder
#include <algorithm>
#include <filesystem>
#include <iostream>

#include "data/archive.h"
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

void PackProfile(const std::string& folder, const std::string& path) {
  namespace fs = std::filesystem;
  if (!fs::is_directory(folder)) throw FileNotFoundError("There is no folder " + folder);
  std::vector<std::string> names;
  for (const auto& entry : fs::recursive_directory_iterator(folder)) {
    const std::string name = fs::relative(entry.path(), folder).generic_string();
    if (entry.is_regular_file() && !name.starts_with("cache/")) names.push_back(name);
  }
  std::ranges::sort(names);
  ZipArchiveWriter archive;
  for (const std::string& name : names) archive.AddFile(folder + "/" + name, name);
  Files::Write(path, archive.Finish());
}

void UnpackProfile(const std::string& path, const std::string& folder) {
  const std::optional<Bytes> archive = Files::Read(path);
  if (!archive) throw FileNotFoundError("There is no " + path);
  if (std::filesystem::exists(folder) && !std::filesystem::is_empty(folder))
    throw ArgumentError("FOLDER", "Two houses would become one in " + folder);
  ZipArchiveReader(*archive).ExtractAll(folder);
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
    } else if (words.size() == 3 && words[0] == "pack") {
      PackProfile(words[1], words[2]);
    } else if (words.size() == 3 && words[0] == "unpack") {
      UnpackProfile(words[1], words[2]);
    } else {
      std::cerr << "usage: records show FILE | list FILE | form TYPE | replace FOLDER OLD NEW | staff STORE FILE | "
                   "pack FOLDER FILE | unpack FILE FOLDER\n";
      return 2;
    }
  } catch (const Error& error) {
    std::cerr << error.what() << '\n';
    return 1;
  }
  return 0;
}
