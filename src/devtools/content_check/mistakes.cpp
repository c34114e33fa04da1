/*
 * Collects mistakes without repeats and gives each the file that its path lies in.
 * `DocumentReport` passes its findings to a shared `MistakeList`, and errors from reading are
 * first split into path and message.
 */
#include "devtools/content_check/mistakes.h"

namespace velkor::devtools {

void MistakeList::Add(ContentMistake mistake, std::string_view ending) {
  // Compared before the ending is added, so a mistake found with two models is listed once, with
  // the ending of the first.
  if (!known_.insert(mistake.ToText()).second) return;
  mistake.message += ending;
  mistakes_.push_back(std::move(mistake));
}

void DocumentReport::Add(std::string path, std::string message) const {
  // Looked up first, as `path` is moved away below.
  std::string file = document_.FileOf(path);
  mistakes_.Add({std::move(file), std::move(path), std::move(message)},
                model_.empty() ? "" : fmt::format(" (with the model {})", model_));
}

void DocumentReport::AddUnknown(std::string path, std::string_view what, std::string_view name,
                                std::string_view suggestion) const {
  AddProblem(std::move(path), fmt::format("there is no {} \"{}\"{}", what, name, suggestion));
}

void DocumentReport::Add(const JsonError& error) const {
  auto [path, message] = SplitError(error);
  Add(std::move(path), std::move(message));
}

std::pair<std::string, std::string> SplitError(const JsonError& error) {
  // Seen from one level further out, only an error without a path is at the outer place itself.
  const bool hasPath = !std::string_view(error.Within("_").what()).starts_with("_: ");
  const std::string text = error.what();
  // "Items[3].DelayMS: expected a number" is cut at 16, and the message starts at 18. Without a
  // path the text stays whole, even if it contains ": ".
  const size_t end = hasPath ? text.find(": ") : text.npos;
  return end == text.npos ? std::pair(std::string(), text) : std::pair(text.substr(0, end), text.substr(end + 2));
}

std::string PlaceOfLine(int line) { return fmt::format("line {}", line); }

}  // namespace velkor::devtools
