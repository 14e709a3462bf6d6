#pragma once
// "== 3", ">= 0.5", "near 1 2 3 within 0.02": compares what was found with what a line wants, part by part.
#include <string>
#include <vector>

#include "app/play/script.h"

class Comparison {
 public:
  static Comparison Read(Words& words);
  bool Holds(const std::vector<std::string>& found) const;

 private:
  bool HoldsFor(const std::string& text, const Word& word) const;

  std::string _operator;
  std::vector<Word> _wanted;
  double _tolerance = 0;
};
