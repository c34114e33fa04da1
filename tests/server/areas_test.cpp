/*
 * Plays the client against a running server and checks the answers of its many areas:
 * configuration documents, purchases, gifts, rewards, sign-in, videos and crash reports. Most
 * tests join as a new player, send requests with that player's headers and compare the answers
 * with the rules the server itself reads, so amounts may change in the rules without breaking a
 * test. Time passes only when a test advances the clock. Where a request can't bring about a
 * state, the test changes the account in the server's world directly.
 */
#include "base/containers/collections.h"
#include "base/files.h"
#include "server/players/people.h"
#include "tests/server/server_fixture.h"
#include "tests/support/temporary_folder.h"

namespace velkor::server {
namespace {

using namespace std::chrono_literals;

struct ConfigurationTest : ServerTest {
  // The documents are written before the server is made anew with this folder, and the player
  // joins after that, because the session has to belong to the new server.
  ConfigurationTest() {
    WriteFile(content / "documents/HudMeta.json", R"({ "Images": "{ServerUrl}images/" })");
    WriteFile(content / "documents/Intro.lua", "return \"hello\"");
    server.emplace(GameServer::Options{.content = content.Path()}, clock);
    player = Join();
  }
  // Gives an object from the document's id to an array whose first element is the version, which
  // is the last part of the document's path.
  Json Versions() { return Ask(Request::Post("yendra/manifest", Json::Object(), player))["Manifest"]["ManifestList"]; }

  TemporaryFolder content;
  network::HttpHeaders player;
};

TEST_F(ConfigurationTest, TheManifestLeadsToTheDocuments) {
  const Json versions = Versions();
  // The two documents and ConfigsMap, which the server adds as a list of them.
  EXPECT_EQ(versions.Size(), 3);
  const std::string path = fmt::format("yendraconfig/HudMeta/{}", versions["HudMeta"][0].AsInt());
  // The placeholder {ServerUrl} in the document has been replaced by the server's own address.
  EXPECT_EQ(Ask(Request::Get(path))["Images"], server->Url() + "images/");
  const std::string map = fmt::format("yendraconfig/ConfigsMap/{}", versions["ConfigsMap"][0].AsInt());
  EXPECT_EQ(Ask(Request::Get(map))["Configs"][0]["ConfigId"], "HudMeta");
  // A version that isn't the current one is refused just like an unknown name.
  Ask(Request::Get("yendraconfig/HudMeta/1"), 404);
  Ask(Request::Get("yendraconfig/Nothing/1"), 404);

  // Asks for one right version, one wrong version and one unknown name. The batch answers with
  // what it has and leaves out the other two without failing.
  const Json wanted =
      Json::Object({{"Intro", versions["Intro"]}, {"HudMeta", Json::Array({1})}, {"Nothing", Json::Array({2})}});
  const Json batch = Ask(Request::Get("yendraconfig/batch?configs=" + network::EscapeUri(wanted.ToText())));
  EXPECT_EQ(batch.Size(), 1);
  // In a batch each document is a text that holds JSON, so it has to be parsed once more. A Lua
  // file comes wrapped in an object under the key "Lua".
  EXPECT_EQ(Json::Parse(batch["Intro"].AsText())["Lua"], "return \"hello\"");
}

TEST_F(ConfigurationTest, FilesOfOneNameAndTheTextsOfAllFeaturesAreMerged) {
  for (const char* folder : {"documents/inbox", "documents/store", "texts"}) create_directories(content / folder);
  WriteFile(content / "documents/inbox/Presets.json", R"({"Presets": [1], "Sizes": {"Inbox": 2}})");
  WriteFile(content / "documents/store/Presets.json", R"({"Presets": [3], "Sizes": {"Store": 4}})");
  WriteFile(content / "texts/inbox.json", R"({"INBOX": {"Desc": "A title", "en": "Mail", "de": "Post"}})");
  WriteFile(content / "texts/store.json", R"({"STORE": {"en": "Store", "de": "Laden"}})");
  const Json versions = Versions();
  const auto get = [&](std::string_view id) {
    return Ask(Request::Get(fmt::format("yendraconfig/{}/{}", id, versions[id][0].AsInt())));
  };
  // Files are brought together by name, whatever their folder: arrays are joined, here [1] and [3]
  // to [1, 3], and objects get the keys of both.
  EXPECT_EQ(get("Presets"), Json::Parse(R"({"Presets": [1, 3], "Sizes": {"Inbox": 2, "Store": 4}})"));
  // The texts of all files end up in one document for each language, as pairs of key and value.
  EXPECT_EQ(get("Localization_de_default")["LanguageSource"]["Data"],
            Json::Parse(R"([{"Key": "INBOX", "Value": "Post"}, {"Key": "STORE", "Value": "Laden"}])"));
}

TEST_F(ConfigurationTest, AnEditionForARegionGetsItsMapUnderTheRegionsName) {
  WriteFile(content / "editions/island.json", R"({"APP_NAME": "IslandKO"})");
  // Starts the server again now that the edition's file is there; the player has to join again as
  // well.
  server.emplace(GameServer::Options{.content = content.Path()}, clock);
  player = Join();
  EXPECT_FALSE(Versions()["ConfigsMap_KO"]);
  player.Set("X-Edition", "island");
  // The additional map appears only for a player whose headers name the edition, and it has the
  // same version as the plain one.
  EXPECT_EQ(Versions()["ConfigsMap_KO"], Versions()["ConfigsMap"]);
}

TEST_F(ConfigurationTest, AChangedDocumentGetsANewVersionAndABrokenOneStays) {
  const Json before = Versions();
  const auto change = [&](std::string_view text) {
    WriteFile(content / "documents/HudMeta.json", text);
    // Moves the file's time well ahead. Two writes in quick succession could otherwise leave the
    // same time on it, and the change couldn't be told by that.
    std::filesystem::last_write_time(content / "documents/HudMeta.json",
                                     std::filesystem::file_time_type::clock::now() + 1h);
  };
  change("{ oops");
  // A document that can't be parsed doesn't replace the last good one: the whole manifest stays as
  // it was.
  EXPECT_EQ(Versions(), before);
  change("{}");
  EXPECT_NE(Versions()["HudMeta"], before["HudMeta"]);
  // A change of one document leaves the versions of the others alone, so clients needn't load
  // those again.
  EXPECT_EQ(Versions()["Intro"], before["Intro"]);
}

TEST_F(ConfigurationTest, AMessageOfThePublishersPagesMayHaveBraces) {
  WriteFile(content / "rules/Publisher.json", R"({"BetsForGems": {"5": 20}, "Pages": {"page": {"Buttons": [
    {"Message": "pay?chip={0}"}, {"Message": "pay?data={\"chip\": 0}"}]}}})");
  Accounts& accounts = server->GetWorld().accounts;
  accounts.Link(*accounts.Find(accountId), "2001", TokenOf("2001"));
  const Json page = Ask(Request::Get("publisher/pages/page", {{"Authorization", "Bearer " + TokenOf("2001")}}));
  // Only {0} is a placeholder, here for the first amount. The braces of the JSON in the second
  // message must come through unchanged, so the text can't simply be treated as a format string.
  EXPECT_EQ(page["Buttons"][0]["Message"], "pay?chip=" + page["Amounts"][0].ToText());
  EXPECT_EQ(page["Buttons"][1]["Message"], R"(pay?data={"chip": 0})");
}

