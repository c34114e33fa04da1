#pragma once

#include <string>
#include <string_view>

namespace velkor::devtools {

/// For what is in a page or in an attribute: nothing in it counts as HTML.
std::string EscapeHtml(std::string_view text);

/// A whole page, with styles for "container", "table", "btn" and "form-control".
std::string MakePage(std::string_view title, std::string_view script, std::string_view body);

}  // namespace velkor::devtools
