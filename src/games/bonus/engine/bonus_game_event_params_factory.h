/*
 * Declares the factory that puts a bonus game's state into event parameters. It wraps the root
 * factory: the three Create methods start from the root's result, while AddData can add the same
 * data to parameters made elsewhere.
 */
#pragma once

#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/forward.h"
#include "sequencer/params/event_params_factory.h"

#include <memory>
#include <string_view>

namespace velkor::bonus {

class BonusGameChoices;

/// The parameters of every event of a bonus game, computed from its current state.
class BonusGameEventParamsFactory : public sequencer::ICommonEventParamsFactory {
 public:
  using Dependencies = Uses<games::BonusGameBetModel, BonusGameChoices, ISource<sequencer::EventAction>, IBonusGameHost,
                            IBonusGameJackpots, games::WinCelebrationResolver>;

  INJECT(BonusGameEventParamsFactory(Dependencies services, ui::RootEventParamsFactory& root,
                                     const BonusGameModel& model, const BonusGameAwardCalculator& awards,
                                     const ChoiceKeyMap& keys))
      : services_(services), root_(root), model_(model), awards_(awards), keys_(keys) {}

  std::shared_ptr<sequencer::EventParams> CreateEventParams() override;
  std::shared_ptr<sequencer::EventParams> CreateEventParams(std::string_view eventName) override;
  std::shared_ptr<sequencer::EventParams> CreateEventParamsWithCustomOverlay(
      const sequencer::EventParamsOverlay& overlay) override;
  // Overwrites the bonus game's fields in place, so calling it again on the same object refreshes
  // them.
  void AddData(sequencer::EventParams& params) override;

 private:
  std::shared_ptr<sequencer::EventParams> WithData(std::shared_ptr<sequencer::EventParams> params);
  void AddGame(sequencer::EventParams& params) const;
  void AddChoices(sequencer::EventParams& params) const;
  void AddRoundAwards(sequencer::EventParams& params) const;
  void AddTotals(sequencer::EventParams& params) const;

  Dependencies services_;
  // Injected by its concrete type because the bindings point ICommonEventParamsFactory at this
  // class; asking for the interface here would lead back to this factory.
  ui::RootEventParamsFactory& root_;
  // The model, calculator and key map are held by reference and must outlive the factory.
  const BonusGameModel& model_;
  const BonusGameAwardCalculator& awards_;
  const ChoiceKeyMap& keys_;
};

}  // namespace velkor::bonus
