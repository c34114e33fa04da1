/*
 * Lets a part run as if it were a whole bonus game, with one object as its host and its state
 * source. Reads cut the part's stages out of the full state on demand and keep the result until
 * that state changes. Advances wait for the part's turn, go to the combined game's host and are
 * then reported to the controller. The binding module swaps this object in, along with the
 * combined game's bet model and server id.
 */
#include "games/bonus/multicontext/partial_bonus_game_host.h"

#include "base/containers/collections.h"
#include "games/bonus/engine/i_bonus_game_host.h"
#include "games/bonus/multicontext/multi_context_bonus_game_controller.h"
#include "games/bonus/multicontext/partial_bonus_game_rules.h"
#include "games/core/bonus_game_bet_model.h"
#include "games/core/server_game_id.h"
#include "sequencer/routing/reroute_transfer.h"

namespace velkor::bonus {

namespace {

class PartialBonusGameHost final : public IBonusGameHost, public BonusGameStateSource, public games::IGameStateSource {
 public:
  using Dependencies = Uses<BonusGameProgress, IBonusGameHost, BonusGameStateSource, MultiContextBonusGameController>;

  PartialBonusGameHost(Dependencies combined, PartialBonusGameConfig part)
      : part_(std::move(part)),
        full_(combined.Get<BonusGameStateSource>()),
        host_(combined.Get<IBonusGameHost>()),
        presented_(combined.Get<BonusGameProgress>()),
        controller_(combined.Get<MultiContextBonusGameController>()) {}

  // The combined game supplies the state, so a part has nothing to load and counts as set from the
  // start.
  Task<bool> CoLoadState() override { co_return true; }
  bool IsSet() const override { return true; }
  std::shared_ptr<const BasicBonusGameState> Share() const override {
    // The cut is reused while the full state is the same object. Holding on to that object also
    // keeps its address from being reused by a newer state, which would pass for the old one.
    if (std::shared_ptr<const BasicBonusGameState> full = full_.Share(); full != cutFrom_) {
      // The stage state is asked of the host, since it can be newer than the one in the stored
      // record.
      sub_ = std::make_shared<const BasicBonusGameState>(GetSubState(part_, *full, host_.GetStageState()));
      cutFrom_ = std::move(full);
    }
    return sub_;
  }

  std::vector<int> GetStageState() const override { return Get().Record().stageState; }
  // The number of stages played is also the index of the next one. Once all are played it lies
  // past the last stage, so no part has the turn.
  bool IsTurn() const override { return HasStage(full_.Get().Record().stagesPlayed); }
  Task<> CoWaitForTurn() override {
    // The server can be ahead of the screen, so the stage being presented must be this part's too.
    co_await Until([this] { return IsTurn() && HasStage(presented_.CurrentStage()); });
  }

  Task<bool> CoAdvance(int choiceId, int stageStateIndex) override {
    co_await Until([this] { return IsTurn(); });
    const BonusGameStateStage& stage = full_.Get().Stages()[full_.Get().Record().stagesPlayed];
    // Read before the advance, because that can replace the full state and move it to another
    // stage. An auto-played stage counts all its selected rounds, any other advance counts one.
    const int rounds = stage.isAutoPlayRounds ? stage.SelectedRoundCount() : 1;
    // A refused advance leaves the cut as it is and isn't reported.
    if (!co_await host_.CoAdvance(choiceId, stageStateIndex)) co_return false;
    cutFrom_ = nullptr;  // the stage state has grown since the reply was stored
    controller_.OnPartAdvanced(part_.id, rounds);
    co_return true;
  }

  /// The meter takes the chips of all parts together, when the last one celebrates.
  Decimal TakeUnclaimedChips(Decimal total) override {
    const bool isLast = full_.Get().Record().stagesPlayed >= std::ssize(full_.Get().Stages());
    // With two of three stages played this yields zero, and the host isn't asked; at three of
    // three it gets the total.
    return isLast ? host_.TakeUnclaimedChips(total) : Decimal();
  }
  void OnControlsBuilt() override { controller_.UpdateInteractivity(); }
  void End() override { controller_.OnPartFinished(part_.id); }

 private:
  bool HasStage(int index) const { return Contains(GetStageIndices(part_, full_.Get()), index); }
  // What is stored through a part is the full state, never a cut.
  void Store(std::shared_ptr<const BasicBonusGameState> full) override { full_.Set(std::move(full)); }

  const PartialBonusGameConfig part_;
  BonusGameStateSource& full_;
  IBonusGameHost& host_;
  const BonusGameProgress& presented_;
  MultiContextBonusGameController& controller_;
  mutable std::shared_ptr<const BasicBonusGameState> cutFrom_, sub_;
};

}  // namespace

void PartialBonusGameBindingModule::OnBind() {
  // These must give way first, so that the part's host can take over the state interfaces and the
  // bet model can come from the combined game.
  Unbind<BonusGameStateSource>();
  Unbind<games::IGameStateSource>();
  Unbind<games::BonusGameBetModel>();
  Rebind<IBonusGameHost>().Bind<BonusGameStateSource>().Bind<games::IGameStateSource>().To(
      std::make_unique<PartialBonusGameHost>(combined_, part_));
  Rebind<sequencer::IRerouteTransferFactory>().To<sequencer::NeverRerouteTransferFactory>();
  Rebind<games::IBetModel>().Bind<games::BonusGameBetModel>().To(combined_.Get<games::BonusGameBetModel>());
  Rebind<games::ServerGameId>().To(combined_.Get<games::ServerGameId>());
}

}  // namespace velkor::bonus
