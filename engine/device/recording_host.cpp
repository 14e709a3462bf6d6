#include "device/recording_host.h"

#include <algorithm>
#include <sstream>

#include "data/json.h"
#include "device/photo.h"
#include "loop/tasks.h"
#include "object/error.h"

namespace {
std::string AsText(const ICrashReports::Texts& texts) {
  ValueMap map;
  for (const auto& [name, text] : texts) map.Set(name, text);
  return WriteJson(map);
}

std::string AsText(bool value) { return value ? "true" : "false"; }

// The request of something that is known already: answered now, told in a later frame.
template <class T>
Request<T> Answered(T result) {
  const Promise<T> promise;
  Request<T> request = promise.Get();
  promise.Succeed(std::move(result));
  return request;
}
}  // namespace

struct RecordingHost::Plugins {
  struct Dialogs : IDialogs {
    RecordingHost& Host;
    explicit Dialogs(RecordingHost& host) : Host(host) {}

    Request<std::optional<int>> Show(const DialogText& dialog) override {
      std::string call = "Dialogs.Show " + dialog.Title + ": " + dialog.Message;
      for (const auto& [number, text] : dialog.Buttons) call += " [" + text + "]";
      Host.Calls.push_back(call);
      Host._dialogs.push_back({++Host._lastDialog, dialog, {}});
      const Promise<std::optional<int>> result = Host._dialogs.back().Result;
      result.WhenReleased([&host = Host, number = Host._lastDialog] {
        if (std::erase_if(host._dialogs, [&](const ShownDialog& shown) { return shown.Number == number; }))
          host.Calls.push_back("Dialogs.Hide");
      });
      Request<std::optional<int>> request = result.Get();
      Host.AnswerWhatWaits();
      return request;
    }
    void SetSpinner(bool isShown, bool darkens) override {
      Host.Calls.push_back("Dialogs.SetSpinner " + AsText(isShown) + " " + AsText(darkens));
    }
  };

  struct Links : ILinks {
    RecordingHost& Host;
    explicit Links(RecordingHost& host) : Host(host) {}
    void Open(const std::string& address) override { Host.Calls.push_back("Links.Open " + address); }
    void Compose(const Mail& mail) override { Host.Calls.push_back("Links.Compose " + mail.To + ": " + mail.Subject); }
  };

  struct WebPages : IWebPages {
    RecordingHost& Host;
    explicit WebPages(RecordingHost& host) : Host(host) {}
    void Open(const std::string& address, const PageOptions& options) override {
      Host.Calls.push_back("WebPages.Open " + address + (options.Script.empty() ? "" : " " + options.Script));
      Host.EndPage();  // the one before
      Host._hasPage = true;
    }
    void Close() override {
      Host.Calls.push_back("WebPages.Close");
      Host.EndPage();
    }
  };

  struct Permissions : IPermissions {
    RecordingHost& Host;
    explicit Permissions(RecordingHost& host) : Host(host) {}
    bool IsGranted(Permission permission) override { return Host.Granted.contains(permission); }
    Request<bool> Ask(Permission permission) override {
      Host.Calls.push_back("Permissions.Ask " + std::to_string(int(permission)));
      return Answered(IsGranted(permission));
    }
  };

  struct Photos : IPhotos {
    RecordingHost& Host;
    explicit Photos(RecordingHost& host) : Host(host) {}
    Request<Bytes> Pick(int largestSide) override {
      Host.Calls.push_back("Photos.Pick " + std::to_string(largestSide));
      return Answered(ReadPhoto(Host.Device->Photo(), largestSide));
    }
  };

  struct Backup : IBackup {
    RecordingHost& Host;
    explicit Backup(RecordingHost& host) : Host(host) {}
    void DataChanged() override { Host.Calls.push_back("Backup.DataChanged"); }
    std::string LoadLegacy(const std::string& key) override {
      const auto found = Host.LegacyTexts.find(key);
      return found == Host.LegacyTexts.end() ? "" : found->second;
    }
    void RemoveLegacy(const std::string& key) override { Host.LegacyTexts.erase(key); }
  };

  struct Store : IStore {
    RecordingHost& Host;
    explicit Store(RecordingHost& host) : Host(host) {}
    void AskForReview() override { Host.Calls.push_back("Store.AskForReview"); }
    std::optional<std::vector<std::string>> InstalledPackages() override { return Host.Packages; }
    void ConnectReferrer() override { Host.Calls.push_back("Store.ConnectReferrer"); }
    bool IsReferrerConnected() override { return Host._hasReferrer; }
    std::string ReferrerDetails() override { return Host._hasReferrer ? Host.Referrer : ""; }
    void DisconnectReferrer() override { Host._hasReferrer = false; }
  };

  struct Analytics : IAnalytics {
    RecordingHost& Host;
    explicit Analytics(RecordingHost& host) : Host(host) {}
    void Note(const std::string& call) { Host.Calls.push_back("Analytics." + call); }

