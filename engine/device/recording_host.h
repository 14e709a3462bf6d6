#pragma once
// The device of tests and headless play: notes every call as a line of text, answers as it was told, and fires any
// report on demand. All its facts are fixed, so that runs are the same on every machine.
//
//   RecordingHost& host = RecordingHost::Current();
//   host.Answer("Yes");                                            // the open dialog's button, or the next dialog's
//   EXPECT_EQ(host.Calls.back(), "Links.Open https://example.org");
#include <deque>
#include <set>
#include <string>
#include <vector>

#include "device/host.h"

class RecordingHost : public Host {
 public:
  explicit RecordingHost(const BuildSettings& settings);
  static RecordingHost& Current();  // throws InvalidCastError when the session has another host

  std::vector<std::string> Calls;
  std::vector<std::pair<std::string, ValueMap>> Events;  // that reached the analytics client, with their properties

  // What it answers.
  std::set<Permission> Granted;
  std::string Referrer = "{}";
  // At first the game, and those of the build setting "installed_packages".
  std::optional<std::vector<std::string>> Packages;
  std::map<std::string, std::string> LegacyTexts;

  // What the child and the device do.
  const DialogText* OpenDialog() const;        // the one in front; none if there is none
  void Answer(const std::string& buttonText);  // throws ArgumentError when the open dialog has no such button
  void CancelDialog();
  void EndPage(PageReport report = PageReport::Close);
  void ReportReferrer(ReferrerReport report);

 private:
  struct Plugins;

  struct ShownDialog {
    int Number;
    DialogText Text;
    Promise<std::optional<int>> Result;
  };
  void AnswerWhatWaits();
  void EndDialog(std::optional<int> button);

  std::vector<ShownDialog> _dialogs;  // the last one is in front
  std::deque<std::string> _answers;
  int _lastDialog = 0;
  bool _hasPage = false, _hasReferrer = false;
};
