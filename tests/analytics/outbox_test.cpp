/*
 * Tests how the outbox groups records into requests, repeats what failed, confirms what was
 * accepted and finally gives up. The fixture plays the collecting service: its handler notes every
 * request and lets the current `answer` decide the reply. Tests exchange that function midway to
 * let the service fail and recover, and move time on by running frames.
 */
#include "analytics/backends/outbox.h"

#include "base/reflect/fields.h"
#include "tests/network/network_fixture.h"

#include <gmock/gmock.h>

namespace velkor::analytics {
namespace {

using network::HttpReply;
using network::JsonReply;
using network::Request;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

/// A collecting service that the test answers for.
struct OutboxTest : network::NetworkTest {
  OutboxTest() {
    server.answers["records"] = [this](const Request& request) -> std::optional<HttpReply> {
      const std::vector<std::string> records =
          Read<std::vector<std::string>>(Json::Parse(*request.postData)["Records"]);
      // Noted before `answer` is asked, so a function that looks at batches.size() counts the
      // request it is answering.
      batches.push_back(records);
      ids.emplace_back(request.headers[network::kRequestIdHeader]);
      const std::optional<HttpReply> reply = answer(records);
      // Only an empty object with status 200 counts as arrival here; replies with refusals or a
      // foreign page add nothing.
      if (reply && reply->status == 200 && reply->body == "{}")
        arrived.insert(arrived.end(), records.begin(), records.end());
      return reply;
    };
  }

  void Put(const std::string& record) { outbox.Put(record, {}); }
  void Play(double seconds) {
    for (double time = 0; time < seconds; time += 0.1) frames.Run(0.1);
  }

  std::function<std::optional<HttpReply>(const std::vector<std::string>&)> answer = [](auto&) {
    return JsonReply("{}");
  };
  std::vector<std::vector<std::string>> batches;
  std::vector<std::string> ids, arrived;
  Outbox outbox{Get<network::NetworkManager>(), context->Runner(), Logger::Get("AWS"), "records", "events"};
};

TEST_F(OutboxTest, SendsWhatHappensInAFrameTogetherAndTheRestAfterIt) {
  Put("a");
  Put("b");
  frames.Run(0.1);
  Put("c");
  Play(0.5);
  EXPECT_THAT(batches, ElementsAre(ElementsAre("a", "b"), ElementsAre("c")));
}

TEST_F(OutboxTest, LosesNothingWhileTheServiceIsAwayForAMinute) {
  const double back = frames.Clock().RealTime() + 60;
  answer = [&](auto&) { return frames.Clock().RealTime() < back ? HttpReply{503} : JsonReply("{}"); };
  std::vector<std::string> sent;
  for (int second = 0; second < 100; ++second) {
    sent.push_back(std::to_string(second));
    Put(sent.back());
    Play(1);
  }
  // Equality covers more than loss: nothing may arrive twice or out of order. The 100 seconds of
  // play leave some 40 after the service is back.
  EXPECT_EQ(arrived, sent);
  EXPECT_EQ(outbox.Lost(), 0);
}

TEST_F(OutboxTest, ConfirmsOnlyWhatTheServiceAccepted) {
  // Refusals are positions within a batch. In the first one, 0 means "a", so "b" is confirmed; "a"
  // then comes again alone, is refused as 0 each time, and ends up lost.
  answer = [](auto&) { return JsonReply(R"({"Refused": [0]})"); };
  std::vector<std::string> confirmed;
  for (const char* record : {"a", "b"}) outbox.Put(record, {}, [&confirmed, record] { confirmed.push_back(record); });
  Play(120);
  EXPECT_EQ(outbox.Lost(), 1);
  EXPECT_THAT(confirmed, ElementsAre("b"));
}

TEST_F(OutboxTest, ABatchThatFailedIsRepeatedUnderItsId) {
  answer = [](auto&) { return std::nullopt; };
  Put("a");
  Play(1);
  Put("b");
  // The second request fails with 502 and the third succeeds. "b" was put meanwhile, but must
  // wait: joining the repeated batch would change the content sent under the same id.
  answer = [this](auto&) { return batches.size() == 2 ? HttpReply{502} : JsonReply("{}"); };
  Play(40);
  EXPECT_THAT(batches, ElementsAre(ElementsAre("a"), ElementsAre("a"), ElementsAre("a"), ElementsAre("b")));
  EXPECT_THAT(ids, ElementsAre(ids[0], ids[0], ids[0], testing::Ne(ids[0])));
}

TEST_F(OutboxTest, TheLoginPageOfANetworkIsNoAnswer) {
  // Nineteen pages with status 200 come before the first real answer, so the status alone must not
  // count as success.
  answer = [this](auto&) { return batches.size() < 20 ? HttpReply{.status = 200, .body = "<html>"} : JsonReply("{}"); };
  Put("a");
  Play(600);
  EXPECT_THAT(arrived, ElementsAre("a"));
}

TEST_F(OutboxTest, OnlyRefusedRecordsComeAgainAndAreGivenUpInTheEnd) {
  answer = [](const std::vector<std::string>& records) {
    const auto bad = std::ranges::find(records, "bad");
    // In the first batch "bad" is at position 1, and in later ones, where it is alone, at 0.
    return bad == records.end() ? JsonReply("{}")
                                : JsonReply(fmt::format(R"({{"Refused":[{}]}})", bad - records.begin()));
  };
  const Pending pending = std::make_shared<char>();
  Put("a");
  outbox.Put("bad", pending);
  Put("c");
  Play(1);
  // One reference is the test's own and the other the outbox's; the count falls to 1 once the
  // record is given up.
  EXPECT_EQ(pending.use_count(), 2) << "it isn't given up yet";
  Play(200);
  EXPECT_THAT(batches, SizeIs(Outbox::kMostRefusals));
  EXPECT_THAT(batches[0], ElementsAre("a", "bad", "c"));
  EXPECT_THAT(batches[1], ElementsAre("bad"));
  EXPECT_EQ(outbox.Lost(), 1);
  EXPECT_EQ(pending.use_count(), 1);
}

TEST_F(OutboxTest, DropsTheOldestWhenTheServiceStaysAway) {
  answer = [](auto&) { return std::nullopt; };
  for (size_t i = 0; i < Outbox::kLargestQueue + 10; ++i) Put(std::to_string(i));
  EXPECT_EQ(outbox.Lost(), 10);
  answer = [](auto&) { return JsonReply("{}"); };
  Play(60);
  ASSERT_THAT(arrived, SizeIs(Outbox::kLargestQueue));
  // Records "0" to "9" made room for the last ten.
  EXPECT_EQ(arrived.front(), "10");
  for (const auto& batch : batches) EXPECT_LE(batch.size(), Outbox::kLargestBatch);
}

}  // namespace
}  // namespace velkor::analytics
