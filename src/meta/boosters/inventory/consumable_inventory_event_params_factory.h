/*
 * Extends the root parameters with data of the consumable inventory. As an implementation of the
 * common factory interface it serves events raised in the widget's context, while the inventory
 * controller uses CreateItemParams for events about one item.
 */
#pragma once

#include "base/reflect/inject.h"
#include "meta/forward.h"
#include "sequencer/params/event_params_factory.h"

#include <memory>

namespace velkor::meta {

class ConsumableInventoryModel;
struct ConsumableInventoryItem;

/// Makes the parameters of an inventory widget's events.
class ConsumableInventoryEventParamsFactory final : public sequencer::ICommonEventParamsFactory {
 public:
  using Params = std::shared_ptr<sequencer::EventParams>;

  INJECT(ConsumableInventoryEventParamsFactory(ui::RootEventParamsFactory& root,
                                               const ConsumableInventoryModel& inventory,
                                               const player::UnlockablesManager& unlockables,
                                               const FelganDrawPackagesMetaModel& packages,
                                               const QuestMetaModel& quests))
      : root_(root), inventory_(inventory), unlockables_(unlockables), packages_(packages), quests_(quests) {}

  using ICommonEventParamsFactory::CreateEventParams;
  // The using declaration above keeps the base's other overloads visible, which this override
  // would otherwise hide.
  Params CreateEventParams() override;
  // Fills parameters that exist already, whoever made them.
  void AddData(sequencer::EventParams& params) override;
  /// "IsLocked" says that the booster has no price.
  Params CreateItemParams(const ConsumableInventoryItem& item);

 private:
  ui::RootEventParamsFactory& root_;
  const ConsumableInventoryModel& inventory_;
  const player::UnlockablesManager& unlockables_;
  // Source of the price tier that decides "IsLocked".
  const FelganDrawPackagesMetaModel& packages_;
  const QuestMetaModel& quests_;
};

}  // namespace velkor::meta
