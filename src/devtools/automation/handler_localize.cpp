/*
 * Builds a page with one row for each LocalizedText on an active object: its key, its translation
 * and a field with the text now shown. The button of a row calls the page's script, which sends
 * the new text to the scene route. That changes the `Text` and not the translation, so the next
 * Show of the LocalizedText overwrites it.
 */
#include "devtools/automation/handler_localize.h"

#include "config/localizer.h"
#include "config/texts/localized_text.h"
#include "devtools/automation/page.h"
#include "engine/scene/scene.h"
#include "engine/text/text.h"

namespace velkor::devtools {
namespace {

// The button's id is the row's number, which also ends the ids of the row's other elements. The
// value is encoded apart from the path, so that '&' or '?' in it stays part of the text. The
// Display column changes at once, without waiting for the reply.
constexpr std::string_view kTextsScript = R"(
function Update(row) {
  const value = document.getElementById("Input" + row.id).value.replaceAll("\\n", "\n");
  const path = document.getElementById("Path" + row.id).getAttribute("href");
  const request = new XMLHttpRequest();
  request.onload = () => { if (request.status == 200) console.log("Update Success:" + request.responseText); };
  request.open("GET", encodeURI(path) + "=" + encodeURIComponent(value));
  request.setRequestHeader("Content-Type", "application/x-www-form-urlencoded; charset=UTF-8");
  document.getElementById("Display" + row.id).textContent = value;
  request.send();
}
)";

// Writes a line break as a backslash and an "n", which the script's replaceAll turns back into a
// line break.
std::string OnOneLine(std::string_view text) {
  std::string line;
  for (const char c : text) c == '\n' ? line += "\\n" : line += c;
  return line;
}

}  // namespace

AutomationServer::Reply HandlerLocalize::Serve(const AutomationServer::Request&, std::string_view) const {
  const auto& texts = root_.Get<config::Localizer>();
  std::string rows;
  int number = -1;
  for (const GameObject* top : scene_.Roots()) {
    for (const auto* term : top->GetComponentsInChildren<config::LocalizedText>(true)) {
      // Counts inactive objects as well, so hiding one leaves a gap and the other rows keep their
      // numbers.
      ++number;
      const GameObject& object = term->Object();
      if (!object.IsActiveInHierarchy()) continue;
      const auto* label = object.GetComponent<Text>();
      fmt::format_to(std::back_inserter(rows),
                     "<tr><td>{1}</td><td><div class=\"preformatted\" id=\"Display{0}\">{2}</div></td>"
                     "<td><textarea rows=\"3\" class=\"form-control\" id=\"Input{0}\">{3}</textarea></td><td>",
                     number, EscapeHtml(term->Key()), EscapeHtml(texts.GetTranslation(term->Key())),
                     EscapeHtml(label ? OnOneLine(label->GetText()) : ""));
      // Without a `Text` there is nothing to set, so the row has an empty field and no button.
      if (label) {
        fmt::format_to(std::back_inserter(rows),
                       "<p hidden id=\"Path{0}\" href=\"/q/scene//*[iid={1}].Text.Text\"></p>"
                       "<button class=\"btn btn-info\" id=\"{0}\" onclick=\"Update(this)\">Update</button>",
                       number, object.CreationNumber());
      }
      rows += "</td></tr>\n";
    }
  }
  return AutomationServer::Html(MakePage("Texts", kTextsScript,
                                         fmt::format("<div class=\"container\"><table class=\"table table-hover\">\n"
                                                     "<thead><tr class=\"table-info\"><th>Key</th><th>Display</th>"
                                                     "<th>Input Text</th><th></th></tr></thead>\n<tbody>\n{}</tbody>"
                                                     "</table></div>\n",
                                                     rows)));
}

}  // namespace velkor::devtools
