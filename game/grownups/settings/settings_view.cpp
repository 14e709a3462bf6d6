/*
 * Runs the settings page for grown-ups. On loading, the page gathers its sections, subscribes to
 * configuration updates and hands the configuration to the parts below it that take one; custom
 * rows are copied in before that, so that they are configured and styled with the rest. Opening
 * switches off the other cameras and notes which they were, and closing or destroying gives them
 * back. Each time the page gains focus, its sections decide anew whether they are enabled. Small
 * components beside it look after the title, the switch for advertisements and the version text.
 */
#include "data/text.h"
#include "game/core/services/core_services.h"
#include "game/grownups/settings/settings_initializer.h"
#include "game/grownups/settings/settings_section.h"
#include "game/platform/hardware/hardware_service.h"
#include "game/platform/system/platform_service.h"
#include "game/ui/buttons/flow_button_effect.h"
#include "game/ui/dialogs/vui_view.h"
#include "game/ui/text/vui_text.h"
#include "game/visuals/cameras/camera_manager.h"
#include "object/type.h"
#include "render/camera.h"

// The grown-ups' page, behind the gate. It covers the whole screen: what lies below is not drawn meanwhile.
class SettingsView : public VUIView {
  DESCRIBED;

 public:
  void OnViewLoaded(const FlowParameters& parameters) override;
  void OnViewOpened() override;
  void OnFocusGain() override;
  void OnViewClosed() override;

 protected:
  void OnDestroyed() override;

 private:
  void SetConfiguration();
  void AddCustomRows(const SettingsConfiguration& configuration);
  void UpdateSections();
  void SwitchOffCameras();
  void GiveBackCameras();

  Ref<SceneObject> _content;  // the column of rows
  // Gathered once in OnViewLoaded, before the custom rows are copied in. Inactive ones are
  // included, as a section that is hidden now may have to appear later.
  std::vector<Ref<SettingsSection>> _sections;
  // Copies that this view made and has to destroy; each new configuration replaces them all.
  std::vector<Ref<SceneObject>> _customRows;
  std::vector<Ref<Camera>> _cameras;  // that it has switched off
};

// Title and way back.
class SettingsHeader : public Component, public ISettingsConfigurable, public IVUIStylable {
  DESCRIBED;

 public:
  void SetConfiguration(const Handle<SettingsConfiguration>& configuration) override {
    if (_homeButtonFlowEffect) _homeButtonFlowEffect->SetAction(configuration->HomeButtonFlowAction());
  }
  void SetStyle(Handle<VUIStyleResource> style) override;

 protected:
  void OnWake() override;

 private:
  Ref<Graphic> _background;
  Ref<VUIText> _titleText;
  // Defaults that the described fields below can replace. An empty key leaves the title as it is.
  std::string _landscapeLocalizationKey = "SETTINGS_TITLE_LABEL",
              _portraitLocalizationKey = "SETTINGS_TITLE_LABEL_PORTRAIT";
  Ref<FlowButtonEffect> _homeButtonFlowEffect;
};

// For pages that show their switch of advertisements always, whoever answers for it.
class AdvertisementsSectionViewComponent : public ViewComponent {
  DESCRIBED;

 public:
  void OnFocusGain() override {
    if (_sectionContainer) _sectionContainer->SetActive(true);
  }

 private:
  Ref<SceneObject> _sectionContainer;
};

// Shows which build is running: the version with its revision, or "dev" if either is unknown.
class SettingsVersionText : public Component {
  DESCRIBED;

 protected:
  void OnWake() override;

 private:
  Ref<VUIText> _text;
};

// Content is the one field described here; sections, custom rows and cameras are found or made
// while the view runs.
TYPE(SettingsView, "Vantor.Settings.UI.SettingsView") {
  type.Base<VUIView>();
  type.Field("Content", &SettingsView::_content);
}
TYPE(SettingsHeader, "Vantor.Settings.UI.SettingsHeader") {
  type.Base<Component>();
  type.Field("Background", &SettingsHeader::_background);
  type.Field("TitleText", &SettingsHeader::_titleText);
  type.Field("LandscapeLocalizationKey", &SettingsHeader::_landscapeLocalizationKey);
  type.Field("PortraitLocalizationKey", &SettingsHeader::_portraitLocalizationKey);
  type.Field("HomeButtonFlowEffect", &SettingsHeader::_homeButtonFlowEffect);
}
TYPE(AdvertisementsSectionViewComponent, "Vantor.Settings.UI.AdvertisementsSectionViewComponent") {
  type.Base<ViewComponent>();
  type.Field("SectionContainer", &AdvertisementsSectionViewComponent::_sectionContainer);
}
TYPE(SettingsVersionText, "Vantor.Settings.UI.SettingsVersionText") {
  type.Base<Component>();
  type.Field("Text", &SettingsVersionText::_text);
}

// The subscription comes before the direct call, so no update is missed in between. If there is no
// configuration yet, the call returns at once and the event makes up for it later.
void SettingsView::OnViewLoaded(const FlowParameters& parameters) {
  VUIView::OnViewLoaded(parameters);
  _sections = GetAllBelow<SettingsSection>(Inactive::Include);
  SettingsInitializer::ConfigurationUpdated.Add(this, &SettingsView::SetConfiguration);
  SetConfiguration();
}

