#pragma once

#include "base/containers/ordered_map.h"
#include "sequencer/routing/event_action.h"
#include "social/forward.h"
#include "ui/dialogs/dialog.h"

#include <string>
#include <vector>

namespace velkor::social {

struct TEvashGameCrossPromoConfig {
  std::string gameObjectName;  // the game's art in the dialog
  sequencer::EventActionConfig action;
};
void Describe(Fields& f, TEvashGameCrossPromoConfig& c);

/// The document "TEvashCrossPromo".
struct TEvashCrossPromo {
  OrderedMap<std::string, TEvashGameCrossPromoConfig> games;
  std::vector<std::string> exitDialogList, introDialogList;  // keys of `games`, in the order of their turns
};
void Describe(Fields& f, TEvashCrossPromo& c);

/// The regional edition's exit and intro dialogs, which advertise the publisher's other games in turn.
class TevashCrossPromoDialog final : public With<ui::Dialog, sequencer::IActionRouter, config::IYendraConfigLoader,
                                                 PlayerPrefs, sequencer::PresetEventActionLoader> {
 public:
  void OnFirstFrame() override;

 private:
  friend void Describe(Fields& f, TevashCrossPromoDialog& dialog);
  Task<> CoShowGame();

  std::string dialogType_;  // "Exit", or else the intro
};

}  // namespace velkor::social
