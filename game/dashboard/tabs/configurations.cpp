// The tab "Configurations": which server the game asks, and as which game. What a tester has typed counts from the next
// launch on, too, until it is reset; all else is as the build says. And the settings that belong to no subsystem: other
// values of them can be tried in this run.
#include <algorithm>

#include "canvas/label.h"
#include "canvas/text_field.h"
#include "canvas/toggle.h"
#include "data/preferences.h"
#include "game/content/localization/localization_service.h"
#include "game/core/services/core_services.h"
#include "game/core/values/texts.h"
#include "game/dashboard/dashboard.h"
#include "game/persistence/configurations/configuration_manager.h"
#include "game/persistence/data_server/data_server_client.h"
#include "game/persistence/data_server/data_server_client_configuration.h"
#include "game/serialization/json/typed_reads.h"
#include "game/serialization/json/vantor_json.h"
#include "object/type.h"

namespace {
// The order carries meaning. The values index Settings and the layout's input fields, and the
// addresses come before Brand, so that "setting >= Brand" tells a parameter from an address. A new
// parameter goes between Brand and SettingCount and needs a row in Settings at the same place.
enum Setting { ProductionUrl, StagingUrl, Brand, AppName, Platform, AppVersion, SettingCount };

// SaveKey is where the typed text lies in the preferences; changing one loses what testers have
// saved under it. Parameter is read from Brand on, since the addresses are set on the
// configuration instead.
constexpr struct {
  const char *SaveKey, *Parameter;
} Settings[SettingCount] = {
    {"DataServerClientTabProdUrl", ""},  {"DataServerClientTabStageUrl", ""},  {"DataServerClientTabBrand", "b"},
    {"DataServerClientTabAppName", "a"}, {"DataServerClientTabPlatform", "p"}, {"DataServerClientTabVersion", "v"},
};

// Gives the value in force, whether it was typed or comes from the build. Parameters are asked of
// the client itself, addresses of its configuration; while there is none, an address reads as
// empty.
std::string Current(int setting) {
  const DataServerClient& client = DataServerClient::Instance();
  const Handle<DataServerClientConfiguration>& configuration = client.Configuration();
  if (setting >= Brand) return client.Parameter(Settings[setting].Parameter);
  if (!configuration) return {};
  return setting == ProductionUrl ? configuration->ProductionUrl() : configuration->DevelopmentUrl();
}

// Empty: as the build says.
void Use(int setting, const std::string& text) {
  DataServerClient& client = DataServerClient::Instance();
  if (setting >= Brand) return client.SetParameter(Settings[setting].Parameter, text);
  // An address cannot be applied yet, but it is not lost: Type has already saved it, and
  // ApplySaved runs again when the data server is initialized.
  if (!client.Configuration()) return;
  // An address gets its closing slash here: "host/api" becomes "host/api/", and one that ends in a
  // slash stays as it is. Empty text must stay empty, as "/" would no longer count as a reset. The
  // preferences keep the text as it was typed, so the slash is added anew at each use.
  const std::string url = text.empty() || text.ends_with('/') ? text : text + '/';
  setting == ProductionUrl ? client.Configuration()->SetProductionUrl(url)
                           : client.Configuration()->SetDevelopmentUrl(url);
  client.ConfigurationUpdate();
}
}  // namespace

// Saves and applies the typed values. It is kept apart from the layout because saved values must
// be applied at launch, when the page need not be open.
class ConfigurationsTab : public ContentTab {
 public:
  void Load() override;
  void Type(int setting, const std::string& text);  // empty: a reset

 private:
  void ApplySaved();
};

// What the tab shows.
class ConfigurationsTabLayout : public Component {
  DESCRIBED;

 public:
  void ResetAll();
  void ResetUrls() { Reset(ProductionUrl, Brand); }
  void ResetParameters() { Reset(Brand, SettingCount); }
  void UseCustomSettings(bool on);

 protected:
  void OnWake() override;

 private:
  void Reset(int first, int end);
  static std::string Place();
  void ChangeSetting(const std::string& typed);  // "Name=5"
  void ShowSettings();
  Ref<Label> _placeLabel, _settingsLabel;
  std::vector<Ref<TextField>> _inputFields;  // in the order of the settings
  Ref<Toggle> _customSettings;
  Ref<TextField> _changedSetting;
};

