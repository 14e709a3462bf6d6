#include "app/options.h"

#include <algorithm>
#include <charconv>
#include <cstdio>
#include <map>

#include "device/settings_file.h"
#include "game/core/values/texts.h"

namespace {
std::pair<std::string, std::string> Assignment(const std::string& text) {
  size_t equals = text.find('=');
  if (equals == std::string::npos || equals == 0) throw OptionsError("expected name=value, found " + text);
  return {text.substr(0, equals), text.substr(equals + 1)};
}

Int2 Size(const std::string& text) {
  Int2 size;
  char rest = 0;
  if (std::sscanf(text.c_str(), "%dx%d%c", &size.x, &size.y, &rest) != 2 || size.x < 1 || size.y < 1)
    throw OptionsError("expected a size such as 1280x720, found " + text);
  return size;
}

uint32_t Number(const std::string& text) {
  uint32_t number = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size())
    throw OptionsError("expected a whole number, found " + text);
  return number;
}

// All that --set takes, and what each may be; without choices, any text. help.txt says what they do.
const std::map<std::string, std::vector<std::string>, std::less<>> s_settings = {
    {"start_scene", {}},
    {"performance", {"none", "low", "medium", "high", "measured"}},
    {"benchmarks", {"all"}},
    {"samples", {}},
    {"checked_pictures", {}},
    {"network", {"on"}},
    {"access_code", {}},
    {"package_id", {}},
    {"app_name", {}},
    {"app_version", {}},
    {"app_revision", {}},
    {"installed_packages", {}},
    {"configuration_server", {}},
    {"configuration_key", {}},
    {"staging_server", {}},
    {"time_server", {}},
    {"account_server", {}},
    {"content_server", {}},
    {"attribution_server", {}},
    {"mail_recipient", {}},
    {"store", {"google", "amazon", "apple"}},
    {"apple_lookup", {}},
    {"staff_package", {}},
    {"staff_device", {}},
    {"staff_host", {}},
    {"staff_host_key", {}},
    {"staff_key", {}},
    {"save_prefix", {}},
    {"save_suffix", {}},
    {"preferences_prefix", {}},
    {"preferences_suffix", {}}};

void CheckSetting(const std::string& name, const std::string& value) {
  const auto known = s_settings.find(name);
  if (known == s_settings.end()) throw OptionsError("there is no setting " + name + "; --help lists what there is");
  const std::vector<std::string>& choices = known->second;
  if (!choices.empty() && std::ranges::find(choices, value) == choices.end())
    throw OptionsError(name + " may be " + Joined(choices, ", ") + "; found " + value);
  if (name == "samples" || name == "checked_pictures") Number(value);
}

std::pair<std::string, std::string> Setting(const std::string& text) {
  const auto setting = Assignment(text);
  CheckSetting(setting.first, setting.second);
  return setting;
}

std::pair<std::string, std::string> Setting(const SettingsLine& line) {
  try {
    CheckSetting(line.Name, line.Value);
  } catch (const OptionsError& error) {
    throw OptionsError(line.Place + ": " + error.what());
  }
  return {line.Name, line.Value};
}
}  // namespace

Options Options::Read(int count, char** arguments) {
  Options options;
  std::vector<std::pair<std::string, std::string>> settings;
  for (int i = 1; i < count; ++i) {
    std::string name = arguments[i];
    auto value = [&] {
      if (i + 1 == count || *arguments[i + 1] == '-') throw OptionsError(name + " needs a value");
      return std::string(arguments[++i]);
    };
    if (name == "--headless") {
      options.IsHeadless = true;
    } else if (name == "--timed") {
      options.IsTimed = true;
    } else if (name == "--help" || name == "-h") {
      options.WantsHelp = true;
    } else if (name == "--verbose") {
      options.IsVerbose = true;
    } else if (name == "--profile") {
      options.Profile = value();
    } else if (name == "--size") {
      options.Size = ::Size(value());
    } else if (name == "--locale") {
      options.Locale = value();
    } else if (name == "--seed") {
      options.Seed = Number(value());
    } else if (name == "--shuffle") {
      options.Shuffle = Number(value());
    } else if (name == "--rate") {
      options.Rate = std::max(Number(value()), 1u);
    } else if (name == "--settings") {
      for (const SettingsLine& line : ReadSettingsFile(value())) options.Settings.push_back(Setting(line));
    } else if (name == "--set") {
      settings.push_back(Setting(value()));
    } else if (name == "--device") {
      options.Device.push_back(Assignment(value()));
    } else if (name == "--play") {
      options.Scripts.push_back(value());
    } else if (name == "--out") {
      options.OutFolder = value();
    } else if (name == "--stats") {
      options.StatsFile = value();
    } else if (name == "--life") {
      options.LifeFile = value();
    } else {
      throw OptionsError("there is no " + name + "; --help lists what there is");
    }
  }
  options.Settings.insert(options.Settings.end(), settings.begin(), settings.end());
  return options;
}
