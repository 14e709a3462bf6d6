#include "game/ui/dialogs/dialog_prompt_view.h"

#include <algorithm>

#include "game/content/localization/localization_service.h"
#include "game/core/services/core_services.h"
#include "game/platform/hardware/hardware_service.h"
#include "game/platform/network/internet_reachability.h"
#include "game/ui/dialogs/dialog_builder.h"
#include "game/ui/dialogs/text_content.h"
#include "game/ui/flow/flow_manager.h"
#include "input/event_system.h"
#include "input/input.h"
#include "object/type.h"

TYPE(DialogPromptView, "Vantor.VUI.DialogPromptView") {
  type.Base<VUIView>();
  type.Field("BackgroundButton", &DialogPromptView::_backgroundButton);
  type.Field("CancelButton", &DialogPromptView::_cancelButton);
  type.Field("ConfirmButton", &DialogPromptView::_confirmButton);
  type.Field("CloseButton", &DialogPromptView::_closeButton);
  type.Field("Title", &DialogPromptView::_title);
  type.Field("Message", &DialogPromptView::_message);
  type.Field("ScrollableMessage", &DialogPromptView::_scrollableMessage);
  type.Field("TitleContainer", &DialogPromptView::_titleContainer);
  type.Field("MessageContainer", &DialogPromptView::_messageContainer);
  type.Field("ScrollableMessageContainer", &DialogPromptView::_scrollableMessageContainer);
  type.Field("ButtonsContainer", &DialogPromptView::_buttonsContainer);
  type.Field("Overlay", &DialogPromptView::_overlay);
  type.Field("ShouldCloseOnFocusGain", &DialogPromptView::_shouldCloseOnFocusGain);
}

namespace {
constexpr int LargestTextOnPhones = 50;
constexpr float SmallestTablet = 6;  // inches

bool IsTablet() {
  const Ref<IHardwareService> hardware = CoreServices::Get<IHardwareService>();
  const Ref<DisplayDevice> display = hardware ? hardware->GetDevice<DisplayDevice>() : Ref<DisplayDevice>();
  return display && display->PhysicalSize() > SmallestTablet;
}

void SetActive(const Ref<SceneObject>& object, bool isActive) {
  if (object) object->SetActive(isActive);
}

void Close() { DialogBuilder::Close()(); }

// With the key that it was authored with, a label would go back to its own text.
void Show(const Ref<VUIText>& label, const std::string& text) {
  if (!label) return;
  label->SetLocalizationKey("");
  label->SetValue(text);
}
}  // namespace

void DialogPromptView::OnWake() {
  VUIView::OnWake();
  const auto labelOf = [](const Ref<VUIButton>& button) { return button ? button->Text() : Ref<VUIText>(); };
  for (const Ref<VUIText>& label : {labelOf(_cancelButton), labelOf(_confirmButton), _message, _title})
    if (label) label->SetText("");
}

// Without a choice, Enter stands for the first answer there is, and an arrow key chooses it.
void DialogPromptView::OnUpdate() {
  constexpr ::Key Arrows[] = {::Key::Left, ::Key::Right, ::Key::Up, ::Key::Down};
  const bool isEnter = Input::WentDown(::Key::Enter);
  if (!isEnter && std::none_of(std::begin(Arrows), std::end(Arrows), &Input::WentDown)) return;
  const FlowManager& flow = FlowManager::Instance();
  const Ref<EventSystem> input = EventSystem::Current();
  if (flow.IsBusy() || flow.CurrentView().Get() != this || !input || input->Selected()) return;
  for (const Ref<VUIButton>& button : {_confirmButton, _cancelButton, _closeButton}) {
    if (!button || !button->IsActiveAndEnabled()) continue;
    return isEnter ? button->OnSubmit(std::make_shared<BaseEvent>()) : button->Select();
  }
}

// As the family reads it.
std::string DialogPromptView::Translated(const std::string& given) const {
  std::string text = _isLocalized && !given.empty() ? TranslatedText(given, given) : given;
  for (size_t mark = text.find("\\n"); mark != text.npos; mark = text.find("\\n", mark)) text.replace(mark, 2, "\n");
  return text;
}

std::string DialogPromptView::Text(const char* key) const {
  const std::string* given = _asked.Find<std::string>(key);
  return given ? Translated(*given) : std::string();
}

void DialogPromptView::OnViewLoaded(const FlowParameters& parameters) {
  VUIView::OnViewLoaded(parameters);
  _asked = parameters;
  const bool* isLocalized = parameters.Find<bool>("IS_LOCALIZED");
  _isLocalized = isLocalized && *isLocalized;
  SetUpButtons();
  SetUpContent();
  ShowTexts();
  if (const auto localization = CoreServices::Get<ILocalizationService>())
    localization->LocaleUpdated.Add(this, &DialogPromptView::ShowTexts);
  if (Asked<bool>("IS_INTERNET_ENABLED"))
    VantorInternetReachability::Instance().ReachabilityChanged.Add(this,
                                                                   &DialogPromptView::OnNetworkReachabilityChanged);
}

