#pragma once
// A long text that fills the screen, for grown-ups. A line between <b> and </b> is a heading.
#include <string>

void ShowReadingPage(const std::string& title, const std::string& text);
