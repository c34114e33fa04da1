/*
 * Declares the server calls behind the cheats, one controller for each endpoint they use. Each
 * constructor hands its endpoint to the ApiController base, and the controllers keep references or
 * service lookups to what they work with, so they own none of it. How a caller follows a request
 * depends on the return type: a TaskHandle stands for a running task, an ApiCall can be awaited
 * for its reply, and the quest changes return nothing.
 */
#pragma once

#include "devtools/forward.h"
#include "network/controllers/api_controller.h"
#include "network/models/cheats.h"
#include "network/models/common_response.h"

#include <optional>
#include <string>
#include <string_view>

namespace velkor::devtools {

// The calls that change a player's state on the server. They are only bound in builds with cheats, and go on when the
// panel closes.

class BalancesCheatApiController : public network::ApiController {
 public:
  using Dependencies = Uses<ui::IMainView>;

  INJECT(BalancesCheatApiController(network::ApiDependencies& api, Dependencies services, Named<Logger, "CHEAT"> log))
      : ApiController(api, api.endPoints.balances), services_(services), log_(log) {}

  /// Replaces all of them.
  TaskHandle SetBalances(network::Balances balances);
  TaskHandle LPMinusOne();
  TaskHandle ToLevel(int level);
  TaskHandle ConvertGLP();

 private:
  // The request comes in ready made, so the public balance calls can differ in what they send and
  // share what happens with the answer.
  TaskHandle SendAndShow(network::Request request);

  Dependencies services_;
  Logger& log_;
};

class CollectionsCheatApiController : public network::ApiController {
 public:
  using Dependencies = Uses<meta::CollectionDataModel>;

  INJECT(CollectionsCheatApiController(network::ApiDependencies& api, Dependencies services))
      : ApiController(api, api.endPoints.collections), services_(services) {}

  // The id is a view, so an implementation that goes on after the call has returned needs its own
  // copy of the text.
  TaskHandle SetCollectibleIdUnlock(std::string_view collectibleId);

 private:
  Dependencies services_;
};

class HourlyBonusCheatApiController : public network::ApiController {
 public:
  using Dependencies = Uses<meta::HourlyBonusModel>;

  INJECT(HourlyBonusCheatApiController(network::ApiDependencies& api, Dependencies services,
                                       Named<Logger, "CHEAT"> log))
      : ApiController(api, api.endPoints.hourlyBonus), services_(services), log_(log) {}

  TaskHandle ForceHourlyBonusReady();

 private:
  Dependencies services_;
  Logger& log_;
};

class VelkorCounterCheatApiController : public network::ApiController {
 public:
  using Call = network::ApiCall<network::VelkorCounterStatesModel>;

  INJECT(VelkorCounterCheatApiController(network::ApiDependencies& api)) : ApiController(api, api.endPoints.velkor) {}

  // Both calls answer with the same states model, which lets CheatMessageWidget show a change and
  // a plain refresh through one code path.
  Call ChangeVelkorCounterId(std::string_view gameId, std::string_view counterId,
                             const network::VelkorCounterCheatRequest& change);
  Call GetVelkorCounterStates(std::string_view gameId);
};

/// Each change goes to the quest model when the server has answered. Without a fitting quest nothing is sent.
class QuestsCheatApiController : public network::ApiController {
 public:
  INJECT(QuestsCheatApiController(network::ApiDependencies& api, meta::QuestMetaModel& quests))
      : ApiController(api, api.endPoints.quest), quests_(quests) {}

  void SetPoint(const Decimal& points);
  void PointsDelta(const Decimal& pointsDelta);
  void SetMileStone(int milestoneIndex);
  void DeleteQuest();
  // Unlike the changes above, this hands its call to the caller, who can await the JSON or detach
  // it.
  network::ApiCall<Json> QueryQuestState();

 private:
  // Takes the quest as a pointer because there may be none. The flag at the end defaults to false,
  // so a change that resets the model has to ask for it.
  void Change(std::string_view what, const meta::QuestModel* quest, Json body, bool resetsModel = false);

  meta::QuestMetaModel& quests_;
};

class ResetApiController : public network::ApiController {
 public:
  INJECT(ResetApiController(network::ApiDependencies& api)) : ApiController(api, api.endPoints.reset) {}

  /// Fails silently.
  network::ApiCall<> ResetPlayer();
};

class ServerCheatApiController : public network::ApiController {
 public:
  // The endpoint is a literal here, where the other controllers take theirs from api.endPoints.
  INJECT(ServerCheatApiController(network::ApiDependencies& api)) : ApiController(api, "cheat") {}

  /// Shifts the server's clock, and answers its new time.
  network::ApiCall<DateTime> AppleServerTimeDelta(TimeSpan delta);
};

}  // namespace velkor::devtools
