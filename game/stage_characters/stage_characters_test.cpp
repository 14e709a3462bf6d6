// Dolls in a room, with the controller that they really have.
#include <gmock/gmock.h>

#include "animation/controller_fixture.h"
#include "authored/extending.h"
#include "data/crypto.h"
#include "data/files.h"
#include "game/alchemy/ingredients/pantry_fixture.h"
#include "game/alchemy/liquids/liquid_dispenser_sequencer.h"
#include "game/alchemy/potions/potion_data.h"
#include "game/characters/built_doll_fixture.h"
#include "game/characters/character_customization.h"
#include "game/characters/editor/character_editor_service.h"
#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/core/services/core_services.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/core/set_field_fixture.h"
#include "game/interaction/attachments/anchor.h"
#include "game/interaction/attachments/attachment.h"
#include "game/interaction/attachments/attachment_animation.h"
#include "game/scene/destruction/destruction_service.h"
#include "game/scene/tags/prop_tags.h"
#include "game/stage_characters/character_animator_events.h"
#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/character_hover_reaction_data.h"
#include "game/stage_characters/hands/hand_poses.h"
#include "game/stage_characters/hands/rig_handler_vix.h"
#include "game/stage_characters/held/held_things.h"
#include "game/stage_characters/meals/consumable.h"
#include "game/stage_characters/meals/doll_meals.h"
#include "game/stage_characters/refusing/vegan_diet.h"
#include "game/touch/pointer_trigger.h"
#include "game/visuals/animators/animator_handler.h"
#include "game/visuals/tagged/tag_animator_asset.h"
#include "object/log.h"
#include "physics/collider.h"
#include "render/renderer.h"

namespace {
// References to clips and events as the files of assets/ write them.
class DollData : public ControllerFixture {
 public:
  Handle<ScriptableAnimatorStateMachineEvent> BreakComplete = MakeAsset<ScriptableAnimatorStateMachineEvent>(),
                                              EatingComplete = MakeAsset<ScriptableAnimatorStateMachineEvent>(),
                                              OneShotComplete = MakeAsset<ScriptableAnimatorStateMachineEvent>();
  Handle<ScriptableAnimatorStateMachineEvent> HoverComplete = MakeAsset<ScriptableAnimatorStateMachineEvent>();
  Handle<ScriptableAnimatorStateEvent> ReachMouth = MakeAsset<ScriptableAnimatorStateEvent>(),
                                       Rests = MakeAsset<ScriptableAnimatorStateEvent>(),
                                       HasShown = MakeAsset<ScriptableAnimatorStateEvent>();
  DollData() {
    for (const Handle<AnimationClip>& clip : DollClips()) Add(clip);
  }
  template <class T>
  Handle<T> ReadFile(const std::string& path) {
    Mistakes mistakes;
    Extending files(
        [&](std::string_view file) {
          return ParseAuthored(*Files::ReadText("assets/" + std::string(file)), file, mistakes);
        },
        mistakes);
    const Handle<T> asset = MakeAsset<T>();
    ReadAsset(*files.Find(path), *asset);
    return asset;
  }

 protected:
  Object* FindAsset(const Node& path, const ReferenceKind& kind) override {
    const std::string text(path.Text());
    if (text.ends_with("SoloIdleBreakComplete")) return BreakComplete.Get();
    if (text.find("events/Eating") != text.npos || text.ends_with("VeganComplete")) return EatingComplete.Get();
    if (text.ends_with("OneShotComplete")) return OneShotComplete.Get();
    if (text.ends_with("ConsumableReachMouth") || text.ends_with("VeganSwap")) return ReachMouth.Get();
    if (text.ends_with("PostHoverReactionComplete")) return HoverComplete.Get();
    if (text.ends_with("AnimatedToIdleHolding")) return Rests.Get();
    if (text.ends_with("ClothingDesignerPayoffComplete")) return HasShown.Get();
    if (text.starts_with("sounds/") || text.ends_with("EyeBlend") || text.ends_with("EyeBlendHeadTilt") ||
        text.ends_with("ClothingReactionComplete"))
      return nullptr;
    return Clips.at(text.substr(text.find('#') + 1)).Get();
  }
};

// Writes down what a doll wants of its hands.
struct RecordingHands : RigHandler {
  std::string Calls;
  bool HasItem = false, HasToy = false;
  void Initialize() override { Calls += "initialize "; }
  void SetupContent(ICharacterInstance&) override {}
  void SetupContent(RigContents&) override {}
  bool IsHoldingAnything() const override { return HasItem; }
  bool IsHoldingAnimatedItem() const override { return HasToy; }
  void IdleToAnimated() override { Calls += "play "; }
  void AnimatedToIdle() override { Calls += "rest "; }
  void ToggleRigHandAnchors(bool isOn) override { Calls += isOn ? "show " : "hide "; }
  void RestoreHandStates() override { Calls += "restore "; }
  void ReleaseHands() override { Calls += "release "; }
  void DetachAll() override { Calls += "drop "; }
  void SetLookAtEnabled(bool isEnabled) override { Calls += isEnabled ? "look " : "stare "; }
};

// A wardrobe that somebody else opens and shuts.
struct Wardrobe : Object, ICharacterEditorService {
  std::string Id = "Velvetine";
  bool IsNew = true;
  EditorState Now = EditorState::Closing;
  const std::string& CharacterID() const override { return Id; }
  void SetCharacterID(const std::string& id) override { Id = id; }
  bool HasChanges() const override { return IsNew; }
  void SetHasChanges(bool hasChanges) override { IsNew = hasChanges; }
  NameHash LastReactionTrigger() const override { return {}; }
  void SetLastReactionTrigger(NameHash) override {}
  EditorState State() const override { return Now; }
  void CloseEditor() override {}
  void OpenEditor(const std::string&, Ref<SceneObject>) override {}
};

struct StageCharactersTest : testing::Test {
  GameRun Game;
  DollData Data;
  Handle<Controller> Manners = Data.ReadFile<AuthoredController>("dolls/doll.controller.json");
  Handle<CharacterAnimatorEvents> Events = MakeAsset<CharacterAnimatorEvents>();
  std::vector<std::unique_ptr<BuiltDoll>> Built;

