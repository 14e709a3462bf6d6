#pragma once
// SettingsSection: a part of the settings screen that is there only while the configuration, and whatever else it
// needs, allow it. It may open and close with its title.
//
//   "CreditsSection": { "SectionId": "CREDITS", "Expandable": "Content", "Toggle": "Title" }
#include <string>

#include "game/grownups/settings/settings_configuration.h"
#include "game/ui/styles/vui_style_resource.h"
#include "game/ui/widgets/vui_expandable_section.h"

// Whatever on the screen wants to know the configuration.
class ISettingsConfigurable {
 public:
  virtual ~ISettingsConfigurable() = default;
  virtual void SetConfiguration(const Handle<SettingsConfiguration>& configuration) = 0;
};

class SettingsSection : public VUIExpandableSection, public ISettingsConfigurable, public IVUIStylable {
  DESCRIBED;

 public:
  void SetConfiguration(const Handle<SettingsConfiguration>& configuration) override;
  void SetStyle(Handle<VUIStyleResource> style) override;
  void UpdateEnabledStatus();

 protected:
  virtual bool IsSectionEnabled() const;
  virtual void Initialize() {}  // with each configuration that allows it
  const Handle<SettingsConfiguration>& Configuration() const { return _configuration; }

 private:
  Ref<Graphic> _background, _label;    // take the style's colours
  Ref<SceneObject> _sectionContainer;  // is shown or hidden; none: its own object
  std::string _sectionId;
  SettingsUrlType _leadsTo = SettingsUrlType::None;  // it is hidden while that has no address
  Handle<SettingsConfiguration> _configuration;
};
