#pragma once
// The longer texts for grown-ups, as configurations: how to play, who made the game, and the texts of the law.
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "game/content/localization/localized_url.h"
#include "game/persistence/configurations/dynamic_configuration.h"

// { "HowToPlay": [{ "Question": "KEY", "Answer": "KEY", "Platforms": ["ANDROID"] }], "HelpAndFaqUrl": { ... } }
class HelpConfiguration : public FilterableConfiguration {
 public:
  using Questions = std::vector<std::pair<std::string, std::string>>;  // keys of a question and its answer, in order

  std::string Key() const override { return "Help"; }
  const Questions& HowToPlay() const { return _howToPlay; }
  std::string HelpAndFaqUrl() const { return _helpAndFaqUrl.Url(); }

 protected:
  void LoadFromJsonFile(const JsonFile& json) override;

 private:
  Questions _howToPlay;
  LocalizedUrl _helpAndFaqUrl;
};

// { "Credits": [{ "Name": "Music", "Entries": ["..."], "Children": [...] }] }
class CreditsConfiguration : public FilterableConfiguration {
 public:
  std::string Key() const override { return "Credits"; }
  const std::string& Content() const { return _content; }

 protected:
  void LoadFromJsonFile(const JsonFile& json) override;

 private:
  std::string _content;
};

// { "en": { "Content": ["a line", "another"] } }
class LocalizedTextFileConfiguration : public FilterableConfiguration {
 public:
  std::string Title() const;
  std::string Text() const;  // in the family's language, else in English

 protected:
  virtual const char* TitleLocalizationKey() const = 0;
  void LoadFromJsonFile(const JsonFile& json) override;

 private:
  std::map<std::string, std::string, std::less<>> _content;  // by the locale's ID
};

class UserAgreementConfiguration : public LocalizedTextFileConfiguration {
 public:
  std::string Key() const override { return "UserAgreement"; }

 protected:
  const char* TitleLocalizationKey() const override { return "SETTINGS_USER_AGREEMENT_BUTTON"; }
};

class PrivacyPolicyConfiguration : public LocalizedTextFileConfiguration {
 public:
  std::string Key() const override { return "PrivacyPolicy"; }

 protected:
  const char* TitleLocalizationKey() const override { return "SETTINGS_PRIVACY_POLICY_BUTTON"; }
};

class HelpAndFaqConfiguration : public LocalizedTextFileConfiguration {
 public:
  std::string Key() const override { return "HelpAndFaq"; }

 protected:
  const char* TitleLocalizationKey() const override { return "SETTINGS_HELP_BUTTON"; }
};
