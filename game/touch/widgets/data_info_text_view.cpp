/*
 * Writes numbers out as words and puts them into a text; UpdateView in the header joins the two
 * steps, so a derived class need only change FormatData.
 */
#include "game/touch/widgets/data_info_text_view.h"

#include "data/text.h"
#include "object/type.h"
#include "text/world_text.h"

TYPE(DataInfoTextView, "Vantor.UI.Components.Text.DataInfoTextView") {
  type.Base<Component>();
  type.Field("TextMesh", &DataInfoTextView::_textMesh);
  type.Method("UpdateText", &DataInfoTextView::UpdateText);
}

std::string DataInfoTextView::FormatData(int data) const { return std::to_string(data); }
std::string DataInfoTextView::FormatData(float data) const { return NumberText(data); }

void DataInfoTextView::UpdateText(const std::string& text) {
  // Without a TextMesh the update is dropped in silence.
  if (_textMesh) _textMesh->SetText(text);
}