void DialogPromptView::SetUpButtons() {
  if (_backgroundButton) _backgroundButton->SetEnabled(Asked<bool>("IS_BACKGROUND_BUTTON_ENABLED"));
  const auto* buttons = _asked.Find<DialogButtons>("DYNAMIC_BUTTONS");
  const bool hasOwn = buttons && !buttons->empty();
  if (hasOwn || Asked<bool>("IS_CANCEL_BUTTON_ENABLED") || Asked<bool>("IS_CONFIRM_BUTTON_ENABLED")) {
    if (hasOwn)
      for (const auto& [text, pressed] : *buttons) AddButton(text, pressed);
    SetUpButton(_cancelButton, "IS_CANCEL_BUTTON_ENABLED", &DialogPromptView::OnCancelled);
    SetUpButton(_confirmButton, "IS_CONFIRM_BUTTON_ENABLED", &DialogPromptView::OnConfirmed);
  } else {
    SetActive(_buttonsContainer, false);
  }
  if (!_closeButton) return;
  _closeButton->OwnObject().SetActive(Asked<bool>("IS_CLOSE_BUTTON_ACTIVE"));
  _closeButton->Released.Add(this, &DialogPromptView::OnCloseButtonReleased);
}

void DialogPromptView::SetUpButton(Ref<VUIButton> button, const char* enabledKey,
                                   void (DialogPromptView::*released)()) {
  if (!button) return;
  if (!Asked<bool>(enabledKey)) return button->OwnObject().SetActive(false);
  button->Released.Add(this, released);
}

void DialogPromptView::AddButton(const std::string& text, const Handler<>& pressed) {
  if (!_confirmButton || text.empty()) return;
  SceneObject& copy = Copy(_confirmButton->OwnObject(), {.Parent = _confirmButton->OwnObject().Parent()});
  copy.SetName(text + "Button");
  const Ref<VUIButton> button = copy.GetComponent<VUIButton>();
  button->Released.Add(button.Get(), [pressed] { pressed(); });
  _furtherLabels.emplace_back(button->Text(), text);
}

void DialogPromptView::SetUpContent() {
  SetActive(_titleContainer, !Text("TITLE").empty());
  SetActive(_scrollableMessageContainer, !Text("SCROLLABLE_MESSAGE").empty());
  SetActive(_overlay, Asked<bool>("IS_OVERLAY_ENABLED"));
  const auto* content = _asked.Find<DialogContent>("DYNAMIC_CONTENT");
  if (!content || !_messageContainer) return;
  for (const Ref<CanvasRect>& part : *content) {
    if (!part) continue;
    _hasContent = true;
    part->OwnObject().SetParent(_messageContainer, Keep::Local);
    for (const Ref<IVUIStylable>& stylable : part->GetAllBelow<IVUIStylable>()) stylable->SetStyle(Style());
  }
}

// Again whenever the language or the network changes.
void DialogPromptView::ShowTexts() {
  std::string message = Text("MESSAGE");
  if (_isOffline) message = TranslatedText("NO_INTERNET_POPUP_MSG", "") + "\n\n" + message;
  SetActive(_messageContainer, _hasContent || !message.empty());
  ShowSized(_message, message);
  ShowSized(_title, Text("TITLE"));
  if (_scrollableMessage) _scrollableMessage->SetContent(Text("SCROLLABLE_MESSAGE"));
  for (const auto& [button, key] : {std::pair(_cancelButton, "NO_BUTTON"), {_confirmButton, "YES_BUTTON"}})
    if (const std::string text = Text(key); button && !text.empty()) ShowSized(button->Text(), text);
  for (const auto& [label, text] : _furtherLabels) Show(label, Translated(text));
}

void DialogPromptView::ShowSized(Ref<VUIText> label, const std::string& text) {
  Show(label, text);
  if (!label || IsTablet()) return;
  const int size = Asked<int>("TEXT_SIZE_OVERRIDE");
  TextStyle style = label->Style();
  style.MaxSize = float(size >= 0 ? size : LargestTextOnPhones);
  label->SetStyle(style);
}

void DialogPromptView::Call(const char* key) const {
  const auto* found = _asked.Find<std::function<void()>>(key);
  if (!found) return;
  const std::function<void()> callback = *found;  // the view may go inside the call
  if (callback) callback();
}

void DialogPromptView::OnDestroyed() {
  VUIView::OnDestroyed();
  if (const auto localization = CoreServices::Get<ILocalizationService>())
    localization->LocaleUpdated.Remove(this, &DialogPromptView::ShowTexts);
}

void DialogPromptView::OnConfirmed() { Call("CONFIRMED_ACTION"); }
void DialogPromptView::OnCancelled() { Call("CANCELLED_ACTION"); }
void DialogPromptView::OnCloseButtonReleased() { Close(); }

void DialogPromptView::OnViewOpened() {
  VUIView::OnViewOpened();
  Call("OPENED_ACTION");
}

void DialogPromptView::OnFocusGain() {
  VUIView::OnFocusGain();
  if (_shouldCloseOnFocusGain && FlowManager::Instance().LastActiveViewKey() != FromViewKey) Close();
}

void DialogPromptView::OnViewClosed() {
  if (!VantorInternetReachability::IsInstanceNull())
    VantorInternetReachability::Instance().ReachabilityChanged.RemoveAll(Ref<Object>(this));
  VUIView::OnViewClosed();
  Call("CLOSED_ACTION");
}

void DialogPromptView::OnNetworkReachabilityChanged(bool isReachable) {
  _isOffline = !isReachable;
  ShowTexts();
  if (_confirmButton && !Text("YES_BUTTON").empty()) _confirmButton->SetInteractable(isReachable);
  if (_closeButton && Asked<bool>("IS_CLOSE_BUTTON_ACTIVE")) {
    const float scale = isReachable ? 1 : 1.25f;
    _closeButton->OwnObject().SetLocalScale({scale, scale, 1});
  }
}
