#include "device/overlay.h"

#include <imgui.h>

#include <algorithm>
#include <cmath>
#include <deque>

#include "assets/asset.h"
#include "input/input.h"
#include "loop/tasks.h"
#include "loop/time.h"
#include "render/material.h"
#include "render/mesh.h"
#include "render/screen.h"
#include "render/texture.h"
#include "text/glyph_page.h"
#include "text/text_mesh.h"

namespace {
constexpr int InFront = 1 << 20;
const Vec2 Nowhere(-1000);
constexpr Color Ink{0.3f, 0.2f, 0.35f, 1};
constexpr ImGuiWindowFlags PlainWindow = ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_AlwaysAutoResize;

// Also a narrow window has room for long words and their paper.
float LetterSize() {
  const Vec2 screen = Screen::Size();
  return std::max(16.0f, std::min(screen.y / 30, screen.x / 20));
}

// Dear ImGui makes windows and buttons. It cannot shape Hindi or Arabic nor part Thai into lines, so the letters are
// the game's own.
TextLayout Arrange(const std::string& text, bool isBold = false) {
  const Vec2 screen = Screen::Size();
  TextLayout layout;
  layout.Build(text, {.Size = LetterSize(), .Bold = isBold, .Rich = false},
               {std::min(0.7f * screen.x, std::max(screen.x, screen.y) / 2), Unlimited});
  return layout;
}

void Write(const TextLayout& layout, ImVec2 upperLeft) {
  std::vector<StreamVertex> corners;
  AddLetters(layout, {std::round(upperLeft.x), -upperLeft.y}, 1, Ink, corners);
  const ImTextureID page = GlyphPage::Get().Picture().Get();
  for (size_t first = 0; first < corners.size(); first += 4) {
    const auto at = [&](size_t i) { return ImVec2(corners[first + i].Position.x, -corners[first + i].Position.y); };
    const auto uv = [&](size_t i) { return ImVec2(corners[first + i].Uv.x, corners[first + i].Uv.y); };
    ImGui::GetWindowDrawList()->AddImageQuad(page, at(0), at(1), at(2), at(3), uv(0), uv(1), uv(2), uv(3),
                                             corners[first].Tint);
  }
}

void Paragraph(const std::string& text, bool isBold = false) {
  if (text.empty()) return;
  const TextLayout layout = Arrange(text, isBold);
  ImGui::Dummy({layout.Extent().x, layout.Extent().y});
  Write(layout, ImGui::GetItemRectMin());
}

void BeginInTheMiddle(const char* name) {
  const ImVec2 size = ImGui::GetIO().DisplaySize;
  ImGui::SetNextWindowPos({size.x / 2, size.y / 2}, ImGuiCond_Always, {0.5f, 0.5f});
  ImGui::Begin(name, nullptr, PlainWindow);
}
}  // namespace

// Turns what Dear ImGui wants drawn into meshes of our own.
struct Overlay::Drawer {
  ImGuiContext* Context = ImGui::CreateContext();
  Handle<Texture> Atlas = MakeAsset<Texture>("Overlay");  // what Dear ImGui fills shapes with
  Handle<Material> Look = Material::Make("canvas");
  std::vector<Handle<Mesh>> Shapes;
  struct Press {
    Vec2 Position;
    bool IsDown;
  };
  std::deque<Press> Presses;  // one a frame, or a quick tap would go unseen

  Drawer() {
    ImGui::SetCurrentContext(Context);
    ImFontAtlas& atlas = *ImGui::GetIO().Fonts;
    uint8_t* pixels;
    int width, height;
    atlas.GetTexDataAsRGBA32(&pixels, &width, &height);
    Atlas->SetPicture({width, height, 4, Bytes(pixels, pixels + width * height * 4)});
    atlas.SetTexID(Atlas.Get());
  }
  ~Drawer() { ImGui::DestroyContext(Context); }

