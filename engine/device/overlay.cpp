#include "device/overlay.h"

#include <imgui.h>

#include <algorithm>
#include <cmath>
#include <deque>
#include <filesystem>

#include "assets/asset.h"
#include "input/input.h"
#include "loop/tasks.h"
#include "loop/time.h"
#include "object/guard.h"
#include "render/material.h"
#include "render/mesh.h"
#include "render/screen.h"
#include "render/texture.h"

namespace {
constexpr const char* FontFile = "/usr/share/fonts/truetype/noto/NotoSans-Regular.ttf";
constexpr int InFront = 1 << 20;
}  // namespace

// Turns what Dear ImGui wants drawn into meshes of our own.
struct Overlay::Drawer {
  ImGuiContext* Context = ImGui::CreateContext();
  Handle<Texture> Letters = MakeAsset<Texture>("Overlay letters");
  Handle<Material> Look = Material::Make("canvas");
  std::vector<Handle<Mesh>> Shapes;
  struct Press {
    Vec2 Position;
    bool IsDown;
  };
  std::deque<Press> Presses;  // one a frame, or a quick tap would go unseen
  ImVector<ImWchar> Characters;

  ~Drawer() { ImGui::DestroyContext(Context); }

  // Makes the letters that a text needs; the font is large, and most of it is never shown.
  void Learn(const std::string& text) {
    ImGui::SetCurrentContext(Context);
    ImFontGlyphRangesBuilder builder;
    ImFontAtlas& atlas = *ImGui::GetIO().Fonts;
    builder.AddRanges(atlas.GetGlyphRangesDefault());
    if (!Characters.empty()) builder.AddRanges(Characters.Data);
    const ImVector<ImU32> before = builder.UsedChars;
    builder.AddText(text.c_str());
    if (!Characters.empty() && std::equal(before.begin(), before.end(), builder.UsedChars.begin())) return;
    Characters.clear();
    builder.BuildRanges(&Characters);
    atlas.Clear();
    const float size = std::max(16.0f, float(Screen::Size().y) / 30);
    if (std::filesystem::exists(FontFile)) {
      atlas.AddFontFromFileTTF(FontFile, size, nullptr, Characters.Data);
    } else {
      ImFontConfig config;
      config.SizePixels = size;
      atlas.AddFontDefault(&config);
    }
    uint8_t* pixels;
    int width, height;
    atlas.GetTexDataAsRGBA32(&pixels, &width, &height);
    Letters->SetPicture({width, height, 4, Bytes(pixels, pixels + width * height * 4)});
  }

  // Large and round, for fingers.
  void SetStyle() {
    const float unit = float(Screen::Size().y) / 100;
    ImGui::StyleColorsLight();
    ImGuiStyle& style = ImGui::GetStyle();
    style.WindowPadding = {4 * unit, 4 * unit};
    style.WindowRounding = 3 * unit;
    style.WindowBorderSize = 0;
    style.FramePadding = {4 * unit, 2 * unit};
    style.FrameRounding = 2 * unit;
    style.ItemSpacing = {2 * unit, 3 * unit};
    style.Colors[ImGuiCol_WindowBg] = {0.98f, 0.95f, 0.9f, 1};
    style.Colors[ImGuiCol_Text] = {0.3f, 0.2f, 0.35f, 1};
    style.Colors[ImGuiCol_Button] = style.Colors[ImGuiCol_ButtonHovered] = {0.95f, 0.76f, 0.78f, 1};
    style.Colors[ImGuiCol_ButtonActive] = {0.85f, 0.6f, 0.66f, 1};
  }

  void BeginFrame() {
    ImGui::SetCurrentContext(Context);
    SetStyle();
    ImGuiIO& io = ImGui::GetIO();
    io.IniFilename = nullptr;
    io.DisplaySize = {float(Screen::Size().x), float(Screen::Size().y)};
    io.DeltaTime = std::max(Time::RawDelta(), 1e-4f);
    if (!Presses.empty()) {
      const Press press = Presses.front();
      Presses.pop_front();
      io.MousePos = {press.Position.x, io.DisplaySize.y - press.Position.y};
      io.MouseDown[0] = press.IsDown;
    }
    ImGui::NewFrame();
  }

  void Draw(DrawList& list) {
    ImGui::Render();
    const ImDrawData& data = *ImGui::GetDrawData();
    const float height = data.DisplaySize.y;
    size_t count = 0;
    for (const ImDrawList* part : std::span(data.CmdLists, size_t(data.CmdListsCount))) {
      std::vector<StreamVertex> vertices;
      for (const ImDrawVert& vertex : part->VtxBuffer)
        vertices.push_back({{vertex.pos.x, height - vertex.pos.y, 0}, vertex.col, {vertex.uv.x, vertex.uv.y}});
      for (const ImDrawCmd& command : part->CmdBuffer) {
        if (Shapes.size() == count) Shapes.push_back(MakeAsset<Mesh>("Overlay"));
        Mesh& mesh = *Shapes[count];
        const ImDrawIdx* first = part->IdxBuffer.Data + command.IdxOffset;
        mesh.Stream(vertices, {first, command.ElemCount},
                    Bounds::FromCorners({0, 0, -1}, {data.DisplaySize.x, height, 1}));
        const Vec4 clip(command.ClipRect.x, height - command.ClipRect.w, command.ClipRect.z,
                        height - command.ClipRect.y);
        list.Add(mesh, 0, *Look, Mat4(1), {InFront, int(count), 0}, {.MainTexture = Letters.Get(), .Clip = clip});
        ++count;
      }
    }
  }
};

Overlay::Overlay() {
  Input::Intercept = [this](const DeviceEvent& event) { return Take(event); };
}

