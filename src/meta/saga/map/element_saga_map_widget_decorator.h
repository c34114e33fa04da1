#pragma once

#include "base/async/subscription.h"
#include "base/reflect/inject.h"
#include "meta/forward.h"
#include "sequencer/playback/raise_event.h"

#include <string>

namespace velkor::meta {

class SagaMapController;

/// Feeds the map screen's widgets: the medals of the whole map, and the stars of the zone in view.
class ElementSagaMapWidgetDecorator {
 public:
  using Dependencies = Uses<ConfigManager, sequencer::EventServices, ui::ILegacyDialogFactory, SagaMap, SagaMetaModel,
                            sequencer::ViewLookup>;

  INJECT(ElementSagaMapWidgetDecorator(Dependencies element, SagaMapController& map));

  void StartBuildingSagaStatsWidget();
  /// Begins to follow the zone in view, and connects the view "QuestionButton" if there is one.
  void OnMapWidgetBuilt();

 private:
  void MapWidgetUpdate(const std::string& zoneId);
  void GoToJourneyQuestion();

  Dependencies element_;
  SagaMapController& map_;
  Subscription focus_, question_;
};

/// "StartBuildingSagaStatsWidget", "OnMapWidgetBuilt" and "DoShowDialogJourneyWelcome"
void AddSagaMapWidgetActions(sequencer::EventSequencerActionMap& actions);

}  // namespace velkor::meta
