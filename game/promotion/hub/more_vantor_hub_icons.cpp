// MoreVantorHubIcons: all games in the hub's window, in one row or two.
//
//   "MoreVantorHubIcons": { "Rows": ["Upper", "Lower"] }           // each with a UIIcon for every place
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
  size_t Places() const;

  std::vector<Ref<SceneObject>> _rows;
  std::vector<TappedApp> _apps;
  size_t _missing = 0;  // textures that are still to come
};

TYPE(MoreVantorHubIcons, "Vantor.VantorNetwork.MoreVantorHubIcons") {
  type.Base<MoreVantorView>();
  type.Field("Rows", &MoreVantorHubIcons::_rows);
}

namespace {
constexpr size_t MostLoaded = 32;  // however long a server's list is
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
    if (_apps.size() == MostLoaded) break;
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
  if (_apps.size() > Places()) _apps.resize(Places());
  Cached(!_apps.empty());
}

size_t MoreVantorHubIcons::Places() const {
  size_t places = 0;
  for (const Ref<SceneObject>& row : _rows) places += row->GetAllBelow<UIIcon>(Inactive::Include).size();
  return places;
}

// As few rows as they need, each with as many as the others.
void MoreVantorHubIcons::CreateLayout() {
  const size_t inRow = Places() / _rows.size(), rows = (_apps.size() + inRow - 1) / inRow;
  auto next = _apps.begin();
  for (size_t row = 0; row < _rows.size(); ++row) {
    _rows[row]->SetActive(row < rows);
    if (row >= rows) continue;
    const size_t left = size_t(_apps.end() - next), count = (left + rows - row - 1) / (rows - row);
    const std::vector<Ref<UIIcon>> icons = _rows[row]->GetAllBelow<UIIcon>(Inactive::Include);
    for (size_t i = 0; i < icons.size(); ++i) {
      icons[i]->OwnObject().SetActive(i < count);
      if (i >= count) continue;
      icons[i]->SetupIcon(*next++);
      icons[i]->ButtonTapped.Add(this, &MoreVantorHubIcons::OnTapped);
    }
  }
  for (const TappedApp& app : _apps) UserActivity::CreativesDisplayed(app.App->Name, app.Creative);
}
