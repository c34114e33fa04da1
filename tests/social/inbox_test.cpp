#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "social/inbox/inbox_api_controller.h"
#include "tests/support/hud_fixture.h"

namespace velkor::social {

namespace {

using InboxTest = HudTest;

TEST_F(InboxTest, ALetterIsCollectedOnceAlsoWhenTheReplyIsLost) {
  ServerAccount().level = 4;
  Get<InboxApiController>().GetServerMessages().Detach();
  ASSERT_TRUE(RunUntil([this] { return !Get<InboxMetaModel>().UnReadsServerMessages().empty(); }));
  const std::string id = Get<InboxMetaModel>().ServerMessages().front().id;
  const Decimal before = ServerChips();

  server.Misbehave({.path = "inbox/trigger", .trouble = server::Trouble::Dropped});
  Get<sequencer::IActionRouter>().StartAction(sequencer::EventActionPreset::Inbox);
  RunFor(1.5);
  ASSERT_TRUE(Tap("Row1/Button"));
  ASSERT_TRUE(RunUntil([this] { return FindActive("AwardDialog"); }));
  EXPECT_TRUE(Get<InboxMetaModel>().ServerMessages().empty());

  Get<InboxApiController>().CollectAward(id).Detach();
  RunFor(1);
  EXPECT_EQ(ServerChips(), before + 20'000);
}

}  // namespace

}  // namespace velkor::social
