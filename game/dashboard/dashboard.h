#pragma once
// Dashboard: a panel over the game for testers. It shows one tab at a time, and a button for each that was opened.
//
//   DashboardActivator opens it; a page reaches it as Dashboard::Current().
//
// While it is open the game gets no fingers. Locked, it is pale and lets them all through: one plays, and sees what the
// open tab says. Closed, it costs nothing.
#include <string>
#include <string_view>
#include <vector>

#include "game/dashboard/content_tab.h"
#include "scene/component.h"

class Button;
class CanvasGroup;
class DashboardConfiguration;
class DropDown;
class ScrollView;

class Dashboard : public Component {
  DESCRIBED;

 public:
  static Ref<Dashboard> Current() { return s_current; }  // none before it has been opened once
  static bool IsLocked() { return s_isLocked; }

  static void UpdateConfiguration(const DashboardConfiguration& configuration);
  static void Prewarm();                           // at the launch: starts what is to work from then on
  static std::vector<Ref<ContentTab>> Contents();  // that this device may see
  static Ref<ContentTab> GetContent(std::string_view contentName);
  template <class T>
  static Ref<T> GetContent() {
    for (const Ref<ContentTab>& tab : Contents())
      if (const Ref<T> found = tab.As<T>()) return found;
    return {};
  }

  void Activate();  // opens it at "Home"; a locked one is only unlocked
  void Deactivate();
  void OnLockedButtonFired();
  void ResetLockState();
  void LoadContent(const std::string& contentName);  // nothing for a name that no tab has

  void ToggleFPSDisplay(bool on);
  void ToggleFPSDisplayBackground(bool on);
  bool GetFPSDisplayState() const;
  bool GetFPSDisplayBackgroundState() const;

 protected:
  void OnWake() override;
  void OnDestroyed() override;

 private:
  struct TabButton {
    std::string TabName;
    Ref<SceneObject> Shown;
  };
  void UnloadContent();
  void OnDropdownChanged(int option);
  void OnTabRemoveFired(const std::string& contentName);
  void AddTabButton(ContentTab& tab);
  void SelectTabButton(const std::string& contentName);
  void SetLocked(bool isLocked);
  void HoldGame(bool holds);

  static inline Ref<Dashboard> s_current;
  static inline bool s_isLocked = false;
  friend struct DashboardReset;

  Ref<CanvasGroup> _canvasGroup;
  Ref<SceneObject> _display, _tabButton, _fpsDisplay, _fpsBackground;
  Ref<DropDown> _tabDropdown;
  Ref<ScrollView> _tabScrollView;

  Ref<ContentTab> _activeTab;
  std::vector<TabButton> _tabButtons;
};
