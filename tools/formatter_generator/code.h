#pragma once
// The C++ that a schema stands for.
#include <string>

class Schema;

std::string HeaderCode(const Schema& schema);     // the structs that nobody writes by hand
std::string FormatterCode(const Schema& schema);  // formatters, their tables, and the types' descriptions

// "abcFormatter1531613769" for "abc": two records of one short name have formatters of their own.
std::string FormatterName(const std::string& name, const std::string& fullName);
