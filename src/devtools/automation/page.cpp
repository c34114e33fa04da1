/*
 * Turns plain text into HTML text, and wraps a title, a script and a body in one fixed page with
 * its own styles.
 */
#include "devtools/automation/page.h"

namespace velkor::devtools {

// One pass over the input, so the ampersands it writes aren't escaped again: "a & b" becomes "a
// &amp; b". Both kinds of quote are replaced, so the result fits attributes quoted either way.
std::string EscapeHtml(std::string_view text) {
  std::string escaped;
  for (const char c : text) {
    switch (c) {
      case '&':
        escaped += "&amp;";
        break;
      case '<':
        escaped += "&lt;";
        break;
      case '>':
        escaped += "&gt;";
        break;
      case '"':
        escaped += "&quot;";
        break;
      case '\'':
        escaped += "&#39;";
        break;
      default:
        escaped += c;
    }
  }
  return escaped;
}

// Only the title is escaped here. Script and body go in as they are, so callers must pass plain
// text through EscapeHtml first. Braces are doubled in the template because of fmt; those in the
// arguments need no doubling.
std::string MakePage(std::string_view title, std::string_view script, std::string_view body) {
  return fmt::format(R"(<!doctype html>
<html lang="en">
<head>
<meta charset="utf-8">
<title>{}</title>
<style>
body {{ font: 15px/1.4 sans-serif; color: #222; }}
.container {{ max-width: 1400px; margin: 24px auto; padding: 0 16px; }}
.table {{ border-collapse: collapse; width: 100%; }}
.table td, .table th {{ padding: 6px 10px; border-top: 1px solid #ddd; text-align: left; vertical-align: top; }}
.table-hover tbody tr:hover {{ background: #f4f4f4; }}
.table-info {{ background: #cfe8ef; }}
.text-nowrap {{ white-space: nowrap; }}
.preformatted {{ white-space: pre; }}
.form-control {{ width: 100%; min-width: 300px; }}
.btn {{ padding: 4px 12px; border: 0; border-radius: 4px; cursor: pointer; }}
.btn-info {{ background: #17809a; color: #fff; }}
</style>
<script>{}</script>
</head>
<body>
{}</body>
</html>
)",
                     EscapeHtml(title), script, body);
}

}  // namespace velkor::devtools
