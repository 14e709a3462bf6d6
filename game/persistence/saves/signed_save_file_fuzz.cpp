#include <cstdlib>

#include "data/files.h"
#include "data/fuzz_fixture.h"
#include "game/persistence/saves/signed_save_file.h"

namespace {
// The first version's files count without a signature, so that damage gets further.
void ReadSaveFile(ByteView data) {
  const std::string path = Files::Path(Folder::Cache) + "/damaged.ssf";
  Files::Write(path, data);
  SignedSaveFile file(path, {});
  file.Save("kept", 1);
  try {
    file.Load();
    file.Load("a", 0);
    SignedSaveFile again(path, {});
    if (file.IsTrusted()) again.Load();  // what it wrote anew verifies
  } catch (const InvalidSignatureException&) {
    if (file.Load("kept", 0) != 1) std::abort();
  }
}

const FuzzSubject s_saveFile(
    {.Name = "SaveFile", .Read = ReadSaveFile, .Seeds = [] {
       return FuzzSeeds{
           FuzzText(R"({"Signed":{"Data":{"a":1, "b":"\u00e9", "c":[2]}, "Version":1}, "Signature":"AA=="})"),
           FuzzText("{\"Signed\":{\"Data\":{\"a\":1, \"\xff\":\"\x80\"}, \"Version\":1}}")};
     }});
}  // namespace
