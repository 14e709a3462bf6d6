#include "game/persistence/data_server/data_server_client.h"

#include <algorithm>

#include "data/crypto.h"
#include "data/files.h"
#include "data/preferences.h"
#include "data/text.h"
#include "device/host.h"
#include "game/core/project/unique_project_identifier.h"
#include "game/persistence/configurations/configurations_settings.h"
#include "game/persistence/data_server/country_codes.h"
#include "game/persistence/data_server/data_server_client_configuration.h"
#include "game/platform/network/internet_reachability.h"
#include "game/serialization/json/typed_reads.h"
#include "game/serialization/json/vantor_json.h"
#include "loop/time.h"
#include "net/http.h"
#include "object/guard.h"
#include "object/log.h"

TYPE(DataServerClient, "Vantor.Configurations.DataServerClient") { type.Base<SubjectObserver>(); }

namespace {
std::optional<DataServerClientLocale> s_locale;
std::optional<DataServerClientCache> s_cache;
std::optional<RsaKey> s_serverKey;

const SessionReset s_dataServerClientReset([] {
  s_cache.reset();
  s_locale.reset();
  s_serverKey.reset();
  DataServerClient::OnDataServerInitialized.Clear();
  DataServerClient::LocaleUpdated.Clear();
  DataServerClient::RsaVerificationSucceeded.Clear();
  DataServerClient::RsaVerificationFailed.Clear();
  DataServerClient::IsOffline = false;
  DataServerClient::SetABTestingInitialized(false);
});

// None if the build knows no server: then nothing is the server's.
const std::optional<RsaKey>& ServerKey() {
  const std::string key = Host::Current().Settings.Get("configuration_key");
  if (!s_serverKey && !key.empty()) s_serverKey = RsaKey::FromXml(key);
  return s_serverKey;
}

// What the signature covers: a "?" for each character outside ASCII, and for each damaged one, or anybody could add
// those.
std::string ToAscii(std::string_view text) {
  constexpr uint8_t FirstOutside = 0x80, FirstLeading = 0xC0;
  if (std::ranges::all_of(text, [](char unit) { return uint8_t(unit) < FirstOutside; })) return std::string(text);
  std::string ascii;
  ascii.reserve(text.size());
  for (const char unit : RepairUtf8(text)) {
    if (uint8_t(unit) < FirstOutside) {
      ascii += unit;
    } else if (uint8_t(unit) >= FirstLeading) {
      ascii += '?';
    }
  }
  return ascii;
}

// None if it is no object.
Handle<JsonFile> Parse(const std::string& key, std::string_view payload) {
  Handle<JsonFile> json = MakeAsset<JsonFile>();
  json->SetFileKey(key);
  return json->ParseFromString(payload) ? json : Handle<JsonFile>();  // up to its signature
}

bool IsSigned(std::string_view json, std::string_view signature) {
  const std::optional<Bytes> decoded = FromBase64(signature);
  return decoded && ServerKey() && ServerKey()->Verify(Digest::Sha256, AsBytes(ToAscii(json)), *decoded);
}
}  // namespace

DataServerClientLocale& DataServerClient::Locale() {
  if (!s_locale) s_locale.emplace();
  return *s_locale;
}

DataServerClientCache& DataServerClient::Cache() {
  if (!s_cache) s_cache.emplace(Files::Path(Folder::Persistent) + "/DataServerClient", Locale());
  return *s_cache;
}

bool DataServerClient::VerifyData(std::string_view payload) {
  const size_t end = payload.find('\0');
  if (end == payload.npos || payload.find('\0', end + 1) != payload.npos) return false;
  const bool isRight = IsSigned(payload.substr(0, end), payload.substr(end + 1));
  isRight ? RsaVerificationSucceeded() : RsaVerificationFailed();
  return isRight;
}

Handle<JsonFile> DataServerClient::VerifiedCopy(const std::string& key) {
  const std::string payload = Cache().Read(key);
  if (payload.empty() || !VerifyData(payload)) return {};
  const Handle<JsonFile> copy = Parse(key, payload);
  return copy && !copy->Values().empty() ? copy : Handle<JsonFile>();
}

Handle<JsonFile> DataServerClient::CachedJsonFileForKey(const std::string& key) {
  if (const Handle<JsonFile> copy = VerifiedCopy(key)) return copy;
  const std::optional<std::string> packaged = JsonFile::DefaultPathWithKey(key, true);
  if (!packaged) return {};
  const Handle<JsonFile> json = MakeAsset<JsonFile>();
  json->Initialize(*packaged);
  return json;
}

bool DataServerClient::IsGdprComplianceRequired(const std::string& key) {
  return Locale().IsGdprComplianceRequired() ||
         std::ranges::any_of(Cache().GetUsedCountryCodes(key), &CountryCodes::IsGdpr);
}

