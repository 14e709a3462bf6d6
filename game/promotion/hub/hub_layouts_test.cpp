/*
 * Checks that a target overrides the layouts of a place's kind, and that layouts are read from
 * tables by name.
 */
#include <gmock/gmock.h>

#include "game/promotion/hub/hub_layouts.h"

TEST(HubLayouts, APlaceMayBeAnExceptionToItsKind) {
  using namespace VantorNetworkHubLayoutConfiguration;
  AdConfig::AdEntry entry;
  entry.Location = "Sandbox";
  entry.Type = "Interstitial";
  EXPECT_EQ(GetRandomLayout(entry), HubLayout::ImagePopup);
  // The unknown name is dropped, which leaves one layout, so the random draw below has a certain
  // result.
  SetTarget(TargetedLocation::FromHashtable(
      {{"Location", "Sandbox"}, {"SupportedLayouts", ValueList{"LargeIcons", "Nothing known"}}}));
  EXPECT_EQ(GetRandomLayout(entry), HubLayout::LargeIcons);
  EXPECT_TRUE(IsValidLayout(HubLayout::LargeIcons, entry));
  EXPECT_FALSE(IsValidLayout(HubLayout::ImagePopup, entry));
  // The target holds for "Sandbox" alone; another place keeps what its kind has.
  entry.Location = "Elsewhere";
  EXPECT_TRUE(IsValidLayout(HubLayout::ImagePopup, entry));
  ClearTarget("Sandbox");
  entry.Location = "Sandbox";
  EXPECT_EQ(GetRandomLayout(entry), HubLayout::ImagePopup);
}

TEST(HubLayouts, ALayoutNamesItsViews) {
  using namespace VantorNetworkHubLayoutConfiguration;
  const Layout read = Layout::FromHashtable({{"Name", "LargeIcons"}, {"Sections", ValueList{"Shelf", "Banner"}}});
  EXPECT_EQ(read.Name, HubLayout::LargeIcons);
  EXPECT_THAT(read.Sections, testing::ElementsAre("Shelf", "Banner"));
  // The sections go with the unknown name, though they were given.
  EXPECT_THAT(Layout::FromHashtable({{"Name", "Nothing known"}, {"Sections", ValueList{"Shelf"}}}).Sections,
              testing::IsEmpty());
}
