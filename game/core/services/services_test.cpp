/*
 * Exercises the service locator, singletons, observers and event assets in a running game, then
 * commands, the data bag, the semaphore, the error reporter and the text formatter. Many cases are
 * about lifetime: something ends while a call that involves it is still on the stack, and the test
 * checks who is told, who is skipped and what is left. Strings such as "02" record which handlers
 * ran, and in what order. Where freeing is delayed, game.Frames gives it the time to happen.
 */
#include <gmock/gmock.h>

#include "assets/asset_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/core/services/binary_semaphore.h"
#include "game/core/services/commands.h"
#include "game/core/services/core_services.h"
#include "game/core/services/event_asset.h"
#include "game/core/services/generic_data.h"
#include "game/core/services/singleton.h"
#include "game/core/services/zezozeda.h"
#include "scene/scenes.h"

using ::testing::ElementsAre;

namespace {
struct ILamp {
  virtual ~ILamp() = default;
};
struct IDoor {
  virtual ~IDoor() = default;
};
struct LampService : Object, ILamp, IDisposable {
  ~LampService() override { ++s_gone; }
  void Dispose() override { ++s_disposed; }
  static inline int s_gone = 0, s_disposed = 0;
};

class Keeper : public SingletonComponent<Keeper> {};
class Clerk : public Singleton<Clerk> {
 public:
  // Calls Instance() from within its own creation: this holds only if s_instance is set before
  // Initialize runs.
  void Initialize() override { SawItself = &Instance() == this; }
  bool SawItself = false;
};

struct Rules : ScriptableSingleton<Rules> {
  // The leading "/" is dropped by ResourcePathAttribute, so this finds the asset added as
  // "Test/Rules".
  static ResourcePathAttribute ResourcePath() { return {"/Test/Rules"}; }
};
struct LostRules : ScriptableSingleton<LostRules> {
  static ResourcePathAttribute ResourcePath() { return {"Test/Lost"}; }
};

class Listener : public Observer {
 public:
  void OnNotify(ISubject&, const std::any& args) override {
    Heard += std::any_cast<std::string>(args);
    if (Then) Then();
  }
  std::string Heard;
  std::function<void()> Then;
};
}  // namespace

TYPE(Rules, "Test.Services.Rules") { type.Base<Asset>(); }
TYPE(Keeper, "Test.Keeper") { type.Base<SubjectObserver>(); }

TEST(CoreServices, KeepOneServicePerTypeAndForgetTheDead) {
  GameRun game;
  // These counters are static and would carry over if the test ran twice in one process.
  LampService::s_gone = LampService::s_disposed = 0;
  EXPECT_FALSE(CoreServices::Get<ILamp>());
  LampService& lamp = CoreServices::Own<ILamp>(std::make_unique<LampService>());
  CoreServices::Set<LampService>(lamp);
  // The locator is handed a lamp for a door's place; as LampService does not derive from IDoor,
  // the place stays empty.
  CoreServices::Locator().Set(ServiceType::Of<IDoor>(), lamp);  // is none
  EXPECT_FALSE(CoreServices::Get<IDoor>());
  EXPECT_EQ(dynamic_cast<LampService*>(CoreServices::Get<ILamp>().Get()), &lamp);

  // Replaces the first lamp under ILamp, but not under LampService, where it was also set; that
  // second place keeps it from being freed.
  CoreServices::Own<ILamp>(std::make_unique<LampService>());
  game.Frames(1);
  EXPECT_EQ(LampService::s_gone, 0) << "the first still stands under its own type";
  LampService other;
  CoreServices::Remove<LampService>(other, true);  // never stood there
  EXPECT_TRUE(CoreServices::Get<LampService>());
  // This was the first lamp's last place. It is disposed at once but deleted only by the next
  // frame, so a service can remove itself from inside its own method.
  CoreServices::Remove<LampService>(lamp, true);
  EXPECT_EQ(LampService::s_disposed, 1);
  EXPECT_EQ(LampService::s_gone, 0) << "it may be the one that asked";
  game.Frames(1);
  EXPECT_EQ(LampService::s_gone, 1);

  auto own = std::make_unique<LampService>();
  // Set takes a reference without ownership: once own is reset, the lookup finds nothing.
  CoreServices::Set<LampService>(Ref<LampService>(own));
  own.reset();
  EXPECT_FALSE(CoreServices::Get<LampService>());
}

