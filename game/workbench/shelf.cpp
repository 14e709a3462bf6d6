#include "game/workbench/shelf.h"

#include "assets/assets.h"
#include "assets/catalogue.h"
#include "assets/template.h"
#include "game/scene/composites/state_toggle.h"
#include "object/type.h"

TYPE(Shelf, "Vantor.Workbench.Shelf") {
  type.Base<Component>();
  type.Field("Folder", &Shelf::_folder);
  type.Field("Columns", &Shelf::_columns);
  type.Field("Spacing", &Shelf::_spacing);
  type.Field("Arrow", &Shelf::_arrow);
  type.Method("Turn", &Shelf::Turn);
}

namespace {
std::vector<StoredAsset*> ExamplesIn(const std::string& folder) {
  return Catalogue::Get()->FindAll(folder, WantedAsset::Of<Template>());
}
std::string FolderOf(const StoredAsset& example) {
  return example.Packed->Path.substr(0, example.Packed->Path.rfind('/'));
}
}  // namespace

void Shelf::OnWake() {
  SceneObject& pages = SceneObject::Create("Pages", OwnObject());
  pages.SetActive(false);  // the toggle wakes when it knows its states
  _pages = pages.AddComponent<StateToggle>();
  std::string last;
  for (const StoredAsset* example : ExamplesIn(_folder)) {
    const std::string folder = FolderOf(*example);
    if (std::exchange(last, folder) == folder) continue;
    ToggleState& page = ToggleState::CreateToggleState(pages, folder);
    page.Entered.Add(this, &Shelf::Fill);
    page.Exited.Add(this, &Shelf::Clear);
    _pages->AddState(page);
  }
  pages.SetActive(true);
}

void Shelf::Turn() { _pages->ToggleNextState(); }

std::string Shelf::Page() const { return _pages->CurrentState()->Name(); }

std::vector<std::string> Shelf::InTheDark() const {
  std::vector<std::string> names;
  for (const Ref<SceneObject>& example : _examples)
    if (const Ref<SceneObject> dark = example ? example->Find("Dark") : nullptr; dark && dark->IsActive())
      names.push_back(example->Name());
  return names;
}

void Shelf::Fill(Ref<ToggleState> page) {
  for (const StoredAsset* stored : ExamplesIn(page->Name())) {
    if (FolderOf(*stored) != page->Name()) continue;
    const int place = int(_examples.size());
    const auto example = Packaged::Find<Template>(stored->Packed->Path);
    SceneObject& made = Copy(example->Root(), {.Parent = OwnObject()});
    made.SetLocalPosition(_spacing * Vec3(place % _columns, place / _columns, 0));
    if (const Ref<SceneObject> label = made.Find("Name")) label->Call("SetText", made.Name());
    _examples.push_back(made);
  }
}

void Shelf::Clear(Ref<ToggleState>) {
  for (const Ref<SceneObject>& example : std::exchange(_examples, {})) {
    if (!example) continue;
    example->SetActive(false);
    DestroyLater(example);
  }
}
