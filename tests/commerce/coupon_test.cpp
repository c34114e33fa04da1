/*
 * Redeems coupons in the running program against a test server and reads the outcome from the
 * dialogs the player would see. A code is either typed into the menu's dialog or passed by Redeem
 * straight to the action router. ExpectError reads a refusal and goes back to the home screen, so
 * refusals can follow one another within a test. The form of a code is checked separately, without
 * the program.
 */
#include "base/text/number_format.h"
#include "commerce/coupons/coupon_system.h"
#include "config/localizer.h"
#include "engine/input/input.h"
#include "framework/server_time.h"
#include "meta/consumables/model/quessa_consumables_model.h"
#include "sequencer/routing/event_action.h"
#include "sequencer/routing/i_action_router.h"
#include "tests/support/hud_fixture.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::commerce {
namespace {

using server::Trouble;

struct CouponTest : HudTest {
  CouponTest() { dismissesMessages = false; }
  void Redeem(std::string code) {
    sequencer::EventAction action;
    action.system = sequencer::EventActionSystem::Coupon;
    Get<sequencer::IActionRouter>().StartAction(action.WithActionId(std::move(code)));
  }
  void Type(std::string_view text) {
    engine->scene.System<Input>().Type(text);
    RunFor(0.1);
  }
  bool CanRedeem() { return FindActive("Ok")->GetComponent<ui::BaseButton>()->IsButtonEnabled(); }
  /// Reads the error dialog and closes it.
  void ExpectError(std::string_view error) {
    SCOPED_TRACE(error);
    ASSERT_TRUE(RunUntil([this] { return FindActive("CouponInputDialog"); }));
    RunFor(0.5);
    EXPECT_EQ(TextOf("NP-messageText"),
              Get<config::Localizer>().GetTranslation(fmt::format("DIALOG/COUPON_ERROR_{}", error)));
    // Only INVALID leaves the input field open for another try, without the failure image. That
    // dialog is left by its close button, the others by Ok.
    const bool canRetry = error == "INVALID";
    EXPECT_EQ(FindActive("NP-couponCode") != nullptr, canRetry);
    EXPECT_EQ(FindActive("NP-failImage") == nullptr, canRetry);
    EXPECT_TRUE(CanRedeem()) << "after a typing error, the corrected code";
    ASSERT_TRUE(Tap(canRetry ? "NP-closeButton" : "Ok"));
    ASSERT_TRUE(RunUntil([this] { return IsHome(); }, 3));
  }
};

TEST_F(CouponTest, ACodeTypedFromTheMenuIsAwardedWhenItsDialogIsCollected) {
  ASSERT_TRUE(Tap("MenuButton"));
  ASSERT_TRUE(Tap("MainMenu/Coupon"));
  ASSERT_TRUE(Tap("NP-couponCode"));
  // Five characters are one too few. The next ten would make fifteen, of which the field keeps
  // twelve, and five backspaces then leave "foxfire".
  Type("foxfi");
  EXPECT_FALSE(CanRedeem());
  Type("re12345678");
  EXPECT_TRUE(CanRedeem());
  EXPECT_EQ(TextOf("NP-couponCode/text"), "foxfire12345");
  Type("\b\b\b\b\b");
  ASSERT_TRUE(Tap("Ok"));

  ASSERT_TRUE(RunUntil([this] { return FindActive("CurrencyAwardsDialog"); }));
  RunFor(3);
  const Json coupon = server.GetWorld().ReadRules("Coupons")[1];
  EXPECT_EQ(TextOf("Deltas/Chip/Text"), FormatNumber(coupon["Credits"].AsDecimal()));
  EXPECT_EQ(TextOf("Deltas/Premium/Text"), coupon["Premium"].ToText());
  EXPECT_FALSE(FindActive("Deltas/Loyalty"));
  // The meter must not give the award away early: it keeps the old balance until the dialog is
  // collected.
  EXPECT_EQ(Chips(), "1,000,000");
  PressBackKey();  // collects it, too
  EXPECT_TRUE(MetersReachTheServersBalances());
  EXPECT_EQ(Chips(), FormatNumber(1'000'000 + coupon["Credits"].AsDecimal()));

  // Capitals make no new coupon: this is the code that was typed in small letters above.
  Redeem("FOXFIRE");
  ExpectError("ALREADY_USED");
}

TEST_F(CouponTest, ItsDialogListsNoBoostersFromBefore) {
  const auto receiveBoosters = [this] {
    const auto boosters =
        Read<network::ConsumableStates>(Json::Parse(R"({"Inventory": {"FoxFire": {"Count": 3, "Delta": 3}}})"));
    Get<meta::QuessaConsumablesModel>().UpdateConsumables(boosters, Get<ServerTime>().GetServerTime());
  };
  // The round without a gift goes first, with boosters that arrived before the coupon and so must
  // not be listed as part of it.
  for (const bool isGift : {false, true}) {
    SCOPED_TRACE(isGift);
    if (!isGift) receiveBoosters();
    RunFor(1);
    Redeem(isGift ? "FOXFIRE" : "LANTERN");
    ASSERT_TRUE(RunUntil([&] {
      // Repeated on each poll, so that the boosters arrive between the redemption and the opening
      // of its dialog.
      if (isGift) receiveBoosters();
      return FindActive("CurrencyAwardsDialog");
    }));
    RunFor(1);
    EXPECT_EQ(FindActive("Deltas/Booster") != nullptr, isGift);
    ASSERT_TRUE(Tap("CurrencyAwardsDialog/Ok"));
    ASSERT_TRUE(RunUntil([this] { return !FindActive("CurrencyAwardsDialog"); }));
  }
}

TEST_F(CouponTest, EachRefusalSaysWhy) {
  // "UNKNOWN" has a valid form but no coupon, while the hyphen in "FOX-FIRE" breaks the form. Both
  // end in the same error.
  for (const auto& [code, error] : {std::pair{"SOLDOUT", "NO_MORE"},
                                    {"LASTYEAR", "EXPIRED"},
                                    {"UNKNOWN", "INVALID"},
                                    {"FOX-FIRE", "INVALID"},
                                    {"LOCKEDOUT", "LOCKED"},
                                    {"BROKEN", "OTHER"}}) {
    Redeem(code);
    ExpectError(error);
  }
  // A failed request gives no coupon error of its own, so the player gets the general one.
  server.Misbehave({.path = "coupon", .trouble = Trouble::Status});
  Redeem("LANTERN");
  ExpectError("OTHER");
}

TEST_F(CouponTest, ACouponWhoseReplyWasLostIsAwarded) {
  // The player must see the award and not ALREADY_USED, even if the coupon had been spent before
  // the reply was lost.
  server.Misbehave({.path = "coupon", .trouble = Trouble::Dropped});
  Redeem("LANTERN");
  EXPECT_TRUE(RunUntil([this] { return FindActive("CurrencyAwardsDialog"); }));
}

TEST_F(CouponTest, FiveUnknownCodesLockTheServerOutForAWhile) {
  for (int i = 0; i < 5; ++i) {
    Redeem("UNKNOWN");
    ExpectError("INVALID");
  }
  // A good code shows that the lock applies to the player's attempts and not to the code. The same
  // code works once ten minutes have passed.
  Redeem("LANTERN");
  ExpectError("LOCKED");
  clock.Advance(std::chrono::minutes(10));
  Redeem("LANTERN");
  EXPECT_TRUE(RunUntil([this] { return FindActive("CurrencyAwardsDialog"); }));
}

TEST_F(CouponTest, ARefusedSessionDoesNotLeaveTheWaitingAlertUp) {
  dismissesMessages = true;
  // The reply refuses the session, not the coupon, so the request ends without a coupon dialog to
  // take the waiting alert's place.
  server.Misbehave({.path = "coupon",
                    .trouble = Trouble::Status,
                    .status = 401,
                    .body = Json::Object({{"SessionAcquiredElsewhere", true}})});
  Redeem("LANTERN");
  RunFor(20);
  EXPECT_FALSE(FindActive("WaitingAlert"));
  EXPECT_THAT(messages, testing::Not(testing::IsEmpty()));
}

TEST(CouponFormTest, OnlySixToTwelveLettersAndDigitsAreSent) {
  for (const char* code : {"abcDE1", "ABCDEF123456"}) EXPECT_TRUE(CouponSystem::FrontendValidation(code)) << code;
  // Six umlauts take twelve bytes in UTF-8, so a check of the length alone would let them pass by
  // characters or by bytes.
  for (const char* code : {"abcde", "ABCDEF1234567", "abc def", "äöüäöü"}) {
    EXPECT_FALSE(CouponSystem::FrontendValidation(code)) << code;
  }
}

}  // namespace
}  // namespace velkor::commerce
