#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "engine/scene/game_object.h"
#include "meta/forward.h"
#include "meta/punch_cards/pellaq_state.h"
#include "sequencer/params/action_records.h"
#include "sequencer/params/event_params.h"
#include "sequencer/playback/raise_event.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::meta {

/// The code behind the punch cards' dialog: it builds the row of cards and raises the events that the dialog's
/// sequences answer. It also supplies the parameters that all those events start from.
class ElementPellaqCardsDecorator {
 public:
  using Dependencies =
      Uses<sequencer::EventServices, config::IAssetBundleLoader, network::INetworkErrorHandler, config::Localizer,
           network::NetworkManager, ui::RootEventParamsFactory, Scene, sequencer::ViewLookup>;

  INJECT(ElementPellaqCardsDecorator(Dependencies element, PellaqController& controller, Named<Logger, "LUNET"> log));

  std::shared_ptr<sequencer::EventParams> CreateEventParams();

  /// The arguments are the paths of the cards' container and of the marker under which the last claimed day is placed.
  Task<> CoBuildCards(sequencer::ArgsParams params);
  /// Raises "PellaqCliamAwardSucceed" when the server has granted the awards.
  void PellaqClaimAwardFromServer();
  Task<> CoStartDoober();

 private:
  struct ShowAwardData {
    PellaqAwardType type;
    Decimal value;
    bool isExtraAward = false;
  };

  Task<> CoFirstShow();
  TaskHandle Raise(std::string_view event);
  TaskHandle RaiseForCard(std::string_view event, int index);
  Task<> CoRaiseForAwards(std::string_view event);
  void AddCommonParams(sequencer::EventParams& params) const;
  std::string GetCardName(int index) const;
  Decimal GetWin(PellaqAwardType type) const;

  Dependencies element_;
  PellaqController& controller_;
  Logger& log_;
  PellaqStateModelClient row_;
  std::vector<ShowAwardData> awards_;  // those above 0, and then always the extra award
  bool isReopened_;
  bool hasSentClaim_ = false;
  std::vector<Ref<GameObject>> cards_;
  std::shared_ptr<void> alive_ = std::make_shared<int>();
};

}  // namespace velkor::meta
