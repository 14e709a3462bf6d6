#include "game/grownups/gate/picture_challenges.h"

#include <algorithm>
#include <cmath>

#include "data/text.h"
#include "game/grownups/gate/age_gate_configuration.h"
#include "game/grownups/gate/age_gate_telemetry.h"
#include "game/persistence/saves/save_manager.h"
#include "loop/session.h"
#include "loop/time.h"
#include "object/log.h"
#include "object/random.h"

using AgeGateUtilities::GetLocalizedText;

namespace {
constexpr const char* s_shapes[] = {"Triangle", "Square", "Circle", "Heart"};
constexpr struct {
  const char* Name;
  float Grey;
} s_colours[] = {{"White", 1}, {"Grey", 0.6f}, {"Black", 0}};
constexpr const char* s_graphics[] = {"Apple", "Cloud", "Flower", "Heart", "House", "Leaf", "Airplane", "Star", "Sun"};

constexpr const char* WrongPictures = "AGE_GATE_WRONG_PICTURES";  // saved: how many since they were last passed
double s_lastWrong = 0;                                           // or the start of the game
const SessionReset s_lastWrongReset([] { s_lastWrong = 0; });

std::string LocalizedName(const std::string& key) { return GetLocalizedText(key, key); }

// Takes one out. Of an empty list it is one of all, or stays the last one.
int Draw(std::vector<int>& left) {
  const int place = Random::Range(0, int(left.size()));
  const int drawn = left[size_t(place)];
  left.erase(left.begin() + place);
  return drawn;
}

// What stands above the keys.
void TakePictures(AgeGateChallenge& challenge, const FlowParameters& parameters) {
  if (const auto* image = parameters.Find<Handle<Texture>>(AgeGateParameters::Image)) challenge.Image = *image;
  if (const auto* mask = parameters.Find<Handle<Texture>>(AgeGateParameters::Mask)) challenge.Mask = *mask;
  if (const auto* delay = parameters.Find<float>(AgeGateParameters::MessageDelay))
    challenge.MessageDisplayDelayDuration = *delay;
}
}  // namespace

bool PictureChallenge::Asks(AgeGateChallengeType type) {
  using enum AgeGateChallengeType;
  return type == Shape || type == ShapeImage || type == ExitGate || type == ExitShapeImage;
}

bool PictureChallenge::ArePaused() {
  constexpr double FirstPause = 5 * 60;  // seconds
  const int wrong = SaveManager::Instance().Load(WrongPictures, 0);
  return wrong > 0 && Time::RealTime() - s_lastWrong < FirstPause * std::exp2(wrong - 1);
}

AgeGateChallengeResponse PictureChallenge::Attempt(const std::string& input) {
  const AgeGateChallengeResponse response = AgeGateChallenge::Attempt(input);
  SaveManager& saves = SaveManager::Instance();
  if (response == AgeGateChallengeResponse::Success) saves.Save(WrongPictures, 0);
  if (response == AgeGateChallengeResponse::Fail) {
    saves.Save(WrongPictures, std::min(saves.Load(WrongPictures, 0) + 1, 100));
    s_lastWrong = Time::RealTime();
  }
  return response;
}

// Of sixty children who tap anywhere, one gets through at most.
bool PictureChallenge::IsEnough() const {
  constexpr double WaysToTap = 60;
  const double keys = std::max(double(Keys.size()), 2.0);
  return std::pow(keys, AttemptsCount) >= WaysToTap;
}

// Asked for the same picture again, a grown-up would think that nobody had heard the first answer.
void PictureChallenge::ChooseAnswer() {
  std::vector<std::string> others;
  for (const AgeGateKey& key : Keys)
    if (key.Text != _answer) others.push_back(key.Text);
  if (!others.empty()) _answer = others[size_t(Random::Range(0, int(others.size())))];
}

ShapeChallenge::ShapeChallenge(const AgeGateChallenges::Setup&) : PictureChallenge(AgeGateLayout::Shapes) {
  AgeGateTelemetry::AddProperty(AgeGateTelemetry::GateType, "Shape");
}

