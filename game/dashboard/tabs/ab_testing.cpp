// The tab "ABTest": what the game tells the server about its player, what that answers, and how to say otherwise.
#include "game/telemetry/ab_testing/ab_testing.h"
#include "canvas/label.h"
#include "canvas/text_field.h"
#include "canvas/toggle.h"
#include "game/persistence/data_server/data_server_client.h"
#include "game/serialization/json/vantor_json.h"
#include "object/type.h"

// The inputs of this page write each change straight into the running configuration; nothing is
// sent before SendRequest. That shows the parameters, queues a request and returns; the answer
// arrives later in AbRequestReceived, which reloads the configuration and fills the inputs from
// it. Labels and inputs are registered as fields below and used without a check, so all of them
// must be set before the page wakes.
class ABTestingTabLayout : public Component {
  DESCRIBED;

 public:
  void ClearAbGroup();
  void SendRequest();
  void ShowAbGroup();
  void StoreLocationChange(const std::string& text) { ABTest::Configuration()->SetStoreLocation(text); }
  void LanguageChange(const std::string& text) { ABTest::Configuration()->SetLanguage(text); }
  void IsUserNewChange(bool value) { ABTest::Configuration()->SetUserNew(value); }
  void IsUserElibibleChange(bool value) { ABTest::Configuration()->SetUserEligible(value); }
  void IsInternalChange(bool value) { ABTest::Configuration()->SetInternal(value); }
  void IsUserReinstallChange(bool value) { ABTest::Configuration()->SetUserReinstall(value); }

 protected:
  void OnWake() override;

 private:
  void ShowValues();
  void AbRequestReceived(DataServerRequest& request);

  Ref<Label> _sentABTestDataLabel, _receivedABTestDataLabel;
  Ref<TextField> _storeLocationInput, _languageInput;
  Ref<Toggle> _isUserNewInput, _isUserEligibleInput, _isInternalInput, _isUserReinstallInput;
};

// Fields and methods are registered under these strings, which are apart from the members' names:
// renaming a member leaves them as they are, and changing a string breaks whatever looks it up by
// the old one.
TYPE(ABTestingTabLayout, "Vantor.ABTesting.Debugging.ABTestingTabLayout") {
  type.Base<Component>();
  type.Field("SentABTestDataLabel", &ABTestingTabLayout::_sentABTestDataLabel);
  type.Field("ReceivedABTestDataLabel", &ABTestingTabLayout::_receivedABTestDataLabel);
  type.Field("StoreLocationInput", &ABTestingTabLayout::_storeLocationInput);
  type.Field("LanguageInput", &ABTestingTabLayout::_languageInput);
  type.Field("IsUserNewInput", &ABTestingTabLayout::_isUserNewInput);
  type.Field("IsUserEligibleInput", &ABTestingTabLayout::_isUserEligibleInput);
  type.Field("IsInternalInput", &ABTestingTabLayout::_isInternalInput);
  type.Field("IsUserReinstallInput", &ABTestingTabLayout::_isUserReinstallInput);
  type.Method("ClearAbGroup", &ABTestingTabLayout::ClearAbGroup);
  type.Method("SendRequest", &ABTestingTabLayout::SendRequest);
  type.Method("ShowAbGroup", &ABTestingTabLayout::ShowAbGroup);
  type.Method("StoreLocationChange", &ABTestingTabLayout::StoreLocationChange);
  type.Method("LanguageChange", &ABTestingTabLayout::LanguageChange);
  type.Method("IsUserNewChange", &ABTestingTabLayout::IsUserNewChange);
  type.Method("IsUserElibibleChange", &ABTestingTabLayout::IsUserElibibleChange);
  type.Method("IsInternalChange", &ABTestingTabLayout::IsInternalChange);
  type.Method("IsUserReinstallChange", &ABTestingTabLayout::IsUserReinstallChange);
}

void ABTestingTabLayout::OnWake() { ShowValues(); }

// Copies the configuration into the inputs, at wake and after each answer with content. The values
// are set quietly because they come from the configuration and need not be written back through
// the change methods.
void ABTestingTabLayout::ShowValues() {
  const Handle<ABTestConfiguration> running = ABTest::Configuration();
  _storeLocationInput->SetQuietly(running->StoreLocation());
  _languageInput->SetQuietly(running->Language());
  _isUserNewInput->SetQuietly(running->IsUserNew());
  _isUserEligibleInput->SetQuietly(running->IsUserEligible());
  _isInternalInput->SetQuietly(running->IsInternal());
  _isUserReinstallInput->SetQuietly(running->IsUserReinstall());
}

void ABTestingTabLayout::ShowAbGroup() {
  // A snapshot: later changes in the inputs do not reach this label until the method runs again.
  // The prefix tells whether the information was complete at that moment.
  _sentABTestDataLabel->SetText((ABTest::IsAbInformationAvailable() ? "Sent: " : "Sent, before all was known: ") +
                                ABTest::ParameterJsonContent(true, false));
}

void ABTestingTabLayout::SendRequest() {
  // Comes before the request is queued, so that the label holds the parameters as they stood when
  // the tester asked.
  ShowAbGroup();
  _receivedABTestDataLabel->SetText("Waiting for the server...");
  DataServerClient::Instance().QueueRequest(std::make_shared<DataServerRequest>(
      "ABTest", DataServerRequest::Callback{this, &ABTestingTabLayout::AbRequestReceived}));
}

void ABTestingTabLayout::AbRequestReceived(DataServerRequest& request) {
  // A failed request leaves the configuration and the inputs alone, so what the tester has entered
  // is still there for another try.
  if (!request.HasContent())
    return _receivedABTestDataLabel->SetText("Error receiving data from server: " + request.ErrorMessage());
  // The reload has to come before ShowValues, or the inputs would show the state before the
  // answer.
  ABTest::Configuration()->Reload(request.ProcessedJsonFile);
  ShowValues();
  // The text is made from the answer itself, not from the configuration. Should the encoding give
  // nothing, the label reads just "Received: ".
  const auto text = VantorJson::JSONEncode(Value(request.ProcessedJsonFile->Values()), true);
  _receivedABTestDataLabel->SetText("Received: " + text.value_or(""));
}

void ABTestingTabLayout::ClearAbGroup() {
  ABTest::Configuration()->ClearSavedData();
  _sentABTestDataLabel->SetText("AB Test data has been cleared.");
  _receivedABTestDataLabel->SetText("");
}
