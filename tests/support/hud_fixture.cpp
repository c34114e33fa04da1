/*
 * Takes the client to its home screen before each test, and checks its meters against balances
 * asked of the server by a separate call. Such calls go out through a bare `ApiController`, past
 * the features that would otherwise make them. A common block can also go straight to the response
 * processor, with no call at all.
 */
#include "tests/support/hud_fixture.h"

#include "base/reflect/fields.h"
#include "base/text/number_format.h"
#include "network/controllers/api_controller.h"
#include "network/models/common_response.h"

namespace velkor {
namespace {

using namespace network;

struct BonusReply {
  std::optional<CommonResponseBlock> common;
};
void Describe(Fields& f, BonusReply& r) { f("Common", r.common); }

// The using-declaration makes `Send` public here, so that the fixture can call it.
struct TestApi : ApiController {
  explicit TestApi(ApiDependencies& api) : ApiController(api, "") {}
  using ApiController::Send;
};

}  // namespace

void HudTest::SetUp() {
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  RunFor(1);
}

testing::AssertionResult HudTest::MetersReachTheServersBalances(double seconds) {
  std::string expected;
  const auto keep = [&expected](Balances& b) {
    expected = fmt::format("{} {} {}", FormatNumber(b.credits), FormatNumber(b.loyalty), FormatNumber(b.premium));
    return ApiCallbackResult::Ok;
  };
  // Not detached, unlike the call in `CollectHourlyBonus`: `keep` writes to the local `expected`,
  // which is gone once this function returns.
  const auto call = TestApi(Get<ApiDependencies>())
                        .Send<Balances>(CallKind::Essential, ReplyKind::NeverEmpty, Request::Get("balances"), {}, keep);
  const auto shown = [this] {
    return fmt::format("{} {} {}", Chips(), TextOf("LoyaltyMeter/Text"), TextOf("PremiumMeter/Text"));
  };
  // The full time passes even if the meters are right sooner. Without a reply `expected` stays
  // empty, and the check fails because `shown` has at least its two spaces.
  RunFor(seconds);
  if (shown() == expected) return testing::AssertionSuccess();
  return testing::AssertionFailure() << "the meters show " << shown() << ", the server has " << expected;
}

void HudTest::CollectHourlyBonus() {
  TestApi(Get<ApiDependencies>())
      .Send<BonusReply>(CallKind::Essential, ReplyKind::Result, Request::Post("hourlybonus/collect"))
      .Detach();
}

void HudTest::Receive(std::string_view commonBlock) {
  Get<CommonResponseProcessor>().Process(Read<CommonResponseBlock>(Json::Parse(commonBlock)), {});
}

}  // namespace velkor
