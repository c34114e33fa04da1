/*
 * Turns the saga's progress into numbers for the map screen's widgets and raises them as events.
 * The subscription to the map's focus zone is made at construction, so it is in place before
 * OnMapWidgetBuilt asks the map to start its updates. Each change of zone then counts the stars to
 * be had from the challenge config and those earned from the player's state, and sends both
 * together.
 */
#include "meta/saga/map/element_saga_map_widget_decorator.h"

#include "framework/config_manager.h"
#include "meta/saga/map/saga_map_controller.h"
#include "meta/saga/model/saga_map.h"
#include "meta/saga/model/saga_meta_model.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/raise_event.h"
#include "sequencer/views/view_lookup.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/i_slots_tutorial_manager.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::meta {
namespace {

using sequencer::EventParams;

// The enum's values have to equal the numbers of stars, as they are added up directly. A
// difficulty other than "d1" to "d3" counts in `all` alone, so `all` can exceed the sum of the
// three medals.
struct StarCount {
  void Add(std::string_view difficultyId, StarRatingEnum rating) {
    const int stars = static_cast<int>(rating);
    all += stars;
    if (difficultyId == "d1") bronze += stars;
    if (difficultyId == "d2") silver += stars;
    if (difficultyId == "d3") gold += stars;
  }

  int bronze = 0, silver = 0, gold = 0, all = 0;
};

// Each difficulty offers three stars: two nodes with "d1" and "d2" give 6 bronze, 6 silver and 12
// in all. A zone without challenges gives zeros.
StarCount CountAvailable(const SagaChallengeZoneConfig* zone) {
  StarCount count;
  if (!zone) return count;
  for (const auto& [nodeId, node] : zone->nodes) {
    for (const auto& [id, difficulty] : node.difficulties) count.Add(id, StarRatingEnum::ThreeStars);
  }
  return count;
}

StarCount CountEarned(const SagaZoneState& zone) {
  StarCount count;
  for (const auto& [nodeId, node] : zone.completedNodes) {
    for (const auto& [id, difficulty] : node.completedDifficulties) {
      // A rating that can't be parsed counts as None.
      count.Add(id, ParseEnum<StarRatingEnum>(difficulty.starRating).value_or(StarRatingEnum::None));
    }
  }
  return count;
}

}  // namespace

ElementSagaMapWidgetDecorator::ElementSagaMapWidgetDecorator(Dependencies element, SagaMapController& map)
    : element_(element),
      map_(map),
      focus_(map.OnFocusZoneChanged().AddListener([this](const std::string& zoneId) { MapWidgetUpdate(zoneId); })) {}

void ElementSagaMapWidgetDecorator::StartBuildingSagaStatsWidget() {
  sequencer::RaiseEvent(element_, "OnBuildSagaStatsWidget", [this](EventParams& params) {
    const auto& progress = element_.Get<SagaMetaModel>();
    // Here the totals are the player's medals; in MapWidgetUpdate the same fields hold the stars
    // to be had in a zone.
    params.totalBronze = progress.BronzeCount();
    params.totalSilver = progress.SilverCount();
    params.totalGold = progress.GoldCount();
  });
}

void ElementSagaMapWidgetDecorator::OnMapWidgetBuilt() {
  // Comes before the lookup, so a screen without the button still gets its zone updates.
  map_.StartUpdateMapWidget();
  GameObject* view = element_.Get<sequencer::ViewLookup>().GetView("QuestionButton");
  if (!view) return;
  question_ =
      view->GetOrAddComponent<ui::BaseButton>().ButtonPressedEvent().AddListener([this] { GoToJourneyQuestion(); });
}

void ElementSagaMapWidgetDecorator::MapWidgetUpdate(const std::string& zoneId) {
  sequencer::RaiseEvent(element_, "OnMapWidgetUpate", [&](EventParams& params) {
    const StarCount total = CountAvailable(element_.Get<SagaMap>().FindChallenges(zoneId));
    const StarCount earned = CountEarned(element_.Get<SagaMetaModel>().GetZoneState(zoneId));
    params.currentBronze = earned.bronze;
    params.totalBronze = total.bronze;
    params.currentSilver = earned.silver;
    params.totalSilver = total.silver;
    params.currentGold = earned.gold;
    params.totalGold = total.gold;
    params.currentStars = earned.all;
    params.totalStars = total.all;
    // A fraction despite its name: 6 of 24 stars give 0.25. A zone with no stars gives 0 instead
    // of a division by zero.
    params.progressPercent = total.all > 0 ? static_cast<float>(earned.all) / static_cast<float>(total.all) : 0;
  });
}

void ElementSagaMapWidgetDecorator::GoToJourneyQuestion() {
  const std::string bundle = element_.Get<ConfigManager>().Config().bundleRootPath + "/_sagamap/_dialogs/share";
  element_.Get<ui::ILegacyDialogFactory>().ShowDialogInAssetBundle(ui::DialogPriority::NONE, bundle,
                                                                   "SG_UI_JourneyEducation_P");
}

void AddSagaMapWidgetActions(sequencer::EventSequencerActionMap& actions) {
  using Widget = ElementSagaMapWidgetDecorator;
  actions.AddInstant("StartBuildingSagaStatsWidget", [](Widget& widget) { widget.StartBuildingSagaStatsWidget(); });
  actions.AddInstant("OnMapWidgetBuilt", [](Widget& widget) { widget.OnMapWidgetBuilt(); });
  // Asks for the tutorial manager instead of the widget, so it doesn't depend on the widget's
  // state.
  actions.AddInstant("DoShowDialogJourneyWelcome",
                     [](ui::ISlotsTutorialManager& tutorial) { tutorial.DoShowDialogJourneyWelcome(); });
}

}  // namespace velkor::meta