  // Large and round, for fingers.
  void SetStyle() {
    const float unit = 0.3f * LetterSize();
    ImGui::StyleColorsLight();
    ImGuiStyle& style = ImGui::GetStyle();
    style.WindowPadding = {4 * unit, 4 * unit};
    style.WindowRounding = 3 * unit;
    style.WindowBorderSize = 0;
    style.FramePadding = {4 * unit, 2 * unit};
    style.FrameRounding = 2 * unit;
    style.ItemSpacing = {2 * unit, 3 * unit};
    style.Colors[ImGuiCol_WindowBg] = {0.98f, 0.95f, 0.9f, 1};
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
        if (command.ElemCount == 0) continue;
        if (Shapes.size() == count) Shapes.push_back(MakeAsset<Mesh>("Overlay"));
        Mesh& mesh = *Shapes[count];
        const ImDrawIdx* first = part->IdxBuffer.Data + command.IdxOffset;
        mesh.Stream(vertices, {first, command.ElemCount},
                    Bounds::FromCorners({0, 0, -1}, {data.DisplaySize.x, height, 1}));
        const Vec4 clip(command.ClipRect.x, height - command.ClipRect.w, command.ClipRect.z,
                        height - command.ClipRect.y);
        list.Add(mesh, 0, *Look, Mat4(1), {InFront, int(count), 0},
                 {.MainTexture = static_cast<const Texture*>(command.TextureId), .Clip = clip});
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
  // No finger that was meant for something else answers what is shown now.
  _drawer->Presses = {{Nowhere, false}};
  if (IsInTheWay()) Input::CancelTouches();
}

bool Overlay::Take(const DeviceEvent& event) {
  if (!IsInTheWay()) return false;
  switch (event.Is) {
    case DeviceEvent::TouchBegan:
    case DeviceEvent::MousePressed: _drawer->Presses.push_back({event.Position, true}); break;
    case DeviceEvent::TouchEnded:
    case DeviceEvent::MouseReleased: _drawer->Presses.push_back({event.Position, false}); break;
    case DeviceEvent::TouchCanceled:
    case DeviceEvent::MouseCanceled: _drawer->Presses.push_back({Nowhere, false}); break;
    case DeviceEvent::KeyPressed:
      if (event.Pressed == Key::Back) GoBack();
      if (event.Pressed == Key::Enter) PressOnlyButton();
      break;
    default: break;
  }
  return true;
}

void Overlay::GoBack() {
  if (_dialogs.empty()) return Later(_pageClosed);
  if (_dialogs.back().Text.Cancellable) Answer(_dialogs.back().Number, {});
}

void Overlay::PressOnlyButton() {
  if (_dialogs.empty() || _dialogs.back().Text.Buttons.size() != 1) return;
  Answer(_dialogs.back().Number, _dialogs.back().Text.Buttons.begin()->first);
}

// In step 2 of the next frame, like all answers: what a button does may show another dialog.
void Overlay::Later(std::function<void()> action) {
  Post([self = Ref<Overlay>(this), action = std::move(action)] {
    if (self && action) action();
  });
}

void Overlay::Answer(int number, std::optional<int> button) {
  Later([this, number, button] {
    const auto dialog =
        std::find_if(_dialogs.begin(), _dialogs.end(), [&](const Dialog& shown) { return shown.Number == number; });
    if (dialog == _dialogs.end()) return;
    const auto answer = std::move(dialog->Answer);
    Hide(number);
    if (answer) answer(button);
  });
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
}

void Overlay::Build() {
  const ImVec2 size = ImGui::GetIO().DisplaySize;
  const bool isDark = (_hasSpinner && _darkens) || IsInTheWay();
  if (isDark) ImGui::GetBackgroundDrawList()->AddRectFilled({0, 0}, size, IM_COL32(20, 10, 30, 110));
  if (!_page.empty() && _dialogs.empty()) {
    BeginInTheMiddle("page");
    Paragraph(_page);
    if (Button("Close")) Later(_pageClosed);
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

void Overlay::BuildDialog(const Dialog& dialog) {
  BeginInTheMiddle("dialog");
  Paragraph(dialog.Text.Title, true);
  Paragraph(dialog.Text.Message);
  const ImGuiStyle& style = ImGui::GetStyle();
  float row = 2 * style.WindowPadding.x;
  for (const auto& [number, text] : dialog.Text.Buttons)
    row += Arrange(text).Extent().x + 2 * style.FramePadding.x + style.ItemSpacing.x;
  const bool fitsInARow = row < ImGui::GetIO().DisplaySize.x;
  for (const auto& [number, text] : dialog.Text.Buttons) {
    ImGui::PushID(number);
    if (Button(text)) Answer(dialog.Number, number);
    ImGui::PopID();
    if (fitsInARow) ImGui::SameLine();
  }
  // As on a phone; not every machine has a back key.
  if (ImGui::IsMouseClicked(0) && !ImGui::IsWindowAppearing() && !ImGui::GetIO().WantCaptureMouse) GoBack();
  ImGui::End();
}

bool Overlay::Button(const std::string& text) {
  const TextLayout layout = Arrange(text);
  const ImVec2 padding = ImGui::GetStyle().FramePadding;
  const bool isPressed = ImGui::Button("##", {layout.Extent().x + 2 * padding.x, layout.Extent().y + 2 * padding.y});
  const ImVec2 low = ImGui::GetItemRectMin(), high = ImGui::GetItemRectMax();
  Write(layout, {low.x + padding.x, low.y + padding.y});
  _buttons.emplace_back(text, Vec2((low.x + high.x) / 2, ImGui::GetIO().DisplaySize.y - (low.y + high.y) / 2));
  return isPressed;
}