TEST(Singletons, AreFoundByNameTakenOverAndMadeAgain) {
  GameRun game;
  SceneObject& named = SceneObject::Create("Keeper");
  EXPECT_TRUE(Keeper::IsInstanceNull());
  // No Keeper exists yet, so Instance() looks for an object named "Keeper", finds this one and
  // adds the component to it.
  EXPECT_EQ(&Keeper::Instance().OwnObject(), &named);
  // Waking makes a component the instance, so the newer one takes over from the first.
  Keeper& second = SceneObject::Create("Other").AddComponent<Keeper>();
  EXPECT_EQ(&Keeper::Instance(), &second);
  // Clear lets go of the instance only if it is the one being destroyed; the end of the older
  // Keeper leaves second in place.
  DestroyNow(Ref<Object>(named));
  EXPECT_EQ(&Keeper::Instance(), &second);
  DestroyNow(Ref<Object>(second));
  EXPECT_TRUE(Keeper::IsInstanceNull());
  EXPECT_EQ(Keeper::Instance().OwnObject().Name(), "Keeper");

  EXPECT_TRUE(Clerk::Instance().SawItself);
  const Ref<Clerk> first = Clerk::Instance();
  // Clear moves the instance out for a later free, so the singleton is null at once and the next
  // Instance() makes another object with another id.
  first->Clear();
  EXPECT_TRUE(Clerk::IsInstanceNull());
  EXPECT_NE(Clerk::Instance().InstanceId(), first.InstanceId());
}

TEST(Observers, JoinDuringAPassAndLeaveWhenDestroyed) {
  GameRun game;
  Subject& bell = SceneObject::Create("Bell").AddComponent<Subject>();
  Listener& first = SceneObject::Create("First").AddComponent<Listener>();
  Listener& second = SceneObject::Create("Second").AddComponent<Listener>();
  // The null is skipped and the repeated bell registers the observer once, so "a" is heard once.
  first.SubjectsList = {nullptr, bell, bell};
  // Second joins at the end of the list while the pass is at index 0; the size is read anew at
  // each step, so it hears "a" too.
  first.Then = [&] { bell.RegisterObserver(Ref<IObserver>(&second)); };
  game.Frames(1);
  bell.NotifyObservers(std::string("a"));
  EXPECT_EQ(first.Heard + "|" + second.Heard, "a|a");
  DestroyNow(Ref<Object>(first));
  // Destroys the subject from inside its own notification; the pass must end without using it
  // again.
  second.Then = [&] { DestroyNow(Ref<Object>(bell)); };
  bell.NotifyObservers(std::string("b"));
  EXPECT_EQ(second.Heard, "ab");
}

TEST(Observers, ThatLeaveDuringAPassMakeTheNextMissItAndTheSubjectsEndEndsIt) {
  GameRun game;
  auto bell = std::make_unique<BaseSubject>();
  std::array<Ref<Listener>, 3> all;
  for (Ref<Listener>& one : all) {
    one = SceneObject::Create("Listener").AddComponent<Listener>();
    bell->RegisterObserver(one);
  }
  const auto heard = [&] { return all[1]->Heard + "|" + all[2]->Heard; };
  // Leaving from index 0 moves all[1] to 0 and all[2] to 1. The pass goes on at 1, so all[1]
  // misses "a" and all[2] hears it.
  all[0]->Then = [&] { bell->UnregisterObserver(all[0]); };
  bell->NotifyObservers(std::string("a"));
  EXPECT_EQ(heard(), "|a");

  // The list is now all[1], all[2]. The first hears "b" and ends the subject, which empties the
  // list before all[2] has its turn.
  all[1]->Then = [&] { bell.reset(); };
  bell->NotifyObservers(std::string("b"));
  EXPECT_EQ(heard(), "b|a");
}

