#include "game/grownups/settings/reading_page.h"

#include "game/ui/dialogs/dialog_builder.h"

void ShowReadingPage(const std::string& title, const std::string& text) {
  DialogBuilder page;
  page.FlowAction = "GO_TO_READING";
  page.TitleText = title;
  page.ScrollMessageText = text;
  page.ShowDialog();
}