TEST_F(ServerTest, ACouponPaysOnce) {
  const auto player = Join();
  const auto redeem = [&](std::string_view code, int status) {
    return Ask(Request::Post("coupon/couponCode", Json::Object({{"CouponCode", code}}), player), status);
  };
  const World& world = server->GetWorld();
  const Json coupon = world.ReadRules("Coupons")[0];
  // The code is written out below, so the test stops here if the first coupon in the rules is
  // another one.
  ASSERT_EQ(coupon["Code"], "LANTERN");
  // The code is sent in small letters although the rules have it in capitals: case doesn't matter.
  const Json paid = redeem("lantern", 200);
  EXPECT_EQ(paid["Balances"]["Credits"].AsDecimal(), world.levels.firstCredits + coupon["Credits"].AsDecimal());
  EXPECT_EQ(paid["Balances"]["Deltas"][0]["Reason"], "Coupon");
  // Each kind of refusal has a status of its own; 461 is the one for a coupon that this player has
  // already redeemed.
  redeem("lantern", 461);
  redeem("LastYear", 463);
  redeem("", 464);
}

TEST_F(ServerTest, AReceiptPaysOneAccountOnce) {
  // Captures this and reads accountId when it is called, so the body names the player who joined
  // last.
  const auto buy = [this](const network::HttpHeaders& player, int status) {
    const Json body = Json::Object({{"Data", "receipt"}, {"PurchasePackageId", "Medium"}, {"QvaId", accountId}});
    return Ask(Request::Post("purchase/v2/cheat", body, player), status);
  };
  const network::HttpHeaders first = Join();
  const Json credits = buy(first, 200)["Common"]["Balances"]["Credits"];
  // The same receipt from the same account is answered as a success, but the balance doesn't rise
  // a second time.
  EXPECT_EQ(buy(first, 200)["Common"]["Balances"]["Credits"], credits);
  // Join() runs before the body of buy, so the receipt now comes in the name of the second
  // account.
  EXPECT_EQ(buy(Join(), 409)["PurchasePackageId"], "Medium") << "the client takes no other refusal for the server's";
}

