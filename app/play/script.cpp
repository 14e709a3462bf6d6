#include "app/play/script.h"

#include <algorithm>

#include "data/files.h"
#include "data/text.h"

namespace {
class LineReader {
 public:
  LineReader(std::string_view text, const std::string& place) : _text(text), _place(place) {}

  std::vector<Word> Read() {
    std::vector<Word> words;
    while (true) {
      while (_at < _text.size() && (_text[_at] == ' ' || _text[_at] == '\t' || _text[_at] == '\r')) ++_at;
      if (_at == _text.size() || _text[_at] == '#') return words;
      words.push_back(ReadWord());
    }
  }

 private:
  Word ReadWord() {
    Word word;
    size_t start = _at;
    bool hasIndex = false;
    for (; _at < _text.size() && _text[_at] != ' ' && _text[_at] != '\t' && _text[_at] != '\r'; ++_at) {
      char c = _text[_at];
      if (c == '"') {
        word.IsQuoted = true;
        ReadQuoted(word.Text);
      } else if (c == ':' && !word.IsQuoted && word.Prefix.empty()) {
        word.Prefix = std::exchange(word.Text, {});
      } else if (c == '#' && _at > start) {
        ++_at;
        hasIndex = true;
        break;
      } else {
        word.Text += c;
      }
    }
    if (hasIndex) {
      for (; _at < _text.size() && _text[_at] >= '0' && _text[_at] <= '9'; ++_at)
        word.Index = word.Index * 10 + (_text[_at] - '0');
      if (word.Index == 0) throw ScriptError(_place + ": expected a number from 1 behind \"#\"");
    }
    word.Shown = _text.substr(start, _at - start);
    return word;
  }

  void ReadQuoted(std::string& text) {
    for (++_at; _at < _text.size() && _text[_at] != '"'; ++_at) {
      const bool isEscaped = _text[_at] == '\\' && _at + 1 < _text.size();
      if (isEscaped) ++_at;
      text += isEscaped && _text[_at] == 'n' ? '\n' : _text[_at];
    }
    if (_at == _text.size()) throw ScriptError(_place + ": a quoted text has no end");
  }

  std::string_view _text;
  const std::string& _place;
  size_t _at = 0;
};
}  // namespace

std::vector<ScriptLine> ParseScript(std::string_view text, const std::string& file) {
  std::vector<ScriptLine> lines;
  for (int number = 1; !text.empty(); ++number) {
    size_t end = std::min(text.find('\n'), text.size());
    ScriptLine line{file, number, std::string(text.substr(0, end)), {}};
    line.Words = LineReader(line.Text, line.Place()).Read();
    if (!line.Words.empty()) lines.push_back(std::move(line));
    text.remove_prefix(std::min(end + 1, text.size()));
  }
  return lines;
}

std::vector<ScriptLine> ReadScript(const std::string& path) {
  std::optional<std::string> text = Files::ReadText(path);
  if (!text) throw ScriptError(path + ": no such script");
  return ParseScript(*text, path);
}

std::optional<double> AsNumber(const Word& word) {
  if (word.IsQuoted || !word.Prefix.empty()) return {};
  return ParseNumber(word.Text);
}

const Word* Words::Peek(size_t ahead) const {
  return _next + ahead < _line.Words.size() ? &_line.Words[_next + ahead] : nullptr;
}

const Word& Words::Next(std::string_view expected) {
  if (AtEnd()) throw ScriptError(_line.Place() + ": expected " + std::string(expected) + " at the end");
  return _line.Words[_next++];
}

bool Words::Take(std::string_view plainWord) {
  const Word* word = Peek();
  if (!word || word->IsQuoted || !word->Prefix.empty() || word->Text != plainWord) return false;
  ++_next;
  return true;
}

void Words::Need(std::string_view plainWord) {
  if (Take(plainWord)) return;
  std::string found = AtEnd() ? "the end" : Peek()->Shown;
  throw ScriptError(_line.Place() + ": expected \"" + std::string(plainWord) + "\", found " + found);
}

double Words::Number() {
  const Word& word = Next("a number");
  std::optional<double> number = AsNumber(word);
  if (!number) throw ScriptError(_line.Place() + ": expected a number, found " + word.Shown);
  return *number;
}

double Words::NumberAfter(std::string_view plainWord, double otherwise) {
  return Take(plainWord) ? Number() : otherwise;
}

void Words::End() const {
  if (!AtEnd()) throw ScriptError(_line.Place() + ": nothing should follow before " + Peek()->Shown);
}
