/*
 * Checks how deep links are parsed, held back, opened, refused and reported. Links enter through
 * the native bridge or inside a push message, and the deep link manager acts on them once the
 * lobby is there and no dialog is open. The tests watch the slot, dialog or map that opens, the
 * log lines for rejected links and the analytics events. Launching and pausing go through the
 * simulated phone of the base fixture.
 */
#include "analytics/events/bi_events_list.h"
#include "config/localizer.h"
#include "platform/deep_links/deeplink_manager.h"
#include "player/player_progress_manager.h"
#include "tests/platform/simulated_phone.h"
#include "ui/dialogs/i_dialog_queue_manager.h"

namespace velkor::platform {
namespace {

constexpr const char* kSlotLink = "dunmarrow://open?deeplink=Game&actionid=LanternMoor&source=mail";

TEST(DeepLinkInfoTest, ReadsValidLinksAndRejectsMalformedOnes) {
  // The expected text is type/systemType/actionId. A type may be given by name or number, so 3
  // reads as Game, and a value keeps its escapes and any further = or ?. A link without a type is
  // valid and reads as None. Malformed are a Game or Coupon without an action id, a wrongly cased
  // or unknown type, a repeated key and a line break in a value.
  const std::pair<std::string_view, std::string_view> cases[] = {
      {"any://host/path?deeplink=Game&actionid=X&systemtype=Y", "Game/Y/X"},
      {"deeplink=3&actionid=a%20b=c?d", "Game//a%20b=c?d"},
      {"app://x?deeplink=Wallet", "Wallet//"},
      {"app://x?source=mail&&=", "None//"},
      {"app://x?deeplink=Game", "malformed"},
      {"app://x?deeplink=Coupon&actionid=", "malformed"},
      {"app://x?deeplink=game&actionid=X", "malformed"},
      {"app://x?deeplink=7", "malformed"},
      {"app://x?deeplink=Wallet&deeplink=Rewards", "malformed"},
      {"app://x?deeplink=Dialog&actionid=a\nb", "malformed"}};
  for (const auto& [url, expected] : cases) {
    const auto link = DeepLinkInfo::Parse(url);
    EXPECT_EQ(link ? fmt::format("{}/{}/{}", EnumName(link->type), link->systemType, link->actionId) : "malformed",
              expected)
        << url;
  }
}

// Feeds links in by the same bridge call throughout and takes an existing slot context as proof
// that a game opened.
struct DeepLinkTest : PhoneTest {
  void Open(const std::string& url) { Get<NativeBridge>().OpenDeeplink(url); }
  bool SlotOpens(double seconds = 20) {
    return RunUntil([this] { return SlotContext() != nullptr; }, seconds);
  }
};

TEST_F(DeepLinkTest, ALinkAtTheStartOpensItsTargetAfterTheLobby) {
  StartProgram();
  Open(kSlotLink);
  // The link counts as being processed at once, long before its slot can open.
  EXPECT_TRUE(Get<DeeplinkManager>().IsDeeplinkProcessing());
  ASSERT_TRUE(SlotOpens());

  const auto& loaded = analytics::BIEventsList::AppLoadComplete;
  EXPECT_TRUE(Events(fmt::format("{}/{}", loaded.awsEventGroup, loaded.awsEventName)).at(0)["dpl"].AsBool());
  EXPECT_EQ(Events("m/ao").at(0)["dp"].AsInt(), 1);
  // The whole object is compared, so an extra field would fail too. The link names no system type,
  // hence the empty "stp", and "ls" is its source parameter. "lt" is 0 here and 1 for a link that
  // came by push.
  EXPECT_EQ(Events("m/dpl").at(0),
            Json::Parse(R"({"lk": "Game", "lt": 0, "aid": "LanternMoor", "stp": "", "ls": "mail"})"));
}

TEST_F(DeepLinkTest, ALinkToALockedGameSaysSoAndDoesNotOpenIt) {
  dismissesMessages = true;
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  for (const char* url :
       {"deeplink=Game&actionid=MoonWheel", "deeplink=Game&actionid=MoonWheel&systemtype=BasicSlots"}) {
    // Cleared on each pass, so that exactly one refusal is expected for each form of the link.
    messages.clear();
    Open(url);
    EXPECT_FALSE(SlotOpens(5)) << url;
    EXPECT_THAT(messages, testing::ElementsAre("DIALOG/LINK_LOCKED_TITLE")) << url;
  }
  // The refusals must not block a later link to a game that is open to the player.
  Open("deeplink=Game&actionid=OwlHours");
  EXPECT_TRUE(SlotOpens());
}

TEST_F(DeepLinkTest, ALinkOpensTheSagaMapFromItsLevelOn) {
  dismissesMessages = true;
  Launch();
  Open("deeplink=SagaMap");
  RunFor(5);
  EXPECT_TRUE(IsHome());
  // The same link is ignored before this call and works after it, so the level alone makes the
  // difference.
  Get<player::PlayerProgressManager>().UpdateUserLevel(5);
  Open("deeplink=SagaMap");
  EXPECT_TRUE(RunUntil([this] { return FindActive("SagaMap"); }, 20));
}

TEST_F(DeepLinkTest, ALinkWaitsForDialogsAndNothingWithoutATargetDisplacesIt) {
  Launch();
  ASSERT_TRUE(Tap("MenuButton") && Tap("MainMenu/Help"));
  RunFor(1);
  Open(kSlotLink);
  // None of these has a target: a Coupon without an action id is malformed, the bare address has
  // no type, and the pushes carry no link. The slot link that is already waiting must survive them
  // and the pause. Only the Coupon is logged as malformed, hence the count of one.
  Open("dunmarrow://open?deeplink=Coupon");
  Open("dunmarrow://open");
  phone.Push(R"({"alert": "Hello"})");
  phone.Push("not JSON");
  Get<Device>().SetPaused(true);
  Get<Device>().SetPaused(false);
  EXPECT_FALSE(SlotOpens(5));
  EXPECT_EQ(CountLogged("malformed"), 1);

  ASSERT_TRUE(Tap("HelpDialog/NP-closeButton"));
  EXPECT_TRUE(SlotOpens());
}

TEST_F(DeepLinkTest, APushMessageWithoutALinkIsOnlyReported) {
  Launch();
  phone.Push(R"({"alert": "Hello"})");
  RunFor(3);
  // The app open event has "dp" 0 here, against 1 when a link started the program.
  EXPECT_EQ(Events("m/ao").at(0)["dp"].AsInt(), 0);
  EXPECT_TRUE(Events("m/dpl").empty());
  EXPECT_TRUE(IsHome());
}

TEST_F(DeepLinkTest, ALinkToWhatIsNotMeantForLinksIsDroppedAndBlocksNoLaterOne) {
  Launch();
  // A high level rules out that the links are dropped merely because the player has not got far
  // enough.
  Get<player::PlayerProgressManager>().UpdateUserLevel(20);
  for (const char* url : {"deeplink=Dialog&actionid=../Nothing", "deeplink=Dialog&actionid=HudMeta",
                          "deeplink=Dialog&actionid=LanternMoor", "deeplink=Dialog&actionid=AgeGateDialog",
                          "deeplink=Dialog&actionid=PunchCardsDialog", "deeplink=Dialog&actionid=MoonWheelJackpotHelp",
                          "deeplink=Game&actionid=Nothing", "deeplink=Game&actionid=LanternMoor&systemtype=Nothing",
                          "deeplink=Game&actionid=GreatWheel&systemtype=BasicWheel"}) {
    Open(url);
    RunFor(5);
    EXPECT_EQ(CountLogged("Dropped the deep link"), 1) << url;
    EXPECT_TRUE(IsHome() && !SlotContext()) << url;
  }
  // Dropped links leave no deep link event behind.
  EXPECT_TRUE(Events("m/dpl").empty());
  Open("deeplink=Dialog&actionid=StoreDialog");
  EXPECT_TRUE(RunUntil([this] { return FindActive("StoreDialog"); }, 5));
  // An open dialog holds links back, so the store has to go before the last link can open its
  // slot.
  Get<ui::IDialogQueueManager>().DismissAllDialogs();
  Open(kSlotLink);
  EXPECT_TRUE(SlotOpens());
}

TEST_F(DeepLinkTest, ALinkDuringASpinLosesNoChips) {
  // With animations on, the link arrives while the win is still being played out.
  skipsAnimations = false;
  ASSERT_TRUE(OpenSlot());
  Force({"BigWin"});
  ASSERT_TRUE(Tap("SpinButton"));
  Open(kSlotLink);
  RunFor(30);
  EXPECT_TRUE(IsIn(slots::SpinState::WaitingForInput));
  // Client and server must agree on the balance, and the meter must show that same number once the
  // slot is idle again.
  EXPECT_EQ(ClientChips(), ServerChips());
  EXPECT_EQ(TextOf("ChipMeter/Text"), Get<config::Localizer>().GetFormattedNumber(ServerChips()));
}

TEST_F(DeepLinkTest, APushDuringTheBootOpensItsLink) {
  StartProgram();
  phone.Push(Json::Object({{"deeplink", kSlotLink}}).ToText());
  ASSERT_TRUE(SlotOpens());
  EXPECT_EQ(Events("m/dpl").at(0)["lt"].AsInt(), 1);
  // The push must not cause a second app open event.
  EXPECT_EQ(Events("m/ao").size(), 1);
}

TEST_F(DeepLinkTest, ALaunchByLocalNotificationIsReportedOnceAndKeepsTheLink) {
  StartProgram();
  Open(kSlotLink);
  Get<NativeBridge>().OnLaunchWithLocalNotification();
  EXPECT_EQ(Events("m/ao").at(0)["ln"].AsInt(), 1);
  // Reporting the launch also resets the flag, so it cannot be reported twice.
  EXPECT_FALSE(Get<NativeBridge>().IsLaunchedByLocalNotification());
  EXPECT_TRUE(SlotOpens());
}

}  // namespace
}  // namespace velkor::platform
