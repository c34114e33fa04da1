// docs/protocol.md is what people write other game servers from: its examples are what the client and the local server
// say to each other, and it names every call that a client may make.

#include "base/containers/collections.h"
#include "base/files.h"
#include "base/text/text.h"
#include "tests/support/slot_fixture.h"

#include <set>

namespace velkor::startup {
namespace {

using server::HttpHeaders;
using testing::IsEmpty;

constexpr std::string_view kMore = "…";  // stands for members that the page leaves out

struct Exchange {
  std::string method, path;
  HttpHeaders headers;
  Json body, reply;
};

std::string ReadPage() { return ReadFile("docs/protocol.md").value(); }

/// The content of the code block that begins there with ```http or ```json.
std::string_view BlockAt(std::string_view page, size_t at) {
  // Skips the rest of the opening fence line, so that only the block's content is returned, up to
  // the next fence.
  const size_t begin = page.find('\n', at) + 1;
  return page.substr(begin, page.find("```", begin) - begin);
}

/// A request as it is sent: "POST session", headers, an empty line, the body.
Exchange ParseRequest(std::string_view text) {
  // A request without a body has no empty line, and find() then gives npos. Capped to the size, it
  // makes the whole text the head and leaves an empty body, where substr(npos) would throw.
  const size_t end = std::min(text.find("\n\n"), text.size());
  const std::vector<std::string_view> lines = Split(Trim(text.substr(0, end)), '\n');
  // "POST session" is split at its first blank into the method "POST" and the path "session".
  const size_t blank = lines[0].find(' ');
  Exchange request{std::string(lines[0].substr(0, blank)), std::string(lines[0].substr(blank + 1)), {}, {}, {}};
  for (const std::string_view line : std::span(lines).subspan(1)) {
    const size_t colon = line.find(": ");
    request.headers.Set(line.substr(0, colon), line.substr(colon + 2));
  }
  // Without a body the member keeps its default Json, the same value that the recording side uses
  // for a body that isn't an object.
  if (const std::string_view body = Trim(text.substr(end)); !body.empty()) request.body = Json::Parse(body);
  return request;
}

std::vector<Exchange> ReadExamples(std::string_view page) {
  constexpr std::string_view kRequest = "```http\n", kReply = "```json\n";
  std::vector<Exchange> examples;
  for (size_t at = page.find(kRequest); at != page.npos; at = page.find(kRequest, at + 1)) {
    examples.push_back(ParseRequest(BlockAt(page, at)));
    // The reply is the next JSON block after the request, wherever it stands. Each request on the
    // page therefore needs its own reply block, or it would be paired with that of a later
    // example.
    examples.back().reply = Json::Parse(BlockAt(page, page.find(kReply, at)));
  }
  return examples;
}

/// What is shown and isn't there, or is there and isn't shown. Empty when the shapes are the same.
std::string FindDifference(const Json& shown, const Json& real, const std::string& place) {
  // Only the kinds are compared, never the values: 5 and 700 are alike, 5 and "5" are not.
  const auto kindOf = [](const Json& json) {
    return std::tuple(json.IsMissing(), json.IsObject(), json.IsArray(), json.IsText(), json.IsNumber(), json.IsBool());
  };
  if (kindOf(shown) != kindOf(real)) return fmt::format("{} is {}", place, real.Describe());
  std::string difference;
  // The first element stands for the whole array. If either array is empty there is nothing to
  // compare, and they count as alike.
  if (shown.IsArray() && shown.Size() > 0 && real.Size() > 0) return FindDifference(shown[0], real[0], place + "[0]");
  if (!shown.IsObject()) return {};
  for (const auto& [key, value] : shown.Members()) {
    // The first difference found is kept and the later ones are passed over, so a message names
    // one place, such as "the reply/a/b".
    if (difference.empty() && key != kMore)
      difference = FindDifference(value, real[key], fmt::format("{}/{}", place, key));
  }
  for (const auto& [key, value] : real.Members()) {
    // A "…" member permits additional real members in its own object only, not in those nested
    // within. Shown {"a":1} against real {"a":2,"b":3} gives "b isn't shown"; with "…" beside "a"
    // the two are alike.
    if (difference.empty() && !shown[kMore] && shown[key].IsMissing())
      difference = fmt::format("{}/{} isn't shown", place, key);
  }
  return difference;
}

std::string FindDifference(const Exchange& shown, const Exchange& real) {
  // Checked in one direction: the headers on the page must be sent, while further ones that are
  // sent are no difference here.
  for (const auto& [name, value] : shown.headers) {
    if (!real.headers.Find(name)) return fmt::format("the header {} isn't sent", name);
  }
  const std::string difference = FindDifference(shown.body, real.body, "the request");
  return difference.empty() ? FindDifference(shown.reply, real.reply, "the reply") : difference;
}

struct ProtocolPageTest : SlotTest {
  ProtocolPageTest() {
    interceptor = [this](const server::HttpRequest& request) {
      server::HttpReply reply = server.Answer(request);
      // Text that doesn't begin with a brace, such as the empty body of a GET, is recorded as a
      // default Json instead of being parsed.
      const auto parse = [](const std::string& text) { return text.starts_with('{') ? Json::Parse(text) : Json(); };
      exchanges[RouteOf(request.method, request.path)].push_back(
          {request.method, request.path, request.headers, parse(request.body), parse(reply.body)});
      return reply;
    };
  }
  std::string RouteOf(std::string_view method, std::string_view path) const {
    // Cuts off the query and returns the name of the matching route pattern. An example on the
    // page and a real call with other ids thus end up under the same key. The path must belong to
    // a known route, as the result is dereferenced unchecked.
    return server.GetRoutes().Find(method, path.substr(0, path.find('?'))).route->name;
  }