void DataServerClient::Initialize(const ConfigurationsSettings& settings, const std::string& url,
                                  DataServerCallbackMode mode) {
  if (!_configuration) {
    _configuration = DynamicConfiguration::Create<DataServerClientConfiguration>();
    _configuration->Updated.Add(this, &DataServerClient::ConfigurationUpdate);
    _configuration->Load();
    ConfigurationUpdate();
  }
  if (!url.empty()) _serverUrl = url;
  const std::string version = Host::Current().Device->AppVersion();
  _buildParameters = {{"v", version},
                      {"b", settings.BrandName()},
                      {"a", settings.AppName()},
                      {"p", "GooglePlay" + UniqueProjectIdentifier::GlobalIdentifier()}};
  _parameters = _buildParameters;
  VantorInternetReachability::Instance().ReachabilityChanged.Add(this, &DataServerClient::OnReachabilityChanged);
  DeleteCacheOfOtherVersion(version);
  _callbackMode = mode;
  _isInitialized = true;
  if (IsOffline) _requests.clear();  // was asked before that was known; configurations ask again now
  OnDataServerInitialized();
}

void DataServerClient::ConfigurationUpdate() { _serverUrl = _configuration->ProductionUrl(); }

static const std::string* Find(const DataServerParameters& parameters, std::string_view name) {
  for (const auto& [known, value] : parameters)
    if (known == name) return &value;
  return nullptr;
}

std::string DataServerClient::Parameter(std::string_view name) const {
  const std::string* value = Find(_parameters, name);
  return value ? *value : std::string();
}

void DataServerClient::SetParameter(std::string_view name, const std::string& value) {
  const std::string* byBuild = Find(_buildParameters, name);
  for (auto& [known, current] : _parameters)
    if (known == name) current = value.empty() && byBuild ? *byBuild : value;
}

void DataServerClient::DeleteCacheOfOtherVersion(const std::string& version) {
  constexpr const char* VersionKey = "CONFIG_VERSION";
  if (version.empty() || Preferences::Get(VersionKey, "") == version) return;
  Cache().Delete();
  Preferences::Set(VersionKey, version);
  Preferences::Save();
}

void DataServerClient::Add(Ref<IParameterProvider> provider) {
  if (!provider) throw NullArgumentError("provider");
  if (std::find(_parameterProviders.begin(), _parameterProviders.end(), provider) == _parameterProviders.end())
    _parameterProviders.push_back(provider);
}

void DataServerClient::Remove(Ref<IParameterProvider> provider) { std::erase(_parameterProviders, provider); }

Handle<JsonFile> DataServerClient::GetJsonFileForKey(const std::string& key, DataServerRequest::Callback callback) {
  const auto request = std::make_shared<DataServerRequest>(key, std::move(callback));
  if (IsOffline) {
    AnswerOffline(*request);
    return request->ProcessedJsonFile;
  }
  request->WriteToDisk = true;
  request->Cached = VerifiedCopy(key);
  QueueRequest(request);
  const std::optional<std::string> packaged = JsonFile::DefaultPathWithKey(key, true);
  if (packaged && request->Cached) return request->Cached;
  Handle<JsonFile> json = MakeAsset<JsonFile>();
  if (packaged) json->Initialize(*packaged);
  return json;
}

void DataServerClient::AnswerOffline(DataServerRequest& request) {
  if (const auto packaged = JsonFile::DefaultPathWithKey(request.Key, true)) {
    request.ProcessedJsonFile = MakeAsset<JsonFile>();
    request.ProcessedJsonFile->Initialize(*packaged);
  }
  request.RequestComplete();
}

void DataServerClient::QueueRequest(std::shared_ptr<DataServerRequest> request) {
  if (IsOffline) return AnswerOffline(*request);
  const auto queued =
      std::find_if(_requests.begin(), _requests.end(), [&](const auto& known) { return known->Key == request->Key; });
  if (queued == _requests.end()) {
    _requests.push_back(std::move(request));
  } else if (_callbackMode == DataServerCallbackMode::Additive || !(*queued)->HasListener()) {
    for (auto& callback : request->Callbacks) (*queued)->Callbacks.push_back(std::move(callback));
    (*queued)->WriteToDisk |= request->WriteToDisk;
  } else {
    request->SetError(DataServerRequestError::Duplicate,
                      "DataServerClient: Duplicate Request Already in Queue: " + request->Key);
    request->RequestComplete();
  }
  DispatchLater();
}

bool DataServerClient::HasUnsentRequest() const {
  return std::any_of(_requests.begin(), _requests.end(), [](const auto& request) { return !request->IsSent; });
}

void DataServerClient::DispatchLater() {
  if (_isInitialized && !_dispatchTime && HasUnsentRequest()) _dispatchTime = Time::ExactNow() + BatchTime;
}

void DataServerClient::OnUpdate() {
  if (_waitingForRequests > 0 && Time::ExactNow() > _timeoutTime)
    FailAll(DataServerRequestError::Unknown,
            "DataServerClient: Request timeout:" + std::to_string(int(RequestTimeout)));
  if (_dispatchTime && Time::ExactNow() >= *_dispatchTime) {
    _dispatchTime.reset();
    Dispatch();
    DispatchLater();
  }
}

