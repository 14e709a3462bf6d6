#pragma once
// The desktop's stand-ins for a phone's own dialogs, drawn over the game. While one is shown, no touch or key reaches
// the game.
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "device/plugins.h"
#include "input/device_event.h"
#include "render/draw_list.h"

class Overlay : public IOverlay {
 public:
  Overlay();
  ~Overlay() override;

  // Gives a number to hide it by. `answer` is called within the frame in which a button is pressed, or none.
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
  bool Take(const DeviceEvent& event);
  void CollectOverlay(DrawList& list) override;
  void Build();
  void BuildDialog(Dialog& dialog);
  bool Button(const std::string& text);

  std::vector<Dialog> _dialogs;  // the last one is in front
  int _lastNumber = 0;
  bool _hasSpinner = false, _darkens = false;
  std::string _page;
  std::function<void()> _pageClosed;
  std::vector<std::pair<std::string, Vec2>> _buttons;
  std::vector<std::function<void()>> _pressed;  // what the buttons of this frame do
  std::unique_ptr<Drawer> _drawer;
};
