#pragma once
// One face of one font file, for shaping and for drawing. Faces are shared by all fonts and stay for the whole run; the
// files are mapped, not read.
#include <string>
#include <vector>

#include <hb.h>

struct FT_FaceRec_;
struct FileRange;

class FontFace {
 public:
  // Null, with a log line once, if the file is missing or damaged.
  static FontFace* Open(const FileRange& file, int index);
  ~FontFace();

  int Id() const { return _id; }
  bool Has(char32_t letter) const;
  hb_font_t* Shaper() const { return _shaper; }
  float Em() const { return _em; }  // font units
  // In ems.
  float Ascent() const { return _ascent; }
  float Descent() const { return _descent; }  // positive
  float Gap() const { return _gap; }

  // A letter as grey pixels, the first row at the top. Left and Top: of the bitmap from the origin.
  struct Bitmap {
    int Left = 0, Top = 0, Width = 0, Height = 0, Pitch = 0;
    const unsigned char* Pixels = nullptr;
  };
  Bitmap Draw(uint32_t glyph, int pixelsPerEm);

 private:
  FontFace() = default;
  int _id = 0;
  hb_blob_t* _file = nullptr;
  hb_font_t* _shaper = nullptr;
  FT_FaceRec_* _drawer = nullptr;  // opened when something is drawn
  int _index = 0, _drawnSize = 0;
  float _em = 1000, _ascent = 0.8f, _descent = 0.2f, _gap = 0;
};
