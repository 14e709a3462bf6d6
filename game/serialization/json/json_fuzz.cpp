/*
 * Feeds arbitrary bytes to the serializer, to VantorJson and to JsonFile, each a fuzz subject that
 * starts from the same two sample configurations.
 */
#include "data/fuzz_fixture.h"
#include "game/serialization/json/json_file.h"
#include "game/serialization/json/json_serializer.h"
#include "game/serialization/json/vantor_json.h"
#include "game/serialization/records.h"
#include "object/error.h"

namespace {
FuzzSeeds SampleConfigurations() {
  // The first refers to an id that nothing has; the second holds a doubled comma, NaN and text
  // behind its end.
  return {FuzzText(R"({"$id":"1","Combinations":[{"Input":["Egg",null],"Output":{"$values":["a"]}},{"$ref":"2"}]})"),
          FuzzText(R"({"Parameters":{"Mug":{"TrayOrder":3,,"$type":"x"}},"a\u00e9":[NaN,-1.5e3,true]} 2)")};
}

void ReadConfiguration(ByteView data) {
  try {
    // A refusal is caught here, so that the same bytes still reach the second record type.
    JsonSerializer().FromBytes<ConfigurationSurrogate>(data);
  } catch (const Error&) {
  }
  JsonSerializer().FromBytes<ItemDefinitionsConfigurationData>(data);
}

void ReadJsonFile(ByteView data) {
  // The handle ends with this statement, so nothing here holds the file when FreeUnheld runs.
  MakeAsset<JsonFile>()->ParseFromString(AsText(data));
  AssetLife::FreeUnheld();
}

const FuzzSubject s_jsonSerializer({.Name = "JsonSerializer",
                                    .Read = ReadConfiguration,
                                    .Seeds = SampleConfigurations});

const FuzzSubject s_vantorJson(
    {.Name = "VantorJson",
     .Read = [](ByteView data) { VantorJson::JSONEncode(VantorJson::JSONDecode(AsText(data)), true); },
     .Seeds = SampleConfigurations});

const FuzzSubject s_jsonFile({.Name = "JsonFile", .Read = ReadJsonFile, .Seeds = SampleConfigurations});
}  // namespace
