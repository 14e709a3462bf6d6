/*
 * Puts line breaks into a label's text so that its lines do not begin with certain punctuation.
 * FormatText splits the text into code points, and GenerateText compares them with the lines as
 * arranged and inserts breaks. The changed text goes back into the label, whose new arrangement
 * the next pass examines. When the passes run out before the text settles, the label's layout and
 * settings go to the log.
 */
#include "game/ui/text/text_line_break_formatter.h"

#include <algorithm>
#include <array>
#include <sstream>

#include "object/log.h"

namespace TextLineBreakFormatter {
namespace {
constexpr std::array<std::string_view, 19> s_avoidAtStartOfLine = {
    "，", ",", "。", "！", "？", "：", ";", "」", "』", "］", "｝", "＞", "》", "〉", "－", "⋯", "）", "（", "、"};
// Each pass mends all lines, and lets those below move. A label too narrow for two letters never comes to an end.
constexpr int s_mostPasses = 8;

bool IsAvoided(std::string_view letter) {
  return std::find(s_avoidAtStartOfLine.begin(), s_avoidAtStartOfLine.end(), letter) != s_avoidAtStartOfLine.end();
}

// Bytes of the form 10xxxxxx continue a UTF-8 code point, and any other byte starts a new one, so
// the three bytes of "，" form one entry. Nothing is dropped: joining the entries gives the text
// back exactly.
Letters Split(std::string_view text) {
  Letters letters;
  for (const char byte : text) {
    const bool goesOn = (uint8_t(byte) & 0xC0) == 0x80;
    // A text that begins with a continuation byte still gets an entry, or back() would have
    // nothing to refer to.
    if (!goesOn || letters.empty()) letters.emplace_back();
    letters.back() += byte;
  }
  return letters;
}

// Joins its parts into one log message; boolalpha makes flags read as true or false.
void Print(const auto&... parts) {
  std::ostringstream line;
  ((line << std::boolalpha << parts), ...);
  Log::Message(line.str());
}
}  // namespace

void FormatText(Ref<Label> label) {
  if (!label) return Log::Warning("Cannot find text to reformat.");
  for (int pass = 0; pass < s_mostPasses; ++pass) {
    Letters content = Split(label->Text());
    // Lines and letters have to come from the same text, since the lines' starts serve as indices
    // into the letters. A pass without changes ends the work and leaves the label untouched.
    if (GenerateText(label->Arranged().Lines(), content)) return;
    std::string text;
    for (const std::string& letter : content) text += letter;
    label->SetText(std::move(text));
  }
  // Reached only when the last pass still changed something.
  PrintTextGenerator(*label);
  PrintTextGenerationSettings(*label);
}

bool GenerateText(std::span<const TextLine> lines, Letters& content) {
  std::vector<int> starts;
  // A line can start at the very end of the text, as an empty one does, where there is no letter
  // to look at.
  for (const TextLine& line : lines)
    if (line.First < int(content.size()) && IsAvoided(content[size_t(line.First)])) starts.push_back(line.First);
  bool isUnchanged = true;
  int offset = 0;
  for (const int start : starts) {
    // The letter just before the punctuation, the first candidate to move down with it.
    const int probe = offset + start - 1;
    if (probe < 0 || probe >= int(content.size())) continue;  // nothing stands before it that could come along
    const int at = FindNextMostValidIndex(probe, content);
    // A break at the start of the text, or next to an existing one, would only add an empty line.
    // The test for zero comes first because the last one reads the letter before.
    const bool isWholeLine = at == 0 || content[size_t(at)] == "\n" || content[size_t(at) - 1] == "\n";
    // The search returns a punctuation mark when it found nothing better, hence the second test.
    if (isWholeLine || IsAvoided(content[size_t(at)])) continue;  // no better place
    // With "，" at the start of a line after "A" and "B", the break goes before "B", and the new
    // line begins with "B，".
    content.insert(content.begin() + at, "\n");
    offset += probe - at + 1;
    isUnchanged = false;
  }
  return isUnchanged;
}

// Walks towards the start of the text: in "好！」" index 2 leads to 0. If all letters up to there are
// avoided it returns the index it was given, so callers must check the letter. The index has to
// lie within the content.
int FindNextMostValidIndex(int index, const Letters& content) {
  for (int at = index; at >= 0; --at)
    if (!IsAvoided(content[size_t(at)])) return at;
  return index;
}

void PrintTextGenerator(const Label& label) {
  const TextLayout& layout = label.Arranged();
  std::ostringstream corners;
  int visible = 0;
  for (const TextGlyph& glyph : layout.Glyphs()) {
    // Blanks count as characters in the output, but not as visible ones, and they have no corner
    // listed.
    if (glyph.IsBlank) continue;
    ++visible;
    corners << "(" << glyph.Origin.x << ", " << glyph.Origin.y << ") ";
  }
  Log::Message("<color=yellow>===PRINTING TEXT GENERATOR INFO===</color>");
  Print("Character Count: ", layout.Glyphs().size());
  Print("Character count visible: ", visible);
  Print("Characters: A list with the count of ", layout.Glyphs().size());
  Print("Font size used for best fit: ", layout.SizeUsed());
  Print("Line count: ", layout.Lines().size());
  Print("Lines: A list with the count of ", layout.Lines().size());
  Print("Rect extents: ", layout.Extent().x, " x ", layout.Extent().y);
  // Worked out as four corners for each visible glyph, not read from a mesh.
  Print("Vertex count: ", 4 * visible);
  Print("Verts: ", corners.str());  // the lower left one of each letter
}

void PrintTextGenerationSettings(const Label& label) {
  const TextStyle& style = label.Style();
  const CanvasRect& rectangle = label.Rectangle();
  const Color color = label.OwnColor();
  Log::Message("<color=yellow>===PRINTING TEXT GENERATOR SETTINGS INFO===</color>");
  // A style may have no face; the name is then left blank.
  Print("Font: ", style.Face ? style.Face->Name() : "");
  Print("Color: ", color.R, ", ", color.G, ", ", color.B, ", ", color.A);
  Print("Font size: ", style.Size);
  Print("Line spacing: ", style.LineSpacing);
  Print("Rich text: ", style.Rich);
  // A fixed value, not read from the label, like the two printed as false further down.
  Print("Scale factor: ", 1);
  // Bold and italic together print as "BoldItalic".
  Print("Font style: ", style.Bold ? "Bold" : "", style.Italic ? "Italic" : "",
        style.Bold || style.Italic ? "" : "Normal");
  Print("Text anchor: ", int(style.Align));
  Print("Align by geometry: ", style.AlignByGeometry);
  Print("Resize for best fit: ", style.BestFit);
  Print("Resize min size: ", style.MinSize);
  Print("Resize max size: ", style.MaxSize);
  Print("Update bounds: ", false);
  Print("Vertical overflow: ", !style.Truncate);
  Print("Horizontal overflow: ", !style.Wrap);
  Print("Generation extents: ", rectangle.Size().x, " x ", rectangle.Size().y);
  Print("Pivot: ", rectangle.Pivot().x, ", ", rectangle.Pivot().y);
  Print("Generate out of bounds: ", false);
}
}  // namespace TextLineBreakFormatter
