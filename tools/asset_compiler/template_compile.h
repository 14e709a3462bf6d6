#pragma once
class SourceFile;

// For all kinds of files that `extends` can name: checks the objects and adds them as a template.
void CompileTemplate(SourceFile& file);