// The order matters: the rows must exist before the search for configurable parts, or theirs would
// be missed, and the style comes last so that it reaches the new rows too.
void SettingsView::SetConfiguration() {
  const Handle<SettingsConfiguration>& configuration = SettingsInitializer::Configuration();
  if (!configuration) return;
  AddCustomRows(*configuration);
  for (const auto& part : GetAllBelow<ISettingsConfigurable>(Inactive::Include)) part->SetConfiguration(configuration);
  SetStyle(Style());
}

// A row whose name has a number from its fourth letter on ("Row03Shop") takes that place, and those behind it are named
// anew. Others come before the last row.
void SettingsView::AddCustomRows(const SettingsConfiguration& configuration) {
  // The old rows go at once and not later, because the places of the new ones are reckoned from
  // the number of children. The list is emptied first, so it holds no rows that are being
  // destroyed.
  for (const Ref<SceneObject>& row : std::exchange(_customRows, {}))
    if (row) DestroyNow(row);
  for (const Handle<Template>& source : configuration.CustomButtons()) {
    if (!source || !_content) continue;
    SceneObject& row = Copy(source->Root(), {.Parent = _content});
    _customRows.emplace_back(row);
    row.SetLocalScale({1, 1, 1});
    const std::string& name = row.Name();
    // "Row03Shop" gives "03" and so place 3. Names of fewer than five letters have no room for two
    // digits, and substr would throw on one shorter than three.
    const std::optional<double> place = name.size() < 5 ? std::nullopt : ParseNumber(name.substr(3, 2));
    // The copy is already a child and counts itself. With six children, the new one among them, a
    // row without a number goes to 6 - 2 = 4, just before the last at 5. A number beyond the end,
    // say 40, is held to 5, and a row that is alone gets 0 instead of -1.
    row.SetIndex(std::clamp(place ? int(*place) : _content->ChildCount() - 2, 0, _content->ChildCount() - 1));
    // Only a numbered row pushes the names on. After one at place 3, the next become "Row04",
    // "Row05" and so on, with two digits up to 99; whatever followed the number in their names is
    // dropped.
    for (int i = row.Index() + 1; place && i < _content->ChildCount(); ++i)
      _content->Child(i).SetName((i < 10 ? "Row0" : "Row") + std::to_string(i));
  }
}

void SettingsView::UpdateSections() {
  for (const Ref<SettingsSection>& section : _sections)
    if (section) section->UpdateEnabledStatus();
}

void SettingsView::OnViewOpened() {
  VUIView::OnViewOpened();
  SwitchOffCameras();
}

// Gaining focus covers the return from another screen as well, where something that decides about
// a section may have changed.
void SettingsView::OnFocusGain() {
  VUIView::OnFocusGain();
  UpdateSections();
}

void SettingsView::OnViewClosed() {
  GiveBackCameras();  // first: the next screen may stand within the report
  // Undoes the subscription from OnViewLoaded, so that a closed page does not go on rebuilding its
  // rows.
  SettingsInitializer::ConfigurationUpdated.Remove(this, &SettingsView::SetConfiguration);
  VUIView::OnViewClosed();
}

// Covers a page that is destroyed without having been closed. After a close the list is empty and
// nothing happens here.
void SettingsView::OnDestroyed() {
  VUIView::OnDestroyed();
  GiveBackCameras();
}

void SettingsView::SwitchOffCameras() {
  const CameraManager& cameras = CameraManager::Instance();
  for (const std::string& name : cameras.RegisteredKeys()) {
    const Ref<Camera> camera = cameras.Find(name);
    // Cameras that are already off are not noted, or giving them back would switch on what someone
    // else had switched off. It also means that a second call adds nothing twice.
    if (name == "GUICamera" || !camera || !camera->IsEnabled()) continue;
    camera->SetEnabled(false);
    _cameras.push_back(camera);
  }
}

void SettingsView::GiveBackCameras() {
  // Emptying the list in the same step makes a repeated call harmless. A camera that has gone in
  // the meantime is passed over.
  for (const Ref<Camera>& camera : std::exchange(_cameras, {}))
    if (camera) camera->SetEnabled(true);
}

void SettingsHeader::OnWake() {
  const auto hardware = CoreServices::Get<IHardwareService>();
  const Ref<DisplayDevice> display = hardware ? hardware->GetDevice<DisplayDevice>() : Ref<DisplayDevice>();
  // Without a hardware service or a display the landscape title is used.
  const std::string& key = display && display->IsPortrait() ? _portraitLocalizationKey : _landscapeLocalizationKey;
  if (_titleText && !key.empty()) _titleText->SetLocalizationKey(key);
}

void SettingsHeader::SetStyle(Handle<VUIStyleResource> style) {
  if (!style) return;
  if (_background) _background->SetOwnColor(style->NeutralColor);
  if (_titleText) _titleText->SetOwnColor(style->PrimaryColor);
}

void SettingsVersionText::OnWake() {
  const auto application = CoreServices::Get<IApplicationService>();
  const std::string version = application ? application->Version() : "",
                    revision = application ? application->Revision() : "";
  if (!_text) return;
  // Version "1.2" with revision "345" reads "1.2 345", and with revision "0" just "1.2".
  const std::string build = revision == "0" ? "" : " " + revision;  // none in a copy without its history
  _text->SetValue(version.empty() || revision.empty() ? "dev" : version + build);
}
