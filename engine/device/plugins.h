#pragma once
// What a phone offers through its own programs. Two hosts stand behind these interfaces: the desktop, and one that
// records for tests. All answers come in a later frame.
#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "loop/request.h"
#include "object/bytes.h"
#include "object/event.h"
#include "object/value.h"

struct DialogText {
  std::string Title, Message;
  bool Cancellable = true;
  std::map<int, std::string> Buttons;  // shown in the order of their numbers
};

struct IDialogs {
  virtual ~IDialogs() = default;
  // Ends with the number of the pressed button, or none when it was cancelled. Releasing the request hides the dialog.
  virtual Request<std::optional<int>> Show(const DialogText& dialog) = 0;
  virtual void SetSpinner(bool isShown, bool darkens = false) = 0;
};

struct MailAttachment {
  std::string Path;            // "" for none
  std::string Name, MimeType;  // for the mail program; "" for what the file itself says
};

struct Mail {
  std::string To, Subject, Body;
  MailAttachment Attachment;
  bool IsHtml = false;
};

struct ILinks {
  virtual ~ILinks() = default;
  virtual void Open(const std::string& address) = 0;  // outside of the game
  virtual void Compose(const Mail& mail) = 0;
};

enum class PageReport { Close = 0, Timeout = 1 };

// Wishes: a browser of its own takes none of them.
struct PageOptions {
  std::string Script;  // runs once the page has loaded
  bool IsScrollable = true, IsZoomable = true;
};

// Pages for grown-ups, over the game. Every opened page ends in exactly one Close; after a Timeout it follows by
// itself.
struct IWebPages {
  virtual ~IWebPages() = default;
  virtual void Open(const std::string& address, const PageOptions& options = {}) = 0;
  virtual void Close() = 0;
  Event<PageReport> Reported;
};

enum class Permission { Camera, Microphone, Contacts, Location, Phone, Sensors, Messages, Storage, Photos };

struct IPermissions {
  virtual ~IPermissions() = default;
  virtual bool IsGranted(Permission permission) = 0;
  virtual Request<bool> Ask(Permission permission) = 0;
};

struct IPhotos {
  virtual ~IPhotos() = default;
  // The encoded picture that the child chose, at most that many pixels a side; empty if none.
  virtual Request<Bytes> Pick(int largestSide) = 0;
};

struct IBackup {
  virtual ~IBackup() = default;
  virtual void DataChanged() = 0;
  // Texts that an older version of the game kept; "" if there is none.
  virtual std::string LoadLegacy(const std::string& key) = 0;
  virtual void RemoveLegacy(const std::string& key) = 0;
};

enum class ReferrerReport { Connected, Disconnected, Unavailable, Unsupported, WrongUse };

struct IStore {
  virtual ~IStore() = default;
  virtual void AskForReview() = 0;
  virtual std::optional<std::vector<std::string>> InstalledPackages() = 0;  // none: the device does not say

  // Who sent the child's parents to the store.
  virtual void ConnectReferrer() = 0;  // answered by a report
  virtual bool IsReferrerConnected() = 0;
  virtual std::string ReferrerDetails() = 0;  // JSON
  virtual void DisconnectReferrer() = 0;
  Event<ReferrerReport> ReferrerReported;
};

struct IAnalytics {
  virtual ~IAnalytics() = default;
  virtual void SetPrivacy(const std::map<std::string, bool>& options) = 0;
  virtual void ProtectChildren() = 0;
  virtual void TrackSessions(bool track) = 0;
  virtual void Start(const std::string& key, const std::string& user) = 0;  // user: "" for nobody known
  virtual void SetServer(const std::string& address) = 0;
  virtual void SetLogging(bool logs) = 0;
  virtual void SetOnce(const std::string& property, const std::string& value) = 0;
  virtual void Increase(const std::string& property, int by) = 0;
  virtual void Add(const std::string& property, const ValueMap& value) = 0;  // to the numbers in it
  virtual void Append(const std::string& property, const ValueMap& value) = 0;
  virtual void ReplaceProperties(const ValueMap& properties) = 0;
  virtual void Log(const std::string& event, const ValueMap& properties = {}) = 0;
};

struct CrashOptions {
  std::string Server;
  int ReportsPerMinute = 0;
  bool ReportsHangs = false, ReportsLowMemory = false;
  bool HasBreadcrumbs = false;
  int BreadcrumbKinds = 0, BreadcrumbLevels = 0;  // bit sets, passed on
};

struct ICrashReports {
  using Texts = std::map<std::string, std::string>;
  virtual ~ICrashReports() = default;
  virtual void Start(const CrashOptions& options, const Texts& attributes) = 0;
  virtual void SetAttributes(const Texts& attributes) = 0;
  virtual void AddBreadcrumb(const std::string& message, int kind, const Texts& attributes) = 0;
  virtual void AddProvider(std::function<Texts()> provider) = 0;  // asked each second, not in the crash
  virtual void StartMetrics() = 0;                                // if the client's own settings want them
};