    void SetPrivacy(const std::map<std::string, bool>& options) override {
      ValueMap map;
      for (const auto& [name, value] : options) map.Set(name, value);
      Note("SetPrivacy " + WriteJson(map));
    }
    void ProtectChildren() override { Note("ProtectChildren"); }
    void TrackSessions(bool track) override { Note("TrackSessions " + AsText(track)); }
    void Start(const std::string&, const std::string& user) override { Note("Start " + user); }  // the key is a secret
    void SetServer(const std::string&) override { Note("SetServer"); }
    void SetLogging(bool logs) override { Note("SetLogging " + AsText(logs)); }
    void SetOnce(const std::string& property, const std::string& value) override {
      Note("SetOnce " + property + " " + value);
    }
    void Increase(const std::string& property, int by) override {
      Note("Increase " + property + " " + std::to_string(by));
    }
    void Add(const std::string& property, const ValueMap& value) override {
      Note("Add " + property + " " + WriteJson(value));
    }
    void Append(const std::string& property, const ValueMap& value) override {
      Note("Append " + property + " " + WriteJson(value));
    }
    void ReplaceProperties(const ValueMap& properties) override { Note("ReplaceProperties " + WriteJson(properties)); }
    void Log(const std::string& event, const ValueMap& properties) override {
      Note("Log " + event + (properties.empty() ? "" : " " + WriteJson(properties)));
      Host.Events.emplace_back(event, properties);
    }
  };

  struct CrashReports : ICrashReports {
    RecordingHost& Host;
    explicit CrashReports(RecordingHost& host) : Host(host) {}
    void Note(const std::string& call) { Host.Calls.push_back("CrashReports." + call); }

    void Start(const CrashOptions&, const Texts& attributes) override { Note("Start " + AsText(attributes)); }
    void SetAttributes(const Texts& attributes) override { Note("SetAttributes " + AsText(attributes)); }
    void AddBreadcrumb(const std::string& message, int, const Texts& attributes) override {
      Note("AddBreadcrumb " + message + " " + AsText(attributes));
    }
    void AddProvider(std::function<Texts()> provider) override { Note("AddProvider " + AsText(provider())); }
    void StartMetrics() override { Note("StartMetrics"); }
  };
};

RecordingHost::RecordingHost(const BuildSettings& settings) {
  Settings = settings;
  // What is played by script is drawn alike on every machine.
  if (settings.Get("performance").empty()) Settings.Set("performance", "none");
  Device = std::make_unique<::Device>(settings);
  Device->FixAll();
  Packages = {Device->PackageId()};
  std::istringstream packages(settings.Get("installed_packages"));
  for (std::string package; std::getline(packages, package, ',');) Packages->push_back(package);
  Dialogs = std::make_unique<Plugins::Dialogs>(*this);
  Links = std::make_unique<Plugins::Links>(*this);
  WebPages = std::make_unique<Plugins::WebPages>(*this);
  Permissions = std::make_unique<Plugins::Permissions>(*this);
  Photos = std::make_unique<Plugins::Photos>(*this);
  Backup = std::make_unique<Plugins::Backup>(*this);
  Store = std::make_unique<Plugins::Store>(*this);
  Analytics = std::make_unique<Plugins::Analytics>(*this);
  CrashReports = std::make_unique<Plugins::CrashReports>(*this);
}

RecordingHost& RecordingHost::Current() {
  auto* host = dynamic_cast<RecordingHost*>(&Host::Current());
  if (!host) throw InvalidCastError("This session's device does not record");
  return *host;
}

const DialogText* RecordingHost::OpenDialog() const { return _dialogs.empty() ? nullptr : &_dialogs.back().Text; }

void RecordingHost::EndDialog(std::optional<int> button) {
  const ShownDialog ended = std::move(_dialogs.back());
  _dialogs.pop_back();
  ended.Result.Succeed(button);
}

void RecordingHost::Answer(const std::string& buttonText) {
  _answers.push_back(buttonText);
  AnswerWhatWaits();
}

void RecordingHost::AnswerWhatWaits() {
  while (!_answers.empty() && !_dialogs.empty()) {
    const std::string text = std::move(_answers.front());
    _answers.pop_front();
    const auto& buttons = _dialogs.back().Text.Buttons;
    const auto button =
        std::find_if(buttons.begin(), buttons.end(), [&](const auto& one) { return one.second == text; });
    if (button == buttons.end()) throw ArgumentError("buttonText", "The dialog has no button \"" + text + "\"");
    EndDialog(button->first);
  }
}

void RecordingHost::CancelDialog() {
  if (!_dialogs.empty() && _dialogs.back().Text.Cancellable) EndDialog({});
}

void RecordingHost::EndPage(PageReport report) {
  if (!std::exchange(_hasPage, false)) return;
  Post([this, report] {
    if (report == PageReport::Timeout) WebPages->Reported(report);
    WebPages->Reported(PageReport::Close);
  });
}

void RecordingHost::ReportReferrer(ReferrerReport report) {
  _hasReferrer = report == ReferrerReport::Connected;
  Post([this, report] { Store->ReferrerReported(report); });
}
