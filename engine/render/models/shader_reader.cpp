#include "render/models/shader_reader.h"

#include <charconv>
#include <sstream>

#include "object/error.h"
#include "render/shader.h"

namespace {
struct Choice {
  std::string_view Word;
  float Number;
};
constexpr Choice s_cull[] = {{"none", 0}, {"front", 1}, {"back", 2}};
constexpr Choice s_switch[] = {{"off", 0}, {"on", 1}};
constexpr Choice s_compare[] = {{"never", 0},   {"less", 1},     {"equal", 2},        {"lessequal", 3},
                                {"greater", 4}, {"notequal", 5}, {"greaterequal", 6}, {"always", 7}};
constexpr Choice s_pass[] = {{"keep", 0}, {"zero", 1}, {"replace", 2}, {"increase", 3}, {"decrease", 4}};

// One statement of the header, word by word.
class Statement {
 public:
  Statement(std::string_view line, std::string where) : _words(std::string(line)), _where(std::move(where)) {}

  std::string Word(const char* expected) {
    std::string word;
    if (!(_words >> word)) Fail(std::string("expected ") + expected);
    return word;
  }
  bool HasMore() {
    _words >> std::ws;
    return !_words.eof();
  }
  template <size_t N>
  StateValue Setting(const Choice (&choices)[N]) {
    std::string word = Word("a setting");
    for (const Choice& choice : choices)
      if (word == choice.Word) return {choice.Number};
    return Number(word);
  }
  StateValue Setting() { return Number(Word("a number or a property")); }

  [[noreturn]] void Fail(const std::string& what) const { throw FormatError(_where + ": " + what); }

 private:
  StateValue Number(const std::string& word) const {
    if (word[0] == '_') return {0, NameHash(word)};
    float number = 0;
    auto read = std::from_chars(word.data(), word.data() + word.size(), number);
    if (read.ec != std::errc() || read.ptr != word.data() + word.size()) Fail("\"" + word + "\" is no setting");
    return {number};
  }
  std::istringstream _words;
  std::string _where;
};

ShaderProperty ReadProperty(Statement& words) {
  ShaderProperty property;
  std::string kind = words.Word("float, color, vector or texture");
  property.Name = words.Word("a name");
  property.Hash = NameHash(property.Name);
  if (property.Name[0] != '_') words.Fail("names of properties begin with _");
  int count = 4;
  if (kind == "float") {
    property.Kind = ShaderPropertyKind::Float;
    count = 1;
  } else if (kind == "color") {
    property.Kind = ShaderPropertyKind::Color;
  } else if (kind == "vector") {
    property.Kind = ShaderPropertyKind::Vector;
  } else if (kind == "texture") {
    property.Kind = ShaderPropertyKind::Texture;
  } else {
    words.Fail("\"" + kind + "\" is no kind of property");
  }
  if (words.Word("=") != "=") words.Fail("expected = and a default");
  if (property.Kind == ShaderPropertyKind::Texture) {
    std::string color = words.Word("white, black, grey or clear");
    if (color == "white")
      property.Default = Vec4(1);
    else if (color == "black")
      property.Default = Vec4(0, 0, 0, 1);
    else if (color == "grey")
      property.Default = Vec4(0.5f, 0.5f, 0.5f, 1);
    else if (color == "clear")
      property.Default = Vec4(0);
    else
      words.Fail("\"" + color + "\" is no default of a texture");
  } else {
    for (int i = 0; i < count; ++i) property.Default[i] = words.Setting().Number;
  }
  return property;
}

void ReadBlend(Statement& words, DrawState& state) {
  auto set = [&](BlendFactor source, BlendFactor destination) {
    state.SrcBlend = {float(source)};
    state.DstBlend = {float(destination)};
  };
  std::string way = words.Word("a way of blending");
  if (way == "none")
    set(BlendFactor::One, BlendFactor::Zero);
  else if (way == "alpha")
    set(BlendFactor::SrcAlpha, BlendFactor::OneMinusSrcAlpha);
  else if (way == "premultiplied")
    set(BlendFactor::One, BlendFactor::OneMinusSrcAlpha);
  else if (way == "add")
    set(BlendFactor::SrcAlpha, BlendFactor::One);
  else if (way == "multiply")
    set(BlendFactor::DstColor, BlendFactor::Zero);
  else if (way[0] == '_')
    state.SrcBlend = {0, NameHash(way)}, state.DstBlend = words.Setting();
  else
    words.Fail("\"" + way + "\" is no way of blending");
}

Queue ReadQueue(Statement& words) {
  const std::string queue = words.Word("a queue");
  if (queue == "opaque") return Queue::Opaque;
  if (queue == "transparent") return Queue::Transparent;
  if (queue == "overlay") return Queue::Overlay;
  words.Fail("\"" + queue + "\" is no queue");
}

void ReadStencil(Statement& words, DrawState& state) {
  state.UsesStencil = true;
  while (words.HasMore()) {
    const std::string part = words.Word("test, reference, read, write, pass or fail");
    if (part == "test")
      state.StencilTest = words.Setting(s_compare);
    else if (part == "reference")
      state.StencilReference = words.Setting();
    else if (part == "read")
      state.StencilReadMask = words.Setting();
    else if (part == "write")
      state.StencilWriteMask = words.Setting();
    else if (part == "pass")
      state.StencilPass = words.Setting(s_pass);
    else if (part == "fail")
      state.StencilFail = words.Setting(s_pass);
    else
      words.Fail("\"" + part + "\" is nothing that a stencil has");
  }
}
}  // namespace

