#pragma once
// Which screens there are, and which keys lead from one to another: read from the XML files packaged in "XML/Flow".
//
//   <flow>
//     <action key="GO_TO_MAIN_MENU" view="MAIN_MENU" loading="true"/>
//     <view key="MAIN_MENU" name="MainMenu" exitsOnBack="true">
//       <action key="CLOSE"/>
//     </view>
//   </flow>
//
// A view's name is that of its scene, and of the object there that bears the View.
#include <cstddef>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/ui/flow/flow_parameters.h"

struct ActionNode {
  static constexpr const char *ActionParam = "ACTION", *FromParam = "FROM";

  std::string Key, View;         // without a view it closes the top one
  bool Loading = false;          // with the loading screen over the change
  bool Reload = false;           // also a view that is open already
  bool Popup = false;            // above the others, which stay
  bool Reposition = true;        // popups come nearer to the camera
  bool Overlay = true;           // for a popup: what lies behind is dimmed
  bool UnstackAllPopup = false;  // for a popup: closes all but the lowest view
  bool UnstackPreviousPopup = false;
  bool Queue = false;  // asked for during a change: is done afterwards
  FlowParameters Parameters;
};

struct ViewNode {
  std::string Key, Name;
  std::string DefaultAction;  // of the back key
  std::string ContextName;    // for telemetry
  bool ExitsOnBack = false, TrackTelemetry = true, ClearActionQueue = false;
  float OverlayOffset = 1;
  FlowParameters Parameters;
  std::map<std::string, std::shared_ptr<const ActionNode>, std::less<>> Actions;  // before the global ones

  std::shared_ptr<const ActionNode> GetAction(std::string_view key) const;
};

struct FlowDepths {
  float Loading = -75, Overlay = -2.9f, OverlayOffset = 0, Popup = -3, PopupOffset = -1;
};

struct FlowDefinitions {
  std::vector<std::shared_ptr<const ViewNode>> Views;  // in the order of the files
  std::map<std::string, std::shared_ptr<const ActionNode>, std::less<>> Actions;
  FlowDepths Depths;
  bool ClearActionQueue = true;  // after each change

  std::shared_ptr<const ViewNode> FindView(std::string_view key) const;
  std::shared_ptr<const ActionNode> FindAction(std::string_view key) const;

  // Files in ordinal order of their paths; of what has the same key the first counts. A mistake in any of them is
  // logged and leaves no definitions at all.
  static FlowDefinitions Load(const std::string& path);
  // Replaces whole actions and views. Nothing happens without such a file; a mistake throws FormatError.
  void LoadOverrides(const std::string& path);

  void Add(std::string_view xml);

  // What the game leaves out when it reads them. The asset compiler refuses it.
  struct Fault {
    ptrdiff_t Place;  // in the text
    std::string What;
  };
  std::vector<Fault> Faults;
};
