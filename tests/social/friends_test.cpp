/*
 * Plays whole sessions through the menu, the inbox and the provider's dialogs and checks who gets
 * gifts, invitations and messages. Most tests run once for each edition, with its name as the
 * parameter that goes into StartAtHome. Interceptors and bindings are set before that call, so
 * that they already hold during the start; an interceptor counts, changes or refuses requests and
 * hands the rest to server.Answer. The inbox has to be opened before PressRow, which only sees
 * rows that are active. RunFor and RunUntil let the program go on, while hours pass through the
 * shift of the server's clock.
 */
#include "config/texts/localized_text.h"
#include "framework/event_manager.h"
#include "network/session_controller.h"
#include "social/inbox/inbox_system.h"
#include "social/requests/social_request_controller.h"
#include "tests/social/edition_fixture.h"
#include "tests/support/recorded_events.h"
#include "tests/support/test_context.h"
#include "ui/dialogs/alerts/i_alert_manager.h"

#include <regex>

namespace velkor::social {
namespace {

using testing::Values;

// The parameter comes from a second base, so that EditionTest itself stays free of it and also
// serves a plain TEST_F below.
struct FriendsTest : EditionTest, testing::WithParamInterface<std::string> {
  // The wait lets the rows appear, because PressRow looks for them just once.
  void OpenInbox() {
    TapInMenu("MainMenu/Inbox");
    RunFor(1.5);
  }
  /// Presses the first row of that title in the open inbox. False when none has a button.
  bool PressRow(std::string_view title) {
    // Rows are numbered from 1 without a gap, so the first number that isn't found ends the
    // search.
    for (int number = 1;; ++number) {
      const std::string row = fmt::format("InboxDialog/Row{}", number);
      const GameObject* view = FindActive(row);
      if (!view) return false;
      // Compares the key of the title, not the translated text. A row whose button is gone is
      // passed over, which is why pressing the same title again reaches the next gift.
      if (view->Require<config::LocalizedText>("Title").Key() != title || !FindActive(row + "/Button")) continue;
      // The result is kept before the wait, in which replies arrive and the rows may change.
      const bool isPressed = bool(Tap(row + "/Button"));
      RunFor(3);
      return isPressed;
    }
  }
  /// Whether the player sends a message to friends through the provider.
  static bool IsMessage(const server::HttpRequest& request) {
    // Asking for POST keeps out requests that only read messages.
    return request.method == "POST" &&
           (request.path.ends_with("messages/send") || request.path.ends_with("apprequests"));
  }
  /// The server takes it, but no message reaches the friends.
  void SendUnheardGift() {
    // Stays in place after this method returns, so messages of later starts are refused and
    // counted as well. That is why the count is a member and not a local variable.
    interceptor = [this](const server::HttpRequest& request) {
      if (!IsMessage(request)) return server.Answer(request);
      ++unheard_;
      return server::HttpReply{502, {}, ""};
    };
    StartAtHome(GetParam());
    SignIn();
    OpenInbox();
    // A failed ASSERT leaves only this method; the test that called it goes on.
    ASSERT_TRUE(PressRow("INBOX/SEND_TITLE"));
  }
  // Needs the interceptor of SendUnheardGift, without which nothing is counted. Setting the count
  // back first leaves out the message of the press itself, and the wait gives the started program
  // time to send again.
  int CountMessagesOfStart() {
    unheard_ = 0;
    StartAtHome(GetParam());
    RunFor(3);
    return unheard_;
  }

