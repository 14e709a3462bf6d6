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
//   _configuration->Updated.Add(this, &ValidatedTime::OnConfigured);     // first: offline, the reply comes inside Load
//   _configuration->Load();
//
// `json` is the new content: Configuration() still has the old one then. Empty content never replaces any, nor
// does content for which LoadFromJsonFile throws. One line in the log names what GetValue could not read in it, or
// that there is none.
#include <memory>
#include <string>
#include <string_view>

#include "data/version.h"
#include "game/serialization/json/json_file.h"
#include "object/event.h"

class DataServerRequest;
class MisreadKeys;

enum class ConfigurationLocation { None = 0, Local = 1, DataServer = 2, AbTest = 8 };
std::string LocationText(ConfigurationLocation location);  // "local", "dataServer", "abTest"

// Hears where each configuration's content comes from: "CONFIG_FLOW", "dataServer".
class IUserProperties {
 public:
  virtual ~IUserProperties() = default;
  virtual void Set(const std::string& name, const std::string& value) = 0;
};

class DynamicConfiguration : public Asset {
 public:
  // Keep the handle as long as the settings are used.
  template <class T>
  static Handle<T> Create() {
    return MakeAsset<T>();
  }

  static inline std::unique_ptr<IUserProperties> UserProperties;  // may be none

  Event<Ref<DynamicConfiguration>> Updated;                 // its content has changed
  Event<Ref<DynamicConfiguration>> ServerResponseReceived;  // after each answer with content, changed or not
  Event<Ref<DynamicConfiguration>> ErrorReceived;           // after each answer without

  virtual std::string Key() const = 0;
  virtual bool IsCacheEnabled() const { return true; }  // false: only the answer counts, or offline the packaged file
  virtual void Load();
  virtual void Reload(Handle<JsonFile> json);  // takes new content; equal content changes nothing
  Handle<JsonFile> Configuration() const { return _configuration; }
  bool IsGdprComplianceRequired() const;                                               // see DataServerClient
  bool DidReceiveDataServerCallback() const { return _didReceiveDataServerCallback; }  // any answer, an error too
  bool DidReceiveDataFromServer() const { return _didReceiveDataFromServer; }          // one with content
  void SetLocation(ConfigurationLocation location) { _location = location; }           // reported with the next content
  void InvokeUpdatedEvent(DynamicConfiguration& changed) { Updated(changed); }         // for one that holds others

 protected:
  virtual void LoadFromJsonFile(const JsonFile& json) = 0;
  virtual void Preprocess(JsonFile& json) {}  // before it is compared and taken
  virtual void OnServerResponseError(DataServerRequest& request) { ErrorReceived(this); }
  virtual void OnVersionChanged(const Version& previous, const Version& current) {}  // of "Metadata" in the content
  void OnLoaded() override;
  const Handle<JsonFile>& Received() const { return _received; }  // the content as it came, before Preprocess

 private:
  void OnDataServerClientInitialized();
  void AskDataServer();
  void OnDataServerResponse(DataServerRequest& request);
  bool Take(const Handle<JsonFile>& content);  // whether it differs from the last
  void ReportLocation();
  void TellIfMissing(const Handle<JsonFile>& known);
  void TellOfMisread(const MisreadKeys& misread) const;
  void ReadVersion();
  void WriteDebugCopy() const;  // for staff

  Handle<JsonFile> _received, _configuration;
  Version _version;
  ConfigurationLocation _location = ConfigurationLocation::Local, _previousLocation = ConfigurationLocation::None;
  bool _didReceiveDataServerCallback = false, _didReceiveDataFromServer = false;
  bool _hasToldThatMissing = false;
};

// One whose "Filters" replace some of its values on certain devices, in certain countries, and so on: see
// game/persistence/filters.
class FilterableConfiguration : public DynamicConfiguration {
 public:
  void SetOverrides(const ValueMap& overrides);  // adds to them
  virtual void ReloadOverrides();                // filters anew, without Updated

 protected:
  // Each override replaces a whole value at the top of the content, which is read then.
  virtual void ApplyOverrides(JsonFile& json, const ValueMap& overrides);
  void Preprocess(JsonFile& json) override;
  void OnLoaded() override;

 private:
  ValueMap _overrides;
};
