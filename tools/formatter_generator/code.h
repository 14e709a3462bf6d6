#pragma once
// The C++ that a schema stands for.
#include <string>
#include <vector>

class Schema;

// A header and a source file for each module, so that a new member does not compile all records anew.
std::vector<std::string> Modules(const Schema& schema);
std::string ModuleFile(const std::string& module);                           // "vix_inventory"
std::string HeaderCode(const Schema& schema, const std::string& module);     // the structs nobody writes by hand
std::string FormatterCode(const Schema& schema, const std::string& module);  // formatters, tables, descriptions
std::string UmbrellaCode(const Schema& schema);                              // a header with all of them

// "abcFormatter1531613769" for "abc": two records of one short name have formatters of their own.
std::string FormatterName(const std::string& name, const std::string& fullName);
