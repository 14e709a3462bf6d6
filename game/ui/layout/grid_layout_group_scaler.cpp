/*
 * Fits the cells of a grid to the width of a given rectangle when the size changes, scales the
 * spacing along with them, and puts both back when disabled.
 */
#include "game/ui/layout/grid_layout_group_scaler.h"

#include "object/type.h"

TYPE(GridLayoutGroupScaler, "Vantor.UI.Components.GridLayoutGroupScaler") {
  type.Base<Component>();
  type.Field("ParentRectTransform", &GridLayoutGroupScaler::_parentRectTransform);
}

void GridLayoutGroupScaler::OnEnabled() {
  const Ref<GridLayout> grid = GetComponent<GridLayout>();
  if (!grid) return;
  // Zero stands for not yet read, so a size once remembered outlasts later enablings.
  if (_initialCellSize == Vec2(0)) _initialCellSize = grid->Cell();
  if (_initialSpacing == Vec2(0)) _initialSpacing = grid->Spacing();
}

void GridLayoutGroupScaler::OnDisabled() {
  const Ref<GridLayout> grid = GetComponent<GridLayout>();
  if (!grid) return;
  grid->SetCell(_initialCellSize);
  grid->SetSpacing(_initialSpacing);
}

void GridLayoutGroupScaler::UpdateCellSize() {
  const Ref<GridLayout> grid = GetComponent<GridLayout>();
  if (!grid || !_parentRectTransform || grid->Columns() < 1) return;
  const float columns = float(grid->Columns());
  // With 900 wide, three columns and a spacing of 30 this is 300 - 45 = 255; from a first cell of
  // 300, a first spacing of 30 then becomes 25.5.
  const float cell = _parentRectTransform->Size().x / columns - 0.5f * columns * grid->Spacing().x;
  grid->SetCell(Vec2(cell));
  if (_initialCellSize.x > 0) grid->SetSpacing(_initialSpacing * (cell / _initialCellSize.x));
}