// The keys differ in shape, and the first three also in colour.
void ShapeChallenge::Reset(int keys) {
  Keys.clear();
  if (keys == 0) return;
  std::vector<int> shapes = {0, 1, 2, 3}, colours = {0, 1, 2};
  int colour = 0, shape = 0;
  for (int i = 0; i < keys; ++i) {
    if (!shapes.empty()) {
      colour = colours.empty() ? Random::Range(0, int(std::size(s_colours))) : Draw(colours);
      shape = Draw(shapes);
    }
    const float grey = s_colours[colour].Grey;
    const std::string name = std::string(s_colours[colour].Name) + s_shapes[shape];
    Keys.push_back({name, std::string("Sprites/") + s_shapes[shape], {grey, grey, grey}});
  }
  ChooseAnswer();
  SetLocalizedShapeQuestion(_answer);
}

void ShapeChallenge::SetLocalizedShapeQuestion(const std::string& colourShape) {
  Title = LocalizedName("AGEGATE_SHAPE_" + colourShape);
}

ShapeImageChallenge::ShapeImageChallenge(const AgeGateChallenges::Setup& setup) : ShapeChallenge(setup) {
  TopTitle = LocalizedName("AGEGATE_SHAPE_TITLE");
  MiddleTitle = LocalizedName("AGEGATE_SHAPE_TITLE_2");
  TakePictures(*this, setup.Parameters);
}

void ShapeImageChallenge::SetLocalizedShapeQuestion(const std::string& colourShape) {
  Title = LocalizedName("AGEGATE_SHAPE_" + colourShape + "_2");
}

ExitGateChallenge::ExitGateChallenge(const AgeGateChallenges::Setup& setup) : PictureChallenge(AgeGateLayout::Shirts) {
  for (const std::string& name : setup.Configuration.ExitGateImages()) {
    const auto isMeant = [&](const char* graphic) { return Compare(name, graphic, TextOrder::IgnoreCase) == 0; };
    const auto found = std::ranges::find_if(s_graphics, isMeant);
    if (found == std::end(s_graphics)) {
      Log::Error("The exit gate has no picture \"" + name + "\"");
    } else if (std::ranges::find(_graphics, *found) == _graphics.end()) {
      _graphics.push_back(*found);
    }
  }
  MostKeys = int(_graphics.size());
}

void ExitGateChallenge::Reset(int keys) {
  Keys.clear();
  if (keys == 0 || _graphics.empty()) return;
  std::vector<int> left;
  for (size_t i = 0; i < _graphics.size(); ++i) left.push_back(int(i));
  std::string name, shown;
  for (int i = 0; i < keys; ++i) {
    if (!left.empty()) name = _graphics[size_t(Draw(left))];
    Keys.push_back({name, "Sprites/ExitGate/" + name, {}});
    shown += (i > 0 ? "," : "") + name;
  }
  ChooseAnswer();
  SetLocalizedChallengeGraphicQuestion(_answer);
  using namespace AgeGateTelemetry;
  if (AttemptsCount == 0) {
    AddProperty(FirstAttemptCorrectAnswer, _answer);
    AddProperty(FirstAttemptImagesShown, shown);
  }
  if (AttemptsCount <= 1) {
    AddProperty(SecondAttemptCorrectAnswer, AttemptsCount == 0 ? "NoAttempt" : _answer);
    AddProperty(SecondAttemptImagesShown, AttemptsCount == 0 ? "NoAttempt" : shown);
  }
}

void ExitGateChallenge::SetLocalizedChallengeGraphicQuestion(const std::string& name) {
  Title = LocalizedName("AGEGATE_TSHIRT_" + name);
}

ExitGateImageChallenge::ExitGateImageChallenge(const AgeGateChallenges::Setup& setup) : ExitGateChallenge(setup) {
  AgeGateTelemetry::AddProperty(AgeGateTelemetry::GateType, "ExitShapeImage");
  TakePictures(*this, setup.Parameters);
  if (const auto* name = setup.Parameters.Find<std::string>(AgeGateParameters::AppName)) _appName = *name;
}

void ExitGateImageChallenge::SetLocalizedChallengeGraphicQuestion(const std::string& name) {
  std::string first = LocalizedName("EXIT_GATE_TO_DOWNLOAD");
  constexpr std::string_view Place = "[APP_NAME]";
  for (size_t at = first.find(Place); at != first.npos; at = first.find(Place, at + _appName.size()))
    first.replace(at, Place.size(), _appName);
  ExitTitle = {first, _appName, LocalizedName("EXIT_GATE_TAP_THE_BLURB"),
               LocalizedName("EXIT_GATE_WITH") + LocalizedName("EXIT_GATE_" + name)};
}