  StageCharactersTest() {
    Events->SoloIdleBreakComplete = Data.BreakComplete;
    Events->PostHoverReactionComplete = Data.HoverComplete;
    Events->AnimatedToIdleHolding = Data.Rests;
    Events->ClothingDesignerPayoffComplete = Data.HasShown;
  }

  CharacterHandler& Put(float pause = 1000, bool hasHands = false) {
    SceneObject& object = PutObject("Doll", R"({ "active": false, "components": {
      "SceneObjectTags": { "Tags": ["Character"] }, "Attachment": {}, "AnimatorHandler": { "Animators": ["Body/Animator"] },
      "AttachmentAnimation": {}, "CharacterHandler": {}, "BackWear": {}, "CharacterDrinkingFromMachineBehaviour": {} }, "children": { "Body": { "components": { "Animator": {} } } },
      "wire": [{ "on": "Attachment.Attached", "call": "CharacterHandler.OnAttachedToAnchor" },
               { "on": "Attachment.Detached", "call": "CharacterHandler.OnDetachedFromAnchor" },
               { "on": "Attachment.Attached", "call": "CharacterDrinkingFromMachineBehaviour.OnAttachedToAnchor" },
               { "on": "Attachment.Detached", "call": "CharacterDrinkingFromMachineBehaviour.OnDetachedFromAnchor" }] })");
    if (hasHands) object.AddComponent<RecordingHands>();
    CharacterHandler& handler = *object.GetComponent<CharacterHandler>();
    BuiltDoll& doll = *Built.emplace_back(std::make_unique<BuiltDoll>());
    doll.Body = object.Find("Body")->GetComponent<Animator>();
    doll.Body->SetController(Manners);
    handler.SetCharacterInstance(doll);
    SetField(handler, "AnimatorEvents", Events);
    SetField(handler, "MinIdleBreakCooldown", pause);
    SetField(handler, "MaxIdleBreakCooldown", pause);
    AttachmentAnimation& places = *object.GetComponent<AttachmentAnimation>();
    SetField(places, "AttachAnimations", Data.ReadFile<TagAnimatorAsset>("dolls/AttachAnimations.asset.json"));
    SetField(places, "DetachAnimations", Data.ReadFile<TagAnimatorAsset>("dolls/DetachAnimations.asset.json"));
    return handler;
  }
  // With hands that it uses: what is held out to its mouth is eaten.
  CharacterHandler& PutEater(bool isVegan = false) {
    CharacterHandler& doll = Put();
    if (isVegan) doll.OwnObject().AddComponent<VeganDiet>();
    TestObjectBuilder builder;
    ObjectTree::Plant(builder.Make("Mouth", R"({ "components": { "BoxCollider": { "IsTrigger": true } } })"),
                      {.Parent = doll.OwnObject()});
    for (const char* side : {"LeftHand", "RightHand"})
      ObjectTree::Plant(builder.Make(side, R"({ "components": { "Anchor": {
        "AttachingHandler": { "type": "AnchoringHandler" } } } })"),
                        {.Parent = doll.OwnObject()});
    HeldThings& things = doll.OwnObject().AddComponent<HeldThings>();
    SetField(things, "LeftHandAnchor", doll.OwnObject().Find("LeftHand")->GetComponent<Anchor>());
    SetField(things, "RightHandAnchor", doll.OwnObject().Find("RightHand")->GetComponent<Anchor>());
    doll.OwnObject().AddComponent<HandPoses>();
    doll.OwnObject().AddComponent<DollMeals>();
    SetField(doll.OwnObject().AddComponent<RigHandlerVIX>(), "EatCollider",
             doll.OwnObject().Find("Mouth")->GetComponent<Collider>());
    Events->EatingComplete = Data.EatingComplete;
    Events->EatingReactionComplete = Events->VeganComplete = Data.EatingComplete;
    Events->VeganSwap = Data.ReachMouth;
    Events->OneShotComplete = Data.OneShotComplete;
    doll.OwnObject().SetActive(true);
    GameRun::Frames(2);
    return doll;
  }
  static bool Offer(const CharacterHandler& doll, SceneObject& thing) {
    const std::vector zones{doll.OwnObject().Find("Mouth")->GetComponent<Collider>()};
    return doll.GetComponent<RigHandlerVIX>()->ConfirmInteraction(*thing.GetComponent<Attachment>(), zones);
  }
  static Anchor& Place(const std::string& tags) {
    return *PutObject("Place", R"({ "components": { "Anchor": { "IDTags": [)" + tags +
                                   R"(], "AttachingHandler": { "type": "AnchoringHandler" } } } })")
                .GetComponent<Anchor>();
  }
  static void Run(float seconds) { GameRun::Frames(int(seconds * 60)); }
  static bool Plays(const CharacterHandler& doll, const char* state) {
    return doll.CharacterInstance()->GetAnimator()->CurrentState(0).Is(state);
  }
  // Until it is in that state; the seconds that took.
  static float Until(const CharacterHandler& doll, const std::string& state) {
    int frames = 0;
    while (doll.StateName() != state && frames < 1200) GameRun::Frames(1), ++frames;
    return float(frames) / 60;
  }
};
}  // namespace

TEST_F(StageCharactersTest, ABreakThatAFingerEndsLeavesTheNextOneWhole) {
  CharacterHandler &doll = Put(1), &other = Put(1.5f);
  doll.OwnObject().SetActive(true);
  other.OwnObject().SetActive(true);
  EXPECT_NEAR(Until(doll, "CharacterIdleBreakState"), 1, 0.1f);
  Run(1);
  EXPECT_TRUE(Plays(doll, "First") || Plays(doll, "Second"));
  EXPECT_EQ(other.StateName(), "CharacterIdleBreakState");

  doll.OnDragStarted();
  Run(0.25f);
  EXPECT_TRUE(Plays(doll, "Drag"));
  EXPECT_EQ(other.StateName(), "CharacterIdleBreakState") << "one doll's end of a break is not another's";
  doll.OnDropStarted(true);
  Run(0.5f);
  EXPECT_TRUE(Plays(doll, "Drag")) << "it dangles until it has landed";
  doll.OnDropEnded();
  Run(0.2f);
  EXPECT_TRUE(Plays(doll, "Drop"));
  Until(doll, "CharacterIdleBreakState");
  EXPECT_GT(Until(doll, "CharacterIdleState"), 3.5f);
  EXPECT_TRUE(Plays(doll, "Idle"));
}

