#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <sstream>
#include <thread>

#include "data/files.h"
#include "data/json.h"
#include "device/analytics_file.h"
#include "device/crash_file.h"
#include "device/host.h"
#include "device/overlay.h"
#include "device/photo.h"
#include "loop/tasks.h"
#include "net/network.h"
#include "net/url.h"
#include "object/log.h"

namespace {
// Starts a program of the desktop without a shell, so that nothing in an address can be a command.
void StartProgram(std::vector<std::string> words) {
  std::vector<char*> arguments;
  for (std::string& word : words) arguments.push_back(word.data());
  arguments.push_back(nullptr);
  posix_spawnattr_t attributes;
  posix_spawnattr_init(&attributes);
  posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETPGROUP);
  pid_t child;
  if (posix_spawnp(&child, arguments[0], nullptr, &attributes, arguments.data(), environ))
    Log::Warning("The desktop offers no " + words[0]);
  else  // it may live as long as the browser
    std::thread([child] { waitpid(child, nullptr, 0); }).detach();
  posix_spawnattr_destroy(&attributes);
}

// What the device itself remembers about the game, apart from the game's own files.
class Memory {
 public:
  Memory() : _path(Files::Profile() + "/device.json") {
    try {
      const Value read = ParseJson(Files::ReadText(_path).value_or("{}"));
      if (const ValueMap* map = read.Get<ValueMap>()) _values = *map;
    } catch (const Error& error) {
      Log::Warning("What the device remembered cannot be read, and it asks anew: " + std::string(error.what()));
    }
  }
  std::string Get(const std::string& key) const {
    const Value* value = _values.Find(key);
    const std::string* text = value ? value->Get<std::string>() : nullptr;
    return text ? *text : "";
  }
  void Set(const std::string& key, const std::string& text) {
    if (text.empty())
      _values.Remove(key);
    else
      _values.Set(key, text);
    const std::string json = WriteJson(_values, 2);
    Files::WriteAsync(_path, Bytes(json.begin(), json.end()));
  }

 private:
  std::string _path;
  ValueMap _values;
};

struct DesktopDialogs : IDialogs {
  std::shared_ptr<Overlay> Shown;
  explicit DesktopDialogs(std::shared_ptr<Overlay> overlay) : Shown(std::move(overlay)) {}

  Request<std::optional<int>> Show(const DialogText& dialog) override {
    const Promise<std::optional<int>> promise;
    const int number = Shown->Show(dialog, [promise](std::optional<int> button) { promise.Succeed(button); });
    promise.WhenReleased([overlay = Ref<Overlay>(Shown.get()), number] {
      if (overlay) overlay->Hide(number);
    });
    return promise.Get();
  }
  void SetSpinner(bool isShown, bool darkens) override { Shown->SetSpinner(isShown, darkens); }
};

struct DesktopLinks : ILinks {
  void Open(const std::string& address) override {
    const std::string scheme = address.substr(0, address.find(':'));
    if (scheme == "https" || scheme == "mailto" || scheme == "market" || scheme == "amzn")
      StartProgram({"xdg-open", address});
    else
      Log::Warning("An address of this kind is not opened: " + scheme);
  }
  void Compose(const Mail& mail) override {
    std::string address =
        "mailto:" + Url::Escape(mail.To) + "?subject=" + Url::Escape(mail.Subject) + "&body=" + Url::Escape(mail.Body);
    // A desktop's address for mail has no words for its name and type: the program takes both from the file.
    if (!mail.Attachment.Path.empty()) address += "&attach=" + Url::Escape(mail.Attachment.Path);
    Open(address);
  }
};

// The page itself opens in the browser; the game waits below a note with a "Close" button.
struct DesktopPages : Object, IWebPages {
  std::shared_ptr<Overlay> Shown;
  ILinks& Links;
  bool IsOpen = false;
  DesktopPages(std::shared_ptr<Overlay> overlay, ILinks& links) : Shown(std::move(overlay)), Links(links) {}

  void Open(const std::string& address, const PageOptions&) override {
    Close();  // the one before
    if (Network::Status() == NetworkStatus::None) {
      Report(PageReport::Timeout);
      return Report(PageReport::Close);
    }
    IsOpen = true;
    Shown->ShowPage(address, [this] { Close(); });
    Links.Open(address);
  }
  void Close() override {
    if (!std::exchange(IsOpen, false)) return;
    Shown->HidePage();
    Report(PageReport::Close);
  }
  void Report(PageReport report) {
    Post([self = Ref<DesktopPages>(this), report] {
      if (self) self->Reported(report);
    });
  }
};

