#pragma once

#include "base/async/subscription.h"
#include "base/reflect/inject.h"

#include <string>

namespace velkor::sequencer {
class EventSequencerActionMap;
}

namespace velkor::meta {

class SagaMapController;

/// Feeds the map screen's widgets: the medals of the whole map, and the stars of the zone in view.
class ElementSagaMapWidgetDecorator {
 public:
  INJECT(ElementSagaMapWidgetDecorator(Services& element, SagaMapController& map));

  void StartBuildingSagaStatsWidget();
  /// Begins to follow the zone in view, and connects the view "QuestionButton" if there is one.
  void OnMapWidgetBuilt();

 private:
  void MapWidgetUpdate(const std::string& zoneId);
  void GoToJourneyQuestion();

  Services& element_;
  SagaMapController& map_;
  Subscription focus_, question_;
};

/// "StartBuildingSagaStatsWidget", "OnMapWidgetBuilt" and "DoShowDialogJourneyWelcome"
void AddSagaMapWidgetActions(sequencer::EventSequencerActionMap& actions);

}  // namespace velkor::meta