TEST_F(StageCharactersTest, AnswersWhoeverTapsItUnlessItSleeps) {
  CharacterHandler &doll = Put(), &sleeper = Put();
  Place(R"("Bed", "LoopingInteraction")").AddAttachment(*sleeper.GetComponent<Attachment>());
  doll.OwnObject().SetActive(true);
  sleeper.OwnObject().SetActive(true);
  GameRun::Frames(2);
  for (CharacterHandler* tapped : {&doll, &sleeper}) tapped->OnClicked();
  Run(0.5f);
  EXPECT_TRUE(Plays(doll, "First") || Plays(doll, "Second"));
  EXPECT_TRUE(Plays(sleeper, "Lying"));
  Until(doll, "CharacterIdleState");
  EXPECT_TRUE(Plays(doll, "Idle"));
}

TEST_F(StageCharactersTest, NoTwoBreatheInStepWhenARoomOpens) {
  std::vector<double> moments;
  for (int i = 0; i < 3; ++i) Put().OwnObject().SetActive(true);
  GameRun::Frames(1);
  for (const auto& doll : Built) moments.push_back(doll->GetAnimator()->CurrentState(0).Time);
  std::ranges::sort(moments);
  EXPECT_GT(moments[1] - moments[0], 0.01);
  EXPECT_GT(moments[2] - moments[1], 0.01);
}

TEST_F(StageCharactersTest, ItDanglesAtOnceWhateverItDoes) {
  for (const float moment : {0.02f, 0.1f, 0.9f, 1.1f, 1.25f, 4.7f, 4.95f}) {  // in mid fade, too
    CharacterHandler& doll = Put(1);
    doll.OwnObject().SetActive(true);
    Run(moment);
    doll.OnDragStarted();
    Run(0.2f);
    EXPECT_TRUE(Plays(doll, "Drag")) << moment;
    doll.OnDropEnded();  // refused: no solver has confirmed it
    doll.Animators()->SetTrigger("DragEnd");
    Run(0.5f);
    EXPECT_TRUE(Plays(doll, "Idle")) << moment;
    DestroyNow(doll.OwnObject());
  }
}

TEST_F(StageCharactersTest, SitsWhereverThereIsASeat) {
  Anchor &seat = Place(R"("Seat")"), &bed = Place(R"("Bed", "LoopingInteraction")"), &table = Place("");
  CharacterHandler& doll = Put(1, true);
  Attachment& attachment = *doll.GetComponent<Attachment>();
  seat.AddAttachment(attachment);  // before it has started, as in a room that opens
  doll.OwnObject().SetActive(true);
  GameRun::Frames(1);
  EXPECT_TRUE(Plays(doll, "Sitting")) << "from the first frame";
  Run(0.5f);
  EXPECT_TRUE(Plays(doll, "Sitting"));
  EXPECT_EQ(doll.StateName(), "CharacterIdleState");
  Run(1);
  EXPECT_EQ(doll.StateName(), "CharacterIdleBreakState");
  EXPECT_TRUE(Plays(doll, "Base Layer.Attached.SeatedBreak.First") ||
              Plays(doll, "Base Layer.Attached.SeatedBreak.Second"));
  EXPECT_GT(Until(doll, "CharacterIdleState"), 3);

  attachment.Detach();
  doll.OnDragStarted();
  Run(0.3f);
  EXPECT_TRUE(Plays(doll, "Drag"));

  RecordingHands& hands = *doll.GetComponent<RecordingHands>();
  hands.Calls.clear();
  bed.AddAttachment(attachment);
  Run(0.5f);
  EXPECT_TRUE(Plays(doll, "Lying"));
  EXPECT_EQ(hands.Calls, "show drop ");
  Run(3);
  EXPECT_EQ(doll.StateName(), "CharacterLoopingInteractionState") << "who sleeps takes no breaks";

  attachment.Detach();
  table.AddAttachment(attachment);
  Run(0.5f);
  EXPECT_TRUE(Plays(doll, "Idle")) << "it stands on a table";
}

TEST_F(StageCharactersTest, ItsWingsAreGoneWhileItLies) {
  Anchor &seat = Place(R"("Seat")"), &bed = Place(R"("Bed", "LoopingInteraction")");
  CharacterHandler& doll = Put();
  Attachment& attachment = *doll.GetComponent<Attachment>();
  for (const char* region : {"Back", "Torso"}) {
    SceneObject& piece = SceneObject::Create(region);
    piece.SetParent(doll.OwnObject(), Keep::Local);
    piece.AddComponent<CharacterCustomizationComponent>().Region = {region};
    Built.back()->Parts.emplace_back(piece.AddComponent<MeshRenderer>());
  }
  const Ref<Renderer> wings = Built.back()->Parts[0], dress = Built.back()->Parts[1];
  bed.AddAttachment(attachment);  // it sleeps when the room opens
  doll.OwnObject().SetActive(true);
  GameRun::Frames(1);
  for (const Ref<Renderer>& part : {wings, dress}) part->SetEnabled(true);  // as whoever comes out of the wardrobe
  GameRun::Frames(1);
  EXPECT_FALSE(wings->IsActiveAndEnabled());
  EXPECT_TRUE(dress->IsActiveAndEnabled());

  attachment.Detach();
  doll.OnDragStarted();
  GameRun::Frames(1);
  EXPECT_TRUE(wings->IsActiveAndEnabled());
  seat.AddAttachment(attachment);
  GameRun::Frames(1);
  EXPECT_TRUE(wings->IsActiveAndEnabled());
}

