#pragma once

#include "base/containers/ordered_map.h"
#include "base/reflect/inject.h"
#include "framework/i_loadable.h"
#include "meta/forward.h"
#include "ui/dialogs/i_felgan_dialog_displayer.h"

#include <span>
#include <string>

namespace velkor::meta {

/// The elements of one kind of award dialog.
struct CompositeAwardDialogConfig {
  std::string configId;                                    // the dialog
  std::string containerConfigId;                           // the page of a container
  OrderedMap<std::string, std::string> itemTypeConfigIds;  // the page of its items, by the type of the first
};

/// The document "CompositeDialogs".
struct CompositeDialogsConfig {
  OrderedMap<std::string, CompositeAwardDialogConfig> awardDialogs;  // by `AwardDialogType`
};
void Describe(Fields& f, CompositeDialogsConfig& c);

/// The getters throw a `ConfigException` for what the document lacks.
class CompositeDialogsModel final : public ILoadable {
 public:
  INJECT(CompositeDialogsModel(config::ConfigsMap& configs)) : configs_(configs) {}

  Task<> CoLoad() override;

  const std::string& GetAwardConfigId(ui::AwardDialogType type) const { return Get(type).configId; }
  const std::string& GetAwardContainerConfigId(ui::AwardDialogType type) const { return Get(type).containerConfigId; }
  const std::string& GetAwardItemsConfigId(ui::AwardDialogType type,
                                           std::span<const network::AwardItemInfo> items) const;

 private:
  const CompositeAwardDialogConfig& Get(ui::AwardDialogType type) const;

  config::ConfigsMap& configs_;
  CompositeDialogsConfig config_;
};

}  // namespace velkor::meta
