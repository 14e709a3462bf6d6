#include "device/window.h"

#include <SDL.h>
#include <epoxy/gl.h>

#include <algorithm>
#include <cstdlib>

#include "data/preferences.h"
#include "device/app.h"
#include "device/display_watch.h"
#include "object/error.h"

struct Window::System {
  SDL_Window* Window = nullptr;
  SDL_GLContext Context = nullptr;
  bool NeedsPicture = true;
  ~System() {
    if (Context) SDL_GL_DeleteContext(Context);
    if (Window) SDL_DestroyWindow(Window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
  }
};

namespace {
Window* s_current = nullptr;
constexpr const char* FullScreenKey = "Window.FullScreen";
constexpr Int2 SmallestSize{480, 320};

std::optional<Key> KeyOf(SDL_Keycode code) {
  switch (code) {
    case SDLK_ESCAPE:
    case SDLK_AC_BACK: return Key::Back;
    case SDLK_RETURN:
    case SDLK_KP_ENTER: return Key::Enter;
    case SDLK_BACKSPACE: return Key::Erase;
    case SDLK_DELETE: return Key::Delete;
    case SDLK_LEFT: return Key::Left;
    case SDLK_RIGHT: return Key::Right;
    case SDLK_UP: return Key::Up;
    case SDLK_DOWN: return Key::Down;
    case SDLK_HOME: return Key::Home;
    case SDLK_END: return Key::End;
    case SDLK_TAB: return Key::Tab;
    default: return {};
  }
}

// Digits are heard also while no field takes text. In any layout they are the keys of one row.
std::string DigitOf(SDL_Scancode key) {
  for (const int first : {SDL_SCANCODE_1, SDL_SCANCODE_KP_1})
    if (key >= first && key < first + 10) return std::to_string((key - first + 1) % 10);
  return {};
}

void SetIcon(SDL_Window* window, const Picture& icon) {
  const int row = icon.Width * 4;
  Bytes fromTop;
  for (int y = icon.Height - 1; y >= 0; --y)
    fromTop.insert(fromTop.end(), icon.Pixels.begin() + y * row, icon.Pixels.begin() + (y + 1) * row);
  SDL_Surface* surface =
      SDL_CreateRGBSurfaceWithFormatFrom(fromTop.data(), icon.Width, icon.Height, 32, row, SDL_PIXELFORMAT_RGBA32);
  SDL_SetWindowIcon(window, surface);
  SDL_FreeSurface(surface);
}

// Where no display answers, the library goes on without one, and the game would run unseen.
void CheckDisplay() {
  const char* chosen = SDL_GetHint(SDL_HINT_VIDEODRIVER);
  if (chosen || std::string_view(SDL_GetCurrentVideoDriver()) != "offscreen") return;
  const char* display = std::getenv("DISPLAY");
  throw NotSupportedError(display ? "No window: the display " + std::string(display) + " cannot be reached"
                                  : "No window: there is no display");
}

Int2 SizeWithRoom() {
  constexpr Int2 Wanted{1280, 720};
  constexpr int TitleBar = 36;  // as much room as above is left below
  SDL_Rect room;
  if (SDL_GetDisplayUsableBounds(0, &room)) return Wanted;
  const float share = std::min({1.0f, float(room.w) / Wanted.x, float(room.h - 2 * TitleBar) / Wanted.y});
  return Vec2(Wanted) * share;
}

void TellApp(Uint8 windowEvent) {
  using enum App::Report;
  switch (windowEvent) {
    case SDL_WINDOWEVENT_MINIMIZED:
    case SDL_WINDOWEVENT_HIDDEN: return App::Tell(Left);
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_SHOWN: return App::Tell(CameBack);
    case SDL_WINDOWEVENT_FOCUS_LOST: return App::Tell(LostFocus);
    case SDL_WINDOWEVENT_FOCUS_GAINED: return App::Tell(GainedFocus);
    default: return;
  }
}
}  // namespace

Window::Window(const WindowOptions& options) : _system(std::make_unique<System>()) {
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");  // or touches come twice
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  SDL_SetHint(SDL_HINT_ANDROID_TRAP_BACK_BUTTON, "1");
  SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");  // as the headless context has it
  const auto check = [](bool isGood) {
    if (!isGood) throw NotSupportedError(std::string("No window: ") + SDL_GetError());
  };
  check(SDL_InitSubSystem(SDL_INIT_VIDEO) == 0);
  CheckDisplay();
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  const Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | SDL_WINDOW_HIDDEN |
                       (!options.Size && Preferences::Get(FullScreenKey, 0) ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
  const Int2 size = options.Size.value_or(SizeWithRoom());
  _system->Window =
      SDL_CreateWindow(options.Title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x, size.y, flags);
  check(_system->Window);
  SDL_SetWindowMinimumSize(_system->Window, SmallestSize.x, SmallestSize.y);
  if (options.Icon) SetIcon(_system->Window, *options.Icon);
  DisplayWatch::Begin(_system->Window);
  _system->Context = SDL_GL_CreateContext(_system->Window);
  check(_system->Context);
  SDL_GL_SetSwapInterval(1);
  const Color& color = options.Background;  // else what lies below the window is seen in it
  SDL_ShowWindow(_system->Window);
  glClearColor(color.R, color.G, color.B, 1);
  glClear(GL_COLOR_BUFFER_BIT);
  SDL_GL_SwapWindow(_system->Window);
  SDL_StopTextInput();  // on from the start, which would open a phone's keyboard
  Screen::Window = s_current = this;
  App::SetEventSource({.Gather = [this](bool wait) { Gather(wait); },
                       .SendToBack = options.Leave ? options.Leave : &App::Quit,
                       .BringToFront =
                           [this] {
                             SDL_RestoreWindow(_system->Window);
                             SDL_RaiseWindow(_system->Window);
                           }});
}

Window::~Window() {
  App::SetEventSource({});
  Screen::Window = s_current = nullptr;
}

Window* Window::Current() { return s_current; }

void Window::SetTitle(const std::string& title) { SDL_SetWindowTitle(_system->Window, title.c_str()); }

Int2 Window::DrawingSize() const {
  Int2 size;
  SDL_GL_GetDrawableSize(_system->Window, &size.x, &size.y);
  return size;
}

void Window::SetSize(Int2 pixels) {
  Int2 units;
  SDL_GetWindowSize(_system->Window, &units.x, &units.y);
  const Int2 drawing = DrawingSize();
  SDL_SetWindowSize(_system->Window, pixels.x * units.x / drawing.x, pixels.y * units.y / drawing.y);
}

void Window::SetFullScreen(bool isFull) {
  SDL_SetWindowFullscreen(_system->Window, isFull ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
}

bool Window::IsFullScreen() const { return SDL_GetWindowFlags(_system->Window) & SDL_WINDOW_FULLSCREEN; }

Int2 Window::SystemSize() const {
  SDL_DisplayMode mode;
  if (SDL_GetDesktopDisplayMode(SDL_GetWindowDisplayIndex(_system->Window), &mode)) return DrawingSize();
  return {mode.w, mode.h};
}

float Window::Dpi() const {
  float dpi = 0;
  return SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(_system->Window), &dpi, nullptr, nullptr) == 0 && dpi > 0 ? dpi
                                                                                                               : 160;
}

void Window::SetTextInput(bool on) {
  if (on) {
    SDL_StartTextInput();
  } else {
    SDL_StopTextInput();
  }
}

bool Window::NeedsPicture() const {
  DisplayWatch::Look();
  return _system->NeedsPicture;
}

void Window::Present() {
  DisplayWatch::Look();
  _system->NeedsPicture = false;
  SDL_GL_SwapWindow(_system->Window);
}

Vec2 Window::FromWindow(float x, float y) const {
  Int2 units;
  SDL_GetWindowSize(_system->Window, &units.x, &units.y);
  const Vec2 drawing = DrawingSize();
  return {x * drawing.x / float(units.x), drawing.y - y * drawing.y / float(units.y)};
}

bool Window::SwitchesFullScreen(const SDL_KeyboardEvent& key) {
  const bool isEnter = key.keysym.sym == SDLK_RETURN || key.keysym.sym == SDLK_KP_ENTER;
  if (key.keysym.sym != SDLK_F11 && !(isEnter && key.keysym.mod & KMOD_ALT)) return false;
  if (key.type == SDL_KEYDOWN && !key.repeat) {
    SetFullScreen(!IsFullScreen());
    Preferences::Set(FullScreenKey, IsFullScreen() ? 1 : 0);
  }
  return true;
}

void Window::Gather(bool wait) {
  const auto take = [this](const DeviceEvent& event) {
    if (TakeInput) TakeInput(event);
  };
  const auto touch = [&](DeviceEvent::Kind kind, const SDL_TouchFingerEvent& finger) {
    const Vec2 size = DrawingSize();
    take({.Is = kind, .Position = {finger.x * size.x, (1 - finger.y) * size.y}, .Finger = finger.fingerId});
  };
  constexpr int Patience = 100;  // milliseconds; a signal does not wake the wait
  SDL_Event event;
  if (wait ? !SDL_WaitEventTimeout(&event, Patience) : !SDL_PollEvent(&event)) return;
  do {
    switch (event.type) {
      case SDL_QUIT: App::Tell(App::Report::WantsToQuit); break;
      case SDL_APP_LOWMEMORY: App::Tell(App::Report::IsLowOnMemory); break;
      case SDL_APP_DIDENTERBACKGROUND: App::Tell(App::Report::Left); break;
      case SDL_APP_DIDENTERFOREGROUND: App::Tell(App::Report::CameBack); break;
      case SDL_WINDOWEVENT:
        _system->NeedsPicture = true;
        if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED && SizeChanged) SizeChanged();
        TellApp(event.window.event);
        break;
      case SDL_FINGERDOWN: touch(DeviceEvent::TouchBegan, event.tfinger); break;
      case SDL_FINGERMOTION: touch(DeviceEvent::TouchMoved, event.tfinger); break;
      case SDL_FINGERUP: touch(DeviceEvent::TouchEnded, event.tfinger); break;
      case SDL_MOUSEMOTION:
        take({.Is = DeviceEvent::MouseMoved, .Position = FromWindow(float(event.motion.x), float(event.motion.y))});
        break;
      case SDL_MOUSEBUTTONDOWN:
      case SDL_MOUSEBUTTONUP:
        if (event.button.button == SDL_BUTTON_LEFT)
          take({.Is = event.type == SDL_MOUSEBUTTONDOWN ? DeviceEvent::MousePressed : DeviceEvent::MouseReleased,
                .Position = FromWindow(float(event.button.x), float(event.button.y))});
        break;
      case SDL_MOUSEWHEEL: {
        Int2 at;
        SDL_GetMouseState(&at.x, &at.y);
        take({.Is = DeviceEvent::Wheel,
              .Position = FromWindow(float(at.x), float(at.y)),
              .Scroll = {event.wheel.preciseX, event.wheel.preciseY}});
        break;
      }
      case SDL_KEYDOWN:
      case SDL_KEYUP:
        if (SwitchesFullScreen(event.key)) break;
        if (event.type == SDL_KEYDOWN && !event.key.repeat && !SDL_IsTextInputActive())
          if (std::string digit = DigitOf(event.key.keysym.scancode); !digit.empty())
            take({.Is = DeviceEvent::Text, .Typed = std::move(digit)});
        if (const auto key = KeyOf(event.key.keysym.sym))
          take({.Is = event.type == SDL_KEYDOWN ? DeviceEvent::KeyPressed : DeviceEvent::KeyReleased, .Pressed = *key});
        break;
      case SDL_TEXTINPUT: take({.Is = DeviceEvent::Text, .Typed = event.text.text}); break;
    }
  } while (SDL_PollEvent(&event));
}