TEST_F(StageCharactersTest, ComesOutOfTheWardrobeWhenThatIsShutAndShowsWhatIsNew) {
  const struct {
    const char* What;
    bool IsNew, HasItem, IsSeated, IsOther, Shows;
  } cases[] = {{"a new dress", true, false, false, false, true},
               {"nothing new", false, false, false, false, false},
               {"its hands are full", true, true, false, false, false},
               {"it sits", true, false, true, false, false},
               {"another one was dressed", true, false, false, true, false}};
  for (const auto& [what, isNew, hasItem, isSeated, isOther, shows] : cases) {
    SCOPED_TRACE(what);
    Wardrobe wardrobe;
    wardrobe.IsNew = isNew;
    if (isOther) wardrobe.Id = "Fangor";
    CoreServices::Set<ICharacterEditorService>(wardrobe);
    CharacterHandler& doll = Put(1000, true);
    doll.GetComponent<RecordingHands>()->HasItem = hasItem;
    const Renderer& skin = doll.CharacterInstance()->Root()->AddComponent<MeshRenderer>();
    if (isSeated) Place(R"("Seat")").AddAttachment(*doll.GetComponent<Attachment>());
    doll.OwnObject().SetActive(true);
    GameRun::Frames(1);
    EXPECT_EQ(skin.IsEnabled(), isOther) << "its likeness still stands there";
    Run(1);
    EXPECT_EQ(skin.IsEnabled(), isOther);

    wardrobe.Now = ICharacterEditorService::EditorState::Closed;
    GameRun::Frames(1);
    EXPECT_TRUE(skin.IsEnabled());
    Run(0.3f);
    EXPECT_EQ(Plays(doll, "ShowingClothes"), shows);
    EXPECT_LT(Until(doll, "CharacterIdleState"), 2.5f);
    EXPECT_EQ(wardrobe.IsNew, isOther);

    doll.OnDragStarted();
    Run(0.3f);
    doll.OnDropEnded();
    doll.Animators()->SetTrigger("DragEnd");
    Run(0.5f);
    EXPECT_FALSE(Plays(doll, "ShowingClothes")) << "once is enough";
    DestroyNow(doll.OwnObject());
  }
}

TEST_F(StageCharactersTest, ShowsClothesThatAChildHasMade) {
  CharacterHandler& doll = Put(1000, true);
  doll.OwnObject().SetActive(true);
  GameRun::Frames(2);
  doll.ChangeState("CharacterPostClothingDesignerState");
  Run(0.3f);
  EXPECT_TRUE(Plays(doll, "ShowingClothes"));
  doll.OnDragStarted();
  Run(0.3f);
  EXPECT_TRUE(Plays(doll, "Drag")) << "unless a finger takes it";
}

TEST_F(StageCharactersTest, WhatItStandsOnCanMakeItDance) {
  Anchor &floor = Place(R"("HandsFreeLoopingInteraction")"), &other = Place("");
  Anchor &seat = Place(R"("Seat")"), &bed = Place(R"("LoopingInteraction")");
  CharacterHandler& doll = Put();
  const Handle<TagAnimatorAsset> steps = MakeAsset<TagAnimatorAsset>();
  steps->Floats = {
      {{AnimatorParameter("Attached"), {PropTags::Seat}, TagComparisonMode::Or}, 1},
      {{AnimatorParameter("Attached"), {PropTags::HandsFreeLoopingInteraction}, TagComparisonMode::Or}, 3}};
  SetField(*doll.GetComponent<AttachmentAnimation>(), "AttachAnimations", steps);
  doll.OwnObject().SetActive(true);
  GameRun::Frames(2);
  doll.OnAttachedToStack(floor, {});
  Run(0.5f);
  EXPECT_EQ(doll.StateName(), "CharacterLoopingHandsFreeState");
  EXPECT_TRUE(Plays(doll, "Base Layer.Attached.Dancing.Sequence 0.Step"));
  doll.OnAttachedToStack(other, {});
  Run(0.8f);
  EXPECT_EQ(doll.StateName(), "CharacterIdleState");
  EXPECT_TRUE(Plays(doll, "Idle"));

  doll.OnAttachedToAnchor(doll.Attachment(), seat);
  doll.OnAttachedToStack(floor, {});
  EXPECT_FLOAT_EQ(doll.Animators()->GetFloat("Attached"), 3);
  doll.OnDetachedFromStack();
  EXPECT_FLOAT_EQ(doll.Animators()->GetFloat("Attached"), 1) << "on its cushion it sits again";
  doll.OnAttachedToAnchor(doll.Attachment(), bed);
  doll.OnAttachedToStack(other, {});
  doll.OnDetachedFromStack();
  EXPECT_EQ(doll.StateName(), "CharacterLoopingInteractionState") << "it sleeps on when its bed is moved";
}

