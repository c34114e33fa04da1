/*
 * Maps a request's path to a file below folder_, then writes the body there for a POST and returns
 * the content otherwise.
 */
#include "devtools/automation/file_route.h"

#include "base/files.h"
#include "base/text/text.h"

namespace velkor::devtools {

using Reply = AutomationServer::Reply;

Reply FileRoute::Serve(const AutomationServer::Request& request, std::string_view path) const {
  std::filesystem::path file = folder_;
  int depth = 0;
  for (std::string_view name : Split(path.substr(std::min<size_t>(path.size(), 1)), '/')) {
    // Names are checked before they are appended, since an absolute path after /= would replace
    // the folder.
    if (!IsPlainFileName(name)) return AutomationServer::Text("That is no file here.\n", 404);
    file /= name;
    ++depth;
  }
  // "/a.txt" has depth 1 and is refused; "/yendra/a.txt" has 2 and goes on.
  if (depth < 2) return AutomationServer::Text("That is no file here.\n", 404);

  if (request.method == "POST") {
    if (request.body.empty()) return AutomationServer::Text("There is nothing to write.\n", 400);
    WriteFile(file, request.body);
    return AutomationServer::Text("");
  }
  const auto content = std::filesystem::is_regular_file(file) ? ReadFile(file) : std::nullopt;
  if (!content) return AutomationServer::Text("There is no such file.\n", 404);
  return AutomationServer::Text(*content);
}

}  // namespace velkor::devtools
