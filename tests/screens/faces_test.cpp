// Six dolls play in each room, and a child lets them go one after the other, anywhere in the picture: every face is
// seen, and whoever was let go is near the finger. A few places for each; with EVERYTHING=1 twenty, for some minutes a
// room. SIZE=1024x768 plays on another screen; on upright ones there are two dolls. SEED=2 draws other places. With
// PICTURES=folder there is a picture of each face that is not seen, and a list of all drops: who, where, how far from
// the hand she came down, and how much is seen of which face.
#include <gmock/gmock.h>

#include <fstream>
#include <map>
#include <random>

#include "data/files.h"
#include "game/interaction/placing/faces.h"
#include "tests/screens/dolls_in_room.h"
#include "tests/screens/witness.h"

using ::testing::IsEmpty;

namespace {
Int2 SizeOfScreen() {
  Int2 size(1280, 720);
  if (const char* wanted = std::getenv("SIZE")) std::sscanf(wanted, "%dx%d", &size.x, &size.y);
  return size;
}

bool IsUpright() { return Screen::Size().x < Screen::Size().y; }

// Eyes and mouth: that is what a child looks for.
Bounds FaceOf(const Thing& doll) {
  constexpr float Cheek = 0.06f;
  Bounds face;
  for (const char* bone : {"Eye_L_skn", "Eye_R_skn", "Jaw_skn"}) {
    const Vec3 place = FindChildrenByName(doll.OwnObject(), bone).at(0)->Position();
    if (face.Extents == Vec3()) face = {place, Vec3(Cheek)};
    face.Include(Bounds{place, Vec3(Cheek)});
  }
  return face;
}

struct FacesInRoom : testing::TestWithParam<Room> {
  std::optional<DollsInRoom> Room;
  std::optional<Witness> Eye;
  std::map<const Thing*, float> Seen;
  std::string Faults;
  int Drops = 0, Hidden = 0, Far = 0;
  std::ofstream List;

  void SetUp() override {
    Room.emplace(GetParam(), SizeOfScreen());
    Eye.emplace();
    if (const char* folder = std::getenv("PICTURES")) List.open(std::string(folder) + '/' + GetParam().Name + ".tsv");
  }
  void TearDown() override {
    Eye.reset();
    Room.reset();
  }

  void LetGo(const Thing& doll, Vec2 finger) {
    constexpr int SitsDown = 20;  // frames
    const std::optional<Vec3> hand = Room->LetGo(doll, finger);
    if (!hand) return;
    PackedGame::Frames(SitsDown, DollsInRoom::Frame);
    ++Drops;
    Judge(doll, finger, *hand);
  }

  // Whom that drop has hidden: who was hidden before stays so until somebody is moved.
  void Judge(const Thing& moved, Vec2 finger, Vec3 hand) {
    constexpr float Least = 0.5f, FarAway = 1.5f;
    const Vec3 way = moved.OwnObject().Position() - hand;
    const float distance = std::hypot(way.x, way.z);
    Far += distance > FarAway;
    std::ostringstream drop;
    drop << std::fixed << std::setprecision(2) << GetParam().Name << '\t' << Drops << '\t' << NameOf(moved) << '\t'
         << finger.x << ' ' << finger.y << '\t' << distance;
    bool isHidden = false;
    for (const Ref<Thing>& doll : Room->Dolls) {
      const float share = Eye->ShareSeen(doll->OwnObject(), FaceOf(*doll));
      const Vec3 place = doll->OwnObject().Position();
      const Ref<SceneObject> support = SupportOf(doll->OwnObject());
      drop << '\t' << NameOf(*doll) << ' ' << int(share * 100) << ' ' << place.x << ' ' << place.y << ' ' << place.z
           << ' ' << (support ? support->Name() : "-");
      const float before = std::exchange(Seen.try_emplace(doll.Get(), 1.0f).first->second, share);
      isHidden |= share < Least && (before >= Least || doll.Get() == &moved);
    }
    List << drop.str() << std::endl;
    if (isHidden) Faults += drop.str() + '\n';
    Hidden += isHidden;
    if (!std::getenv("PICTURES") || (!isHidden && distance < FarAway)) return;
    Files::Write(PathOf(std::to_string(Drops) + (isHidden ? "_hidden.png" : "_far.png")),
                 EncodePicture(TakePictureOfRoom(), PictureFormat::Png));
  }
  static std::string NameOf(const Thing& doll) { return doll.OwnObject().Parent()->Name(); }
  static std::string PathOf(const std::string& ending) {
    return std::string(std::getenv("PICTURES")) + '/' + GetParam().Name + ending;
  }
};
}  // namespace