struct DesktopPermissions : IPermissions {
  std::shared_ptr<Overlay> Shown;
  std::shared_ptr<Memory> Known;
  DesktopPermissions(std::shared_ptr<Overlay> overlay, std::shared_ptr<Memory> memory)
      : Shown(std::move(overlay)), Known(std::move(memory)) {}

  static std::string Key(Permission permission) { return "permission " + std::to_string(int(permission)); }
  bool IsGranted(Permission permission) override { return Known->Get(Key(permission)) == "granted"; }
  Request<bool> Ask(Permission permission) override {
    constexpr const char* Names[] = {"the camera",  "the microphone", "your contacts", "your place", "the telephone",
                                     "the sensors", "your messages",  "your files",    "your photos"};
    const Promise<bool> promise;
    Request<bool> request = promise.Get();
    if (const std::string known = Known->Get(Key(permission)); !known.empty()) {
      promise.Succeed(known == "granted");
      return request;
    }
    const std::string question = "May the game use " + std::string(Names[int(permission)]) + "?";
    Shown->Show({"", question, false, {{0, "No"}, {1, "Yes"}}}, [=, this](std::optional<int> button) {
      Known->Set(Key(permission), button == 1 ? "granted" : "denied");
      promise.Succeed(button == 1);
    });
    return request;
  }
};

struct DesktopPhotos : IPhotos {
  const Device& Facts;
  explicit DesktopPhotos(const Device& facts) : Facts(facts) {}
  Request<Bytes> Pick(int largestSide) override {
    return RunInBackground([path = Facts.Photo(), largestSide] { return ReadPhoto(path, largestSide); });
  }
};

struct DesktopBackup : IBackup {
  void DataChanged() override {}  // a desktop's backup looks by itself
  // The versions that kept texts there never ran on desktops.
  std::string LoadLegacy(const std::string&) override { return ""; }
  void RemoveLegacy(const std::string&) override {}
};

struct DesktopStore : IStore {
  std::shared_ptr<Overlay> Shown;
  std::string Packages;  // with commas between them
  DesktopStore(std::shared_ptr<Overlay> overlay, std::string packages)
      : Shown(std::move(overlay)), Packages(std::move(packages)) {}

  void AskForReview() override { Shown->Show({"", "Here the store would ask for a review.", true, {{0, "OK"}}}, {}); }
  std::optional<std::vector<std::string>> InstalledPackages() override {
    std::vector<std::string> packages;
    std::istringstream list(Packages);
    for (std::string package; std::getline(list, package, ',');) packages.push_back(package);
    return packages;
  }
  void ConnectReferrer() override {
    Post([this] { ReferrerReported(ReferrerReport::Unsupported); });
  }
  bool IsReferrerConnected() override { return false; }
  std::string ReferrerDetails() override { return ""; }
  void DisconnectReferrer() override {}
};
}  // namespace

std::unique_ptr<Host> MakeDesktopHost(const BuildSettings& settings) {
  auto host = std::make_unique<Host>();
  const auto overlay = std::make_shared<Overlay>();
  const auto memory = std::make_shared<Memory>();
  host->Settings = settings;
  host->Device = std::make_unique<Device>(settings);
  host->Dialogs = std::make_unique<DesktopDialogs>(overlay);
  host->Links = std::make_unique<DesktopLinks>();
  host->WebPages = std::make_unique<DesktopPages>(overlay, *host->Links);
  host->Permissions = std::make_unique<DesktopPermissions>(overlay, memory);
  host->Photos = std::make_unique<DesktopPhotos>(*host->Device);
  host->Backup = std::make_unique<DesktopBackup>();
  host->Store =
      std::make_unique<DesktopStore>(overlay, host->Device->PackageId() + ',' + settings.Get("installed_packages"));
  host->Analytics = std::make_unique<AnalyticsFile>(Files::Path(Folder::Persistent) + "/analytics.jsonl");
  host->CrashReports = std::make_unique<CrashFile>(Files::Path(Folder::Cache) + "/crash.txt");
  return host;
}
