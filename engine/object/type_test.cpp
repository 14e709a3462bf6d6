#include "object/type.h"

#include <gtest/gtest.h>

#include "object/field_copy.h"
#include "object/field_path.h"
#include "object/field_value.h"

namespace {

struct ISing {
  virtual ~ISing() = default;
  virtual std::string Sing() const = 0;
};

enum class Mood { Calm, Happy = 5, Wild };
enum class Sides { None = 0, Left = 1, Right = 2 };

struct Weight {
  float Amount = 1;
  Ref<class Toy> On;
  Event<int> Changed;
};

struct Song {  // not an Object
  virtual ~Song() = default;
  int Loaded = 0, Stored = 0;
  std::string Text = "la";
  void OnLoaded() { ++Loaded; }
  void OnStore() { ++Stored; }
};
struct LoudSong : Song {
  Ref<Toy> Singer;
};

class Toy : public Object {
  DESCRIBED;

 public:
  Event<Ref<Toy>> Touched;
  Event<int, std::string> Named;
  int Count = 3;
  std::vector<std::string> Heard;

  void Touch(Ref<Object> by) { Heard.push_back("touched by " + std::to_string(by.InstanceId() != 0)); }
  void SetCount(int count) { Count = count; }
  void Grow() { ++Count; }
  void SetMood(Mood mood) { _mood = mood; }
  void Follow(Ref<Toy> other) { Friend = other; }
  Ref<Toy> Friend;
  Mood GetMood() const { return _mood; }

 protected:
  Mood _mood = Mood::Calm;
};

class Doll final : public ISing, public Toy {
  DESCRIBED;

 public:
  std::vector<Weight> Weights;
  std::unique_ptr<Song> Tune;
  std::map<std::string, Vec3> Places;
  std::vector<std::pair<Mood, int>> Scores;
  std::optional<Color> Tint;
  float Levels[2] = {1, 2};
  bool IsAwake = false;
  Sides Hands = Sides::None;
  int NotDescribed = 7;
  std::string Sing() const override { return Tune ? Tune->Text : "..."; }

  int GetHeight() const { return _height; }
  void SetHeight(int height) { _height = std::min(height, 100); }

 private:
  Doll() = default;  // the description makes it all the same
  int _height = 10;
};

}  // namespace

TYPE(Mood, "Test.Mood") {
  type.Member("Calm", Mood::Calm);
  type.Member("Happy", Mood::Happy);
  type.Member("Wild", Mood::Wild);
}
TYPE(Sides, "Test.Sides") {
  type.Flags();
  type.Member("Left", Sides::Left);
  type.Member("Right", Sides::Right);
}
TYPE(Weight, "Test.Weight") {
  type.Field("Amount", &Weight::Amount);
  type.Field("On", &Weight::On);
  type.Event("Changed", &Weight::Changed);
}
TYPE(Song, "Test.Song") {
  type.Field("Text", &Song::Text);
  type.AfterLoad(&Song::OnLoaded);
  type.BeforeStore(&Song::OnStore);
}
TYPE(LoudSong, "Test.LoudSong") {
  type.Base<Song>();
  type.Field("Singer", &LoudSong::Singer);
}
TYPE(Toy, "Test.Toys.Toy") {
  type.Order(4);
  type.Event("Touched", &Toy::Touched);
  type.Event("Named", &Toy::Named);
  type.Field("Count", &Toy::Count);
  type.Field("Friend", &Toy::Friend);
  type.Field("Mood", &Toy::_mood);
  type.Method("Touch", &Toy::Touch);
  type.Method("SetCount", &Toy::SetCount);
  type.Method("Grow", &Toy::Grow);
  type.Method("SetMood", &Toy::SetMood);
  type.Method("Follow", &Toy::Follow);
}
TYPE(Doll, "Test.Toys.Doll") {
  type.Base<Toy>();
  type.Module("Test.Dolls", "1.2");
  type.Field("Weights", &Doll::Weights);
  type.Field("Tune", &Doll::Tune);
  type.Field("Places", &Doll::Places);
  type.Field("Scores", &Doll::Scores);
  type.Field("Tint", &Doll::Tint);
  type.Field("Levels", &Doll::Levels);
  type.Field("IsAwake", &Doll::IsAwake);
  type.Field("Hands", &Doll::Hands);
  type.Field("Height", &Doll::GetHeight, &Doll::SetHeight);
}

TEST(Types, AllHaveSoundDescriptions) { EXPECT_EQ(Types::Faults(), std::vector<std::string>()); }

