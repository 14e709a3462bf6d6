// formatter_generator SCHEMA FOLDER: writes what a schema of saved records stands for into FOLDER/records.h and
// FOLDER/records/MODULE.h and .cpp. Equal input gives equal bytes, and a file that would not change is not touched.
#include <filesystem>
#include <fstream>
#include <iostream>
#include <map>
#include <sstream>

#include "code.h"
#include "schema.h"

namespace {
std::string Read(const std::filesystem::path& path) {
  std::ifstream in(path, std::ios::binary);
  std::ostringstream text;
  text << in.rdbuf();
  return text.str();
}

bool Write(const std::filesystem::path& path, const std::string& text) {
  if (std::filesystem::exists(path) && Read(path) == text) return true;
  std::filesystem::create_directories(path.parent_path());
  std::ofstream out(path, std::ios::binary);
  out << text;
  out.close();
  if (!out) std::cerr << path.string() << ": cannot be written\n";
  return bool(out);
}
}  // namespace

int main(int count, char** arguments) {
  if (count != 3) {
    std::cerr << "usage: formatter_generator SCHEMA FOLDER\n";
    return 2;
  }
  const std::string path = arguments[1];
  const std::filesystem::path folder = arguments[2];
  if (!std::filesystem::is_regular_file(path)) {
    std::cerr << path << ":1: expected a schema\n";
    return 1;
  }
  try {
    const Schema schema(Read(path));
    std::map<std::filesystem::path, std::string> files{{"records.h", UmbrellaCode(schema)}};
    for (const std::string& module : Modules(schema)) {
      files["records/" + ModuleFile(module) + ".h"] = HeaderCode(schema, module);
      files["records/" + ModuleFile(module) + ".cpp"] = FormatterCode(schema, module);
    }
    for (const auto& [file, code] : files)
      if (!Write(folder / file, code)) return 1;
    return 0;
  } catch (const Mistake& mistake) {
    std::cerr << path << ':' << mistake.Line << ": " << mistake.Text << '\n';
    return 1;
  }
}
