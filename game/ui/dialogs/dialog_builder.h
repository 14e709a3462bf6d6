#pragma once
// DialogBuilder: asks something, or tells it, over the present screen.
//
//   DialogBuilder dialog;
//   dialog.IsLocalized = true;                                // the texts are keys
//   dialog.MessageText = "QUIT_CONFIRMATION_MESSAGE";
//   dialog.Confirmed.Add(this, &House::Leave);                // gives it a confirm button, too
//   dialog.ShowDialog();
//
// The buttons do not close it: trigger "CLOSE" for that, or add Close(). What it asks for outlives the builder.
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "canvas/canvas_rect.h"
#include "game/ui/flow/flow_parameters.h"
#include "game/ui/styles/vui_style_resource.h"

// Text and what its press does, in the order of adding.
using DialogButtons = std::vector<std::pair<std::string, Handler<>>>;
using DialogContent = std::vector<Ref<CanvasRect>>;

class DialogBuilder {
  struct Answers {
    Event<> Cancelled, Closed, Confirmed, Opened;
  };
  std::shared_ptr<Answers> _answers = std::make_shared<Answers>();

 public:
  DialogBuilder() = default;
  DialogBuilder(const DialogBuilder&) = delete;

  Event<>&Cancelled = _answers->Cancelled, &Closed = _answers->Closed, &Confirmed = _answers->Confirmed,
  &Opened = _answers->Opened;

  Handle<VUIStyleResource> Style;
  bool IsBackgroundButtonEnabled = true, IsOverlayEnabled = true, IsCloseButtonActive = true;
  bool IsLocalized = false;
  bool IsInternetEnabled = false;  // says so while there is no network, and holds the confirm button
  std::string TitleText, MessageText, ScrollMessageText, ConfirmButtonText, CancelButtonText;
  int TextSizeOverride = -1;  // -1: as large as fits, up to 50
  std::string FlowAction = "GO_TO_DIALOG_PROMPT";
  FlowParameters Parameters;  // these come first

  void AddButton(const std::string& text, Handler<> pressed);  // each text once
  void AddContent(Ref<CanvasRect> content);                    // is moved below the message
  void ShowDialog() const;
  FlowParameters CreateFlowParameters() const;
  static Handler<> Close();  // for a button that only closes it

 private:
  DialogButtons _dynamicButtons;
  DialogContent _dynamicContent;
};

// For what needs the internet: asks first, and tells the family when there is none.
namespace NetworkReachabilityDialog {
bool IsNetworkReachable();
// Calls the first one and is true, or shows the dialog and calls the second once that has closed.
bool EvaluateConnectivity(const Handler<>& reachable, const Handler<>& unreachable = {});
void ShowNetworkUnreachable(const Handler<>& closed = {});
}  // namespace NetworkReachabilityDialog
