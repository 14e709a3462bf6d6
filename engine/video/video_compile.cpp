// Films are packed as they are, to be read in place. They are opened once here, so that mistakes are told by the build.
#include "tools/asset_compiler/source_kind.h"
#include "video/film_reader.h"

namespace {
constexpr const char* Type = "Vantor.Engine.VideoClip";

void CompileFilm(SourceFile& file) {
  Bytes data(file.Data().begin(), file.Data().end());
  try {
    if (!FilmReader(MediaFile::Of(data)).Next()) throw FormatError("No picture of it can be decoded");
  } catch (const FormatError& error) {
    return file.Mistake(1, error.what());
  }
  file.Add(Type, std::move(data), {}, {}, true);
}

const SourceKind s_films({.Suffix = ".webm", .Types = {Type}, .Compile = &CompileFilm, .OnWorkers = true});
const SourceKind s_otherFilms({.Suffix = ".mp4", .Types = {Type}, .Compile = &CompileFilm, .OnWorkers = true});
}  // namespace
