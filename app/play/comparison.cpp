#include "app/play/comparison.h"

#include <algorithm>
#include <cmath>

#include "data/text.h"

Comparison Comparison::Read(Words& words) {
  static const std::vector<std::string> known = {"==", "!=", "<", "<=", ">", ">=", "near"};
  Comparison comparison;
  comparison._operator = words.Next("an operator").Text;
  if (std::find(known.begin(), known.end(), comparison._operator) == known.end())
    throw ScriptError(words.Line().Place() + ": expected ==, !=, <, <=, >, >= or near, found " + comparison._operator);
  comparison._wanted.push_back(words.Next("a value"));
  while (words.Peek() && AsNumber(*words.Peek())) comparison._wanted.push_back(words.Next("a value"));
  comparison._tolerance = comparison._operator == "near" ? words.NumberAfter("within", 0.01) : 0;
  return comparison;
}

bool Comparison::Holds(const std::vector<std::string>& found) const {
  if (found.size() != _wanted.size()) return _operator == "!=";
  bool areAll = true;
  for (size_t i = 0; i < found.size(); ++i) areAll = areAll && HoldsFor(found[i], _wanted[i]);
  return _operator == "!=" ? !areAll : areAll;
}

bool Comparison::HoldsFor(const std::string& text, const Word& word) const {
  const std::optional<double> a = ParseNumber(text), b = AsNumber(word);
  if (!a || !b) return (_operator == "==" || _operator == "!=") && text == word.Text;
  if (_operator == "near") return std::abs(*a - *b) <= _tolerance;
  if (_operator == "==" || _operator == "!=") return std::abs(*a - *b) <= 1e-6 * std::max(1.0, std::abs(*b));
  if (_operator == "<") return *a < *b;
  if (_operator == "<=") return *a <= *b;
  if (_operator == ">") return *a > *b;
  return *a >= *b;
}
