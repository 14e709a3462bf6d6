#pragma once
// NativeWebViewManager: shows web pages for grown-ups over the game. Meanwhile no screen of the game answers.
//
//   NativeWebViewManager::Instance().OpenNativeWebView(address, {NativeWebViewOption::OnClose({this, &Help::OnRead})});
#include <deque>
#include <string>
#include <variant>
#include <vector>

#include "device/plugins.h"
#include "game/core/services/singleton.h"
#include "game/grownups/gate/one_finger.h"
#include "game/persistence/configurations/dynamic_configuration.h"

class EventSystem;

// Which domains may be shown: { "Whitelist": ["example.org"] }, or all but some: { "Blacklist": ["example.com"] }
class NativeWebViewConfiguration : public FilterableConfiguration {
 public:
  std::string Key() const override { return "NativeWebView"; }
  bool Allows(const std::string& address) const;

 protected:
  void LoadFromJsonFile(const JsonFile& json) override;

 private:
  std::vector<std::string> _whitelist, _blacklist;
};

enum class NativeWebViewOptionType {
  CloseCallback = 0,
  TimeoutCallback = 1,
  PageLoadedCallback = 2,  // no device tells it yet
  Javascript = 3,
  IsScrollable = 4,
  IsZoomable = 5
};

struct NativeWebViewOption {
  NativeWebViewOptionType OptionType;
  std::variant<Handler<>, std::string, bool> OptionValue;  // an empty one counts as none

  static NativeWebViewOption OnClose(Handler<> closed) { return {NativeWebViewOptionType::CloseCallback, closed}; }
  static NativeWebViewOption OnTimeout(Handler<> late) { return {NativeWebViewOptionType::TimeoutCallback, late}; }
  static NativeWebViewOption OnPageLoad(Handler<> loaded) {
    return {NativeWebViewOptionType::PageLoadedCallback, loaded};
  }
  static NativeWebViewOption Javascript(std::string script) {  // runs once the page has loaded
    return {NativeWebViewOptionType::Javascript, std::move(script)};
  }
  static NativeWebViewOption SetScrollable(bool is) { return {NativeWebViewOptionType::IsScrollable, is}; }
  static NativeWebViewOption SetZoomable(bool is) { return {NativeWebViewOptionType::IsZoomable, is}; }
};

class NativeWebViewManager : public SingletonComponent<NativeWebViewManager> {
  DESCRIBED;

 public:
  // A new page takes the place of the one before. An empty address opens nothing.
  void OpenNativeWebView(const std::string& address, const std::vector<NativeWebViewOption>& options = {});
  static void CloseNativeWebView();

 protected:
  void Initialize() override;
  void OnDestroyed() override;

 private:
  struct Page {
    Handler<> Closed, TimedOut;
  };
  void OnReported(PageReport report);
  void ShowTimeout() const;
  void GiveBack();

  Handle<NativeWebViewConfiguration> _configuration;
  std::deque<Page> _pages;  // whose end is still to be reported, the oldest first
  std::vector<Ref<EventSystem>> _suspendedEventSystems;
  OneFinger _oneFinger;
};

namespace NativeWebViewTelemetry {
extern std::string PrivacyPolicyUrl;  // a look at that page is reported
}
