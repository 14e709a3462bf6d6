#pragma once
// What other kinds of files share with those that are written by hand.
#include <string>

class SourceFile;

// For all kinds of files that `extends` can name: checks the objects and adds them as a template.
void CompileTemplate(SourceFile& file);
// Checks the file as the described fields of an asset of that type, by its full name, and adds it.
void CompileDescribed(SourceFile& file, const std::string& type);
