#pragma once

#include "devtools/content_check/content.h"

#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::devtools {

/// "b.json", "Views[2].Parent", "there is no view …". The path in a script is "line 12".
struct ContentMistake {
  std::string file, path, message;

  std::string ToText() const { return file + ": " + (path.empty() ? "" : path + ": ") + message; }
};

/// What the parts of the content check find.
class MistakeList {
 public:
  /// False when a file can't be read. What the others lack may be in it.
  explicit MistakeList(bool isComplete = true) : isComplete_(isComplete) {}

  void Add(std::string file, std::string path, std::string message) {
    Add({std::move(file), std::move(path), std::move(message)});
  }
  /// `ending` isn't looked at to tell whether the list has the mistake already.
  void Add(ContentMistake mistake, std::string_view ending = {});
  /// About something that no file has. Empty if there is no problem; left out when it may be in a file that can't be
  /// read.
  void AddProblem(std::string file, std::string path, std::string problem) {
    if (!problem.empty() && isComplete_) Add(std::move(file), std::move(path), std::move(problem));
  }
  void AddUnreadable(std::string file, std::string message) {
    Add(std::move(file), "", std::move(message));
    isComplete_ = false;
  }
  bool IsComplete() const { return isComplete_; }
  std::vector<ContentMistake> Take() { return std::move(mistakes_); }

 private:
  bool isComplete_;
  std::vector<ContentMistake> mistakes_;
  std::set<std::string> known_;
};

/// Reports the mistakes of one document, in the files that they are in.
class DocumentReport {
 public:
  /// `model` is the document whose variables are filled in; empty for the document as it is written.
  DocumentReport(const Content::Document& document, MistakeList& mistakes, std::string model = {})
      : document_(document), mistakes_(mistakes), model_(std::move(model)) {}

  void Add(std::string path, std::string message) const;
  /// About something that no file has, as in `MistakeList::AddProblem`.
  void AddProblem(std::string path, std::string problem) const {
    if (!problem.empty() && mistakes_.IsComplete()) Add(std::move(path), std::move(problem));
  }
  /// `suggestion` is what `SuggestName` says.
  void AddUnknown(std::string path, std::string_view what, std::string_view name, std::string_view suggestion) const;
  /// A value that can't be read, whose path is in the error.
  void Add(const JsonError& error) const;

  const Content::Document& Document() const { return document_; }
  const std::string& Model() const { return model_; }

 private:
  const Content::Document& document_;
  MistakeList& mistakes_;
  const std::string model_;
};

/// "Items[3].DelayMS" and "expected a number".
std::pair<std::string, std::string> SplitError(const JsonError& error);

/// The path of a mistake in a script.
std::string PlaceOfLine(int line);

}  // namespace velkor::devtools
