#pragma once
// DynamicConfiguration: settings that come with the game and may be replaced by a server's.
//
//   class ValidatedTimeConfiguration : public FilterableConfiguration {
//    public:
//     std::string Key() const override { return "ValidatedTime"; }       // packaged as Configs/ValidatedTime
//     int RefreshInterval = 300;
//    protected:
//     void LoadFromJsonFile(const JsonFile& json) override {              // may come twice with the same content
//       RefreshInterval = json.GetIntValue("RefreshInterval", 300);
//     }
//   };
//
//   _configuration = DynamicConfiguration::Create<ValidatedTimeConfiguration>();
//   _configuration->Updated.Add(this, &ValidatedTime::OnConfigured);      // first: offline, the reply comes inside
//   Load _configuration->Load();
//
// `json` is the new content: Configuration() still has the old one then.
#include <memory>
#include <string>
#include <string_view>

#include "game/serialization/json/json_file.h"
#include "object/event.h"

class DynamicConfiguration : public Asset {
 public:
  // Keep the handle as long as the settings are used.
  template <class T>
  static Handle<T> Create() {
    return MakeAsset<T>();
  }

  Event<Ref<DynamicConfiguration>> Updated;                 // its content has changed
  Event<Ref<DynamicConfiguration>> ServerResponseReceived;  // after each answer with content, changed or not
  Event<Ref<DynamicConfiguration>> ErrorReceived;           // after each answer without

  virtual std::string Key() const = 0;
  virtual bool IsCacheEnabled() const { return true; }  // false: only the answer counts, or offline the packaged file
  virtual void Load();
  virtual void Reload(Handle<JsonFile> json);  // takes new content; equal content changes nothing
  Handle<JsonFile> Configuration() const { return _configuration; }

 protected:
  virtual void LoadFromJsonFile(const JsonFile& json) = 0;
  virtual void Preprocess(JsonFile& json) {}  // before it is compared and taken

 private:
  Handle<JsonFile> _configuration;
};

// One whose "Filters" replace some of its values on certain devices, in certain countries, and so on.
class FilterableConfiguration : public DynamicConfiguration {};