TEST(Types, AreFoundByNameAndByWhatTheyImplement) {
  const TypeInfo* doll = Types::Find("Doll");
  ASSERT_TRUE(doll);
  EXPECT_EQ(doll, Types::Find("Test.Toys.Doll"));
  EXPECT_EQ(doll->Module(), "Test.Dolls");
  EXPECT_EQ(Types::Find("Toy")->Module(), "Test.Toys");
  EXPECT_EQ(doll->Order(), 4);
  EXPECT_EQ(Types::All<ISing>(), std::vector{doll});
  EXPECT_EQ(Types::All<Toy>(), (std::vector{doll, Types::Find("Toy")}));
  EXPECT_EQ(doll->Make<ISing>()->Sing(), "...");
  EXPECT_THROW(Types::Find("Toy")->Make<ISing>(), InvalidCastError);
  EXPECT_EQ(Types::NameOf(Mood::Happy), "Happy");
  EXPECT_EQ(Types::Named<Mood>("Wild"), Mood::Wild);
  EXPECT_EQ(Types::Named<Mood>("wild"), std::nullopt);
}

TEST(Fields, CopyTakesWhatIsDescribedAndPointsIntoTheCopy) {
  const TypeInfo& type = Types::Of<Doll>();
  auto makeDoll = [&] { return std::unique_ptr<Doll>(static_cast<Doll*>(type.Make<Toy>().release())); };
  auto doll = makeDoll(), twin = makeDoll();
  Toy friendInside, friendsTwin, outside;
  doll->Friend = friendInside;
  doll->Weights.resize(2);
  doll->Weights[0].On = outside;
  doll->Weights[1] = {0.5f, doll.get()};
  auto loud = std::make_unique<LoudSong>();
  loud->Text = "LA";
  loud->Singer = friendInside;
  doll->Tune = std::move(loud);
  doll->Places["shelf"] = {1, 2, 3};
  doll->Scores = {{Mood::Wild, 2}, {Mood::Calm, 1}};
  doll->Tint = Color{1, 0, 0, 1};
  doll->Levels[1] = 9;
  doll->SetHeight(50);
  doll->NotDescribed = 8;
  doll->SetMood(Mood::Happy);
  doll->Touched.Add(&outside, &Toy::Grow);
  twin->Weights.resize(5);

  FieldCopy copy;
  copy.Pair(*doll, *twin);
  copy.Pair(friendInside, friendsTwin);
  copy.Fields(*doll, *twin);
  EXPECT_EQ(twin->Tune->Loaded, 0);
  copy.Finish();

  EXPECT_EQ(twin->Friend, Ref<Toy>(friendsTwin));
  ASSERT_EQ(twin->Weights.size(), 2u);
  EXPECT_EQ(twin->Weights[0].On, Ref<Toy>(outside));
  EXPECT_EQ(twin->Weights[1].On, Ref<Toy>(twin.get()));
  EXPECT_EQ(twin->Weights[1].Amount, 0.5f);
  EXPECT_EQ(twin->Sing(), "LA");
  EXPECT_EQ(dynamic_cast<LoudSong&>(*twin->Tune).Singer, Ref<Toy>(friendsTwin));
  EXPECT_EQ(doll->Tune->Stored, 1);
  EXPECT_EQ(twin->Tune->Loaded, 1);
  EXPECT_EQ(twin->Places, doll->Places);
  EXPECT_EQ(twin->Scores, doll->Scores);
  EXPECT_EQ(twin->Tint, doll->Tint);
  EXPECT_EQ(twin->Levels[1], 9);
  EXPECT_EQ(twin->GetHeight(), 50);
  EXPECT_EQ(twin->GetMood(), Mood::Happy);
  EXPECT_EQ(twin->NotDescribed, 7);
  twin->Touched(twin.get());
  EXPECT_EQ(outside.Count, 3);
}

