// AdvertisementConsole: what the services of advertisements are doing, a line for each step. It stands on a page of its
// own, the scene "AdvertisingSample".
#include <deque>

#include "game/ads/services/ad_status_listener.h"
#include "game/ads/services/advertisement_helper.h"
#include "game/core/services/format.h"
#include "game/dashboard/tabs/line_list.h"
#include "game/serialization/json/typed_reads.h"
#include "object/type.h"

class AdvertisementConsole : public Component {
  DESCRIBED;

 public:
  enum class Level { SUCCESS, INFO, WARNING, ERROR };

  void LogMessage(Level level, std::string text);
  void ClearConsole();
  void ShowOnly(const std::string& level);  // its name, or "All"

 protected:
  void OnWake() override;

 private:
  struct AdvertisementEvent {
    Level Kind;
    std::string Text;
  };
  void Listen();
  void OnAdStatus(Ref<AdStatusListener> listener);
  void OnPreloaded(bool isReady, const std::string& location);
  void Show(const AdvertisementEvent& event);

  Ref<LineList> _lines;
  std::deque<AdvertisementEvent> _events;
  std::optional<Level> _onlyLevel;
};

TYPE(AdvertisementConsole::Level, "Vantor.Network.AdvertisementConsole.eLevel") {
  type.Member("SUCCESS", AdvertisementConsole::Level::SUCCESS);
  type.Member("INFO", AdvertisementConsole::Level::INFO);
  type.Member("WARNING", AdvertisementConsole::Level::WARNING);
  type.Member("ERROR", AdvertisementConsole::Level::ERROR);
}
TYPE(AdvertisementConsole, "Vantor.Network.AdvertisementConsole") {
  type.Base<Component>();
  type.Field("Lines", &AdvertisementConsole::_lines);
  type.Method("ClearConsole", &AdvertisementConsole::ClearConsole);
  type.Method("ShowOnly", &AdvertisementConsole::ShowOnly);
}

void AdvertisementConsole::OnWake() {
  AdvertisementHelper::AdvertisementsReady.Add(this, &AdvertisementConsole::Listen);
  AdvertisementHelper::OnPreloadResult.Add(this, &AdvertisementConsole::OnPreloaded);
  Listen();
}

// Services come and go with what the server says.
void AdvertisementConsole::Listen() {
  const Handler<Ref<AdStatusListener>> heard(this, &AdvertisementConsole::OnAdStatus);
  AdvertisementStatusHandler::UnRegisterAdvertisementCallbacks(heard);
  AdvertisementStatusHandler::RegisterAdvertisementCallbacks(heard);
}

void AdvertisementConsole::OnAdStatus(Ref<AdStatusListener> listener) {
  using enum AdvertisementServiceStatus;
  const auto levelOf = [](AdvertisementServiceStatus status) {
    switch (status) {
      case AdCacheSucess:
      case AdDisplayed:
      case AdDismissed: return Level::SUCCESS;
      case AdCacheTimedOut:
      case AdDisplayTimedOut: return Level::WARNING;
      case AdCacheFailed:
      case AdDisplayFailed: return Level::ERROR;
      default: return Level::INFO;
    }
  };
  LogMessage(levelOf(listener->Status()),
             Format("{0}: {1} {2}", listener->ServiceName(), Types::NameOf(listener->Status()),
                    AdvertisementHelper::LocationBeingShown()));
}

void AdvertisementConsole::OnPreloaded(bool isReady, const std::string& location) {
  LogMessage(isReady ? Level::SUCCESS : Level::WARNING, location + (isReady ? " is ready" : " has nothing to show"));
}

void AdvertisementConsole::LogMessage(Level level, std::string text) {
  _events.push_back({level, std::move(text)});
  if (_events.size() > size_t(_lines->Limit())) _events.pop_front();
  Show(_events.back());
}

void AdvertisementConsole::Show(const AdvertisementEvent& event) {
  static constexpr Color Colors[] = {{0, 1, 0}, {1, 1, 1}, {1, 0.92156863f, 0.015686275f}, {1, 0, 0}};
  if (!_onlyLevel || _onlyLevel == event.Kind) _lines->Add(event.Text, Colors[size_t(event.Kind)]);
}

void AdvertisementConsole::ClearConsole() {
  _events.clear();
  _lines->Clear();
}

void AdvertisementConsole::ShowOnly(const std::string& level) {
  _onlyLevel = TryParse<Level>(level);
  _lines->Clear();
  for (const AdvertisementEvent& event : _events) Show(event);
}