TEST(Observers, AndEventHandlersMayEndInsideTheirOwnCall) {
  GameRun game;
  const auto event = MakeAsset<ScriptableEvent<int>>("Rung");
  Subject& bell = SceneObject::Create("Bell").AddComponent<Subject>();
  std::array<Ref<SceneObject>, 3> doors;
  std::string heard;
  const auto build = [&] {
    for (size_t i = 0; i < doors.size(); ++i) {
      doors[i] = SceneObject::Create("Door");
      // Door 0 hears first, destroys door 1 and then itself; door 2 still hears, which gives "02".
      // Door 0 goes last because its end may take the running closure with it, and nothing
      // captured is read after that.
      const auto hear = [&, i] {
        heard += std::to_string(i);
        DestroyNow(doors[1]);
        DestroyNow(doors[0]);
      };
      Listener& listener = doors[i]->AddComponent<Listener>();
      listener.Then = hear;
      bell.RegisterObserver(Ref<IObserver>(&listener));
      auto& handler = doors[i]->AddComponent<ScriptableEventHandler<int>>();
      handler.SetEvent(event);
      handler.Response.Add(&handler, hear);
    }
  };
  build();
  bell.NotifyObservers(std::string());
  EXPECT_EQ(heard, "02");
  // Door 2 survived the first round and would be heard again beside the new doors.
  DestroyNow(doors[2]);
  build();
  event->Invoke();
  EXPECT_EQ(heard, "0202");

  // Unloads the event in the middle of its own Invoke. Door 2, the one door left, adds a last "2",
  // and its handler must then cope with an event that is gone.
  event->Invoked.Add(&bell, [&] { AssetLife::Unload(*event); });
  event->Invoke();
  DestroyNow(doors[2]);  // its handler outlives the asset
  game.Frames(1);
  EXPECT_EQ(heard, "02022");
}

TEST(Singletons, OfAssetsOutlastACleanUp) {
  AssetFixture assets;
  GameRun game;
  assets.Add<Rules>("Test/Rules", "{}");
  assets.Use();
  EXPECT_TRUE(Rules::IsInstanceNull());
  const Ref<Rules> rules = Rules::Instance();
  ASSERT_TRUE(rules);
  // The static Handle in the singleton holds the asset through the clean-up; the local Ref would
  // not.
  Assets::ReleaseUnused();
  game.Frames(3);
  EXPECT_TRUE(rules);
  EXPECT_FALSE(LostRules::Instance());
}

TEST(EventAssets, ReachHandlersThatAreSwitchedOn) {
  GameRun game;
  const auto event = MakeAsset<ScriptableEvent<int>>("Rung");
  auto& handler = SceneObject::Create("Door").AddComponent<ScriptableEventHandler<int>>();
  int sum = 0;
  handler.Response.Add(&handler, [&](int number) { sum += number; });
  handler.SetEvent(event);
  event->Invoke(5);
  handler.SetEnabled(false);
  event->Invoke(7);
  handler.SetEnabled(true);
  // Invoke without a number adds nothing to the sum, and the 7 came while the handler was off, so
  // 5 remains.
  event->Invoke();
  EXPECT_EQ(sum, 5);
}

TEST(Commands, AreUndoneAndDoneAgainAndDisposedFromTheTop) {
  int value = 1;
  std::string log;
  const auto set = [&](int next) {
    return std::make_shared<SetPrivateValueCommand<int, int>>(
        value, next, [&] { return value; },
        [&](int now) {
          value = now;
          log += std::to_string(now);
        });
  };
  CommandInvoker invoker;
  EXPECT_FALSE(invoker.RevertPrevious());
  invoker.Execute(set(2));
  invoker.Execute(set(3));
  invoker.RevertPrevious();
  // Redoing sets 3 and must remember the 7 it finds, not the 2 from the first run; the next revert
  // therefore gives 7.
  value = 7;  // what redoing will find
  invoker.ExecuteNext();
  invoker.RevertPrevious();
  EXPECT_EQ(value, 7);
  const auto last = set(4);
  // A new command drops those that could be redone, here the reverted 3.
  invoker.Execute(last);
  EXPECT_FALSE(invoker.HasNext());
  invoker.Clear();
  EXPECT_FALSE(invoker.HasPrevious());
  // Clear has disposed the command, which the test still holds; running it again throws.
  EXPECT_THROW(last->Execute(), NullArgumentError);
}