  std::map<std::string, std::vector<Exchange>> exchanges;  // by route
};

TEST_F(ProtocolPageTest, ShowsWhatIsSent) {
  const std::string page = ReadPage();
  edition = "social";
  ASSERT_TRUE(OpenSlot());
  Force({"OneLine"});
  ASSERT_TRUE(Spin());
  ASSERT_TRUE(LeaveSlot());
  game = "OwlHours";
  ASSERT_TRUE(OpenSlot());
  Force({"TwoLinesAndScatter"});
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(WaitFor(slots::SpinState::WaitingForInput, 200));
  // A purchase is made as well, so that its calls are among the recorded ones. Its request comes
  // some time after the last tap, hence the wait below.
  for (const char* button : {"StoreButton", "Medium/Buy", "MockPaymentDialog/Ok"}) ASSERT_TRUE(Tap(button, 20));
  ASSERT_TRUE(RunUntil([this] { return exchanges.contains("POST purchase/v2/*"); }));

  const std::vector<Exchange> examples = ReadExamples(page);
  // Guards against a page whose blocks are no longer recognised: without examples the loop below
  // would pass by checking nothing.
  EXPECT_GE(examples.size(), 10u);
  for (const Exchange& shown : examples) {
    // This text remains if the route was never called. Otherwise one matching call is enough: the
    // comparison stops at the first empty difference, and if there is none, the last one is
    // reported.
    std::string difference = "it isn't sent";
    for (const Exchange& real : exchanges[RouteOf(shown.method, shown.path)]) {
      if (!difference.empty()) difference = FindDifference(shown, real);
    }
    EXPECT_THAT(difference, IsEmpty()) << shown.method << ' ' << shown.path;
  }
  for (const auto& [route, sent] : exchanges) {
    for (const auto& [name, value] : sent[0].headers)
      EXPECT_NE(page.find(fmt::format("`{}`", name)), page.npos) << name << " of " << route << " isn't explained";
  }
}

/// "GET saga/ZONE/leaderboard" of the page and "GET saga/*/leaderboard" of the server are the same.
std::string WithoutNames(std::string_view call) {
  std::string route;
  for (std::string_view segment : Split(call.substr(0, call.find('?')), '/')) {
    // A segment without a single lowercase letter counts as a name: "ZONE" and "*" both become
    // "*", while "v2" stays. Empty segments are dropped, so a doubled or trailing slash makes no
    // difference.
    const bool isName = std::ranges::none_of(segment, [](char c) { return c >= 'a' && c <= 'z'; });
    if (!segment.empty()) route.append(route.empty() ? "" : "/").append(isName ? "*" : segment);
  }
  return route;
}

TEST(ProtocolPage, NamesEveryCall) {
  // Those of the providers, whose own services these are, and of the machine that the local server runs on.
  constexpr std::string_view kOthers[] = {"ad-network", "analytics", "control",       "pages",
                                          "partner",    "publisher", "social-network"};
  const ManualClock clock;
  const server::GameServer server({.hasCheats = false}, clock);
  std::set<std::string> calls, named;
  for (const server::Routes::Route& route : server.GetRoutes().All()) {
    // Routes that differ only in their names become one entry of the set.
    if (!Contains(kOthers, route.segments.front())) calls.insert(WithoutNames(route.name));
  }
  const std::string page = ReadPage();
  // A call on the page is recognised by a backtick directly before the method and a blank after
  // it. It reaches to the closing backtick, and both marks are left out.
  for (const char* method : {"`GET ", "`POST ", "`PUT ", "`DELETE "}) {
    for (size_t at = page.find(method); at != page.npos; at = page.find(method, at + 1))
      named.insert(WithoutNames(std::string_view(page).substr(at + 1, page.find('`', at + 1) - at - 1)));
  }
  // Returns what is in the second set but not in the first. The algorithm needs sorted input,
  // which std::set provides. Used in both directions, it finds calls that the page omits as well
  // as calls that exist only on the page.
  const auto missingIn = [](const std::set<std::string>& some, const std::set<std::string>& all) {
    std::vector<std::string> missing;
    std::ranges::set_difference(all, some, std::back_inserter(missing));
    return missing;
  };
  EXPECT_THAT(missingIn(named, calls), IsEmpty()) << "the page lacks these";
  EXPECT_THAT(missingIn(calls, named), IsEmpty()) << "the server has no such calls";
}

}  // namespace
}  // namespace velkor::startup