TEST_F(ServerTest, AReceiptThatIsSentAgainTellsOfTheBonusThatItHasWon) {
  const network::HttpHeaders player = Join();
  const auto buy = [&](int receipt, const char* path) {
    const Json body = Json::Object({{"Data", receipt}, {"PurchasePackageId", "Small"}, {"QvaId", accountId}});
    return Ask(Request::Post(path, body, player));
  };
  const int target = server->GetWorld().ReadRules("Store")["BonusTargetCount"].AsInt();
  // Stops one purchase short of the bonus. With a target of 5, receipts 1 to 4 are sent here,
  // receipt 5 wins, and receipt 6 follows it.
  for (int receipt = 1; receipt < target; ++receipt) buy(receipt, "purchase/v2/cheat");
  const Json won = buy(target, "purchase/v2/cheat");
  ASSERT_GT(won["PurchaseBonus"]["Award"]["Prize"].AsDecimal(), 0);
  // Another purchase comes in between, so the repeated receipt isn't the latest one and its bonus
  // can't be taken from the last answer.
  buy(target + 1, "purchase/v2/cheat");
  const Json balances = Ask(Request::Get("balances", player));
  // The retry has to tell of the same bonus again without paying it again, which the balances
  // below confirm.
  EXPECT_EQ(buy(target, "purchase/v2/cheat/retry")["PurchaseBonus"], won["PurchaseBonus"]);
  EXPECT_EQ(Ask(Request::Get("balances", player)), balances);
}

TEST_F(ServerTest, AStartCountsTheStampsOfAccountsWithoutACounter) {
  const network::HttpHeaders player = Join();
  Ask(Request::Post("purchase/v2/cheat",
                    Json::Object({{"Data", "1"}, {"PurchasePackageId", "Small"}, {"QvaId", accountId}}), player));
  // Lowers the counter after the purchase, to get an account whose stamp isn't counted. The start
  // has to arrive at 1 all the same.
  Ask(Request::Post("counters/cheat", Json::Object({{"CounterId", "Stamps"}, {"Delta", -1}}), player));
  EXPECT_EQ(Ask(Request::Get("initial", player))["Common"]["Counters"]["Inventory"]["Stamps"]["Count"], Json(1));
}

TEST_F(ServerTest, TheDailyGiftNamesAllGemsOfADayAsOneAmount) {
  const Json account = Ask(Request::Post("users/device", Json::Object({{"DeviceId", "device"}})));
  const Json body = Json::Object({{"utcoffset", "00:00:00"}});
  const auto collectGems = [&] {
    clock.Advance(24h);
    // A new session for each day, since the clock has just moved on by 24 hours.
    const network::HttpHeaders player = StartSession(account);
    const Json preview = Ask(Request::Post("punchcard/preview", body, player));
    // The level rises between preview and claim. The claim must still pay what the preview has
    // promised, even where prizes depend on the level.
    server->GetWorld().accounts.Find(std::string(account["QvaId"].AsText()))->level += 10;
    const Json claimed = Ask(Request::Post("punchcard/claim", body, player))["Awards"];
    EXPECT_EQ(preview["TodayAwards"]["Awards"], claimed["TodayAwards"]);
    // Gems are expected as the last award of the day; 0 stands for an award without a whole
    // number.
    const auto gemsIn = [](const Json& awards) { return awards[awards.Size() - 1]["Value"].AsInt(0); };
    // The extra for coming on consecutive days isn't listed separately, because it is already part
    // of today's amount.
    EXPECT_EQ(claimed["ConsecutiveDayAwards"].Size(), 0);
    return gemsIn(claimed["TodayAwards"]);
  };
  const Json rules = server->GetWorld().ReadRules("PunchCards");
  // The first day has no day before it, so the extra counts from the second one on. With gifts of
  // 5 gems and an extra of 2, the days would give 5, 7, 7.
  int forComingAgain = 0;
  for (const Json& day : rules["Days"].Items()) {
    EXPECT_EQ(collectGems(), day["Prize"]["Premium"].AsInt() + forComingAgain);
    forComingAgain = rules["Consecutive"]["Premium"].AsInt();
  }
}

