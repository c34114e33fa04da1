/*
 * Checks QueryPath::Parse by turning its result back into one line of text and comparing that with
 * a table of expected texts. ParseAndDescribe parses the text and has Describe spell out each
 * segment. The word "invalid" stands for a text that Parse refuses with std::invalid_argument; any
 * other exception leaves the function and fails the test.
 */
#include "devtools/automation/query_path.h"

#include <gmock/gmock.h>

namespace velkor::devtools {
namespace {

std::string Describe(const QueryPath::Segment& segment) {
  return segment.kind + segment.name + (segment.filter.empty() ? "" : "[" + segment.filter + "]");
}

/// "/scene|//|/Card[2]|.Text", then "=value" or the arguments, "(a|b)", behind their target.
std::string ParseAndDescribe(std::string_view text) try {
  const QueryPath path = QueryPath::Parse(text);
  std::vector<std::string> selectors;
  for (const auto& segment : path.selectors) selectors.push_back(Describe(segment));
  std::string described = fmt::format("{}", fmt::join(selectors, "|"));
  // The target stands apart from the selectors: "/scene/Title.Text.Text=a/b.c(d)=e" leaves /scene,
  // /Title and .Text as selectors and the last .Text as target. All behind the first equals sign
  // is the value, even the second one.
  if (path.action == QueryPath::Action::Set) return described + " " + Describe(path.target) + "=" + path.value;
  if (path.action == QueryPath::Action::None) return described;
  return fmt::format("{} {}({})", described, Describe(path.target), fmt::join(path.arguments, "|"));
} catch (const std::invalid_argument&) {
  return "invalid";
}

TEST(QueryPathTest, PathsSayWhatToChooseAndWhatToDo) {
  // Slashes inside a filter and commas inside quotes or braces must not split, and a brace within
  // a quoted string does not end the argument.
  const std::pair<std::string_view, std::string_view> kCases[] = {
      {"/scene//Card[2].Text", "/scene|/|/Card[2]|.Text"},
      {"/scene//*[Text.Text=Ca. 3/4]", "/scene|/|/*[Text.Text=Ca. 3/4]"},
      {"/scene/Title.Text.Text=a/b.c(d)=e", "/scene|/Title|.Text .Text=a/b.c(d)=e"},
      {"/cheatmenu/open()", "/cheatmenu /open()"},
      {R"(/a/go(1, "two, three"  'fo"ur'))", R"(/a /go(1|two, three|fo"ur))"},
      {R"(/a/go({"P": {"x": "}"}, "Q": 1}, 2))", R"(/a /go({"P": {"x": "}"}, "Q": 1}|2))"},
      {"", "invalid"},
      {"scene", "invalid"},
      {"/only=1", "invalid"},
      {"/a[b", "invalid"},
      {"/a/go(1", "invalid"},
      {"/a/go(\"1)", "invalid"},
      {"/a/go({1)", "invalid"},
      {"/a[1]b", "invalid"},
  };
  for (const auto& [text, described] : kCases) EXPECT_EQ(ParseAndDescribe(text), described) << text;
}

}  // namespace
}  // namespace velkor::devtools