 private:
  int unheard_ = 0;
};
// The generator puts the edition at the end of the test's name, as in
// TheMenuSignsInAndThenInvites/partner. GoogleTest accepts only letters, digits and underscores
// there.
INSTANTIATE_TEST_SUITE_P(, FriendsTest, Values("partner", "social"), [](const auto& info) { return info.param; });

TEST_P(FriendsTest, TheMenuSignsInAndThenInvites) {
  StartAtHome(GetParam());
  TapInMenu("ProviderMenu/Login");
  // Being logged in isn't enough: both messages of the sign-in have to be there before Settle, or
  // they would get in the way of the invitation.
  ASSERT_TRUE(RunUntil([this] { return Flow().IsLoggedIn() && messages.size() >= 2; }));
  Settle();

  // From here on the test answers the dialogs itself, so they have to stay open.
  dismissesMessages = false;
  // Dialogs are held back as long as this subscription lives. End releases the one that waits, and
  // only then can its Ok be tapped.
  Subscription spin = Get<ui::IDialogQueueManager>().SuppressDialogsUnderPriority(ui::DialogsHeldBackBy::Spin);
  TapInMenu("ProviderMenu/AppRequest");
  RunFor(2);
  EXPECT_FALSE(FindActive("GenericDialog")) << "it waits for the spin";
  spin.End();
  ASSERT_TRUE(TapInDialog("Ok"));
  EXPECT_TRUE(RunUntil([this] { return TextOf("NP-messageText") == "Your invitation is on its way."; }, 5));
}

TEST_P(FriendsTest, TheStandInOfAProviderAsksAndThePlayerWaitsAfterwards) {
  StartAtHome(GetParam());
  Tell("social-network/next", Json::Object({{"User", "anna"}, {"IsAsked", true}}));
  TapInMenu("ProviderMenu/Login");
  ASSERT_TRUE(RunUntil([this] { return FindActive("MockSignIn/Ok"); }));
  RunFor(1);
  // The back button counts as a refusal: the dialog closes, nobody is signed in and no alert is
  // left over.
  EXPECT_TRUE(Get<ui::IAlertManager>().OnAndroidBackButtonPressed());
  Settle();
  EXPECT_FALSE(Flow().IsLoggedIn());
  EXPECT_FALSE(FindActive("AlertAnchor/Body"));

  // The reply takes 5, so the look after 2 falls into the wait. RunUntil then outlasts the rest of
  // it.
  server.Misbehave({.path = "auth", .trouble = server::Trouble::Delay, .seconds = 5});
  TapInMenu("ProviderMenu/Login");
  ASSERT_TRUE(TapInDialog("MockSignIn/Ok"));
  RunFor(2);
  EXPECT_TRUE(FindActive("WaitingAlert")) << "nothing else can be opened meanwhile";
  EXPECT_TRUE(RunUntil([this] { return Flow().IsLoggedIn(); }));
  Settle();
  EXPECT_FALSE(FindActive("WaitingAlert"));
}

TEST_P(FriendsTest, GiftsAreCollectedOnceAndReachTheFriend) {
  StartAtHome(GetParam());
  SignIn();
  // No real count is negative, so the 0 expected below can only come from an update.
  int badge = -1;
  const Subscription count =
      Get<EventManager>().inboxMessageCountUpdated.AddListener([&badge](int value) { badge = value; });
  const auto gifts = [this] { return Get<ISocialRequestController>().GetCachedAppRequests(); };
  // Names the next user before signing out, since the following SignIn takes whoever was named
  // last. The cache has to be empty in between, or one player would see the gifts of another.
  const auto switchTo = [this](const char* user) {
    Get<ui::IDialogQueueManager>().DismissAllDialogs();
    Tell("social-network/next", Json::Object({{"User", user}}));
    Flow().Logout();
    Settle();
    EXPECT_TRUE(Get<ISocialRequestController>().GetCachedAppRequests().empty());
    SignIn();
  };
  ASSERT_EQ(gifts().size(), 3u);
  // The size of a gift is taken from the server's rules, so the expected sums follow when these
  // change.
  const Decimal before = Credits(), gift = InChips(server.GetWorld().ReadRules("Gifts")["Bets"]);
  OpenInbox();
  messages.clear();
  // One press collects all three gifts, hence three times the amount.
  ASSERT_TRUE(PressRow("INBOX/ALL_GIFTS_TITLE"));
  EXPECT_EQ(Credits(), before + gift * 3);
  EXPECT_EQ(badge, 0) << "neither the news, which were seen, nor the row that sends";
  EXPECT_THAT(messages, testing::ElementsAre("INBOX/SEND_TITLE")) << "it asks before it sends gifts back";

  switchTo("ben");
  OpenInbox();
  EXPECT_EQ(gifts().size(), 3u) << "Anna's has waited for him, too";
  // Ben collects two of his three gifts and then sends. The second press on the sending row fails
  // because the row has no active button any more.
  for (int gift = 0; gift < 2; ++gift) ASSERT_TRUE(PressRow("INBOX/GIFT_TITLE"));
  EXPECT_TRUE(PressRow("INBOX/SEND_TITLE"));
  EXPECT_FALSE(PressRow("INBOX/SEND_TITLE")) << "each friend has got a gift, and gets no other for some hours";

  switchTo("anna");
  // Her first three gifts are used up, so the only one left is Ben's.
  ASSERT_EQ(gifts().size(), 1u);
  EXPECT_EQ(gifts()[0].fromName, "Ben Fielding");
  OpenInbox();
  ASSERT_TRUE(PressRow("INBOX/GIFT_TITLE"));
  // Three gifts from the first visit and Ben's make four. Signing out and in again has neither
  // lost nor repeated any.
  EXPECT_EQ(Credits(), before + gift * 4);
}

TEST_P(FriendsTest, AGiftOfGemsIsNamed) {
  analytics::RecordedEvents events;
  bind = [&events](TestModule& module) { module.Rebind<analytics::IEventTracker>().To(events).CrossContext(); };
  interceptor = [this](const server::HttpRequest& request) {
    // The server answers first and so books the gift as usual; only what the program is told about
    // it is changed.
    server::HttpReply reply = server.Answer(request);
    if (request.method != "POST" || !request.path.starts_with("gifts")) return reply;
    Json gift = Json::Parse(reply.body);
    // A reply that has Awards gets 700 credits and 3 gems, the other form is turned into 3 gems
    // alone. The two presses below meet one form each.
    gift["Awards"] ? gift.Set("Awards", Json::Object({{"Credits", 700}, {"Premium", 3}}))
                   : gift.Set("AwardCurrencyType", "Premium").Set("AmountCollected", 3);
    reply.body = gift.ToText();
    return reply;
  };
  StartAtHome(GetParam());
  SignIn();
  OpenInbox();
  events.lines.clear();
  ASSERT_TRUE(PressRow("INBOX/GIFT_TITLE"));
  // The first gift stands in the second row, because the row that collects all of them comes
  // before it.
  EXPECT_EQ(TextOf("InboxDialog/Row2/Text"), "Gems for you: 3.");
  ASSERT_TRUE(Tap("InboxDialog/Row1/Button"));
  EXPECT_TRUE(RunUntil([this] { return TextOf("InboxDialog/Row1/Text") == "700 chips for you, gems: 3."; }, 1));
  // One recorded line with the 3 is enough; other events may stand beside it.
  EXPECT_THAT(events.lines, testing::IsSupersetOf({testing::HasSubstr(R"("t1":3)")}));
  // The program reports to the local events, which are destroyed before the fixture is, so it has
  // to end first.
  StopProgram();
}

TEST_P(FriendsTest, TheInboxFetchesNewGiftsAndThanksAlsoFriendsWhoHaveSentNone) {
  StartAtHome(GetParam());
  Tell("social-network/next", Json::Object({{"User", "ben"}}));
  SignIn();  // from now on he sends his own
  Flow().Logout();
  Settle();
  Tell("social-network/next", Json::Object({{"User", "anna"}}));
  SignIn();
  OpenInbox();
  ASSERT_TRUE(PressRow("INBOX/ALL_GIFTS_TITLE"));
  EXPECT_FALSE(PressRow("INBOX/SEND_TITLE")) << "all of them have got one";

  Get<ui::IDialogQueueManager>().DismissAllDialogs();
  // Neither a start nor a sign-in follows, so the running program has to fetch the new gifts
  // itself.
  server.GetWorld().clock.shift += std::chrono::hours(25);
  Settle();
  OpenInbox();
  EXPECT_TRUE(PressRow("INBOX/ALL_GIFTS_TITLE"));
}

TEST_P(FriendsTest, TheNextGiftNeedsNotWaitForTheBalances) {
  StartAtHome(GetParam());
  SignIn();
  const Decimal before = Credits(), gift = InChips(server.GetWorld().ReadRules("Gifts")["Bets"]);
  // Two faults, as many as gifts are collected. The second press must succeed all the same, and
  // the right sum may come later.
  server.Misbehave({.path = "balances", .times = 2});
  OpenInbox();
  ASSERT_TRUE(PressRow("INBOX/GIFT_TITLE"));
  ASSERT_TRUE(PressRow("INBOX/GIFT_TITLE"));
  EXPECT_TRUE(RunUntil([&] { return Credits() == before + gift * 2; }));
}

TEST_P(FriendsTest, AGiftIsSentWhileTheQuestionWhomToInviteIsStillOpen) {
  StartAtHome(GetParam());
  SignIn();
  dismissesMessages = false;
  // Both paths get the delay, so the loop serves either edition. It keeps the question whom to
  // invite from opening before the gift is sent.
  for (const char* path : {"partner/messages/invitable", "social-network/me/invitable"})
    server.Misbehave({.path = path, .trouble = server::Trouble::Delay, .seconds = 5});
  TapInMenu("ProviderMenu/AppRequest");
  ASSERT_TRUE(TapInDialog("MainMenu/Inbox"));
  RunFor(1.5);
  ASSERT_TRUE(PressRow("INBOX/SEND_TITLE"));
  EXPECT_TRUE(TapInDialog("GenericDialog/NP-cancelButton")) << "no waiting alert covers it";
}

TEST_P(FriendsTest, GiftsNeedNoRestrictions) {
  // Set before the start, so that even the first question about restrictions fails.
  server.Misbehave({.path = "gifts/restrictions", .trouble = server::Trouble::Status, .times = 0, .status = 404});
  StartAtHome(GetParam());
  SignIn();
  OpenInbox();
  EXPECT_TRUE(PressRow("INBOX/SEND_TITLE"));
  // The server has named no restrictions, yet the row has lost its button after one gift.
  EXPECT_FALSE(PressRow("INBOX/SEND_TITLE"));
}

TEST_P(FriendsTest, FriendsOnlyHearOfAGiftThatTheServerHasTaken) {
  analytics::RecordedEvents events;
  bind = [&](TestModule& module) { module.Rebind<analytics::IEventTracker>().To(events).CrossContext(); };
  bool refuses = true;
  int announcements = 0;
  interceptor = [&](const server::HttpRequest& request) {
    announcements += IsMessage(request);
    // The refusal comes with status 200 and is told only by the code in the body, so the status
    // alone must not count as success. Sending uses PUT; collecting uses POST and goes through.
    if (refuses && request.method == "PUT" && request.path.starts_with("gifts/"))
      return server::HttpReply{200, {{"Content-Type", "application/json"}}, R"({"Code": "GiftNotValid"})"};
    return server.Answer(request);
  };
  StartAtHome(GetParam());
  SignIn();
  // Closes everything after the press, so that the next one starts from the menu again.
  const auto press = [&](std::string_view title) {
    OpenInbox();
    ASSERT_TRUE(PressRow(title));
    Get<ui::IDialogQueueManager>().DismissAllDialogs();
    Settle();
  };
  for (int gift = 0; gift < 3; ++gift) press("INBOX/GIFT_TITLE");
  press("INBOX/SEND_TITLE");
  EXPECT_EQ(announcements, 0);
  refuses = false;
  // The refused attempt has left the button in place. Now the server takes the gift, and exactly
  // one message follows.
  press("INBOX/SEND_TITLE");
  EXPECT_EQ(announcements, 1);
  for (const char* event : {"gf/rgf", "gf/90-sge", "gf/sgf"})
    EXPECT_THAT(events.lines, testing::Contains(testing::StartsWith(event)));
  StopProgram();
}

TEST_P(FriendsTest, AFriendHearsOnceOfEachGiftWhateverFails) {
  // Names the step that fails in the current round; empty means that all requests are answered.
  std::string_view trouble;
  std::string gift;  // the session that names the last one
  int messages = 0;
  interceptor = [&](const server::HttpRequest& request) {
    const bool isMessage = IsMessage(request);
    const bool isGift = request.method == "PUT" && request.path.starts_with("gifts/");
    // Refused before the server sees it, so this message really isn't delivered. A gift in trouble
    // is lost only after server.Answer: the server has taken it, and the program doesn't know.
    if (isMessage && (trouble == "message" || trouble == "restart")) return server::HttpReply{502, {}, ""};
    const server::HttpReply reply = server.Answer(request);
    // Cuts out what stands between "gifts/" and the last slash. In "gifts/abc/7" that slash is at
    // 9, so 3 characters from 6 on give "abc".
    if (isGift) gift = request.path.substr(6, request.path.rfind('/') - 6);
    if (isGift && trouble == "gift") return server::HttpReply{502, {}, ""};
    if (isMessage && request.body.find(gift) != request.body.npos) ++messages;
    return reply;
  };
  StartAtHome(GetParam());
  SignIn();
  // The count belongs to the whole loop and isn't set back between the rounds.
  for (int expected = 0; const std::string_view next : {"session", "gift", "message", "restart"}) {
    SCOPED_TRACE(next);
    server.GetWorld().clock.shift += std::chrono::hours(25);  // until when friends get no other gift
    OpenInbox();
    Get<ISocialRequestController>().DeleteAllAppRequest();
    RunFor(1);
    trouble = next;
    if (trouble == "session") Get<network::SessionController>().SessionExpired();
    ASSERT_TRUE(PressRow("INBOX/SEND_TITLE"));
    RunFor(20);
    // Only an expired session is mended within the same press. The expected counts here are 1, 1,
    // 2 and 3.
    EXPECT_EQ(messages, expected += trouble == "session");
    Get<ui::IDialogQueueManager>().DismissAllDialogs();
    Settle();
    trouble = {};
    // The trouble is over by now, so the gift that was kept can be announced: after a new start in
    // the last round, on opening the inbox in the others.
    next == "restart" ? StartAtHome(GetParam()) : OpenInbox();
    RunFor(3);
    // Each round but the first catches up by one message, which gives 1, 2, 3 and 4. A higher
    // number would mean that a friend heard twice.
    EXPECT_EQ(messages, expected += next != "session");
    Get<ui::IDialogQueueManager>().DismissAllDialogs();
    Settle();
  }
}

TEST_P(FriendsTest, AnExpiredGiftIsAnnouncedOnceMoreAtMost) {
  SendUnheardGift();
  // The first start tries within the time limit. The second comes 25 hours later and tries one
  // last time, and the third finds nothing left to send.
  for (const int expected : {1, 1, 0}) {  // it expires after the first
    EXPECT_EQ(CountMessagesOfStart(), expected);
    server.GetWorld().clock.shift += std::chrono::hours(25);
  }
}

TEST_P(FriendsTest, AGiftThatAnEarlierVersionHasKeptIsAnnouncedMoreThanOnce) {
  SendUnheardGift();
  auto& prefs = Get<PlayerPrefs>();
  const std::string kept = prefs.GetString(PlayerPrefsKey::OutgoingGifts);
  // Takes the comma in front along with the date, so the text stays valid JSON:
  // {"A":1,"ExpireDate":"x"} becomes {"A":1}.
  prefs.SetString(PlayerPrefsKey::OutgoingGifts, std::regex_replace(kept, std::regex(R"(,"ExpireDate":"[^"]*")"), ""));
  prefs.Save();
  // A gift without a date must survive the first failed attempt, so both starts announce it.
  for (int start = 0; start < 2; ++start) EXPECT_EQ(CountMessagesOfStart(), 1);
}

// A suite of its own, so that its test runs for one edition only. The tests of FriendsTest aren't
// repeated for it.
struct ProviderDialogTest : FriendsTest {};
INSTANTIATE_TEST_SUITE_P(, ProviderDialogTest, Values("social"));

TEST_P(ProviderDialogTest, APlayerWhoSendsNoMessageIsntAskedAgain) {
  int messages = 0;
  interceptor = [&](const server::HttpRequest& request) {
    if (!IsMessage(request)) return server.Answer(request);
    ++messages;
    // The request succeeds, but its body says that the player has cancelled. That is an answer and
    // no failure, so nothing may be kept for another attempt.
    return server::HttpReply{200, {}, R"({"cancelled": true})"};
  };
  StartAtHome(GetParam());
  SignIn();
  OpenInbox();
  ASSERT_TRUE(PressRow("INBOX/SEND_TITLE"));
  RunFor(3);
  // A new start and an opened inbox are the occasions on which an unsent message would be tried
  // again.
  StartAtHome(GetParam());
  OpenInbox();
  RunFor(3);
  EXPECT_EQ(messages, 1);
}

TEST_F(EditionTest, ARequestThatIsNoGiftGetsNoRow) {
  interceptor = [this](const server::HttpRequest& request) {
    server::HttpReply reply = server.Answer(request);
    if (request.path != "partner/messages") return reply;
    const Json gifts = Json::Parse(reply.body)["Messages"];
    // The forged list needs three messages; shorter replies pass unchanged.
    if (gifts.Size() < 3) return reply;
    // The first gets another type and other data, the second keeps its type but has data that
    // can't be read as a gift, and the third is left as it was. So one row is expected.
    const Json forged = Json::Array(
        {Json(gifts[0]).Set("Type", "reset").Set("Data", "cheats"), Json(gifts[1]).Set("Data", ".."), gifts[2]});
    reply.body = Json::Object({{"Messages", forged}}).ToText();
    return reply;
  };
  StartAtHome("partner");
  SignIn();
  EXPECT_EQ(std::ranges::count(Get<InboxSystem>().GetRows(), "INBOX/GIFT_TITLE", &InboxRow::title), 1);
}

TEST_P(FriendsTest, InvitingWhileSignedOutAsksToSignIn) {
  StartAtHome(GetParam());
  dismissesMessages = false;
  Get<ISocialRequestController>().OpenInviteDialog();
  // Closing the first dialog leads to a second one about the benefits, and its Ok ends the matter
  // without a sign-in.
  ASSERT_TRUE(TapInDialog("FacebookLoginDialog/NP-closeButton"));
  ASSERT_TRUE(TapInDialog("FacebookBenefitsDialog/Ok"));
  RunFor(2);
  EXPECT_FALSE(Flow().IsLoggedIn());

  // The same call asks again after a refusal, and this time the login button is used.
  Get<ISocialRequestController>().OpenInviteDialog();
  ASSERT_TRUE(TapInDialog("NP-logIntoFacebookBtn"));
  EXPECT_TRUE(RunUntil([this] { return Flow().IsLoggedIn(); }));
}

}  // namespace
}  // namespace velkor::social
