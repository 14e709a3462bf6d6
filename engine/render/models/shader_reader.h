#pragma once
#include <string>
#include <string_view>

class Shader;

// Reads .shader files: a header of one statement a line, then GLSL.
struct ShaderReader {
  static void Read(Shader& shader, std::string_view text, std::string_view file);

 private:
  static void ReadState(Shader& shader, const std::string& text, const std::string& where);
};
