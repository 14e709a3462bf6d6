// MoreVantorHubIcons: all games in the hub's window, in one row or two.
//
//   "MoreVantorHubIcons": { "UpperRow": ["Upper/First", "Upper/Second"], "LowerRow": ["Lower/First", "Lower/Second"] }
#include <algorithm>

#include "game/promotion/apps/creative.h"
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
  void Fill(const std::vector<Ref<UIIcon>>& row, size_t first, size_t count);

  std::vector<Ref<UIIcon>> _upperRow, _lowerRow;
  std::vector<TappedApp> _apps;
  size_t _missing = 0;  // textures that are still to come
};

TYPE(MoreVantorHubIcons, "Vantor.VantorNetwork.MoreVantorHubIcons") {
  type.Base<MoreVantorView>();
  type.Field("UpperRow", &MoreVantorHubIcons::_upperRow);
  type.Field("LowerRow", &MoreVantorHubIcons::_lowerRow);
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
    if (_apps.size() == _upperRow.size() + _lowerRow.size()) break;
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
  std::erase_if(_apps, [](const TappedApp& app) { return !app.Icon; });
  Cached(!_apps.empty());
}

void MoreVantorHubIcons::CreateLayout() {
  const size_t upper = _apps.size() <= _upperRow.size() ? _apps.size() : (_apps.size() + 1) / 2;
  Fill(_upperRow, 0, upper);
  Fill(_lowerRow, upper, _apps.size() - upper);
  for (const TappedApp& app : _apps) UserActivity::CreativesDisplayed(app.App->Name, app.Creative);
}

void MoreVantorHubIcons::Fill(const std::vector<Ref<UIIcon>>& row, size_t first, size_t count) {
  for (size_t i = 0; i < row.size(); ++i) {
    row[i]->OwnObject().SetActive(i < count);
    if (i >= count) continue;
    row[i]->SetupIcon(_apps[first + i]);
    row[i]->ButtonTapped.Add(this, &MoreVantorHubIcons::OnTapped);
  }
  if (!row.empty()) row[0]->OwnObject().Parent()->SetActive(count > 0);
}
