/*
 * Lists what the program is made of, in the order in which it is registered. Engine components
 * come first, then the modules from the framework up to the startup, each added either directly as
 * a root module or by its feature's own function. The engine's constructor calls AddAllFeatures
 * once, before resources and content are added, because the resources are given the components
 * that were registered here. A new feature needs its header and its line in the right place.
 */
#include "startup/features.h"

#include "analytics/analytics_bindings.h"
#include "commerce/commerce_feature.h"
#include "commerce/coupons/coupons_feature.h"
#include "config/config_feature.h"
#include "config/document_types.h"
#include "engine/animation/resources.h"
#include "engine/draw/resources.h"
#include "engine/gui/components.h"
#include "engine/input/box_collider.h"
#include "engine/text/resources.h"
#include "framework/feature_registry.h"
#include "framework/framework_bindings.h"
#include "games/bonus/engine/bonus_game_bindings.h"
#include "games/bonus/multicontext/multi_context_feature.h"
#include "games/bonus/picker/picker_bindings.h"
#include "games/bonus/reel/reel_feature.h"
#include "games/bonus/wheel/wheel_feature.h"
#include "games/casual/casual_feature.h"
#include "games/core/games_feature.h"
#include "games/jackpots/jackpots_feature.h"
#include "games/slots/features/quests/slot_challenges.h"
#include "games/slots/features/quests/slot_quests.h"
#include "games/slots/machine/slot_boosters.h"
#include "games/slots/machine/slots_feature.h"
#include "games/slots/model/slot_model_bindings.h"
#include "games/slots/wins/wins_feature.h"
#include "lobby/lobby_feature.h"
#include "lobby/rewards/rewards_feature.h"
#include "lobby/slider/card_slider_feature.h"
#include "meta/awards/awards_feature.h"
#include "meta/boosters/boosters_feature.h"
#include "meta/collections/collections_feature.h"
#include "meta/consumables/consumables_feature.h"
#include "meta/draws/draws_feature.h"
#include "meta/hourly_bonus/hourly_bonus_feature.h"
#include "meta/level_up/level_up_feature.h"
#include "meta/menu/menu_feature.h"
#include "meta/offers/offers_feature.h"
#include "meta/overlays/overlays_feature.h"
#include "meta/punch_cards/punch_cards_feature.h"
#include "meta/quests/quests_feature.h"
#include "meta/saga/saga_feature.h"
#include "meta/settings/settings_feature.h"
#include "meta/timers/timers_feature.h"
#include "network/network_bindings.h"
#include "onboarding/onboarding_feature.h"
#include "platform/platform_feature.h"
#include "player/player_feature.h"
#include "sequencer/campaigns/campaigns_feature.h"
#include "sequencer/routing_feature.h"
#include "sequencer/sequencer_feature.h"
#include "social/inbox/inbox_feature.h"
#include "social/social_feature.h"
#include "startup/connection_bindings.h"
#include "startup/startup_bindings.h"
#include "startup/startup_items_loader.h"
#include "ui/author_components/author_components_feature.h"
#include "ui/dialogs/dialogs_feature.h"
#include "ui/effects/effects_feature.h"
#include "ui/elements/elements_feature.h"
#include "ui/hud/hud_feature.h"
#include "ui/transitions/transitions_feature.h"
#include "ui/ui_feature.h"
#include "ui/widgets/widgets_feature.h"

namespace velkor::startup {
namespace {

// Fills only the table of component types and binds nothing, so unlike the modules these lines
// have no rebinding among them.
void AddEngineComponents(Components& components) {
  AddAnimationComponents(components);
  AddDrawingComponents(components);
  AddInputComponents(components);
  AddGuiComponents(components);
  AddTextComponents(components);
}

}  // namespace

// One line a feature, in the order of the modules: a later feature may rebind what an earlier one bound.
void AddAllFeatures(FeatureRegistry& features) {
  // The registry owns this table, and the engine's own components member refers to the same one.
  // What is added here is therefore what animations and templates are given later.
  AddEngineComponents(features.GetComponents());
  // The framework's module stands first, so every module below comes after it and may replace its
  // bindings.
  features.AddRootModule<FrameworkBindings>();
  features.AddRootModule<network::NetworkBindings>();
  // Features with a function of their own take the whole registry, so they can add rows to its
  // tables as well as modules.
  config::AddConfig(features);
  features.AddRootModule<analytics::AnalyticsBindings>();
  sequencer::AddSequencer(features);
  sequencer::AddRouting(features);
  sequencer::AddCampaigns(features);
  player::AddPlayer(features);
  // The base of the user interface comes before the parts that are added to it, from transitions
  // to the HUD.
  ui::AddUi(features);
  ui::AddTransitions(features);
  ui::AddDialogs(features);
  ui::AddElements(features);
  ui::AddWidgets(features);
  ui::AddEffects(features);
  ui::AddAuthorComponents(features);
  ui::AddHud(features);
  platform::AddPlatform(features);
  commerce::AddCommerce(features);
  commerce::AddCoupons(features);
  social::AddInbox(features);
  social::AddSocial(features);
  // The features of the meta game stand after player, user interface, commerce and social, so they
  // may rebind what those have bound.
  meta::AddTimers(features);
  meta::AddHourlyBonus(features);
  meta::AddOverlays(features);
  meta::AddSettings(features);
  meta::AddConsumables(features);
  meta::AddDraws(features);
  meta::AddCollections(features);
  meta::AddLevelUp(features);
  meta::AddBoosters(features);
  meta::AddMenu(features);
  meta::AddAwards(features);
  meta::AddOffers(features);
  meta::AddPunchCards(features);
  meta::AddQuests(features);
  meta::AddSaga(features);
  // The common part of the games precedes the kinds of game: bonus games, slots, jackpots and
  // casual games.
  games::AddGames(features);
  bonus::AddBonusGameEngine(features);
  bonus::AddPickers(features);
  bonus::AddWheels(features);
  bonus::AddSingleReel(features);
  bonus::AddMultiContextBonusGames(features);
  slots::AddSlotModel(features);
  slots::AddSlotWins(features);
  slots::AddSlots(features);
  // Jackpots stand between the slots and the slots' boosters, quests and challenges. Keep that in
  // mind before drawing the slots' lines together: the move would change which module comes later.
  jackpots::AddJackpots(features);
  slots::AddSlotBoosters(features);
  slots::AddSlotQuests(features);
  slots::AddSlotChallenges(features);
  casual::AddCasualGames(features);
  lobby::AddLobby(features);
  lobby::AddCardSlider(features);
  lobby::AddRewardScreens(features);
  onboarding::AddOnboarding(features);
  // Rebinds IStartupController and IStartupResponseProcessor, so it must stay below the network's
  // module. If it came first, a binding that a later module makes for either interface could take
  // the place of this one.
  features.AddRootModule<ConnectionBindings>();
  // The last module, so no other can replace what it binds.
  features.AddRootModule<StartupBindings>();
  // Not a module but a row in a table: it ties the document type name PreloadItems to
  // PreloadItemsConfig, which comes with the loader of startup items.
  features.Table<config::DocumentTypes>().Add<PreloadItemsConfig>("PreloadItems");
}

}  // namespace velkor::startup
