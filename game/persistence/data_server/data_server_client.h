#pragma once
// DataServerClient: fetches configurations from the configuration server, many keys at a time, and only believes what
// is signed. Configurations ask it by themselves; others ask where the game is:
//
//   if (DataServerClient::ClientCountryCode() == "CA") ...
//   DataServerClient::LocaleUpdated.Add(this, &Telemetry::OnLocaleUpdated);
//
// A key is answered at once with what is known, and later with the server's reply. Nothing is sent before A/B testing
// has added its parameter. Offline, nothing is ever sent: the packaged files are the replies.
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/services/singleton.h"
#include "game/persistence/data_server/data_server_client_cache.h"
#include "game/persistence/data_server/data_server_client_locale.h"
#include "game/persistence/data_server/data_server_protocol.h"
#include "game/persistence/data_server/data_server_request.h"

class ConfigurationsSettings;
class DataServerClientConfiguration;

// A parameter of one's own in every request to the server.
class IParameterProvider {
 public:
  virtual ~IParameterProvider() = default;
  virtual std::string Key() const = 0;
  virtual std::optional<std::string> Value() const = 0;  // escaped already; none: leaves the parameter out
};

// What happens to a question for a key that somebody else has asked for and not yet got.
enum class DataServerCallbackMode { Single = 0, Additive = 1 };  // it is refused; it is answered too

class DataServerClient : public SingletonComponent<DataServerClient> {
  DESCRIBED;

 public:
  static constexpr float BatchTime = 1, RequestTimeout = 10;  // seconds
  static constexpr size_t BatchRequestSize = 200;             // keys

  static inline Event<> OnDataServerInitialized;
  static inline Event<const DataServerClientLocale&> LocaleUpdated;       // with each reply that names a country
  static inline Event<> RsaVerificationSucceeded, RsaVerificationFailed;  // with each signature that is checked
  static inline bool IsOffline = false;

  static DataServerClientLocale& Locale();
  static std::string ClientCountryCode() { return Locale().CountryCode(); }
  static std::string ClientRegionCode() { return Locale().RegionCode(); }
  static DataServerClientCache& Cache();

  // A payload is JSON, a NUL and the signature of the JSON in Base64.
  static bool VerifyData(std::string_view payload);
  // The copy of an earlier run, if it is the server's; else empty.
  static Handle<JsonFile> VerifiedCopy(const std::string& key);
  static Handle<JsonFile> CachedJsonFileForKey(const std::string& key);  // that, or what is packaged; or none
  // Whether the law asks for special care with a child's data: here, where the key was fetched before, or perhaps here.
  static bool IsGdprComplianceRequired(const std::string& key);

  void Initialize(const ConfigurationsSettings& settings, const std::string& url, DataServerCallbackMode mode);
  static void SetABTestingInitialized(bool isInitialized) { s_isABTestingInitialized = isInitialized; }
  void Add(Ref<IParameterProvider> provider);
  void Remove(Ref<IParameterProvider> provider);

  // For testers: where it asks, and what it says of itself in each request.
  const Handle<DataServerClientConfiguration>& Configuration() const { return _configuration; }
  void ConfigurationUpdate();  // asks at the production address of the configuration from now on
  std::string Parameter(std::string_view name) const;
  void SetParameter(std::string_view name, const std::string& value);  // empty: as the build says

  // What is known now, possibly nothing. The callback gets the server's reply, or the reason why there is none.
  Handle<JsonFile> GetJsonFileForKey(const std::string& key, DataServerRequest::Callback callback);
  void QueueRequest(std::shared_ptr<DataServerRequest> request);

 protected:
  using SingletonComponent::Initialize;
  void OnUpdate() override;

 private:
  void OnReachabilityChanged(bool isReachable);
  void DeleteCacheOfOtherVersion(const std::string& version);
  bool HasUnsentRequest() const;
  void DispatchLater();
  void Dispatch();
  void Send(const std::vector<std::string>& keys);
  Routine Ask(std::string url);
  void TakeReply(std::string_view text);
  void Answer(DataServerRequest& request, const Value* value);
  void AnswerOffline(DataServerRequest& request);
  void FailAll(DataServerRequestError error, const std::string& message);

  static inline bool s_isABTestingInitialized = false;

  Handle<DataServerClientConfiguration> _configuration;
  DataServerCallbackMode _callbackMode = DataServerCallbackMode::Single;
  std::string _serverUrl;
  DataServerParameters _parameters, _buildParameters;
  std::vector<Ref<IParameterProvider>> _parameterProviders;
  std::vector<std::shared_ptr<DataServerRequest>> _requests;  // one for each key, sent or not, until it is answered
  std::optional<double> _dispatchTime;
  double _timeoutTime = 0;
  int _waitingForRequests = 0;
  bool _isInitialized = false;
};
