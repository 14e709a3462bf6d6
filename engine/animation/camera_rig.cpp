/*
 * Moves the real camera to where the chosen virtual camera stands. Enabled cameras and drivers
 * enter themselves in two shared lists; twice in the loop, once for physics and once for late
 * update, Run goes through the drivers and lets those of that phase show the highest camera of
 * their scene. Show first puts the camera on its path, if it has one, and then copies its place
 * and rotation. UpdateNow does the same at once, but searches the scene instead of the list.
 */
#include "animation/camera_rig.h"

#include <algorithm>

#include "animation/running_list.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "object/type.h"
#include "scene/scenes.h"

TYPE(CameraPhase, "Vantor.Engine.CameraPhase") {
  type.Member("PhysicsStep", CameraPhase::PhysicsStep);
  type.Member("LateFrame", CameraPhase::LateFrame);
  type.Member("Smart", CameraPhase::Smart);
  type.Member("Manual", CameraPhase::Manual);
}
TYPE(DollyPath, "Vantor.Engine.DollyPath") {
  type.Base<Component>();
  type.Field("Points", &DollyPath::Points);
}
TYPE(TrackedDolly, "Vantor.Engine.TrackedDolly") {
  type.Base<Component>();
  type.Field("Path", &TrackedDolly::Path);
  type.Field("Position", &TrackedDolly::Position);
}
TYPE(VirtualCamera, "Vantor.Engine.VirtualCamera") {
  type.Base<Component>();
  type.Field("Priority", &VirtualCamera::Priority);
}
TYPE(CameraDriver, "Vantor.Engine.CameraDriver") {
  type.Base<Component>();
  type.Field("Phase", &CameraDriver::Phase);
  type.Field("BlendPhase", &CameraDriver::BlendPhase);
}

// What is switched on, in the order in which it was.
struct CameraRig {
  static inline RunningList<VirtualCamera> Cameras;
  static inline RunningList<CameraDriver> Drivers;

  // CameraDriver::Run is private, so the loop reaches it through this friend.
  static void RunSteps() { CameraDriver::Run(true); }
  static void RunLate() { CameraDriver::Run(false); }
  static void Forget() {
    Cameras.Clear();
    Drivers.Clear();
  }
};

namespace {
const EngineEntry s_steps(typeid(Phases::Physics), EngineOrder::PhysicsCameras, typeid(CameraDriver),
                          &CameraRig::RunSteps);
const EngineEntry s_late(typeid(Phases::LateUpdate), EngineOrder::LateCameras, typeid(CameraDriver),
                         &CameraRig::RunLate);
const EnginePart s_cameraRigPart(PartOrder::Animation, nullptr, &CameraRig::Forget);

// Of equals the newest.
template <class List>
Ref<VirtualCamera> HighestOf(const List& cameras, Scene scene) {
  // The comparison takes equals too, so the last in the list wins a tie: priorities 1, 3, 3 give
  // the third. Cameras of other scenes share the list and are passed over.
  Ref<VirtualCamera> highest;
  for (const Ref<VirtualCamera>& camera : cameras)
    if (camera && camera->IsEnabled() && camera->OwnObject().GetScene() == scene)
      if (!highest || camera->Priority >= highest->Priority) highest = camera;
  return highest;
}
}  // namespace

float DollyPath::Length() const {
  float length = 0;
  // Points are measured after they are put in the world, so that metres here and in PointAt agree.
  // Fewer than two points give 0.
  for (size_t i = 1; i < Points.size(); ++i)
    length += glm::distance(OwnObject().WorldPose().ToWorld(Points[i - 1]), OwnObject().WorldPose().ToWorld(Points[i]));
  return length;
}

// Walks the path and takes each full stretch off the metres. With stretches of 4 and 3, 5 metres
// leave 1 for the second, a third of its way. Zero or less gives the first point, too much the
// last.
Vec3 DollyPath::PointAt(float metres) const {
  const Pose& pose = OwnObject().WorldPose();
  if (Points.empty()) return pose.Position;
  Vec3 from = pose.ToWorld(Points[0]);
  for (size_t i = 1; i < Points.size() && metres > 0; ++i) {
    const Vec3 to = pose.ToWorld(Points[i]);
    const float length = glm::distance(from, to);
    // A stretch of no length never gets here, as metres is above 0, so nothing is divided by 0.
    if (metres < length) return from + (to - from) * (metres / length);
    metres -= length;
    from = to;
  }
  return from;
}

void VirtualCamera::OnEnabled() { CameraRig::Cameras.Add(*this); }
void VirtualCamera::OnDisabled() { CameraRig::Cameras.Remove(*this); }

Ref<CameraDriver> VirtualCamera::Driver() const {
  for (const Ref<CameraDriver>& driver : CameraRig::Drivers)
    if (driver && driver->OwnObject().GetScene() == OwnObject().GetScene()) return driver;
  return {};
}
bool VirtualCamera::IsLive() const {
  const Ref<CameraDriver> driver = Driver();
  return driver && driver->Live() == Ref<const VirtualCamera>(this);
}

void CameraDriver::OnEnabled() { CameraRig::Drivers.Add(*this); }
void CameraDriver::OnDisabled() { CameraRig::Drivers.Remove(*this); }

// Chosen anew at each call, so a changed priority or a disabled camera counts at once. Drivers of
// one scene all get the same camera.
Ref<VirtualCamera> CameraDriver::Live() const { return HighestOf(CameraRig::Cameras, OwnObject().GetScene()); }

void CameraDriver::Run(bool isPhysics) {
  CameraRig::Drivers.ForEach([&](CameraDriver& driver) {
    // The physics run takes only PhysicsStep; the late run takes LateFrame and Smart.
    if (driver.Phase == CameraPhase::Manual || (driver.Phase == CameraPhase::PhysicsStep) != isPhysics) return;
    if (const Ref<VirtualCamera> live = driver.Live()) driver.Show(*live);
  });
}

void CameraDriver::UpdateNow() {
  std::vector<Ref<VirtualCamera>> cameras;  // some may not have woken, and are in no list yet
  for (const Ref<SceneObject>& root : OwnObject().GetScene().Roots())
    if (root->IsActiveItself())
      for (const Ref<VirtualCamera>& camera : root->GetAllBelow<VirtualCamera>()) cameras.push_back(camera);
  if (const Ref<VirtualCamera> live = HighestOf(cameras, OwnObject().GetScene())) Show(*live);
}

void CameraDriver::Show(VirtualCamera& camera) {
  SceneObject& seen = camera.OwnObject();
  const Ref<TrackedDolly> dolly = seen.GetComponent<TrackedDolly>();
  // The camera must move before its position is read below, or the real one would show the place
  // of the last update.
  if (dolly && dolly->IsEnabled() && dolly->Path) seen.SetPosition(dolly->Path->PointAt(dolly->Position));
  // The real camera keeps its own scale.
  OwnObject().SetWorldPose({seen.Position(), seen.Rotation(), OwnObject().Scale()});
}
