#include <gtest/gtest.h>

#include "loop/frame_loop.h"
#include "loop/session.h"
#include "scene/component.h"
#include "scene/scenes.h"
#include "scene/template.h"

namespace {
constexpr float Step = 1 / 60.0f;

std::string s_log;

// Writes down what it hears, and does something at one of the calls.
class Witness : public Component {
 public:
  std::function<void()> Do;
  std::string At;

 private:
  void Hear(const char* call) {
    s_log += OwnObject().Name() + "." + call + " ";
    if (At == call) Do();
  }
  void OnWake() override { Hear("Wake"); }
  void OnEnabled() override { Hear("Enabled"); }
  void OnStart() override { Hear("Start"); }
  void OnUpdate() override { Hear("Update"); }
  void OnDisabled() override { Hear("Disabled"); }
  void OnDestroyed() override { Hear("Destroyed"); }
};
}  // namespace

TEST(Scene, First) {
  Session session;
  s_log.clear();
  SceneObject& a = SceneObject::Create("a");
  a.AddComponent<Witness>();
  FrameLoop::RunFrame(Step);
  DestroyLater(a);
  FrameLoop::RunFrame(Step);
  EXPECT_EQ(s_log, "a.Wake a.Enabled a.Start a.Update a.Update a.Disabled a.Destroyed ");
}
