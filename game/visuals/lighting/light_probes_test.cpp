/*
 * Checks that blending baked light holds the ratio within the row of moods, and that a channel
 * without numbers unpacks to zeros.
 */
#include <gtest/gtest.h>

#include "game/visuals/lighting/light_probes_data.h"
#include "object/error.h"

namespace {
// Only the second probe gets the level, so a blend that mixed up the two probes would not compare
// equal.
std::vector<Harmonics> Grey(float level) {
  std::vector<Harmonics> light(2);
  for (auto& channel : light[1].C) std::fill(std::begin(channel), std::end(channel), level);
  return light;
}
}  // namespace

TEST(LightProbesData, BlendsTheMoodsOfARoom) {
  const std::vector<LightProbesData> moods = {LightProbesData(Grey(0)), LightProbesData(Grey(1)),
                                              LightProbesData(Grey(3))};
  // Three moods stand at 0, 0.5 and 1. So 0.25 is halfway from level 0 to 1, and 0.75 halfway from
  // 1 to 3, which is 2.
  for (const auto& [ratio, level] : {std::pair(-1.0f, 0.0f), {0.25f, 0.5f}, {0.5f, 1}, {0.75f, 2}, {1, 3}, {1.3f, 3}})
    EXPECT_EQ(LightProbesUtility::SampleGradient(moods, ratio), Grey(level)) << ratio;
  EXPECT_EQ(LightProbesUtility::SampleGradient({&moods[1], 1}, 0), Grey(1));
  EXPECT_TRUE(LightProbesUtility::SampleGradient({}, 0.5f).empty());
  EXPECT_THROW(LightProbesUtility::Lerp(Grey(1), {}, 0), RangeError);

  LightProbesData red;
  red.BakedProbes.resize(1);
  red.BakedProbes[0].Channel0.assign(9, 2);
  EXPECT_EQ(red.GetBakedProbes()[0].C[0][8], 2);
  EXPECT_EQ(red.GetBakedProbes()[0].C[1][8], 0);
}