TEST_F(ServerTest, TheDailyGiftsRiseFromTheFirstAgainAfterALongAbsence) {
  const Json account = Ask(Request::Post("users/device", Json::Object({{"DeviceId", "device"}})));
  const Json body = Json::Object({{"utcoffset", "00:00:00"}});
  const auto collect = [&] {
    const network::HttpHeaders player = StartSession(account);
    Ask(Request::Post("punchcard/preview", body, player));
    const Json gift = Ask(Request::Post("punchcard/claim", body, player))["Awards"]["TodayAwards"];
    // Asked for after the claim, so the first of the future awards is the one for the next day,
    // and it must be larger than today's.
    const Json tomorrow = Ask(Request::Post("punchcard/preview", body, player))["FutureAwards"][0]["Awards"];
    EXPECT_GT(tomorrow[0]["Value"].AsDecimal(), gift[0]["Value"].AsDecimal());
    return gift;
  };
  const Json first = collect();
  // Six days without a claim break the row, and the gift is the first one again. After a single
  // day the row goes on and the gift differs.
  clock.Advance(24h * 6);
  EXPECT_EQ(collect(), first);
  clock.Advance(24h);
  EXPECT_NE(collect(), first);
}

TEST_F(ServerTest, CollectionsNameTheirPrizeBeforeAnythingIsFound) {
  const Json collections = Ask(Request::Get("collections", Join()))["Collections"];
  const World& world = server->GetWorld();
  const Json rules = world.ReadRules("Collections")["Collections"];
  ASSERT_EQ(collections.Size(), rules.Size());
  const Json chips = rules[0]["Award"][0];
  // Prizes are given in the rules as a number of bets, and a new player has the bet of level 1.
  // With 20 bets of 500 the prize would be 10000.
  EXPECT_EQ(collections[0]["Prize"].AsDecimal(), chips["Bets"].AsDecimal() * world.levels.At(1).bet);
}

TEST_F(ServerTest, ARewardInTheWalletSaysWhatTheRulesSayNow) {
  const auto player = Join();
  // Puts two rewards into the wallet directly: 102 is still in the rules, 7 isn't.
  server->GetWorld().accounts.Find(accountId)->areas["RewardWallet"] = Json::Parse(R"([
      {"OfferId": 102, "Image": "RewardWheel", "Texts": {"Description": {"en": "Three turns of the wheel."}}},
      {"OfferId": 7, "Image": "RewardTea", "Texts": {"Description": {"en": "No longer offered."}}}])");
  const Json wallet = Ask(Request::Get("rewards/v2/wallet", player))["WalletRewards"];
  // While the rules know the offer, their present text replaces the stored one. The stored text
  // serves only for an offer that is gone, like 7.
  EXPECT_EQ(wallet[0]["Description"], Ask(Request::Get("rewards/v2/details?id=102", player))["Description"]);
  EXPECT_EQ(wallet[1]["Description"], "No longer offered.");
}

TEST_F(ServerTest, ARewardForOnceCanBeHadAgainWhenItHasExpired) {
  const Json account = Ask(Request::Post("users/device", Json::Object({{"DeviceId", "device"}})));
  World& world = server->GetWorld();
  // Gives plenty of loyalty points, so that a refused purchase can only be due to the limit and
  // not to the price.
  Player(world, *world.accounts.Find(account["QvaId"].AsText())).Add(Currency::Loyalty, 1'000'000, "Unknown");
  const auto rewards = Read<std::vector<Json>>(world.ReadRules("Rewards")["Rewards"]);
  // Points into rewards, which therefore has to live as long as the pointer is used.
  const Json* once = FindIf(rewards, [](const Json& reward) { return reward["PlayerLimit"] == Json(1); });
  ASSERT_TRUE(once);
  // Starts a session for each attempt, because the clock moves far ahead between them. A purchase
  // has succeeded if the answer names the purchased rewards.
  const auto canBuy = [&] {
    const Json offer = Json::Object({{"OfferId", (*once)["OfferId"]}});
    return bool(Ask(Request::Post("rewards/v2/purchase", offer, StartSession(account)))["PurchasedRewards"]);
  };
  EXPECT_TRUE(canBuy());
  EXPECT_FALSE(canBuy());
  // One day more than the reward lasts: with 30 days the clock moves by 31, and the limit of one
  // is free again.
  clock.Advance(24h * ((*once)["DurationDays"].AsInt() + 1));
  EXPECT_TRUE(canBuy());
}

