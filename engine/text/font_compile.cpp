// NAME.font.json: a chain of font files by their names in the system's packages; without "Files" that of the house.
//
//   { "Files": [{ "File": "noto/NotoSansCJK-Regular.ttc", "Face": 2 }, "quicksand/Quicksand-Medium.ttf"] }
//
// Each file that any chain names is packed once, as it is.
#include <hb.h>

#include "authored/node_text.h"
#include "text/font.h"
#include "text/font_data.h"
#include "tools/asset_compiler/source_kind.h"
#include "tools/asset_compiler/text_kinds.h"

namespace {
constexpr const char *FontType = "Vantor.Engine.Font", *DataType = "Vantor.Engine.FontData", *Suffix = ".font.json";

struct NamedFile {
  Node Name;
  int64_t Face = 0;
};

std::vector<NamedFile> FilesOf(const Node& font) {
  std::vector<NamedFile> named;
  if (!font.Find("Files") && !font.Find("extends"))
    for (const Handle<Font> house = MakeAsset<Font>(); const FontFile& file : house->Files())
      named.insert(named.end(), {{file.File}, {file.Bold}});
  for (const char* key : {"Files", "Files+"}) {
    const Node* files = font.Find(key);
    for (const Node& file : files ? files->Items() : Node::List()) {
      const Node* face = file.Find("Face");
      for (const Node* name : {&file, file.Find("File"), file.Find("Bold")})
        if (name) named.push_back({*name, face ? int64_t(face->Number().value_or(0)) : 0});
    }
  }
  std::erase_if(named, [](const NamedFile& file) { return file.Name.Text().empty(); });
  return named;
}

const SourceFeed s_installed([](const SourceFiles& files) {
  std::set<std::string> names;
  Mistakes toldElsewhere;
  for (const auto& file : files)
    if (file->Path().ends_with(Suffix))
      for (const NamedFile& named : FilesOf(ParseAuthored(file->Text(), file->Path(), toldElsewhere).value_or(Node())))
        names.emplace(named.Name.Text());
  std::vector<FedFile> fed;
  for (const std::string& name : names)
    if (const auto place = FontData::LocateInstalled(name)) fed.push_back({FontData::Folder + name, place->Path});
  return fed;
});

int64_t FaceCount(std::string_view data) {
  hb_blob_t* blob = hb_blob_create(data.data(), unsigned(data.size()), HB_MEMORY_MODE_READONLY, nullptr, nullptr);
  const unsigned count = hb_face_count(blob);
  hb_blob_destroy(blob);
  return count;
}

void CompileFont(SourceFile& file) {
  const std::optional<Node> font = file.Authored();
  if (!font) return;
  for (const auto& [name, face] : FilesOf(*font)) {
    const std::optional<std::string_view> data = file.TextOf(FontData::Folder + std::string(name.Text()));
    if (!data) {
      file.Mistake(name, "Font.Files: no font file " + name.Shown() + " is installed");
    } else if (face >= FaceCount(*data)) {
      file.Mistake(name, "Font.Files: " + name.Shown() + " has no face " + std::to_string(face));
    }
  }
  CompileDescribed(file, FontType);
}

const SourceKind s_fonts({.Suffix = Suffix, .Types = {FontType}, .Compile = &CompileFont, .StatesId = true});

SourceKindInfo FontFiles(const char* suffix) {
  const auto pack = [](SourceFile& file) {
    file.Add(DataType, {file.Data().begin(), file.Data().end()}, {}, {}, true);
  };
  return {.Suffix = suffix, .Types = {DataType}, .Compile = pack, .OnWorkers = true, .HasFullPath = true};
}
const SourceKind s_trueType(FontFiles(".ttf")), s_collections(FontFiles(".ttc")), s_openType(FontFiles(".otf"));
}  // namespace