TEST_F(StageCharactersTest, APotionIsShakenAndDrunkUpAndWhoSpeaksOfMealsHearsOfItOnce) {
  CoreServices::Own<IDestructionService>(std::make_unique<DestructionService>());
  CharacterHandler& doll = PutEater();
  std::vector<std::string> told;
  GameEventDispatcher::AddEventHandler<ConsumableGameEvent>(
      &doll, [&](const ConsumableGameEvent& event) { told.push_back(event.Consumable.ConsumableTags()[0].Value()); });
  for (const char* kind : {"Potion", "Drink"}) {
    SceneObject& thing = PutObject(kind, std::string(R"({ "components": { "CompositeObject": {}, "Attachment": {},
      "BoxCollider": {}, "SceneObjectTags": { "Tags": [")") +
                                             kind + "\"] } } }");
    const Ref<SceneObject> bottle = thing;
    ASSERT_TRUE(Offer(doll, thing));
    EXPECT_EQ(doll.StateName(), "CharacterEatingState");
    EXPECT_EQ(doll.Animators()->GetInt("EatingType"), kind == std::string("Potion") ? 3 : 1);
    Until(doll, "CharacterIdleState");
    GameRun::Frames(2);
    EXPECT_FALSE(bottle) << kind;
    EXPECT_FALSE(doll.Animators()->GetBool("HandsBusy")) << "its mittens may rest again";
  }
  EXPECT_THAT(told, testing::ElementsAre("Drink")) << "a potion is told of by what it does";
}

// Its visual never loads, which holds nothing up.
TEST_F(StageCharactersTest, APotionActsWhileTheBottleGoesDownAndTheNextOneWaitsInTheHand) {
  CoreServices::Own<IDestructionService>(std::make_unique<DestructionService>());
  PantryFixture& potions = CoreServices::Own<IIngredientsService>(std::make_unique<PantryFixture>());
  const struct {
    OneShotType OneShot;
    const char *Acts, *Stands, *Sits;
  } cases[] = {{OneShotType::Spicy, "Burns", "Idle", "Sitting"},
               {OneShotType::Levitate, "Floats", "Floating", "Floating"}};
  for (const auto& one : cases) {
    const Handle<PotionIngredientData> data = MakeAsset<PotionIngredientData>();
    Types::Of<PotionIngredientData>().FindField("PotionData")->Edit(data.Get(), [&](void* place) {
      PotionEffect& effect = static_cast<PotionIngredientData::PotionData*>(place)->Effect;
      SetField(effect, "MinDuration", 5.0f);
      SetField(effect, "OneShotAnimation", one.OneShot);
      SetField(effect, "Vfx", PotionEffect::Vfx{AssetRef<Template>(GuidOfPath("nowhere"))});
    });
    potions["Magic"].Datas = {data};
    for (const bool isSeated : {false, true}) {
      CharacterHandler& doll = PutEater();
      Animator& body = *doll.CharacterInstance()->GetAnimator();
      for (const char* tags : {"TwoHandTags", "AnimatedTags"})
        SetField(*doll.GetComponent<HeldThings>(), tags, TagComparison(TagComparisonMode::Or, {PropTags::TwoHanded}));
      if (isSeated) Place(R"("Seat")").AddAttachment(*doll.GetComponent<Attachment>());
      Run(0.5f);
      const auto bottle = [] {
        return Ref<SceneObject>(PutObject("Bottle", R"({ "components": { "CompositeObject": {}, "Attachment": {},
          "BoxCollider": {}, "SceneObjectTags": { "Tags": ["Potion"] }, "IngredientProvider": { "ID": "Magic" } } })"));
      };
      const Ref<SceneObject> first = bottle(), second = bottle();
      int complaints = 0;
      Log::Written.Add(&doll, [&](const LogLine& line) { complaints += line.Text.find("visual") != line.Text.npos; });
      ASSERT_TRUE(Offer(doll, *first));
      Run(1);
      ASSERT_TRUE(Offer(doll, *second));
      Until(doll, "CharacterPotionEffectState");
      Run(0.3f);
      EXPECT_FALSE(first);
      EXPECT_TRUE(body.CurrentState(body.FindLayer("Meals")).Is(one.Acts)) << one.Acts << isSeated;
      EXPECT_TRUE(Plays(doll, isSeated ? one.Sits : one.Stands)) << one.Acts << isSeated;
      EXPECT_TRUE(second) << "it is still in its hand";
      EXPECT_EQ(complaints, 1);
      EXPECT_NEAR(Until(doll, "CharacterEatingState"), 4.7f, 0.2f);
      Until(doll, "CharacterPotionEffectState");
      doll.OnDragStarted();
      Run(0.3f);
      EXPECT_TRUE(Plays(doll, "Drag"));
      EXPECT_TRUE(body.CurrentState(body.FindLayer("Meals")).Is("Empty")) << "it stops at once";
      DestroyNow(doll.OwnObject());
    }
  }
}

// The food gets smaller from that moment on.
TEST_F(StageCharactersTest, BitesAtOnceWhateverItWasDoing) {
  CoreServices::Own<IDestructionService>(std::make_unique<DestructionService>());
  for (const char* before : {"Meals.Reaction.Joy", "Meals.Toy.Reading", "Meals.Hover.ShowingOff", "Meals.Sipping"}) {
    CharacterHandler& doll = PutEater();
    Animator& body = *doll.CharacterInstance()->GetAnimator();
    body.SetBool("IsEating", true);
    body.SetBool("IsPlaying", true);
    body.SetInt("PostHoverReactionType", 0);
    body.SetBool("DrinkFromMachine", true);
    body.Play(before);
    Run(0.2f);
    SceneObject& apple = PutObject("Apple", R"({ "components": { "CompositeObject": {}, "Attachment": {},
      "SceneObjectTags": { "Tags": ["Food"] } } })");
    ASSERT_TRUE(Offer(doll, apple));
    Run(0.2f);
    EXPECT_TRUE(body.CurrentState(body.FindLayer("Meals")).Is("EatingTwoHands")) << before;
    DestroyNow(doll.OwnObject());
  }
}

// As its move says when it bites.
TEST_F(StageCharactersTest, FoodGetsSmallerWithEachBite) {
  CoreServices::Own<IDestructionService>(std::make_unique<DestructionService>());
  Events->ConsumableReachMouth = Data.ReachMouth;
  CharacterHandler& doll = PutEater();
  int bites = 0;
  Data.ReachMouth->Invoked.Add(&doll, [&](const AnimatorStateEventArgs&) { ++bites; });
  const Ref<SceneObject> apple = PutObject("Apple", R"({ "components": { "CompositeObject": {}, "Attachment": {},
    "SceneObjectTags": { "Tags": ["Food"] } } })");
  ASSERT_TRUE(Offer(doll, *apple));
  for (const float left : {1.0f, 0.72f, 0.42f, 0.01f}) {
    Run(0.2f);
    const int before = bites;
    for (int frame = 0; frame < 300 && apple && bites == before; ++frame) {
      EXPECT_NEAR(apple->LocalScale().y, left, 0.001f) << bites;
      GameRun::Frames(1);
    }
  }
  EXPECT_EQ(bites, 3);
}