Overlay::~Overlay() {
  Input::Intercept = nullptr;
  Drawing::Remove(*this);
}

int Overlay::Show(DialogText dialog, std::function<void(std::optional<int>)> answer) {
  _dialogs.push_back({++_lastNumber, std::move(dialog), std::move(answer)});
  Changed();
  return _lastNumber;
}

void Overlay::Hide(int dialog) {
  std::erase_if(_dialogs, [&](const Dialog& shown) { return shown.Number == dialog; });
  Changed();
}

void Overlay::SetSpinner(bool isShown, bool darkens) {
  _hasSpinner = isShown, _darkens = darkens;
  Changed();
}

void Overlay::ShowPage(const std::string& address, std::function<void()> closed) {
  _page = address;
  _pageClosed = std::move(closed);
  Changed();
}

void Overlay::HidePage() {
  _page.clear();
  _pageClosed = nullptr;
  Changed();
}

// It takes part in drawing only while there is something to show.
void Overlay::Changed() {
  Drawing::Remove(*this);
  _buttons.clear();
  if (_dialogs.empty() && !_hasSpinner && _page.empty()) return;
  Drawing::Add(*this);
  if (!_drawer) _drawer = std::make_unique<Drawer>();
  std::string texts = _page;
  for (const Dialog& dialog : _dialogs) {
    texts += dialog.Text.Title + dialog.Text.Message;
    for (const auto& [number, text] : dialog.Text.Buttons) texts += text;
  }
  _drawer->Learn(texts);
}

bool Overlay::Take(const DeviceEvent& event) {
  if (_dialogs.empty() && _page.empty()) return false;
  switch (event.Is) {
    case DeviceEvent::TouchBegan:
    case DeviceEvent::MousePressed: _drawer->Presses.push_back({event.Position, true}); return true;
    case DeviceEvent::TouchEnded:
    case DeviceEvent::MouseReleased:
    case DeviceEvent::TouchCanceled: _drawer->Presses.push_back({event.Position, false}); return true;
    case DeviceEvent::KeyPressed:
      if (event.Pressed == Key::Back && !_dialogs.empty() && _dialogs.back().Text.Cancellable)
        Post([answer = _dialogs.back().Answer] { answer({}); });
      return true;
    default: return true;
  }
}

std::optional<Vec2> Overlay::PlaceOf(const std::string& button) const {
  for (const auto& [text, place] : _buttons)
    if (text == button) return place;
  return {};
}

void Overlay::CollectOverlay(DrawList& list) {
  _drawer->BeginFrame();
  _buttons.clear();
  Build();
  _drawer->Draw(list);
  // What a button does may show another dialog, so it waits until all is drawn.
  for (auto& action : std::exchange(_pressed, {})) Post(std::move(action));
}

void Overlay::Build() {
  const ImVec2 size = ImGui::GetIO().DisplaySize;
  const bool isDark = _darkens || !_dialogs.empty();
  if (isDark) ImGui::GetBackgroundDrawList()->AddRectFilled({0, 0}, size, IM_COL32(20, 10, 30, 110));
  if (!_page.empty()) {
    ImGui::SetNextWindowPos({size.x / 2, size.y / 2}, ImGuiCond_Always, {0.5f, 0.5f});
    ImGui::Begin("page", nullptr, ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_AlwaysAutoResize);
    ImGui::TextUnformatted(_page.c_str());
    if (Button("Close")) _pressed.push_back(_pageClosed);
    ImGui::End();
  }
  if (!_dialogs.empty()) BuildDialog(_dialogs.back());
  if (!_hasSpinner) return;
  constexpr int Dots = 8;
  for (int i = 0; i < Dots; ++i) {
    const double turn = double(i) / Dots * 2 * M_PI, age = std::fmod(Time::RealTime() + double(Dots - i) / Dots, 1.0);
    const ImVec2 center{size.x / 2 + float(std::cos(turn)) * 30, size.y / 2 + float(std::sin(turn)) * 30};
    ImGui::GetForegroundDrawList()->AddCircleFilled(center, 7, IM_COL32(255, 255, 255, int(255 * (1 - age))));
  }
}

void Overlay::BuildDialog(Dialog& dialog) {
  const ImVec2 size = ImGui::GetIO().DisplaySize;
  ImGui::SetNextWindowPos({size.x / 2, size.y / 2}, ImGuiCond_Always, {0.5f, 0.5f});
  ImGui::SetNextWindowFocus();
  ImGui::Begin("dialog", nullptr, ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_AlwaysAutoResize);
  ImGui::PushTextWrapPos(size.x / 2);
  if (!dialog.Text.Title.empty()) ImGui::TextUnformatted(dialog.Text.Title.c_str());
  ImGui::TextUnformatted(dialog.Text.Message.c_str());
  ImGui::PopTextWrapPos();
  bool isFirst = true;
  for (const auto& [number, text] : dialog.Text.Buttons) {
    if (!std::exchange(isFirst, false)) ImGui::SameLine();
    ImGui::PushID(number);
    if (Button(text)) _pressed.push_back([answer = dialog.Answer, button = number] { answer(button); });
    ImGui::PopID();
  }
  ImGui::End();
}

bool Overlay::Button(const std::string& text) {
  const float height = ImGui::GetIO().DisplaySize.y;
  const bool isPressed = ImGui::Button(text.c_str());
  const ImVec2 low = ImGui::GetItemRectMin(), high = ImGui::GetItemRectMax();
  _buttons.emplace_back(text, Vec2((low.x + high.x) / 2, height - (low.y + high.y) / 2));
  return isPressed;
}