TEST_F(ServerTest, WebPagesAreInTheGamesOrTheBrowsersLanguage) {
  const auto read = [this](std::string_view languages, const char* page = "pages/terms") {
    Request request = Request::Get(page);
    request.headers.Set("Accept-Language", languages);
    return Send(request)->body;
  };
  // A region without a page of its own falls back to its language, so de-AT gets the German page.
  EXPECT_THAT(read("de-AT, en;q=0.8"), testing::StartsWith("Nutzungsbedingungen."));
  // There is no French page, so the next language in the list is taken. zh-TW leads to traditional
  // characters and zh-CN to simplified ones.
  EXPECT_THAT(read("fr, zh-TW"), testing::StartsWith("服務條款。"));
  EXPECT_THAT(read("zh-CN"), testing::StartsWith("服务条款。"));
  // English is the last resort when none of the wanted languages exists.
  EXPECT_THAT(read("fr"), testing::StartsWith("Terms."));
  // The language in the address, which the game can set, goes before the one in the browser's
  // header.
  EXPECT_THAT(read("de", "pages/terms?language=ja"), testing::StartsWith("利用規約。"));
}

TEST_F(ServerTest, TheHourlyBonusComesOnceAnHour) {
  const auto player = Join();
  const Request collect{network::HttpMethod::Post, "hourlybonus/collect", player, ""};
  const Json bonus = Ask(collect);
  EXPECT_EQ(bonus["Common"]["Balances"]["Credits"].AsDecimal(),
            server->GetWorld().levels.firstCredits + bonus["CreditsCollected"].AsDecimal());
  // A second collect within the hour is refused, and the start tells the same time for the next
  // one as the bonus did.
  Ask(collect, 409);
  EXPECT_EQ(Ask(Request::Get("initial", player))["NextHourlyBonusCollectAt"], bonus["nextHourlyBonusCollectAt"]);
  // The hour passes in sixty steps with a heartbeat after each, so the session never goes without
  // a request for longer than a minute.
  for (int minute = 0; minute < 60; ++minute) clock.Advance(1min), Ask(Request::Get("heartbeat", player));
  Ask(collect);
}

TEST_F(ServerTest, EnoughPointsLeadToTheNextLevel) {
  World& world = server->GetWorld();
  Player player(world, world.accounts.Create("device", "password"));
  const LevelRules::Level &first = world.levels.At(1), &second = world.levels.At(2);
  // Enough for two levels and 7 points more. If the levels took 100 and 200 points, 307 points
  // would lead to level 3 with 7 left over, and the credits of both levels are paid.
  player.Add(Currency::LevelIndexPoint, first.points + second.points + 7, "SlotsGamePlay");
  const Json common = player.Common();
  EXPECT_EQ(common["LevelUpEvent"]["Level"], 3);
  EXPECT_EQ(common["NextLevelInfo"]["Level"], 4);
  EXPECT_EQ(common["Balances"]["LevelIndexPoint"], 7);
  EXPECT_EQ(common["Balances"]["Credits"].AsDecimal(), first.credits + second.credits);
  // Reading the common part doesn't use up the level-up: it is still there the second time.
  EXPECT_TRUE(player.Common()["LevelUpEvent"]);
}