TEST_F(StageCharactersTest, ATapOnACupcakeEmptiesThePlateInItsHand) {
  CoreServices::Own<IDestructionService>(std::make_unique<DestructionService>());
  CharacterHandler& doll = PutEater();
  SceneObject& plate = PutObject("Plate", R"({ "components": { "CompositeObject": {}, "Attachment": {},
    "ContainerConsumableBehaviour": { "Anchors": ["Top"] },
    "SceneObjectTags": { "Tags": ["ContainerConsumable"] } }, "children": { "Top": { "components": { "Anchor": {
      "AttachingHandler": { "type": "AnchoringHandler" } } } } } })");
  const Ref<SceneObject> cupcake = PutObject("Cupcake", R"({ "components": { "CompositeObject": {}, "Attachment": {},
    "PointerTrigger": {}, "SceneObjectTags": { "Tags": ["Food"] } } })");
  std::vector<std::string> told;
  GameEventDispatcher::AddEventHandler<ConsumableGameEvent>(
      &doll, [&](const ConsumableGameEvent& event) { told.push_back(event.Consumable.ConsumableTags()[0].Value()); });
  doll.OwnObject().Find("LeftHand")->GetComponent<Anchor>()->AddAttachment(*plate.GetComponent<Attachment>());
  plate.Find("Top")->GetComponent<Anchor>()->AddAttachment(*cupcake->GetComponent<Attachment>());
  const auto trigger = cupcake->GetComponent<PointerTrigger>();
  trigger->Clicked(trigger, {});
  EXPECT_EQ(doll.StateName(), "CharacterEatingState");
  Until(doll, "CharacterIdleState");
  GameRun::Frames(2);
  EXPECT_FALSE(cupcake);
  EXPECT_TRUE(plate.GetComponent<Attachment>()->CurrentAnchor());
  EXPECT_THAT(told, testing::ElementsAre("Food")) << "it tastes of what lay on it";
}

TEST_F(StageCharactersTest, ReachesForWhatEachOfTwoFingersHoldsOut) {
  CharacterHandler& doll = PutEater();
  RigHandlerVIX& hands = *doll.GetComponent<RigHandlerVIX>();
  hands.SetupContent(*doll.CharacterInstance());
  SetField(*doll.GetComponent<HeldThings>(), "TwoHandTags",
           TagComparison(TagComparisonMode::Or, {PropTags::TwoHanded}));
  const Ref<Collider> left = doll.OwnObject().Find("LeftHand")->AddComponent<BoxCollider>(),
                      right = doll.OwnObject().Find("RightHand")->AddComponent<BoxCollider>();
  SetField(hands, "LeftHandCollider", left);
  SetField(hands, "RightHandCollider", right);
  const Animator& body = *doll.CharacterInstance()->GetAnimator();
  const auto reaches = [&](const char* hand) { return body.LayerWeight(body.FindLayer(hand)) == 1; };
  const auto put = [] {
    return PutObject("Ball", R"({ "components": { "CompositeObject": {}, "Attachment": {} } })")
        .GetComponent<Attachment>();
  };
  const Ref<Attachment> first = put(), second = put();
  for (int frame = 0; frame < 30; ++frame) {
    hands.ValidateInteraction(*first, std::array{left});
    hands.ValidateInteraction(*second, std::array{right});
    GameRun::Frames(1);
  }
  EXPECT_TRUE(reaches("Right Hand Preview") && reaches("Left Hand Preview"));
  hands.EndPreview(*first);
  Run(0.5f);
  EXPECT_TRUE(reaches("Right Hand Preview"));
  EXPECT_EQ(body.LayerWeight(body.FindLayer("Left Hand Preview")), 0);

  for (int frame = 0; frame < 30; ++frame) {  // in the middle now, as the doll breathes
    hands.ValidateInteraction(*second, frame % 2 ? std::array{left, right} : std::array{right, left});
    GameRun::Frames(1);
    EXPECT_TRUE(reaches("Right Hand Preview")) << "no hand gives way to the other";
  }
}

TEST_F(StageCharactersTest, TakesNoBreakWhileSomethingIsHeldOutToIt) {
  CharacterHandler& doll = PutEater();
  const auto thing =
      PutObject("Ball", R"({ "components": { "CompositeObject": {}, "Attachment": {} } })").GetComponent<Attachment>();
  const std::vector zones{doll.OwnObject().Find("Mouth")->GetComponent<Collider>()};
  SetField(doll, "MinIdleBreakCooldown", 1.0f);
  SetField(doll, "MaxIdleBreakCooldown", 1.0f);
  doll.OnClicked();
  Run(0.5f);
  EXPECT_EQ(doll.StateName(), "CharacterIdleBreakState");
  for (int frame = 0; frame < 120; ++frame) {
    EXPECT_TRUE(doll.GetComponent<RigHandlerVIX>()->ValidateInteraction(*thing, zones));
    ASSERT_EQ(doll.StateName(), "CharacterIdleState") << frame;
    GameRun::Frames(1);
  }
  EXPECT_TRUE(Plays(doll, "Idle"));
  Until(doll, "CharacterIdleBreakState");
  EXPECT_GT(Until(doll, "CharacterIdleState"), 3) << "the next one is whole";
}

TEST_F(StageCharactersTest, KeepsFoodThatItRefusesAndNobodyKnowsASubstituteFor) {
  CharacterHandler& doll = PutEater(true);
  SceneObject& cheese = PutObject("Cheese", R"({ "components": { "CompositeObject": {}, "Attachment": {},
    "BoxCollider": {}, "SceneObjectTags": { "Tags": ["Food", "NotVegan"] } } })");
  ASSERT_TRUE(Offer(doll, cheese));
  EXPECT_EQ(doll.StateName(), "CharacterVeganState");
  Run(0.5f);
  const Animator& body = *doll.CharacterInstance()->GetAnimator();
  EXPECT_TRUE(body.CurrentState(body.FindLayer("Meals")).Is("Meals.Refusal.RefusingTwoHands"));
  EXPECT_LT(Until(doll, "CharacterIdleState"), 5);
  EXPECT_TRUE(cheese.GetComponent<Attachment>()->CurrentAnchor());
  EXPECT_EQ(cheese.LocalScale(), Vec3(1));
}

