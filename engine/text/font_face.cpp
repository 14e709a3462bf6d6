#include "text/font_face.h"

#include <map>
#include <memory>

#include <ft2build.h>
#include FT_FREETYPE_H
#include <hb-ot.h>

#include "assets/container.h"
#include "object/log.h"

namespace {
FT_Library Library() {
  static const FT_Library s_library = [] {
    FT_Library made = nullptr;
    FT_Init_FreeType(&made);
    return made;
  }();
  return s_library;
}

hb_blob_t* Map(const FileRange& file) {
  hb_blob_t* whole = hb_blob_create_from_file(file.Path.c_str());
  if (file.Size == 0) return whole;
  hb_blob_t* part = hb_blob_create_sub_blob(whole, unsigned(file.Offset), unsigned(file.Size));
  hb_blob_destroy(whole);  // the part keeps it
  return part;
}
}  // namespace

FontFace* FontFace::Open(const FileRange& file, int index) {
  static std::map<std::tuple<std::string, uint64_t, int>, std::unique_ptr<FontFace>> s_faces;
  auto [place, isNew] = s_faces.try_emplace({file.Path, file.Offset, index});
  if (!isNew) return place->second.get();
  std::unique_ptr<FontFace> face(new FontFace());
  face->_file = Map(file);
  if (hb_blob_get_length(face->_file) == 0 || index >= int(hb_face_count(face->_file))) {
    Log::Error("No font can be read from " + file.Path);
    return nullptr;
  }
  hb_face_t* shape = hb_face_create(face->_file, unsigned(index));
  face->_shaper = hb_font_create(shape);
  hb_ot_font_set_funcs(face->_shaper);
  face->_em = float(hb_face_get_upem(shape));
  hb_font_extents_t extents{};
  if (hb_font_get_h_extents(face->_shaper, &extents)) {
    face->_ascent = float(extents.ascender) / face->_em;
    face->_descent = -float(extents.descender) / face->_em;
    face->_gap = float(extents.line_gap) / face->_em;
  }
  hb_face_destroy(shape);  // the font keeps it
  hb_font_make_immutable(face->_shaper);
  face->_index = index;
  face->_id = int(s_faces.size());
  place->second = std::move(face);
  return place->second.get();
}

FontFace::~FontFace() {
  if (_drawer) FT_Done_Face(_drawer);
  hb_font_destroy(_shaper);
  hb_blob_destroy(_file);
}

bool FontFace::Has(char32_t letter) const {
  hb_codepoint_t glyph;
  return hb_font_get_nominal_glyph(_shaper, letter, &glyph);
}

FontFace::Bitmap FontFace::Draw(uint32_t glyph, int pixelsPerEm) {
  if (!_drawer) {
    unsigned length = 0;
    const char* data = hb_blob_get_data(_file, &length);
    if (FT_New_Memory_Face(Library(), reinterpret_cast<const FT_Byte*>(data), FT_Long(length), _index, &_drawer))
      return {};
  }
  if (_drawnSize != pixelsPerEm) FT_Set_Pixel_Sizes(_drawer, 0, FT_UInt(pixelsPerEm));
  _drawnSize = pixelsPerEm;
  if (FT_Load_Glyph(_drawer, glyph, FT_LOAD_NO_HINTING | FT_LOAD_RENDER)) return {};
  const FT_GlyphSlot slot = _drawer->glyph;
  if (slot->bitmap.pixel_mode != FT_PIXEL_MODE_GRAY) return {};
  return {slot->bitmap_left,      slot->bitmap_top,   int(slot->bitmap.width),
          int(slot->bitmap.rows), slot->bitmap.pitch, slot->bitmap.buffer};
}
