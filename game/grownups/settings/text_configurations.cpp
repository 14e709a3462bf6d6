/*
 * Turns JSON into the longer texts for grown-ups: questions and answers, credits, and texts kept
 * by locale. Small readers at the top fetch a text or a list from a map and give something empty
 * when the key is missing or of the wrong kind, so the loading methods need few checks of their
 * own. Each configuration is flattened while loading, and its getters return what was prepared
 * then. Wrong kinds are mostly noted in MisreadKeys and do not stop the rest from loading.
 */
#include "game/grownups/settings/text_configurations.h"

#include <algorithm>

#include "game/content/localization/localization_service.h"
#include "game/core/services/core_services.h"
#include "game/serialization/json/typed_reads.h"
#include "object/log.h"
#include "object/type.h"

TYPE(HelpConfiguration, "Vantor.Settings.Configurations.HelpConfiguration") {}
TYPE(CreditsConfiguration, "Vantor.Settings.Configurations.CreditsConfiguration") {}
TYPE(UserAgreementConfiguration, "Vantor.Settings.Configurations.UserAgreementConfiguration") {}
TYPE(PrivacyPolicyConfiguration, "Vantor.Settings.Configurations.PrivacyPolicyConfiguration") {}
TYPE(HelpAndFaqConfiguration, "Vantor.Settings.Configurations.HelpAndFaqConfiguration") {}

namespace {
// Anything but a text counts as empty.
std::string TextUnder(const ValueMap& values, const char* key) {
  // A wrong kind is not noted here, unlike in ListUnder.
  const Value* value = values.Find(key);
  const std::string* text = value ? value->Get<std::string>() : nullptr;
  return text ? *text : std::string();
}

// A missing key is no mistake and is not noted; a value of another kind is. The result refers into
// the given map, or to the shared empty list, so it must not outlive the map.
const ValueList& ListUnder(const ValueMap& values, const char* key) {
  static const ValueList s_none;
  const Value* value = values.Find(key);
  const ValueList* list = value ? value->Get<ValueList>() : nullptr;
  if (value && !list) MisreadKeys::Add(key);
  return list ? *list : s_none;
}

// An entry has to name its platforms: without a list, any_of finds nothing and the entry is left
// out.
bool IsForThisBuild(const ValueMap& entry) {
  const ValueList& platforms = ListUnder(entry, "Platforms");
  return std::ranges::any_of(platforms, [](const Value& platform) {
    const std::string* name = platform.Get<std::string>();
    return name && (*name == "GOOGLEPLAY" || *name == "ANDROID");
  });
}

// Writes a node and, by recursion, all below it: name, entries, children, then a line break to
// close it. "Music" with the entry "A" becomes "Music\nA\n\n". The children are looked up first
// because the gap after the name depends on them.
void AddNode(const ValueMap& node, std::string& text) {
  const ValueList& children = ListUnder(node, "Children");
  if (const std::string name = TextUnder(node, "Name"); !name.empty())
    text += name + (children.empty() ? "\n" : "\n\n");
  for (const Value& entry : ListUnder(node, "Entries"))
    if (const std::string* line = entry.Get<std::string>()) text += *line + '\n';
  for (const Value& child : children)
    if (const ValueMap* values = child.Get<ValueMap>()) AddNode(*values, text);
  text += '\n';
}
}  // namespace

void HelpConfiguration::LoadFromJsonFile(const JsonFile& json) {
  const Value* urls = json.Values().Find("HelpAndFaqUrl");
  // Without a usable map the earlier address stays, whereas the questions are cleared in any case.
  if (urls && urls->Get<ValueMap>()) _helpAndFaqUrl.Load(*urls->Get<ValueMap>());
  _howToPlay.clear();
  for (const Value& element : ListUnder(json.Values(), "HowToPlay")) {
    const ValueMap* entry = element.Get<ValueMap>();
    if (!entry || !IsForThisBuild(*entry)) continue;
    const std::string question = TextUnder(*entry, "Question"), answer = TextUnder(*entry, "Answer");
    // The first answer to a question wins. Entries for other platforms were dropped before, so
    // they cannot block a later one for this build.
    const bool isKnown = std::ranges::any_of(_howToPlay, [&](const auto& known) { return known.first == question; });
    if (!question.empty() && !answer.empty() && !isKnown) _howToPlay.emplace_back(question, answer);
  }
}

void CreditsConfiguration::LoadFromJsonFile(const JsonFile& json) {
  const Value* credits = json.Values().Find("Credits");
  // A missing or misread list keeps the credits loaded before; an empty list clears them.
  if (!credits) return;
  if (!credits->Get<ValueList>()) return MisreadKeys::Add("Credits");
  _content.clear();
  for (const Value& node : *credits->Get<ValueList>())
    if (const ValueMap* values = node.Get<ValueMap>()) AddNode(*values, _content);
}

void LocalizedTextFileConfiguration::LoadFromJsonFile(const JsonFile& json) {
  _content.clear();
  for (const auto& [key, value] : json.Values()) {
    const ValueMap* values = value.Get<ValueMap>();
    const std::string& locale = *key.Get<std::string>();
    // The hash is an entry of the file itself and no locale, so it is not reported.
    if (!values && locale != JsonFile::HashKey) MisreadKeys::Add(locale);
    if (!values) continue;
    // The locale gets its entry even if Content is missing, and Text then returns that empty text
    // instead of going on to English.
    std::string& text = _content[locale];
    for (const Value& line : ListUnder(*values, "Content")) {
      if (const std::string* written = line.Get<std::string>()) text += *written;
      text += '\n';
    }
  }
}

std::string LocalizedTextFileConfiguration::Title() const { return TranslatedText(TitleLocalizationKey(), ""); }

std::string LocalizedTextFileConfiguration::Text() const {
  const auto localization = CoreServices::Get<ILocalizationService>();
  const std::string id = localization ? localization->GetLocale().ID() : std::string();
  // The ID has to match a key exactly; there is no step from a region to its language before
  // English is tried.
  auto found = _content.find(id);
  if (found == _content.end()) found = _content.find("en");
  if (found != _content.end()) return found->second;
  Log::Error("No content found for " + id);
  return {};
}
