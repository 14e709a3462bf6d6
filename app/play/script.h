#pragma once
// The text of a play script: lines of words, with their places for messages.
//
//   drag item:Mug to "DiningTable" over 0.8        # a comment
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "object/error.h"

// The script is wrong, as opposed to the game.
class ScriptError : public Error {
  using Error::Error;
};

// item:Mug, "DiningTable", tag:DrinkingVessel#2, 0.8
struct Word {
  std::string Prefix;  // before the colon; empty for plain words and quoted names
  std::string Text;
  bool IsQuoted = false;
  int Index = 0;  // behind "#", from 1; 0: none was given
  std::string Shown;
};

struct ScriptLine {
  std::string File;
  int Number = 0;
  std::string Text;
  std::vector<Word> Words;
  std::string Place() const { return File + ":" + std::to_string(Number); }
};

std::vector<ScriptLine> ReadScript(const std::string& path);
std::vector<ScriptLine> ParseScript(std::string_view text, const std::string& file);

// Reads the words of a line from left to right.
class Words {
 public:
  explicit Words(const ScriptLine& line) : _line(line) {}
  const ScriptLine& Line() const { return _line; }
  bool AtEnd() const { return _next == _line.Words.size(); }
  const Word* Peek(size_t ahead = 0) const;
  const Word& Next(std::string_view expected);  // throws "expected a target"
  bool Take(std::string_view plainWord);        // only if it comes next
  void Need(std::string_view plainWord);
  double Number();
  double NumberAfter(std::string_view plainWord, double otherwise);  // "over 0.8", if it is there
  void End() const;                                                  // nothing may follow

 private:
  const ScriptLine& _line;
  size_t _next = 0;
};
std::optional<double> AsNumber(const Word& word);
