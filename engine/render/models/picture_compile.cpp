// Pictures become a texture, and a sprite that shows all of it.
#include "data/picture.h"
#include "render/packed_assets.h"
#include "tools/asset_compiler/checked_reader.h"

namespace {
constexpr const char* SpriteType = "Vantor.Engine.Sprite";

// NAME.png.import.json: fields of TextureImport and of Sprite, side by side.
class SettingsReader : public CheckedReader {
 public:
  explicit SettingsReader(SourceFile& file) : CheckedReader(file), _file(file) {}

  TextureImport Read(Node& sprite) {
    TextureImport import;
    const TypeInfo &forTexture = Types::Of<TextureImport>(), &forSprite = *Types::Find(SpriteType);
    for (const Node::Entry& entry : _file.Settings().Entries()) {
      const Inside inside(*this, entry.Key);
      if (const FieldInfo* field = forTexture.FindField(entry.Key)) {
        field->Edit(&import, [&](void* value) { FieldReader::Read(entry.Value, *field->Kind, value); });
      } else if (const FieldInfo* own = entry.Key == "Texture" ? nullptr : forSprite.FindField(entry.Key)) {
        FieldReader::Read(entry.Value, *own->Kind, own->Kind->Make().get());  // only to check it
        sprite.Set(entry.Key, entry.Value);
      } else if (entry.Key != "id") {
        Complain(entry.Value, "neither textures nor sprites have such a field");
      }
    }
    if (import.Largest >= 1) return import;
    Unfit(*_file.Settings().Find("Largest"), "at least 1 pixel as the largest side");
    return {};
  }

 private:
  SourceFile& _file;
};

void CompilePicture(SourceFile& file) {
  std::optional<Picture> picture = DecodePicture(file.Data());
  if (!picture) return file.Mistake(1, "not a readable picture");
  Node sprite = Node::Map();
  sprite.Set("Texture", "#0");
  const TextureImport import = SettingsReader(file).Read(sprite);
  file.Add(TextureType, PackTexture(std::move(*picture), import));
  file.Add(SpriteType, sprite.Pack(), {file.Own(TextureType)});
}

const SourceKind s_png(
    {.Suffix = ".png", .Types = {TextureType, SpriteType}, .Compile = &CompilePicture, .OnWorkers = true});
const SourceKind s_jpg(
    {.Suffix = ".jpg", .Types = {TextureType, SpriteType}, .Compile = &CompilePicture, .OnWorkers = true});
}  // namespace
