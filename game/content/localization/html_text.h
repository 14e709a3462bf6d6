#pragma once
#include <string>
#include <string_view>

// "&lt;b&gt; &eacute; &#233; &#xe9;" as the letters that are meant. What is no such reference stays.
std::string DecodeHtml(std::string_view text);
