#pragma once
// Pictures: files as textures, and textures as files, without a stutter: workers decode and encode.
//
//   const auto load = Pictures::Load(Files::ReadAsync(path), "doll.png");       // or RecordStore::ReadAsync(name)
//   const Handle<Texture> icon = co_await load;                                 // empty: there is none
//
//   const auto file = Pictures::Encode(*icon);
//   const Bytes png = co_await file;                                            // to be written, or put into a record
//
// A load ends a few frames later, and cannot be waited for inside a call.
#include <functional>
#include <string>

#include "loop/request.h"
#include "object/bytes.h"
#include "render/texture.h"

namespace Pictures {
constexpr int Largest = 4096;  // pixels a side: a photo

// PNG or JPEG, with mips; its pixels are not kept. It is empty without a file, and also if that is damaged, no picture
// or too large, which is logged once. The texture bears the name.
Request<Handle<Texture>> Load(const Request<std::optional<Bytes>>& file, const std::string& name, bool isMask = false);
Request<Handle<Texture>> Load(Bytes file, const std::string& name, bool isMask = false);

Request<Bytes> Encode(const Texture& texture);  // as PNG, of a readable one as it is now
Request<Bytes> Encode(Picture picture);         // without a copy of a large one
// As the encoder makes it, at once; no file if that gives nothing.
void WriteFile(const Texture& texture, const std::string& path,
               const std::function<std::optional<Bytes>(const Texture&)>& encoder);
}  // namespace Pictures