// Names and numbers behind "state", up to a comma.
void ShaderReader::ReadState(Shader& shader, const std::string& text, const std::string& where) {
  Statement words(text, where);
  const std::string what = words.Word("a state");
  DrawState& state = shader._state;
  if (what == "cull")
    state.Cull = words.Setting(s_cull);
  else if (what == "zwrite")
    state.DepthWrite = words.Setting(s_switch);
  else if (what == "ztest")
    state.DepthTest = words.Setting(s_compare);
  else if (what == "blend")
    ReadBlend(words, state);
  else if (what == "colors")
    state.ColorWrite = words.Setting();
  else if (what == "offset")
    state.DepthOffset = words.Setting();
  else if (what == "stencil")
    ReadStencil(words, state);
  else if (what == "queue")
    shader._queue = ReadQueue(words);
  else if (what == "detail")
    shader._detail = int(words.Setting().Number);
  else if (what == "unlit")
    shader._isLit = false;
  else if (what == "coarse")
    shader._hasCoarseForm = true;
  else if (what == "tinted")
    shader._isTinted = true;
  else if (what == "screen")
    shader._isLit = false, shader._isFullScreen = true;
  else
    words.Fail("\"" + what + "\" is no state");
  if (words.HasMore()) words.Fail("too many words after \"" + what + "\"");
}

void ShaderReader::Read(Shader& shader, std::string_view text, std::string_view file) {
  shader._properties.clear();
  shader._keywords.clear();
  shader._fineKeywords = 0;
  shader._state = {};
  shader._queue = Queue::Opaque;
  shader._isLit = true, shader._isFullScreen = shader._hasCoarseForm = shader._isTinted = false;
  shader._detail = 0;
  shader._file = file;

  int line = 1;
  for (size_t at = 0; at < text.size(); ++line) {
    size_t end = std::min(text.find('\n', at), text.size());
    std::string_view statement = text.substr(at, end - at);
    statement = statement.substr(0, statement.find("//"));
    std::string where = shader._file + ":" + std::to_string(line);
    Statement words(statement, where);
    if (words.HasMore()) {
      std::string kind = words.Word("a statement");
      if (kind == "property") {
        shader._properties.push_back(ReadProperty(words));
      } else if (kind == "keyword") {
        while (words.HasMore()) shader._keywords.push_back(words.Word("a keyword"));
      } else if (kind == "fine") {
        shader._fineKeywords |= 1u << shader._keywords.size();
        shader._keywords.push_back(words.Word("a keyword"));
      } else if (kind == "state") {
        std::string list(statement.substr(statement.find("state") + 5));
        std::istringstream parts(list);
        for (std::string part; std::getline(parts, part, ',');) ReadState(shader, part, where);
      } else {
        shader._body = text.substr(at);
        shader._bodyLine = line;
        return;
      }
    }
    at = end + 1;
  }
  throw FormatError(shader._file + ": there is no Surface function");
}