TEST_F(StageCharactersTest, HoldsWhatNobodyCanEatAndGivesItBack) {
  CharacterHandler& doll = PutEater();
  SceneObject& thing = PutObject("Thing", R"({ "components": {
    "CompositeObject": {}, "Attachment": {}, "BoxCollider": {}, "SceneObjectTags": {} } })");
  Attachment& attachment = *thing.GetComponent<Attachment>();
  ASSERT_TRUE(Offer(doll, thing));
  Run(0.5f);
  EXPECT_TRUE(attachment.CurrentAnchor());
  EXPECT_NE(doll.StateName(), "CharacterEatingState");
  attachment.Detach();
  EXPECT_FALSE(doll.GetComponent<RigHandlerVIX>()->IsHoldingAnything());
  EXPECT_FALSE(thing.GetComponent<Collider>()->IsTrigger());
}

TEST_F(StageCharactersTest, ShakesItsHeadAtAnEmptyPlateAndKeepsIt) {
  CharacterHandler& doll = PutEater();
  SceneObject& plate = PutObject("Plate", R"({ "components": { "CompositeObject": {}, "Attachment": {},
    "BoxCollider": {}, "SceneObjectTags": { "Tags": ["ContainerConsumable"] } } })");
  EXPECT_TRUE(Offer(doll, plate));
  EXPECT_EQ(doll.StateName(), "CharacterDecliningState");
  const float seconds = Until(doll, "CharacterIdleState");
  EXPECT_GT(seconds, 1);
  EXPECT_LT(seconds, 3);
  EXPECT_TRUE(doll.GetComponent<RigHandlerVIX>()->IsHoldingAnything());
}

TEST_F(StageCharactersTest, NobodyEatsFromWhatDoesNotSayWhereItsFoodLies) {
  std::vector<std::string> lines;
  SceneObject& plate = PutObject("Plate", R"({ "components": { "CompositeObject": {}, "Attachment": {},
    "SceneObjectTags": { "Tags": ["ContainerConsumable"] } } })");
  Log::Written.Add(&plate, [&](const LogLine& line) { lines.push_back(line.Text); });
  for (int frame = 0; frame < 3; ++frame) EXPECT_FALSE(Consumables::IsReady(*plate.GetComponent<Attachment>()));
  EXPECT_THAT(lines, testing::ElementsAre(testing::HasSubstr("No ContainerConsumableBehaviour on the attachment")));
}

TEST_F(StageCharactersTest, EatsFoodThatHasLostItsTags) {
  CharacterHandler& doll = PutEater();
  std::vector<std::string> lines;
  Log::Written.Add(&doll, [&](const LogLine& line) { lines.push_back(line.Text); });
  const Ref<SceneObject> apple = PutObject("Apple", R"({ "components": {
    "CompositeObject": {}, "Attachment": {}, "BoxCollider": {}, "IngredientProvider": { "ID": "Apple" } } })");
  ASSERT_TRUE(Offer(doll, *apple));
  EXPECT_EQ(doll.StateName(), "CharacterEatingState");
  Until(doll, "CharacterIdleState");
  EXPECT_EQ(lines.size(), 1u);
}

TEST_F(StageCharactersTest, OnlyWhatIsFoodGoesWithACake) {
  CoreServices::Own<IDestructionService>(std::make_unique<DestructionService>());
  CharacterHandler& eater = PutEater();
  const auto put = [](const char* tag) -> SceneObject& {
    return PutObject(tag, std::string(R"({ "components": { "CompositeObject": {}, "Attachment": {}, "BoxCollider": {},
      "SceneObjectTags": { "Tags": [")") +
                              tag + R"("] } }, "children": { "Top": { "components": { "Anchor": {
        "MaxAttachmentCount": 9, "AttachingHandler": { "type": "AnchoringHandler" } } } } } })");
  };
  SceneObject &cake = put("Food"), &second = put("Food");
  const Ref<SceneObject> topper = put("CakeTopper"), trophy = put("Trophy"), guest = put("Character");
  const auto place = [](SceneObject& thing, SceneObject& on) {
    on.Find("Top")->GetComponent<Anchor>()->AddAttachment(*thing.GetComponent<Attachment>());
  };
  place(second, cake);
  place(*topper, second);
  place(*trophy, second);
  place(*guest, cake);
  ASSERT_TRUE(Offer(eater, cake));
  EXPECT_FALSE(trophy->GetComponent<Attachment>()->CurrentAnchor()) << "before the first bite";
  Until(eater, "CharacterIdleState");
  GameRun::Frames(2);
  EXPECT_FALSE(topper);
  EXPECT_TRUE(trophy && guest);
  EXPECT_EQ(guest->LocalScale(), Vec3(1));
}

// With a straw, at a machine of two taps.
TEST_F(StageCharactersTest, SipsOnlyWhileItsMachinePours) {
  SceneObject& machine = PutObject("Machine", R"({ "components": { "Body": { "IsKinematic": true } }, "children": {
    "Left": { "components": { "LiquidMachineSequencer": {} } },
    "Right": { "components": { "LiquidMachineSequencer": {} } },
    "Seat": { "components": { "Anchor": { "Rigidbody": "/Body",
      "AttachingHandler": { "type": "AnchoringHandler" } } } } } })");
  const auto left = machine.Find("Left")->GetComponent<LiquidDispenserSequencer>(),
             right = machine.Find("Right")->GetComponent<LiquidDispenserSequencer>();
  Anchor& seat = *machine.Find("Seat")->GetComponent<Anchor>();
  CharacterHandler& doll = Put();
  doll.OwnObject().SetActive(true);
  const auto sips = [&] { return doll.Animators()->GetBool("DrinkFromMachine"); };

  left->OnSequenceStarted();
  seat.AddAttachment(*doll.GetComponent<Attachment>());
  left->OnSequenceStopped();  // began before it came
  EXPECT_FALSE(sips());
  left->OnSequenceStarted();
  right->OnSequenceStarted();
  left->OnSequenceStopped();
  EXPECT_TRUE(sips());
  doll.GetComponent<Attachment>()->Detach();  // in mid pour
  EXPECT_FALSE(sips());
  seat.AddAttachment(*doll.GetComponent<Attachment>());
  right->OnSequenceStopped();
  EXPECT_FALSE(sips());
}