TEST_P(FacesInRoom, AreSeenWhereverSixDollsAreLetGo) {
  constexpr float Side = 0.2f;  // of the picture: there the view would follow the finger
  constexpr Int2 Grid(5, 4);
  const size_t rounds = std::getenv("EVERYTHING") ? Grid.x * Grid.y : 2;
  std::vector<Vec2> places;
  for (int x = 0; x < Grid.x; ++x)
    for (int y = 0; y < Grid.y; ++y)
      places.push_back(Vec2(Screen::Size()) *
                       glm::mix(Vec2(Side, 0.05f), Vec2(1 - Side, 0.95f), (Vec2(x, y) + 0.5f) / Vec2(Grid)));
  const char* seed = std::getenv("SEED");
  std::mt19937 chance(seed ? uint32_t(std::atoi(seed)) : 1);
  std::vector<std::string> names = {"velvetine", "osiria", "fangor", "howlina", "stonar", "tidelle"};
  if (IsUpright()) names.resize(2);  // an upright picture has no room for more faces
  for (const std::string& name : names) {
    Room->Bring(name);
    LetGo(*Room->Dolls.back(), places[chance() % places.size()]);
  }
  std::vector<std::vector<Vec2>> ways(Room->Dolls.size(), places);
  for (std::vector<Vec2>& way : ways) std::shuffle(way.begin(), way.end(), chance);
  for (size_t round = 0; round < rounds; ++round)
    for (size_t doll = 0; doll < Room->Dolls.size(); ++doll)
      if (!IsUnderButton(ways[doll][round])) LetGo(*Room->Dolls[doll], ways[doll][round]);
  const bool hasFixedPlaces =
      GetParam().Name == std::string_view("Hangout");  // of dancers, and of who sits behind them
  EXPECT_LE(Hidden, Drops / (hasFixedPlaces ? 3 : 6)) << Faults;
  if (std::getenv("EVERYTHING"))
    std::cout << Drops << " drops, a face hidden by " << Hidden << ", far from the hand " << Far << '\n';
  EXPECT_THAT(Room->Game.Errors, IsEmpty());
}

// Each doll stands before another one, here and there, and what the game knows of her head is held against the picture.
TEST(Faces, AreHiddenByHeadsAsThePictureShowsThem) {
  constexpr float MostWrong = 0.15f;  // of a face, in the middle; one that is drawn anew may want another HeadShape
  PackedGame game({.StartScene = "MainFloor"});
  LookInto(Rooms[1]);
  DollsInRoom::SendAway();
  Witness eye;
  std::vector<Ref<Thing>> dolls;
  for (const std::string name :
       {"velvetine", "osiria", "fangor", "howlina", "stonar", "tidelle", "glacia", "boltessa"}) {
    SceneObject& doll = PackedGame::Put("dolls/" + name + '/' + name, {30, 0, 1});
    doll.Parent()->SetRotation(FromAngles({0, 180, 0}));
    dolls.push_back(doll.GetComponent<Thing>());
  }
  PackedGame::Frames(5);
  for (size_t i = 0; i < dolls.size(); ++i) {
    const Thing& hidden = *dolls[(i + 3) % dolls.size()];
    SceneObject &before = dolls[i]->OwnObject(), &behind = hidden.OwnObject();
    float wrong = 0;
    int places = 0;
    before.SetPosition({0, 0, 0.2f});
    for (const float depth : {0.4f, 0.9f})
      for (float aside = -0.6f; aside < 0.65f; aside += 0.2f, ++places) {
        behind.SetPosition({aside, 0, 0.2f + depth});
        PackedGame::Frames(1, DollsInRoom::Frame);
        const float share = std::sqrt(Faces(behind).LossAmongFriends(hidden.Shape()->WorldBounds()));
        wrong += std::abs(share - (1 - eye.ShareSeen(behind, FaceOf(hidden))));
      }
    EXPECT_LT(wrong / float(places), MostWrong) << before.Parent()->Name();
    for (SceneObject* doll : {&before, &behind}) doll->SetPosition({30, 0, 1});
  }
  EXPECT_THAT(game.Errors, IsEmpty());
}

INSTANTIATE_TEST_SUITE_P(Rooms, FacesInRoom, testing::ValuesIn(Rooms),
                         [](const auto& room) { return room.param.Name; });
