#pragma once

#include "meta/quests/quest_meta_model.h"
#include "tests/support/edited_documents.h"
#include "tests/support/hud_fixture.h"

#include <array>
#include <chrono>
#include <cstddef>
#include <vector>

namespace velkor::meta {

/// The whole client with a player who is at the campaign's level. Every spin has `wisps` quest symbols.
struct QuestTest : HudTest {
  static constexpr std::array kPoints{4, 10, 18, 30}, kBets{5, 5, 5, 10};  // of the milestones and their prizes

  QuestTest() {
    bind = [this](TestModule& module) { documents.Bind(module); };
  }
  ~QuestTest() override { StopProgram(); }

  /// For the next start.
  void OfferCampaign(int wisps = 1) {
    OfferQuestCampaign();
    std::vector<float> chances(wisps);
    if (wisps > 0) chances.back() = 1;
    server::CampaignQuest::Rules& rules = server.GetWorld().questRules;
    rules.symbolChances = chances;
    for (size_t i = 0; i < kPoints.size(); ++i) {
      rules.milestones.at(i).points = kPoints[i];
      rules.milestones[i].award.at(0).bets = kBets[i];
    }
    ServerAccount().level = 4;  // far from the next one, which unlocks the saga
  }
  /// On the server, as if the player had played so far.
  void Join(int points, int milestonesPaid, TimeSpan timeLeft = std::chrono::hours(24)) {
    OfferCampaign();
    ServerAccount().areas["CampaignQuest"] = Json::Object(
        {{"Points", points}, {"MilestonesPaid", milestonesPaid}, {"EndTime", (clock.UtcNow() + timeLeft).ToIso()}});
  }
  testing::AssertionResult SpinWithoutWin() {
    Force({"NoWin"});
    return Spin();
  }
  QuestMetaModel& Quests() { return Get<QuestMetaModel>(); }
  QuestMetaModel::Quest Displayed() { return Quests().GetQuestToDisplay(QuestType::Campaign); }

  EditedDocuments documents{*this};
};

}  // namespace velkor::meta