TEST_F(StageCharactersTest, PlaysWithItsToyOnceItStandsAndAgainAtATap) {
  CharacterHandler& doll = Put(3, true);
  doll.OwnObject().SetActive(true);
  RecordingHands& hands = *doll.GetComponent<RecordingHands>();
  hands.HasToy = true;
  doll.OnDragStarted();
  Run(0.3f);
  hands.Calls.clear();
  doll.OnDropStarted(true);
  doll.OnDropEnded();
  Run(0.1f);
  EXPECT_EQ(doll.StateName(), "CharacterHoldingAnimationState");
  EXPECT_EQ(hands.Calls, "") << "it lands first";
  Run(1.5f);
  EXPECT_EQ(hands.Calls, "play stare ");
  Data.Rests->Invoke({.Animator = Built[0]->Body});  // the trophy is down again
  doll.OnClicked();
  EXPECT_EQ(hands.Calls, "play stare rest look play stare ");
  Data.Rests->Invoke({.Animator = Built[0]->Body});
  Run(20);
  EXPECT_TRUE(hands.Calls.ends_with("rest look ")) << "nobody sings all day";
  hands.HasToy = false;
  Run(0.1f);
  EXPECT_EQ(doll.StateName(), "CharacterIdleState");
}

TEST_F(StageCharactersTest, ShowsItselfOffAfterThePowderBrush) {
  const auto brush = Data.ReadFile<CharacterHoverReactionData>("dolls/Powdering.asset.json");
  CharacterHandler& doll = Put();
  doll.OwnObject().SetActive(true);
  Run(0.5f);
  const Animator& body = *doll.CharacterInstance()->GetAnimator();
  const auto played = [&] { return body.CurrentState(body.FindLayer("Meals")); };
  for (const float seconds : {0.0f, 0.05f, 1.0f}) {  // however short it was
    doll.OnHoverStart(brush);
    Run(seconds);
    EXPECT_EQ(doll.StateName(), "CharacterPropHoverState");
    doll.OnHoverEnd();
    Run(1.2f);
    EXPECT_TRUE(played().Is("ShowingOff")) << seconds;
    EXPECT_GT(Until(doll, "CharacterIdleState"), 1.5f);
    EXPECT_LT(Until(doll, "CharacterIdleState"), 1);
    Run(0.3f);
  }
  doll.OnHoverStart(brush);
  Run(0.5f);
  doll.OnDragStarted();
  doll.OnHoverEnd();
  Run(0.6f);
  EXPECT_TRUE(played().Is("Empty")) << "whoever is lifted is tickled no more";
}

TEST_F(StageCharactersTest, AWishForAStateThatDoesNotExistIsLogged) {
  CharacterHandler& doll = Put();
  doll.OwnObject().SetActive(true);
  GameRun::Frames(2);
  std::string warning;
  Log::Written.Add(&doll, [&](const LogLine& line) { warning = line.Text; });
  doll.OnDragStarted();
  doll.ChangeState("CharacterVanishedState");
  EXPECT_THAT(warning, testing::HasSubstr("CharacterVanishedState"));
  EXPECT_EQ(doll.StateName(), "CharacterIdleState");
}

TEST_F(StageCharactersTest, WhatHangsOnABoneTiltsWithItOrStaysUpright) {
  SceneObject& doll = PutObject("Doll", R"({ "components": { "CharacterHandler": {} }, "children": {
    "Head": {},
    "Bow": { "position": [0, 1, 0], "components": { "CharacterBoneSyncBehaviour": { "BoneName": "Head" } } },
    "Bell": { "position": [1, 1, 0], "components": {
      "CharacterBoneSyncBehaviour": { "BoneName": "Head", "ReparentUnderBone": true } } },
    "Crumbs": { "components": { "CharacterBoneSyncBehaviour": {
      "BoneName": "Head", "ReparentUnderBone": true, "KeepOriginalOrientation": true } } } } })");
  const Ref<SceneObject> head = doll.Find("Head"), bow = doll.Find("Bow"), bell = doll.Find("Bell"),
                         crumbs = doll.Find("Crumbs");
  BuiltDoll body;
  body.Bones.emplace("Head", head);
  doll.GetComponent<CharacterHandler>()->SetCharacterInstance(body);
  head->SetLocalPose({{0.5f, 0.3f, 0}, FromAngles({0, 0, 30})});
  GameRun::Frames(2);
  EXPECT_EQ(bow->LocalPosition(), Vec3(0, 0.3f, 0)) << "only as high";
  EXPECT_EQ(bell->Parent(), head);
  EXPECT_EQ(bell->Position(), head->Position());
  EXPECT_TRUE(Same(bell->Rotation(), Quat()));
  EXPECT_EQ(crumbs->Position(), head->Position());
  EXPECT_TRUE(Same(crumbs->Rotation(), head->Rotation()));
}

TEST_F(StageCharactersTest, WhoFollowsABoneThatADollLacksSaysSoOnce) {
  SceneObject& doll = PutObject("Doll", R"({ "components": { "CharacterHandler": {} }, "children": {
    "Bow": { "components": { "CharacterBoneSyncBehaviour": { "BoneName": "Tail" } } } } })");
  BuiltDoll body;
  doll.GetComponent<CharacterHandler>()->SetCharacterInstance(body);
  std::vector<std::string> lines;
  Log::Written.Add(&doll, [&](const LogLine& line) { lines.push_back(line.Text); });
  GameRun::Frames(3);
  EXPECT_THAT(lines, testing::ElementsAre("Bone named Tail not found on CharacterInstance Velvetine"));
}
