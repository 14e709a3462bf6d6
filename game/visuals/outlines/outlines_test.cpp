#include <gtest/gtest.h>

#include "game/core/services/core_services.h"
#include "game/core/set_field_fixture.h"
#include "game/scene/attachments/attachment_graph.h"
#include "game/scene/registry/registry_service.h"
#include "game/visuals/outlines/outline_effect.h"
#include "game/visuals/outlines/outline_post_process.h"
#include "game/visuals/outlines/visual_handler.h"
#include "render/render_fixture.h"

namespace {
struct OutlineTest : testing::Test, RenderFixture {
  OutlinePostProcess& Process = Eye->OwnObject().AddComponent<OutlinePostProcess>();

  // How far the rim reaches to the left of a thing whose edge is at -0.5, in shares of the picture's height.
  float RimWidth(Int2 size) const {
    Screen::SetSize(size);
    Frame(), Frame();
    const Picture picture = Screen::Read();
    int width = 0;
    for (int x = 0; x < int(Eye->WorldToScreen({-0.5f, 0, 0}).x); ++x) width += Pixel(picture, x, size.y / 2)[2] > 60;
    return float(width) / float(size.y);
  }
};
}  // namespace

TEST_F(OutlineTest, RimsAreAsWideInEveryPictureAndGoWithWhatTheyAreAround) {
  Process.SetOutlineColor(Blue, Blue);
  const Handle<Mesh> mesh = Quad();  // whose left half is its second part
  mesh->SetIndices(0, {0, 2, 3});
  mesh->SetIndices(1, {0, 1, 2});
  MeshRenderer& vase = Put(mesh, Paint(Red));
  OutlineEffect& effect = vase.OwnObject().AddComponent<OutlineEffect>();
  EXPECT_EQ(RimWidth({320, 240}), 0);
  effect.AddRenderer(vase);
  const float small = RimWidth({320, 240}), large = RimWidth({1280, 960});
  EXPECT_GT(small, 0.015f);
  EXPECT_NEAR(small, large, 0.004f);
  vase.SetEnabled(false);
  EXPECT_EQ(RimWidth({320, 240}), 0) << "a part that is put away";
  vase.SetEnabled(true);
  EXPECT_GT(RimWidth({320, 240}), 0);
  effect.SetEnabled(false);
  EXPECT_EQ(RimWidth({320, 240}), 0);
}

namespace {
// All that a stack needs: a thing that is held, and a place that holds things.
struct Held : Component, IAttachment {
  std::string ID() const override { return {}; }
  Ref<SceneObject> Root() const override { return OwnObject(); }
  Ref<IAnchor> CurrentAnchor() const override { return {}; }
  Vec3 DefaultRotation() const override { return {}; }
  Ref<SceneObject> GetAlignment(const std::string&) const override { return {}; }
  void SetAlignment(const std::string&, Ref<SceneObject>) override {}
  void OnAttached(IAnchor&) override {}
  void OnDetached(IAnchor&) override {}
  void OnParentAttached(IAnchor&, IAttachment&) override {}
  void OnParentDetached(IAnchor&, IAttachment&) override {}
};
struct Top : Component, IAnchor {
  std::vector<Ref<IAttachment>> On;
  std::vector<Ref<IAttachment>> Attachments() const override { return On; }
  std::string ID() const override { return {}; }
  bool IsEnabled() const override { return true; }
  void SetEnabled(bool) override {}
  Ref<SceneObject> Root() const override { return OwnObject(); }
  void SetRoot(Ref<SceneObject>) override {}
  Ref<Body> Rigidbody() const override { return {}; }
  int MaxAttachmentCount() const override { return 1; }
  bool IsAttached(const IAttachment&) const override { return false; }
  std::optional<AttachmentPlace> IsAttachable(IAttachment&) const override { return {}; }
  void AddAttachment(IAttachment& attachment) override { On.emplace_back(attachment); }
  void RemoveAttachment(IAttachment&) override {}
  void RemoveAttachments(bool) override {}
  Ref<IAttachment> PreviewAttachment() const override { return {}; }
  void SetPreviewAttachment(Ref<IAttachment>) override {}
  void OnChildAdded(IAnchor&, IAttachment&) override {}
  void OnChildRemoved(IAnchor&, IAttachment&) override {}
};

struct Prop {
  SceneObject& Object = SceneObject::Create("Prop");
  OutlineEffect& Effect = Object.AddComponent<OutlineEffect>();
  Top& Anchor = Object.AddComponent<Top>();
  Held& Attachment = Object.AddComponent<Held>();
  VisualHandler& Visuals = Make();
  VisualHandler& Make() const {
    VisualHandler& visuals = Object.AddComponent<VisualHandler>();
    visuals.SetOutline(Effect);
    CompositeObject& composite = Object.AddComponent<CompositeObject>();
    for (Component* part : {static_cast<Component*>(&visuals), static_cast<Component*>(&Anchor)})
      composite.AddComponent(*part);
    visuals.SetComposite(composite);
    return visuals;
  }
};
}  // namespace

TEST_F(OutlineTest, AStackIsOutlinedAsOneInTheColourOfWhatWouldHappen) {
  CoreServices::Own<IRegistryService>(std::make_unique<RegistryService>()).Add("StageCamera", Eye->OwnObject());
  Prop tray, plate, apple;
  tray.Anchor.AddAttachment(plate.Attachment);
  plate.Anchor.AddAttachment(apple.Attachment);
  const auto outlined = [&] {
    std::string all;
    for (const Prop* prop : {&tray, &plate, &apple}) all += prop->Effect.IsEnabled() ? 'o' : '.';
    return all;
  };
  EXPECT_EQ(outlined(), "ooo");
  for (Prop* prop : {&tray, &plate, &apple}) prop->Visuals.EnableOutline(false, false);
  tray.Visuals.SetOutlineColor(InteractionColor::Invalid, true);
  EXPECT_EQ(outlined(), "...") << "nobody knows the colours";
  SetField(SceneObject::Create("Colours").AddComponent<InteractionVisualsService>(), "InteractionColorControls",
           MakeAsset<InteractionColorControls>());
  tray.Visuals.SetOutlineColor(InteractionColor::Invalid, true);
  EXPECT_EQ(outlined(), "ooo");
  plate.Visuals.EnableOutline(false, true);
  EXPECT_EQ(outlined(), "o..");

  MeshRenderer& vase = Put(Quad(), Paint(Green));
  tray.Visuals.AddRenderers({vase});
  Screen::SetSize({400, 300});
  Frame(), Frame();
  const Vec2 beside = Eye->WorldToScreen({-0.51f, 0, 0});
  EXPECT_GT(Pixel(int(beside.x), int(beside.y))[0], 180) << "red";
}
