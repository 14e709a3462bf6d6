/*
 * Splits a tagged text into bare letters and, for each letter, an index into a list of distinct
 * formats. FindTags collects the tags that ReadTag accepts and keeps those that pair up; Read then
 * walks the source, skips these tags and copies everything else. Both keep a list of open tags in
 * which an end closes the innermost start of its kind, so they agree on the pairs.
 */
#include "text/rich_text.h"

#include <algorithm>
#include <charconv>

namespace {
enum class TagKind { Bold, Italic, Tint, Link };

struct Tag {
  TagKind Kind;
  bool IsEnd;
  size_t From, To;  // in the source, brackets included
  std::string Value;
  bool HasPartner = false;
};

// Looks for the closing bracket within 256 letters, so a text full of stray '<' is not searched to
// its end each time. An empty result means that this '<' is an ordinary letter.
std::optional<Tag> ReadTag(std::u32string_view source, size_t at) {
  constexpr size_t longest = 256;
  size_t end = source.substr(0, std::min(source.size(), at + longest)).find(U'>', at);
  if (end == std::u32string_view::npos) return {};
  std::string text;
  for (char32_t letter : source.substr(at + 1, end - at - 1)) {
    if (letter >= 0x80 || letter == U'<') return {};
    text += char(letter);
  }
  Tag tag{TagKind::Bold, text.starts_with('/'), at, end + 1, {}};
  if (tag.IsEnd) text.erase(0, 1);
  size_t equals = text.find('=');
  std::string name = text.substr(0, equals);
  if (equals != std::string::npos) tag.Value = text.substr(equals + 1);
  if (tag.Value.size() >= 2 && tag.Value.front() == '"' && tag.Value.back() == '"')
    tag.Value = tag.Value.substr(1, tag.Value.size() - 2);
  bool needsValue = name == "color" || name == "link";
  // An end tag may have no '=', a color or link needs a value, and b and i may have none:
  // "<color>" and "<b=x>" are both refused.
  if (tag.IsEnd ? equals != std::string::npos : needsValue == tag.Value.empty()) return {};
  if (name == "b") {
    tag.Kind = TagKind::Bold;
  } else if (name == "i") {
    tag.Kind = TagKind::Italic;
  } else if (name == "color" && (tag.IsEnd || ReadColor(tag.Value))) {
    tag.Kind = TagKind::Tint;
  } else if (name == "link") {
    tag.Kind = TagKind::Link;
  } else {
    return {};
  }
  return tag;
}

// Those with a partner, in order.
std::vector<Tag> FindTags(std::u32string_view source) {
  std::vector<Tag> tags;
  std::vector<size_t> open;
  for (size_t at = source.find(U'<'); at != std::u32string_view::npos; at = source.find(U'<', at)) {
    std::optional<Tag> tag = ReadTag(source, at);
    if (!tag) {
      ++at;
      continue;
    }
    at = tag->To;
    if (tag->IsEnd) {
      // Only the partner leaves the open list, so tags may overlap: in "<b><i></b></i>" both pairs
      // count. An end without a start is never stored and stays visible.
      auto partner = std::find_if(open.rbegin(), open.rend(), [&](size_t i) { return tags[i].Kind == tag->Kind; });
      if (partner == open.rend()) continue;
      tags[*partner].HasPartner = tag->HasPartner = true;
      open.erase(std::next(partner).base());
    } else {
      open.push_back(tags.size());
    }
    tags.push_back(std::move(*tag));
  }
  std::erase_if(tags, [](const Tag& tag) { return !tag.HasPartner; });
  return tags;
}
}  // namespace

std::optional<Color> ReadColor(std::string_view text) {
  struct Named {
    std::string_view Name;
    uint32_t Value;
  };
  static constexpr Named s_named[] = {{"black", 0x000000FF},  {"white", 0xFFFFFFFF},  {"red", 0xFF0000FF},
                                      {"green", 0x008000FF},  {"blue", 0x0000FFFF},   {"cyan", 0x00FFFFFF},
                                      {"yellow", 0xFFFF00FF}, {"orange", 0xFFA500FF}, {"grey", 0x808080FF},
                                      {"gray", 0x808080FF},   {"purple", 0x800080FF}, {"magenta", 0xFF00FFFF},
                                      {"brown", 0xA52A2AFF},  {"lime", 0x00FF00FF}};
  uint32_t value = 0;
  if (text.starts_with('#')) {
    text.remove_prefix(1);
    std::string digits(text);
    // Short forms are widened to eight digits: "7A4" becomes "77AA44" and then "77AA44FF", which
    // is opaque.
    if (digits.size() == 3) digits = {text[0], text[0], text[1], text[1], text[2], text[2]};
    if (digits.size() == 6) digits += "FF";
    if (digits.size() != 8) return {};
    auto [end, error] = std::from_chars(digits.data(), digits.data() + 8, value, 16);
    // from_chars stops at the first letter that is no hex digit, so all eight must have been used.
    if (error != std::errc() || end != digits.data() + 8) return {};
  } else {
    auto known = std::find_if(std::begin(s_named), std::end(s_named), [&](const Named& n) { return n.Name == text; });
    if (known == std::end(s_named)) return {};
    value = known->Value;
  }
  auto part = [&](int shift) { return float(value >> shift & 255) / 255; };
  return Color{part(24), part(16), part(8), part(0)};
}

void RichText::Read(std::u32string_view source, bool hasTags, const TextFormat& base) {
  Letters.clear(), Source.clear(), Format.clear(), Links.clear();
  Formats = {base};
  std::vector<Tag> tags;
  if (hasTags && source.find(U'<') != std::u32string_view::npos) tags = FindTags(source);
  uint16_t format = 0;
  std::vector<const Tag*> open;
  auto next = tags.begin();
  for (size_t at = 0; at < source.size();) {
    if (next == tags.end() || next->From != at) {
      Letters += source[at];
      Source.push_back(int(at++));
      Format.push_back(format);
      continue;
    }
    at = next->To;
    if (next->IsEnd) {
      // A partner is sure to be found, as FindTags dropped every tag without one.
      auto partner = std::find_if(open.rbegin(), open.rend(), [&](const Tag* tag) { return tag->Kind == next->Kind; });
      open.erase(std::next(partner).base());
    } else {
      open.push_back(&*next);
    }
    ++next;
    // Built anew from the base after each tag, outermost first, so the inner tint or link wins and
    // closing it brings the outer one back.
    TextFormat now = base;
    for (const Tag* tag : open) {
      now.IsBold |= tag->Kind == TagKind::Bold;
      now.IsItalic |= tag->Kind == TagKind::Italic;
      if (tag->Kind == TagKind::Tint) now.Tint = ReadColor(tag->Value);
      if (tag->Kind != TagKind::Link) continue;
      auto link = std::find(Links.begin(), Links.end(), tag->Value);
      // The index is taken before push_back, which may move the list and spoil the iterator.
      now.Link = int(link - Links.begin());
      if (link == Links.end()) Links.push_back(tag->Value);
    }
    auto known = std::find(Formats.begin(), Formats.end(), now);
    // Indices are 16 bits wide. Once 65535 formats exist, a new one is not added and its letters
    // take the last in the list.
    if (known == Formats.end() && Formats.size() < 0xFFFF) known = Formats.insert(Formats.end(), now);
    format = uint16_t(std::min(known - Formats.begin(), ptrdiff_t(Formats.size()) - 1));
  }
}