TYPE(ConfigurationsTab, "Vantor.Configurations.Debugging.ConfigurationsTab") { type.Base<ContentTab>(); }
TYPE(ConfigurationsTabLayout, "Vantor.Configurations.Debugging.ConfigurationsTabLayout") {
  type.Base<Component>();
  type.Field("PlaceLabel", &ConfigurationsTabLayout::_placeLabel);
  type.Field("InputFields", &ConfigurationsTabLayout::_inputFields);
  type.Field("SettingsLabel", &ConfigurationsTabLayout::_settingsLabel);
  type.Field("CustomSettings", &ConfigurationsTabLayout::_customSettings);
  type.Field("ChangedSetting", &ConfigurationsTabLayout::_changedSetting);
  type.Method("ResetAll", &ConfigurationsTabLayout::ResetAll);
  type.Method("ResetUrls", &ConfigurationsTabLayout::ResetUrls);
  type.Method("ResetParameters", &ConfigurationsTabLayout::ResetParameters);
  type.Method("UseCustomSettings", &ConfigurationsTabLayout::UseCustomSettings);
}

// Saved values are applied at once and again on each of the two events, because either may come
// after this call and bring the build's or the server's values back.
void ConfigurationsTab::Load() {
  ContentTab::Load();
  DataServerClient::OnDataServerInitialized.Add(this, &ConfigurationsTab::ApplySaved);
  // The server's own reply may name another address.
  if (const auto& configuration = DataServerClient::Instance().Configuration())
    configuration->Updated.Add(this, &ConfigurationsTab::ApplySaved);
  ApplySaved();
}

// Settings with nothing saved are skipped: passing empty text to Use would reset them, not leave
// them alone.
void ConfigurationsTab::ApplySaved() {
  for (int i = 0; i < SettingCount; ++i)
    if (const std::string typed = Preferences::Get(Settings[i].SaveKey, ""); !typed.empty()) Use(i, typed);
}

// Empty text deletes the saved value, and changed text is saved. Text equal to the value in force
// does nothing: if a field shows "5" and the tester leaves it without a change, the build's "5"
// must not become a saved value that outlasts the next build.
void ConfigurationsTab::Type(int setting, const std::string& text) {
  if (text.empty()) {
    Preferences::Delete(Settings[setting].SaveKey);
  } else if (text != Current(setting)) {
    Preferences::Set(Settings[setting].SaveKey, text);
  } else {
    return;
  }
  Use(setting, text);
  // The tab needs to be loaded at launch as long as at least one value is saved, for Load is what
  // applies them. When the last one is reset, this turns false.
  const bool isAnyTyped =
      std::ranges::any_of(Settings, [](const auto& one) { return !Preferences::Get(one.SaveKey, "").empty(); });
  UpdatePrewarmState(isAnyTyped);  // which saves the preferences, too
}

// Where the server believes the game to be, and what follows from that and from the language.
std::string ConfigurationsTabLayout::Place() {
  const DataServerClientLocale& place = DataServerClient::Locale();
  const Ref<ILocalizationService> languages = CoreServices::Get<ILocalizationService>();
  // Without a localization service, or without a font for the language, this stays empty and the
  // text says "as designed".
  const auto font = languages ? languages->GetFont(languages->GetLocale(), {}) : std::nullopt;
  const std::string offline = "This build asks no server, whatever stands below. ";
  return (DataServerClient::IsOffline ? offline : "") + "Country " + place.CountryCode() + ", region " +
         place.RegionCode() + ", special care with data: " + (place.IsGdprComplianceRequired() ? "yes" : "no") +
         ". Font: " + (font ? font->GetName() : "as designed");
}

