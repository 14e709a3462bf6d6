// MoreVantorHubIcons: all games in the hub's window, on as many shelves as they need.
//
//   "MoreVantorHubIcons": { "Window": ".", "Shelf": "UI/Hub/Row" }           // which has a UIIcon for every place
#include "assets/template.h"
#include "canvas/layout.h"
#include "canvas/scroll_view.h"
#include "game/core/scene/scene_objects.h"
#include "game/promotion/apps/creative.h"
#include "game/promotion/hub/hub_widgets.h"
#include "game/promotion/hub/more_vantor_view.h"
#include "game/promotion/hub/user_activity.h"
#include "object/type.h"

class MoreVantorHubIcons : public MoreVantorView {
  DESCRIBED;

 public:
  void Cache(std::shared_ptr<CachedAd> hub) override;
  void CreateLayout() override;

 private:
  void OnTextureLoaded(size_t index, Handle<Texture> texture);
  void OnTapped(const TappedApp& app) { ButtonTapped(app); }
  void FitWindow();

  Ref<ScrollView> _window;
  Handle<Template> _shelf;
  std::vector<TappedApp> _apps;
  size_t _missing = 0;  // textures that are still to come
};

TYPE(MoreVantorHubIcons, "Vantor.VantorNetwork.MoreVantorHubIcons") {
  type.Base<MoreVantorView>();
  type.Field("Window", &MoreVantorHubIcons::_window);
  type.Field("Shelf", &MoreVantorHubIcons::_shelf);
}

// A game whose icon was not fetched is left out; the others keep their numbers.
void MoreVantorHubIcons::Cache(std::shared_ptr<CachedAd> hub) {
  std::vector<Request<Handle<Texture>>> loads;
  int position = 0;
  for (const std::string& name : hub->Campaign->Apps) {
    const std::shared_ptr<AppMetadata> app = VantorNetworkCreativesConfiguration::GetAppMetadata(name);
    if (!app) continue;
    ++position;
    const Creative icon = Creative::Choose(app->IconURIInfo);
    if (!icon.IsFetched()) continue;
    _apps.push_back({app, icon.Name, "Ico", {}, position});
    loads.push_back(icon.LoadTexture());
    if (_apps.size() == size_t(AppLists::Most)) break;
  }
  _missing = _apps.size();
  if (_apps.empty()) return Cached(false);
  for (size_t i = 0; i < loads.size(); ++i)
    loads[i].Completed().Add(
        this, [this, i](const Request<>& loaded) { OnTextureLoaded(i, loaded.As<Handle<Texture>>().Result()); });
}

void MoreVantorHubIcons::OnTextureLoaded(size_t index, Handle<Texture> texture) {
  _apps[index].Icon = std::move(texture);
  if (--_missing > 0) return;
  std::erase_if(_apps, [](const TappedApp& app) { return !app.Icon; });  // some may be no pictures
  Cached(!_apps.empty());
}

// As few shelves as they need, each with as many as the others. What the window has no room for waits below.
void MoreVantorHubIcons::CreateLayout() {
  std::vector<std::vector<Ref<UIIcon>>> shelves;
  CanvasRect& content = *_window->Content;
  for (size_t places = 0; places < _apps.size(); places += shelves.back().size()) {
    SceneObject& shelf = Copy(_shelf->Root(), {.Parent = content.OwnObject()});
    ChangeLayersRecursively(shelf, OwnObject().Layer());
    shelves.push_back(shelf.GetAllBelow<UIIcon>());
    if (shelves.back().empty()) throw InvalidOperationError("A shelf without places");
  }
  auto next = _apps.begin();
  for (size_t shelf = 0; shelf < shelves.size(); ++shelf) {
    const size_t left = size_t(_apps.end() - next), below = shelves.size() - shelf, count = (left + below - 1) / below;
    for (size_t i = 0; i < shelves[shelf].size(); ++i) {
      const Ref<UIIcon>& icon = shelves[shelf][i];
      icon->OwnObject().SetActive(i < count);
      if (i >= count) continue;
      icon->SetupIcon(*next++);
      icon->ButtonTapped.Add(this, &MoreVantorHubIcons::OnTapped);
    }
  }
  if (shelves.size() < 3) UIContentContainer::Adjust(*this, -UIContentContainer::OneShelf);
  FitWindow();
  for (const TappedApp& app : _apps) UserActivity::CreativesDisplayed(app.App->Name, app.Creative);
}

void MoreVantorHubIcons::FitWindow() {
  constexpr float Smaller = 0.84f;  // so that a part of the next shelf shows: there is more
  CanvasRect& content = *_window->Content;
  Layout::Rebuild(content);
  const bool fits = content.Size().y <= CanvasRect::Of(OwnObject()).Size().y;
  _window->SetEnabled(!fits);
  if (fits) return;
  content.OwnObject().SetLocalScale(Vec3(Smaller));
  content.GetComponent<LayoutGroup>()->SetPadding({0, 14, 0, 14});
  content.SetAnchorMin({0, 1});
  content.SetAnchorMax({1, 1});
  content.SetPivot({0.5f, 1});
  content.SetAnchoredPosition({0, 0});
}