TEST(Fields, WiredCallsPassWhatTheMethodTakes) {
  Toy toy, other, otherTwin, twin;
  const TypeInfo& type = Types::Of(toy);
  const auto wire = [&](const char* event, const char* method, std::shared_ptr<void> constant = nullptr) {
    const FieldInfo* field = type.FindField(event);
    field->Edit(&toy, [&](void* value) {
      field->Kind->As<EventKind>()->Wire(value, {other, type.FindMethod(method), constant});
    });
  };
  wire("Touched", "Grow");   // drops the argument
  wire("Touched", "Touch");  // a Ref<Toy> as a Ref<Object>
  wire("Touched", "SetMood", std::make_shared<Mood>(Mood::Wild));
  wire("Touched", "Follow", std::make_shared<Ref<Toy>>(toy));
  toy.Touched(toy);
  EXPECT_EQ(other.Count, 4);
  EXPECT_EQ(other.Heard, std::vector<std::string>{"touched by 1"});
  EXPECT_EQ(other.GetMood(), Mood::Wild);
  EXPECT_EQ(other.Friend, Ref<Toy>(toy));

  const auto& arguments = type.FindField("Named")->Kind->As<EventKind>()->Arguments();
  EXPECT_FALSE(type.FindMethod("SetCount")->Takes(arguments));
  EXPECT_TRUE(type.FindMethod("SetCount")
                  ->Takes(Types::Find("Weight")->FindField("Changed")->Kind->As<EventKind>()->Arguments()));

  FieldCopy copy;
  copy.Pair(toy, twin);
  copy.Pair(other, otherTwin);
  copy.Fields(toy, twin);
  copy.Fields(other, otherTwin);
  twin.Touched(twin);
  EXPECT_EQ(other.Heard.size(), 1u);
  EXPECT_EQ(otherTwin.Heard.size(), 1u);
  EXPECT_EQ(otherTwin.Friend, Ref<Toy>(twin));
}

TEST(Fields, AreWrittenByPath) {
  auto toy = Types::Of<Doll>().Make<Toy>();
  Doll& doll = static_cast<Doll&>(*toy);
  void* whole = dynamic_cast<void*>(toy.get());
  doll.Weights.resize(2);
  doll.Tint = Color{};
  const auto write = [&](const char* path, std::vector<float> numbers) {
    const auto found = FieldPath::Find(Types::Of(doll), path);
    return found && found->Count() == numbers.size() && found->Write(whole, numbers);
  };
  EXPECT_TRUE(write("Weights[1].Amount", {0.25f}));
  EXPECT_EQ(doll.Weights[1].Amount, 0.25f);
  EXPECT_TRUE(write("Levels[0]", {7}));
  EXPECT_EQ(doll.Levels[0], 7);
  EXPECT_TRUE(write("Height", {250}));
  EXPECT_EQ(doll.GetHeight(), 100);
  EXPECT_TRUE(write("IsAwake", {1}));
  EXPECT_TRUE(doll.IsAwake);
  EXPECT_TRUE(write("Tint", {0, 1, 0, 1}));
  EXPECT_TRUE(write("Tint.b", {0.5f}));
  EXPECT_EQ(doll.Tint, (Color{0, 1, 0.5f, 1}));
  EXPECT_FALSE(write("Weights[2].Amount", {1}));
  for (const char* path : {"", ".", "Weights", "Weights[", "Weights[1", "Weights[1].", "Weights[-1].Amount",
                           "Tune.Text", "Tint.x", "Tint.b.b", "Nothing", "Height.x", "[0]"})
    EXPECT_FALSE(FieldPath::Find(Types::Of(doll), path)) << path;
}

TEST(Fields, ArePrintedAndMethodsCalledByName) {
  Doll& doll = static_cast<Doll&>(*Types::Of<Doll>().Make<Toy>().release());
  std::unique_ptr<Toy> owner(&doll);
  Toy other;
  doll.Friend = other;
  doll.Hands = Sides(3);
  doll.Tune = std::make_unique<LoudSong>();
  const Value value =
      ToValue(*Types::Of(doll).Kind(), &doll, [&](const Object& object) { return &object == &other ? "other" : "?"; });
  const ValueMap& fields = *value.Get<ValueMap>();
  EXPECT_EQ(*fields.Find("Friend"), Value("other"));
  EXPECT_EQ(*fields.Find("Mood"), Value("Calm"));
  EXPECT_EQ(*fields.Find("Hands"), Value(ValueList{"Left", "Right"}));
  EXPECT_EQ(*fields.Find("Levels"), Value(ValueList{1.0, 2.0}));
  EXPECT_EQ(*fields.Find("Tune"), Value(ValueMap{{"type", "LoudSong"}, {"Text", "la"}, {"Singer", Value()}}));

  EXPECT_TRUE(CallMethod(doll, "SetCount", 12));
  EXPECT_EQ(doll.Count, 12);
  EXPECT_TRUE(CallMethod(doll, "SetMood", "Happy"));
  EXPECT_EQ(doll.GetMood(), Mood::Happy);
  EXPECT_TRUE(CallMethod(doll, "Grow", "what for"));
  EXPECT_EQ(doll.Count, 13);
  EXPECT_FALSE(CallMethod(doll, "Fly", {}));
  EXPECT_THROW(CallMethod(doll, "SetCount", "many"), ArgumentError);
}
