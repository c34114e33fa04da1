#pragma once

#include "base/reflect/inject.h"
#include "meta/forward.h"
#include "sequencer/init_data.h"
#include "ui/dialogs/i_felgan_dialog_displayer.h"

#include <optional>
#include <span>
#include <string>

namespace velkor::meta {

class CompositeDialogsModel;

/// Values of the preference `firstTimeGetCollectible`.
enum class FirstCollectible { Shown, Showing, NotYet };
FirstCollectible GetFirstCollectible(const PlayerPrefs& prefs);

/// Turns an awarded item into the pages of its dialog: one for each container, followed by one with its items.
class FelganInitDataFactory {
 public:
  INJECT(FelganInitDataFactory(const CompositeDialogsModel& dialogs, const CollectionDataModel& collections,
                               const network::IConsumables& consumables, const PlayerPrefs& prefs))
      : dialogs_(dialogs), collections_(collections), consumables_(consumables), prefs_(prefs) {}

  /// Throws a `ConfigException` when configuration lacks a page or a collectible.
  sequencer::InitData CreateInitData(ui::AwardDialogType type, const std::string& sourceType,
                                     const network::AwardItemInfo& item) const;

 private:
  using Items = std::span<const network::AwardItemInfo>;
  using Source = std::optional<std::string>;

  void AddContainerPages(sequencer::InitData& dialog, ui::AwardDialogType type, const Source& source,
                         Items items) const;
  void AddItemsPages(sequencer::InitData& dialog, ui::AwardDialogType type, const Source& source, Items items) const;
  /// What a base overlay says of the first collectible is fixed now; a buildable reads it when its page is built.
  sequencer::InitData::Overlay CreateOverlay(const Source& source, const network::AwardItemInfo& item,
                                             std::optional<int> buildableIndex = {}) const;
  void AddCollection(sequencer::EventParams& params, const network::AwardItemInfo& item) const;

  const CompositeDialogsModel& dialogs_;
  const CollectionDataModel& collections_;
  const network::IConsumables& consumables_;
  const PlayerPrefs& prefs_;
};

}  // namespace velkor::meta
