#include "canvas/drop_down.h"

#include <algorithm>

#include "assets/template.h"
#include "canvas/canvas_raycaster.h"
#include "object/type.h"

TYPE(DropDown, "Vantor.Engine.DropDown") {
  type.Base<Selectable>();
  type.Field("Caption", &DropDown::Caption);
  type.Field("List", &DropDown::List);
  type.Field("Item", &DropDown::Item);
  type.Field("Options", &DropDown::Options, &DropDown::SetOptions);
  type.Field("Value", &DropDown::Value, &DropDown::SetQuietly);
  type.Event("ValueChanged", &DropDown::ValueChanged);
  type.Method("SetValue", &DropDown::SetValue);
  type.Method("SetQuietly", &DropDown::SetQuietly);
  type.Method("SetOptions", &DropDown::SetOptions);
  type.Method("Open", &DropDown::Open);
  type.Method("Close", &DropDown::Close);
}

void DropDown::SetOptions(std::vector<std::string> options) {
  _options = std::move(options);
  SetQuietly(_value);
}

void DropDown::SetQuietly(int value) {
  _value = std::clamp(value, 0, std::max(0, int(_options.size()) - 1));
  if (IsActiveAndEnabled()) Show();
}

void DropDown::SetValue(int value) {
  int before = _value;
  SetQuietly(value);
  if (_value != before) ValueChanged(_value);
}

void DropDown::Show() {
  if (Caption) Caption->SetText(_options.empty() ? std::string() : _options[size_t(_value)]);
}

static void PutAbove(SceneObject& object, int order) {
  Ref<Canvas> canvas = object.GetComponent<Canvas>();
  if (!canvas) canvas = object.AddComponent<Canvas>();
  canvas->SetOwnOrder(true);
  canvas->SetSortLayer(canvas->Top().SortLayer());
  canvas->SetSortOrder(order);
  if (!object.GetComponent<CanvasRaycaster>()) object.AddComponent<CanvasRaycaster>();
}

void DropDown::Open() {
  constexpr int highest = 30000;
  Ref<Canvas> canvas = Canvas::Above(OwnObject());
  if (IsOpen() || !List || !Item || !canvas || !IsActiveAndEnabled() || !IsInteractable()) return;
  SceneObject& beside = SceneObject::Create("Beside", canvas->Top().OwnObject());
  _beside = beside;
  beside.SetLayer(OwnObject().Layer());
  CanvasRect& all = beside.AddComponent<CanvasRect>();
  all.SetAnchorMin({0, 0});
  all.SetAnchorMax({1, 1});
  all.SetSizeDelta({0, 0});
  beside.AddComponent<Image>().SetOwnColor({0, 0, 0, 0});
  beside.AddComponent<Button>().Clicked.Add(this, &DropDown::Close);
  PutAbove(beside, highest - 1);

  Item->SetActive(false);
  for (size_t i = 0; i < _options.size(); ++i) {
    SceneObject& item = Copy(*Item, {.Parent = Item->Parent()});
    _items.emplace_back(item);
    if (Ref<Label> label = item.GetBelow<Label>(Inactive::Include)) label->SetText(_options[i]);
    Ref<Button> button = item.GetComponent<Button>();
    if (!button) button = item.AddComponent<Button>();
    button->Clicked.Add(this, [this, i] {
      Close();
      SetValue(int(i));
    });
    item.SetActive(true);
  }
  List->SetActive(true);
  PutAbove(*List, highest);
}

void DropDown::Close() {
  if (!IsOpen()) return;
  DestroyLater(_beside);
  _beside = nullptr;
  for (const Ref<SceneObject>& item : std::exchange(_items, {}))
    if (item) DestroyLater(item);
  if (List) List->SetActive(false);
}

void DropDown::OnPointerClick(const PointerPtr&) { Open(); }
void DropDown::OnSubmit(const BasePtr&) { Open(); }
void DropDown::OnCancel(const BasePtr& event) {
  if (IsOpen()) event->Used = true;
  Close();
}

void DropDown::OnEnabled() {
  Selectable::OnEnabled();
  Show();
}
void DropDown::OnDisabled() {
  Close();
  Selectable::OnDisabled();
}
