#pragma once
// Names in other spellings, the same on every device. All languages' letters and digits count.
#include <string>
#include <string_view>

std::string ToLowerInvariant(std::string_view text);         // "es-MX" -> "es-mx"
std::string ToConstantCaseInvariant(std::string_view text);  // "my asset" -> "MY_ASSET", "myAsset" -> "MYASSET"
std::string ToKebabCaseInvariant(std::string_view text);     // "MyAsset", "my asset" -> "my-asset"
std::string ToPascalCaseInvariant(std::string_view text);    // "HELLO_WORLD" -> "HelloWorld"
// Capitals at the start and behind the delimiter: "latn-xyz" -> "Latn-Xyz" with '-'.
std::string ToTitleCaseInvariant(std::string_view text, char32_t delimiter = ' ');

std::string AssetNameToEnum(std::string_view text);  // "myAsset2" -> "MY_ASSET_2"
std::string EnumToAssetName(std::string_view text);  // "MY_ASSET" -> "MyAsset"