TEST_F(ServerTest, APlayerWhoSignsInOnASecondDeviceGoesOnWithTheFirstAccount) {
  const std::string anna = TokenOf("anna"), berta = TokenOf("berta");
  const auto link = [&](std::string_view token) {
    const Json account = Ask(Request::Post("users/device", Json::Object({{"DeviceId", "device"}})));
    const std::string_view id = account["QvaId"].AsText();
    const Json reply = Ask(Request::Post("auth", Json::Object({{"FacebookAccessToken", token}}),
                                         LoginHeaders(id, account["Password"].AsText())));
    // The answer names another account only if the player was moved to one; otherwise the id of
    // the account just created stands. The id is copied, because the reply it may point into ends
    // with the call.
    return std::pair(std::string(reply["QvaIdAfterMigration"].AsText(id)), reply["CreditsAwarded"].AsInt());
  };
  // The part after the dot differs from device to device, but the token still belongs to the same
  // person.
  const auto [first, award] = link(anna + ".phone");
  EXPECT_GT(award, 0);
  // The second device is led to the first account, and the award for linking isn't paid again.
  EXPECT_EQ(link(anna + ".tablet"), std::pair(first, 0));
  EXPECT_NE(link(berta + ".phone").first, first);

  const auto start = [&](std::string_view token, int status) {
    Request request = Request::Post("session");
    request.headers = {{"X-QVA-ID", first}, {"Authorization", "Facebook " + std::string(token)}};
    return Ask(request, status);
  };
  EXPECT_EQ(start(anna + ".tablet", 200)["AccountId"], first);
  // A valid token of another person doesn't open this account, and the answer tells the client to
  // sign in with Facebook again.
  EXPECT_TRUE(start(berta + ".phone", 401)["ShouldAuthenticateFacebook"].AsBool());
  // Logs in by the token alone, without an account id, and the session after it accepts the new
  // token for the same account.
  EXPECT_EQ(Ask(Request::Post("login", Json::Object({{"FacebookAccessToken", anna + ".new"}})))["QvaId"], first);
  start(anna + ".new", 200);
}

TEST_F(ServerTest, OnlyAPartnersTokenOpensThePlayersAccount) {
  const auto logIn = [&](std::string_view key, int status) {
    return Ask(Request::Post("login/brask", Json::Object({{"CoreUserId", 5001}, {"SessionKey", key}})),
               status)["QvaId"];
  };
  const Json id = logIn(TokenOf("5001"), 200);
  logIn("anything", 400);
  // The right id in front isn't enough, the rest of the token is checked too.
  logIn("5001.anything", 400);
  // A genuine token, but for another user than the one named in CoreUserId.
  logIn(TokenOf("5002"), 400);
  EXPECT_EQ(logIn(TokenOf("5001"), 200), id);
}

TEST_F(ServerTest, AVideoPaysOnceAfterItsLengthUpToADailyLimit) {
  // The comma operator runs Join() first, since that is what sets accountId.
  const Json rules = server->GetWorld().ReadRules("Publisher"), user = Json::Object({{"UserId", (Join(), accountId)}});
  const auto ask = [&](const std::string& path, Json body, int status = 200) {
    return Ask(Request::Post("ad-network/" + path, std::move(body)), status);
  };
  const auto watch = [&] {
    const std::string id(ask("videos", user)["VideoId"].AsText());
    // Adds the id to a copy, so user stays fit for the next video.
    const Json reward = Json(user).Set("VideoId", id);
    // The reward is refused three times: before the video has begun, before its length has passed,
    // and after it was paid.
    ask("rewards", reward, 409);
    ask("videos/" + id, user);
    ask("rewards", reward, 409);
    // Exactly the video's length is enough.
    clock.Advance(std::chrono::seconds(rules["VideoSeconds"].AsInt()));
    EXPECT_EQ(ask("rewards", reward)["Amount"].AsDecimal(),
              rules["BetsForVideo"].AsDecimal() * server->GetWorld().levels.At(1).bet);
    ask("rewards", reward, 409);
  };
  for (int video = 0; video < rules["VideosPerDay"].AsInt(); ++video) watch();
  // After the day's last video no other is offered; 24 hours later there are videos again.
  ask("videos", user, 404);
  clock.Advance(24h);
  watch();
}

TEST_F(ServerTest, CrashReportsAreKeptOnceAndInLimits) {
  const TemporaryFolder data;
  server.emplace(GameServer::Options{.data = data.Path()}, clock);
  const auto send = [this](const std::string& report, int status = 200) {
    Ask(Request::Post("crash-reports", Json::Object({{"Report", report}})), status);
  };
  const auto files = [&data] {
    // The empty braces are a default directory_iterator, which marks the end of the listing.
    return std::vector<std::filesystem::path>(std::filesystem::directory_iterator(data / "crash-reports"), {});
  };
  send("../a");
  // The same report again adds no second file. Its text looks like a path, yet it ends up only as
  // the content of a file in the folder.
  send("../a");
  // One mebibyte, 1048576 letters, is too large and leaves no file either.
  send(std::string(1 << 20, 'a'), 413);
  ASSERT_EQ(files().size(), 1u);
  EXPECT_EQ(ReadFile(files()[0]), "../a");
  // With the first report that makes 121 different ones, of which the folder keeps no more than
  // 100.
  for (int i = 0; i < 120; ++i) send(std::to_string(i));
  EXPECT_EQ(files().size(), 100u);
}

}  // namespace
}  // namespace velkor::server
