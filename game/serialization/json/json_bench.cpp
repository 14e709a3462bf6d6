/*
 * Times JsonFile against nlohmann's parser on one generated text, and aborts if JsonFile did not
 * read it as a table.
 */
#include <nlohmann/json.hpp>

#include "game/serialization/json/json_file.h"
#include "tools/bench/bench.h"

BENCH("1 MB of configuration against nlohmann-json") {
  std::string text = R"({"Parameters": {)";
  // The size is tested before each item, so the text ends a little over 1,000,000 bytes.
  for (int i = 0; text.size() < 1'000'000; ++i) {
    text += std::string(i ? "," : "") + "\n  \"Item" + std::to_string(i) + R"(": {"TrayOrder": )" + std::to_string(i) +
            R"(, "Width": 1.25, "IsNew": true, "Source": null, "AssetGuid": "0123456789abcdef0123456789abcdef",)"
            R"( "Tags": ["Prop", "Caf\u00e9"], "Offset": [0, -0.5, 12]})";
  }
  text += "}}";
  bench.Ratio(
      1.5,
      [&] {
        JsonFile file;
        file.ParseFromString(text);
        if (!file.ContainsKey("Parameters")) std::abort();
      },
      [&] { KeepResult(nlohmann::json::parse(text)); });
}
