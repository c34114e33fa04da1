#pragma once

#include "devtools/content_check/content_index.h"
#include "devtools/content_check/view_paths.h"

#include <string>
#include <string_view>

namespace velkor::devtools {

/// What sequence actions are given, by a document or by a script.
class ActionCheck {
 public:
  explicit ActionCheck(const ContentIndex& index) : index_(index) {}

  /// Of an entry of "Items" in a sequence.
  void Check(const JsonPlace& item, const ViewPaths& views, const DocumentReport& report) const;
  /// What is wrong in the parameters that a script gives to an action; empty if nothing is.
  std::string FindProblem(std::string_view method, const Json& params, const ViewPaths& views) const;
  /// Of an asset that isn't in its bundle.
  std::string FindAssetProblem(const Json& data) const;

 private:
  std::string FindTextProblem(std::string_view method, const Json& params) const;
  std::string FindMissingParam(std::string_view method, const Json& params) const;
  std::string FindLoopProblem(std::string_view method, const Json& params) const;

  const ContentIndex& index_;
};

/// Whether this member is the path of a view.
bool IsView(const JsonPlace& at);

}  // namespace velkor::devtools
