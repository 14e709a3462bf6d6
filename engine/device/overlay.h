#pragma once
// The desktop's stand-ins for a phone's own dialogs, drawn over the game. While a dialog or a page is shown, no
// touch or key reaches the game; the back key closes it, and so does a tap beside a dialog that can be cancelled. Enter
// presses the button of a dialog that has but one.
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "device/plugins.h"
#include "input/device_event.h"
#include "render/draw_list.h"

class Overlay : public Object, public IOverlay {
 public:
  Overlay();
  ~Overlay() override;

  // Gives a number to hide it by. `answer` is called once at most, when it has gone: with the button, or with none.
  int Show(DialogText dialog, std::function<void(std::optional<int>)> answer);
  void Hide(int dialog);
  void SetSpinner(bool isShown, bool darkens);
  void ShowPage(const std::string& address, std::function<void()> closed);
  void HidePage();

  std::optional<Vec2> PlaceOf(const std::string& button) const;  // in pixels; for tests and play scripts

 private:
  struct Dialog {
    int Number;
    DialogText Text;
    std::function<void(std::optional<int>)> Answer;
  };
  struct Drawer;  // Dear ImGui and what it draws with

  void Changed();
  bool IsInTheWay() const { return !_dialogs.empty() || !_page.empty(); }
  bool Take(const DeviceEvent& event);
  void GoBack();
  void PressOnlyButton();
  void Later(std::function<void()> action);
  void Answer(int number, std::optional<int> button);
  void CollectOverlay(DrawList& list) override;
  void Build();
  void BuildDialog(const Dialog& dialog);
  bool Button(const std::string& text);

  std::vector<Dialog> _dialogs;  // the last one is in front
  int _lastNumber = 0;
  bool _hasSpinner = false, _darkens = false;
  std::string _page;
  std::function<void()> _pageClosed;
  std::vector<std::pair<std::string, Vec2>> _buttons;
  std::unique_ptr<Drawer> _drawer;
};
