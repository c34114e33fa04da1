/*
 * Shows the configuration documents that have a file on this device and lets the page replace
 * them. An upload goes to the "/persistent" route, which writes the cached file; then
 * "/yendra/update" clears the document from the active cache. The page also lists the active A/B
 * tests.
 */
#include "devtools/automation/handler_yendra.h"

#include "base/log/static_logger.h"
#include "base/text/letter_case.h"
#include "base/text/text.h"
#include "config/documents/yendra_active_cache.h"
#include "config/documents/yendra_device_cache.h"
#include "config/documents/yendra_manifest.h"
#include "config/documents/yendra_model.h"
#include "devtools/automation/page.h"

#include <map>

namespace velkor::devtools {

using Reply = AutomationServer::Reply;

namespace {

// Both requests are synchronous (the `false`), so the file has been written before the update
// clears the document. The status shown is that of the update.
constexpr std::string_view kDocumentsScript = R"(
function upload(id, key, action) {
  const file = document.getElementById(id).files[0];
  if (!file) return;
  const request = new XMLHttpRequest();
  request.open("POST", action, false);
  request.send(file);
  update_yendra(key);
}
function update_yendra(key) {
  const request = new XMLHttpRequest();
  request.open("GET", "/yendra/update?key=" + key, false);
  request.send();
  const status = document.getElementById("uploadstatus-" + key);
  status.textContent = request.status == 200 ? "OK" : "Fail";
  status.style.color = request.status == 200 ? "" : "red";
}
)";

}  // namespace

Reply HandlerYendra::Serve(const AutomationServer::Request& request, std::string_view path) const {
  if (EqualIgnoringCase(path, "/update")) return Update(request.query);
  if (!path.empty()) return AutomationServer::Text("There is only /yendra/update.\n", 404);

  const std::string body = fmt::format(
      "<div class=\"container\"><table class=\"table table-hover\">\n"
      "<thead><tr class=\"table-info\"><th>ConfigId</th><th>Version</th><th>Segment</th><th>Overlay</th><th>Source</th>"
      "<th>File</th><th>Status</th><th></th></tr></thead>\n<tbody>\n{}</tbody></table></div>\n"
      "<div class=\"container\">ActivatedSegments<br>{}</div>\n",
      MakeRows(), EscapeHtml(root_.Get<config::YendraModel>().GetABTests().ToText()));
  return AutomationServer::Html(MakePage("Configuration documents", kDocumentsScript, body));
}

std::string HandlerYendra::MakeRows() const {
  const auto& manifest = root_.Get<config::YendraModel>().Manifest();
  // AutomationServer::Find turns this into a reply with status 400.
  if (!manifest) throw std::runtime_error("There is no manifest yet.");
  // The map sorts the rows by id, whatever the order in the manifest.
  std::map<std::string, std::string> rows;
  for (const auto& [id, item] : manifest->manifestList) {
    const auto file = root_.Get<config::YendraDeviceCache>().FindFile(id, item);
    if (!file) continue;
    const std::string key = EscapeHtml(id), name = EscapeHtml(file->filename().string());
    // The id reaches the script through data-key, not inside onclick: a browser undoes HTML
    // escapes before it reads the script, so a quote in an id would end the string there. The
    // upload path has no leading slash and is resolved against "/yendra", which gives
    // "/persistent/yendra/cache/...".
    rows[id] = fmt::format(
        "<tr><td class=\"text-nowrap\">{0}</td><td class=\"text-nowrap\">{2}</td><td class=\"text-nowrap\">{3}</td>"
        "<td class=\"text-nowrap\">{4}</td>"
        "<td class=\"text-nowrap\"><a href=\"/persistent/yendra/cache/{1}\">View</a></td>"
        "<td class=\"text-nowrap\"><input type=\"file\" id=\"fileupload-{0}\"> <button class=\"btn btn-info\" "
        "data-key=\"{0}\" data-file=\"persistent/yendra/cache/{1}\" "
        "onclick=\"upload('fileupload-' + this.dataset.key, this.dataset.key, this.dataset.file)\">Upload</button></td>"
        "<td id=\"uploadstatus-{0}\"></td></tr>\n",
        key, name, item.version, config::ToText(item.segmentConfigOverlayId), config::ToText(item.configOverlayId));
  }
  std::string all;
  for (const auto& [id, row] : rows) all += row;
  return all;
}

// Catches its own errors, so they are logged and reply with 500 instead of the 400 from Find. The
// script shows "Fail" for either.
Reply HandlerYendra::Update(std::string_view query) const try {
  const auto parameters = ParseQueryString(query);
  // Without a key nothing is cleared, and the reply is still 200.
  if (const std::string* key = parameters.Find("key")) root_.Get<config::YendraActiveCache>().Clear(*key);
  return AutomationServer::Text("");
} catch (const std::exception& error) {
  QvLog::LogError("The document can't be reloaded: {}", error.what());
  return AutomationServer::Text(error.what(), 500);
}

}  // namespace velkor::devtools