void ConfigurationsTabLayout::OnWake() {
  _placeLabel->SetText(Place());
  ConfigurationManager::OnConfigManagerInitialized.Add(this, &ConfigurationsTabLayout::ShowSettings);
  ShowSettings();
  _changedSetting->EditEnded.Add(this, &ConfigurationsTabLayout::ChangeSetting);
  // The smaller of the two counts is used, so a layout with fewer or more fields than settings
  // does not run past either end.
  for (int i = 0; i < std::min(int(_inputFields.size()), int(SettingCount)); ++i) {
    TextField& field = *_inputFields[size_t(i)];
    field.SetQuietly(Current(i));
    // The handler outlives this pass of the loop, so it holds the index by value and a Ref of its
    // own to the field.
    field.EditEnded.Add(this, [i, field = Ref(field)](const std::string& text) {
      if (const auto tab = Dashboard::GetContent<ConfigurationsTab>()) tab->Type(i, text);
      // Shows what is now in force, which may differ from what was typed: an address with its
      // slash added, or the build's value after the field was emptied.
      field->SetQuietly(Current(i));
    });
  }
}

// The end is exclusive: ResetUrls covers 0 and 1, ResetParameters 2 to 5. Going through Type
// deletes the saved values as well, so that they do not return at the next launch. Without a tab
// nothing happens.
void ConfigurationsTabLayout::Reset(int first, int end) {
  const Ref<ConfigurationsTab> tab = Dashboard::GetContent<ConfigurationsTab>();
  for (int i = first; tab && i < end; ++i) {
    tab->Type(i, "");
    _inputFields[size_t(i)]->SetQuietly(Current(i));
  }
}

// Covers both halves of the tab: the typed server values, then the custom settings file. The last
// call also brings the label and the toggle up to date.
void ConfigurationsTabLayout::ResetAll() {
  Reset(0, SettingCount);
  ConfigurationManager::Instance().ResetCustomConfigFile();
  UseCustomSettings(false);
}

void ConfigurationsTabLayout::UseCustomSettings(bool on) {
  ConfigurationManager::Instance().UseCustomConfigFile(on);
  ShowSettings();
}

// Changes one setting by reading all of them, replacing or adding the one, and writing all back,
// so that the others survive. Input without a name or without "=" returns early and stays in the
// field to be corrected.
void ConfigurationsTabLayout::ChangeSetting(const std::string& typed) {
  const size_t sign = typed.find('=');
  // Searches backwards from the sign for the last character that is neither a space nor "=". In
  // "Name = 5" the sign is at 5 and that character at 3, so the first 4 are the name. For "=5" the
  // search finds nothing, npos + 1 wraps to 0, and the name is empty.
  const std::string name = typed.substr(0, typed.find_last_not_of(" =", sign) + 1);  // also of "Name = 5"
  if (name.empty() || sign == typed.npos) return;
  ConfigurationManager& manager = ConfigurationManager::Instance();
  manager.UseCustomConfigFile(true);
  ValueMap settings = VantorJson::HashtableFromJson(manager.ToString());
  // With nothing after the sign, as in "Name=", the search gives npos, at which substr would
  // throw. The minimum turns it into the length of the text, and the value is empty.
  const std::string text = typed.substr(std::min(typed.find_first_not_of(' ', sign + 1), typed.size()));
  const Value read = VantorJson::JSONDecode(text);
  // Text that decodes keeps its JSON type, so 5 is stored as a number. Text that does not, such as
  // hello, is stored as a string, so no quotes need to be typed.
  settings.Set(name, read.IsNone() ? Value(text) : read);
  manager.UpdateCustomFile(VantorJson::ToJson(settings));
  ShowSettings();
}

void ConfigurationsTabLayout::ShowSettings() {
  const ConfigurationManager& manager = ConfigurationManager::Instance();
  std::vector<std::string> settings;
  // Lists the settings as "A=1, B=2". Nested maps, and values that cannot be turned into text, are
  // left out of the label, though ChangeSetting still keeps them. The names can be read as strings
  // without a check because keys in JSON are strings.
  for (const auto& [name, value] : VantorJson::HashtableFromJson(manager.ToString()))
    if (const auto text = ConvertValue<std::string>(value); text && !value.Get<ValueMap>())
      settings.push_back(*name.Get<std::string>() + "=" + *text);
  _settingsLabel->SetText(Joined(settings, ", "));
  _customSettings->SetQuietly(manager.IsUsingCustomFile());
  _changedSetting->SetQuietly("");
}