// They would read as the default after a restart.
static_assert(!BagValue<size_t> && !BagValue<double> && !BagValue<const char*>);

TEST(GenericData, ReadsOnlyWhatWasWrittenWithTheSameType) {
  Object thing;
  GenericData data;
  data.Set("Level", 3);
  data.Set("Names", std::vector<std::string>{"a", "b"});
  data.Set("Thing", Ref<Object>(thing));
  EXPECT_EQ(data.Get<int32_t>("Level"), 3);
  // Nothing is converted: the 3 is held as int32_t, so reading it as float gives the default.
  EXPECT_EQ(data.Get<float>("Level"), 0);
  EXPECT_THAT(data.Get<std::vector<std::string>>("Names"), ElementsAre("a", "b"));
  // A list with elements of another type throws, while a value that is no list, as "Level" below,
  // gives none.
  EXPECT_THROW(data.GetEnumerableOfType<int32_t>("Names"), InvalidCastError);
  EXPECT_FALSE(data.GetEnumerableOfType<std::string>("Level"));
  EXPECT_EQ(data.Get<Ref<Object>>("Thing").Get(), &thing);
  EXPECT_EQ(data.Data().size(), 2u) << "references are not saved";
  data.Remove("Level");
  EXPECT_FALSE(data.HasKey("Level"));
  data.Dispose();
  EXPECT_FALSE(data.HasKey("Names") || data.HasKey("Thing"));
}

TEST(BinarySemaphore, CountsHoldersOnce) {
  BinarySemaphore locks;
  locks.Acquire("Dialog");
  locks.Acquire("Dialog");
  locks.Acquire("Map");
  EXPECT_EQ(locks.ToString(), "Dialog, Map");
  // Two acquires by "Dialog" count as one, so a single release frees it; the unknown name is
  // ignored and "Map" remains.
  locks.Release("Dialog");
  locks.Release("Nobody");
  EXPECT_EQ(locks.LockCount(), 1);
}

TEST(Zezozeda, TellsListenersTagsMessageAndStack) {
  GameRun game;
  Object listener;
  std::vector<std::string> tags;
  std::string text, stack;
  Zezozeda::ZezozedaLogger.Add(&listener, [&](auto& heardTags, auto& message, auto& heardStack) {
    tags = heardTags;
    text = message;
    stack = heardStack;
  });
  // A run of separators splits once, so ";;" yields no empty tag, and the doubled braces come out
  // as "{}".
  Zezozeda::LogErrorFormat("Flow, Touch;;View", "{0} of {1} {{}}", 2, "ten");
  EXPECT_THAT(tags, ElementsAre("Flow", "Touch", "View"));
  EXPECT_EQ(text, "2 of ten {}");
  EXPECT_FALSE(stack.empty());
  // Tags made of separators alone give an empty list; DEFAULT stands in only where no tags are
  // passed.
  Zezozeda::LogException(";;", "lost");
  EXPECT_TRUE(tags.empty());
  Zezozeda::LogError("plain");
  EXPECT_THAT(tags, ElementsAre("DEFAULT"));
  Zezozeda::LogExceptionFormat("Flow", &listener, "{0} lost", 2);
  // Warnings have empty bodies, so text keeps the message of the exception before.
  Zezozeda::LogWarningFormat("Touch", &listener, "{0} unheard", 3);
  Zezozeda::LogWarning("unheard");
  EXPECT_EQ(text, "2 lost");
}

TEST(FormatText, RefusesWrongPlaces) {
  const std::string values[] = {"x"};
  // With one value only place 0 exists; the others are unpaired braces or places that are no valid
  // number.
  for (const char* wrong : {"{1}", "{", "}", "{a}", "{0", "{-1}"}) EXPECT_THROW(FormatText(wrong, values), FormatError);
  // Read from the left: "{{" gives "{", "{0}" gives "x" and "}}" gives "}".
  EXPECT_EQ(FormatText("{{{0}}}", values), "{x}");
}
