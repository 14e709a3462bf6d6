// Whoever dances is in step with the song, and all songs run side by side.
#include <gmock/gmock.h>

#include "game/props/dancing/dance_fixture.h"

namespace {
struct DancingTest : testing::Test, DanceFixture {
  using DanceFixture::Run;
};
}  // namespace

TEST_F(DancingTest, WhoeverComesIsInStepAndStaysSo) {
  Floor->SetActive(true);
  Tap();
  Run(1.7);
  CharacterHandler &first = MakeDoll(), &held = MakeDoll();
  Run(0.9);
  Place("Place").AddAttachment(*first.GetComponent<Attachment>());
  Place("Other").SetPreviewAttachment(held.GetComponent<Attachment>());
  Run(0.2);
  EXPECT_EQ(Master(), "1.Step 0.70");
  EXPECT_EQ(Step(first), Master());
  EXPECT_EQ(Step(held), Master());
  Place("Other").SetPreviewAttachment({});
  Place("Other").AddAttachment(*held.GetComponent<Attachment>());
  Run(61.4);
  EXPECT_EQ(Master(), "1.Step 0.05");
  EXPECT_EQ(Step(first), Master());
  EXPECT_EQ(Step(held), Master());
}

TEST_F(DancingTest, LongFramesCostNoBeat) {
  Floor->SetActive(true);
  Tap();
  CharacterHandler& doll = MakeDoll();
  Place("Place").AddAttachment(*doll.GetComponent<Attachment>());
  Run(1);
  for (int i = 0; i < 9; ++i) {
    Frames(3, 0.5f);
    Run(0.2);
    const double beat = std::fmod(Song(), Move) / Move;
    EXPECT_NEAR(std::stod(Master().substr(Master().find(' '))), beat, 0.011) << i;
    EXPECT_EQ(Step(doll), Master());
  }
}

TEST_F(DancingTest, ASwitchChangesWhatIsHeardAndNothingElse) {
  Run(0.1);
  Floor->SetActive(true);
  Frames(1);
  EXPECT_EQ(Heard(), "BackgroundMusic");
  CharacterHandler& doll = MakeDoll();
  Place("Place").AddAttachment(*doll.GetComponent<Attachment>());
  Run(5);
  for (const char* heard : {"GlitterBall", "RobotHop", "BackgroundMusic", "GlitterBall"}) {
    const double before = Song();
    Tap();
    Run(0.1);
    EXPECT_EQ(Heard(), heard);
    EXPECT_NEAR(Song(), before + 0.1, 0.001);
    EXPECT_EQ(Step(doll), Master());
  }
  EXPECT_EQ(Master(), "1.Hop 0.35");
  Mixer->SetParameter("MusicVolume", -80);  // the grown-ups' switch
  EXPECT_EQ(Heard(), "");
  Mixer->SetParameter("MusicVolume", 0);
  Floor->SetActive(false);
  Frames(1);
  EXPECT_EQ(Heard(), "BackgroundMusic");
}

TEST_F(DancingTest, QuickSwitchesLeaveNoGap) {
  Floor->SetActive(true);
  StateToggle& note = *Floor->Find("Note")->GetComponent<StateToggle>();
  note.SetState(1);
  Run(0.2);
  Audio::StartCapture();
  for (int tap = 0; tap < 50; ++tap) {
    note.SetState(2 - tap % 2);
    Frames(1 + tap % 5);
  }
  size_t silent = 0, longest = 0;
  for (const float sample : Audio::StopCapture()) {
    silent = std::abs(sample) < 0.001f ? silent + 1 : 0;
    longest = std::max(longest, silent);
  }
  EXPECT_LT(longest, size_t(2 * 48000 * 0.02));
}

TEST_F(DancingTest, GoesOnWhereItWasLeft) {
  auto saved = std::make_shared<GenericData>();
  Floor->Find("Note")->GetComponent<StateToggle>()->SetData(saved);
  const auto dance = Floor->GetComponents<IGenericDataReceiver>().at(0);
  dance->SetData(saved);
  Floor->SetActive(true);
  Run(1);
  dance->DataOutOfScope();
  EXPECT_FALSE(saved->HasKey("LastPlayedNormalizedTime")) << "who only looks around changes no file";
  Tap();
  Tap();
  Run(4);
  dance->DataOutOfScope();
  EXPECT_NEAR(saved->Get<float>("LastPlayedNormalizedTime"), 0.25f, 0.01f);

  // Away and back, and in a new house.
  Floor->SetActive(false);
  Run(0.7);
  Floor->SetActive(true);
  Run(0.24);
  EXPECT_EQ(Master(), "2.Hop 0.30");
  DestroyNow(*Floor);
  Floor = MakeFloor();
  Floor->Find("Note")->GetComponent<StateToggle>()->SetData(saved);
  Floor->GetComponents<IGenericDataReceiver>().at(0)->SetData(saved);
  Floor->SetActive(true);
  Run(0.24);
  EXPECT_EQ(Master(), "2.Hop 0.30");
  EXPECT_NEAR(Song(), 1.3 * Move, 0.05);
  EXPECT_EQ(Heard(), "RobotHop");
}