void DataServerClient::Dispatch() {
  if (!s_isABTestingInitialized || !HasUnsentRequest()) return;
  if (!VantorInternetReachability::Instance().IsInternetReachable()) {
    StopRoutines();  // whatever is still under way is not listened to
    return FailAll(DataServerRequestError::NoInternet, "DataServerClient: No Internet");
  }
  std::erase_if(_requests, [](const auto& request) { return request->IsCanceled(); });
  std::vector<std::vector<std::string>> batches;
  for (const auto& request : _requests) {
    if (request->IsSent) continue;
    if (batches.empty() || batches.back().size() == BatchRequestSize) batches.emplace_back();
    const std::string hash = request->Cached ? request->Cached->GetHash() : std::string();
    batches.back().push_back(hash.empty() ? request->Key : request->Key + ":" + hash);
    request->IsSent = true;
  }
  for (const std::vector<std::string>& keys : batches) Send(keys);
}

void DataServerClient::Send(const std::vector<std::string>& keys) {
  DataServerParameters extra;
  for (const Ref<IParameterProvider>& provider : std::vector(_parameterProviders)) {
    Guarded({}, [&] {
      const std::optional<std::string> value = provider ? provider->Value() : std::nullopt;
      if (value && !provider->Key().empty()) extra.emplace_back(provider->Key(), *value);
    });
  }
  StartRoutine(Ask(DataServerUrl(_serverUrl, _parameters, keys, extra)));
}

Routine DataServerClient::Ask(std::string url) {
  const std::shared_ptr<HttpRequest> question = HttpRequest::Make("GET", url);
  ++_waitingForRequests;
  _timeoutTime = Time::ExactNow() + RequestTimeout;
  const Request<> sent = question->Send();
  co_await sent;
  _waitingForRequests = std::max(0, _waitingForRequests - 1);
  if (question->Outcome() == HttpOutcome::Success) {
    TakeReply(AsText(question->Reply()));
  } else {
    FailAll(DataServerRequestError::ServerError,
            "DataServerClient: Received error response from Data Server: " + question->Error());
  }
}

void DataServerClient::TakeReply(std::string_view text) {
  const std::optional<DataServerReply> reply = DataServerReply::Read(text);
  if (!reply)
    return FailAll(DataServerRequestError::ServerError, "DataServerClient: Invalid data received from server");
  if (!reply->CountryCode.empty()) {  // first: filters of this reply's configurations ask for it
    Locale().SetCountryCode(reply->CountryCode);
    Locale().SetRegionCode(reply->RegionCode);
    Guarded(this, [] { LocaleUpdated(Locale()); });
  }
  for (const std::string& key : reply->AnsweredKeys) {
    const auto queued =
        std::find_if(_requests.begin(), _requests.end(), [&](const auto& request) { return request->Key == key; });
    if (queued == _requests.end()) continue;
    const std::shared_ptr<DataServerRequest> request = *queued;
    _requests.erase(queued);  // first: whoever gets the answer may ask again
    Answer(*request, reply->Values.Find(key));
  }
}

void DataServerClient::Answer(DataServerRequest& request, const Value* value) {
  request.Reset();
  const std::string* payload = value ? value->Get<std::string>() : nullptr;
  const ValueMap* refusal = value ? value->Get<ValueMap>() : nullptr;
  if (payload && *payload == DataServerReply::HashSame) {
    request.ProcessedJsonFile = request.Cached;
  } else if (payload && VerifyData(*payload)) {
    request.ProcessedJsonFile = Parse(request.Key, *payload);
    if (!request.ProcessedJsonFile)
      Log::Warning("The server's configuration " + request.Key +
                   " is not taken, as it is no JSON object: " + VantorJson::GetLastErrorSnippet());
    const bool isTaken = request.RequestComplete() && request.HasContent();
    if (isTaken && request.WriteToDisk) Cache().Write(request.Key, *payload);  // else each start would fail with it
    return;
  } else if (payload) {
    request.SetError(DataServerRequestError::VerificationError,
                     "DataServerClient: Could not verify data for Key: " + request.Key);
    Log::Warning(request.ErrorMessage());
  } else if (refusal) {
    const std::string error = GetValue(*refusal, DataServerReply::ErrorKey, "");
    if (!error.empty()) request.SetError(DataServerRequestError::Invalid, error);
  }
  request.RequestComplete();
}

// Who wants to hear of it stays in the queue and is asked for again: with the next question, or when the network is
// back.
void DataServerClient::FailAll(DataServerRequestError error, const std::string& message) {
  const std::vector<std::shared_ptr<DataServerRequest>> failed = _requests;  // who hears of it may ask anew
  for (const auto& request : failed) {
    request->Reset();
    request->SetError(error, message);
    request->RequestComplete();
  }
  _waitingForRequests = 0;
  std::erase_if(_requests, [](const auto& request) { return request->IsCanceled(); });
}

void DataServerClient::OnReachabilityChanged(bool isReachable) {
  if (isReachable) Dispatch();
}
