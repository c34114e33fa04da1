/*
 * Connects the HUD to the rest of the application. AddHud registers a binding module, document
 * types, known names and components; the module then binds the HUD's classes and, on init, links
 * player signals to the main view and to the event controller. Several strings here have to agree
 * with ones used elsewhere in the HUD, such as effect names and the "LowPremium" event.
 */
#include "ui/hud/hud_feature.h"

#include "config/document_types.h"
#include "config/known_names.h"
#include "framework/feature_registry.h"
#include "player/balances_api_controller.h"
#include "player/player_progress_manager.h"
#include "sequencer/campaigns/i_tessivar_controller.h"
#include "sequencer/playback/event_names.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/effects/effects_meta_config.h"
#include "ui/effects/free_spin_doobers.h"
#include "ui/effects/small_effects_controller.h"
#include "ui/elements/element_config.h"
#include "ui/elements/params/lunet_event_params_factory.h"
#include "ui/elements/params/root_event_params_factory.h"
#include "ui/hud/back_key_handler.h"
#include "ui/hud/currency_awards_dialog.h"
#include "ui/hud/currency_claimer.h"
#include "ui/hud/currency_fly.h"
#include "ui/hud/effects_manager.h"
#include "ui/hud/hud_actions.h"
#include "ui/hud/hud_currencies.h"
#include "ui/hud/hud_meta_config.h"
#include "ui/hud/hud_meters.h"
#include "ui/hud/level_up_education_dialog.h"
#include "ui/hud/main_view.h"
#include "ui/hud/vip_meter.h"
#include "ui/hud/vip_widgets.h"
#include "ui/hud/widget_expander.h"
#include "ui/widgets/roll_up_text_field.h"

namespace velkor::ui {
namespace {

// Answers a question of the player code from the state of the dialog queue, so that the player
// code needs to know only its own interface.
class DialogSuppression final : public player::IDialogSuppression {
 public:
  INJECT(DialogSuppression(const IDialogQueueManager& queue)) : queue_(queue) {}
  // Any allowed priority other than NONE counts as suppression.
  bool AreDialogsSuppressed() const override { return queue_.GetAllowedPriority() != DialogPriority::NONE; }

 private:
  const IDialogQueueManager& queue_;
};

/// The events of a configured award dialog start with the values of the whole application only.
class AwardDialogInitParamsCreator final : public ILunetInitParamsCreator {
 public:
  INJECT(AwardDialogInitParamsCreator(RootEventParamsFactory& root)) : root_(root) {}
  std::shared_ptr<sequencer::EventParams> CreateEventParams() override { return root_.CreateEventParams(); }

 private:
  RootEventParamsFactory& root_;
};

// Binds in OnBind, listens from OnInit on and stops listening in OnRemove.
class HudBindings final : public ContextBindingModule {
  void OnBind() override {
    Bind<SmallEffectsController>().ToSelf().CrossContext();
    Bind<FreeSpinDooberController>().ToSelf();
    // One binding covers both types, because SetTapEffectEnabled is called on EffectsManager and
    // CreateTapEffect through ITapEffect, and both need the same flag.
    Rebind<ITapEffect>().Bind<EffectsManager>().To<EffectsManager>().CrossContext();

    Bind<HudMeters>().ToSelf();
    Bind<CurrencyFly>().ToSelf().CrossContext();
    Bind<HudActions>().ToSelf().CrossContext();
    Bind<BackKeyHandler>().ToSelf();
    Bind<IMainView>().To<MainView>().CrossContext();
    Bind<ICurrencyClaimer>().To<CurrencyClaimer>().CrossContext();
    // Bound under a name, which keeps it apart from other creators of the same interface.
    Bind<ILunetInitParamsCreator>()
        .To<AwardDialogInitParamsCreator>()
        .ToName(InitParamsCreatorInfo::AwardDialog)
        .PerContext();
    Rebind<player::IDialogSuppression>().To<DialogSuppression>().CrossContext();
  }

  void OnInit() override {
    // The main view and the event controller are fetched inside the callbacks, so they are asked
    // for when a signal arrives and not during init.
    subscriptions_ += GetInstance<player::BalancesApiController>().RefreshedSignal().AddListener(
        [this] { GetInstance<IMainView>().ResetMeters(); });
    subscriptions_ += GetInstance<player::PlayerProgressManager>().LowPremiumSignal().AddListener(
        [this] { GetInstance<sequencer::ITessivarController>().TriggerEvent("LowPremium", false); });
  }

  // The callbacks capture this module, so they must not stay subscribed after it is removed.
  void OnRemove() override { subscriptions_.Clear(); }

  Subscriptions subscriptions_;
};

/// Those of the document "EffectsMeta".
void AddEffectNames(config::KnownNames& known) {
  // These two aren't in the currency table, so they are listed by hand.
  known.Add("effect", {"UnderFingerSparkle", "VipMeterFill"});
  for (const HudCurrency& currency : kHudCurrencies) {
    // Has to follow the way CurrencyFly builds names. "CreditsDoober" yields itself,
    // "CreditsDooberHit", "HourlyBonusCreditsDoober" and "HourlyBonusCreditsDooberHit". Chips and
    // local chips share that token effect, so its names are added twice.
    const std::string tokens(currency.tokenEffect), ofHourlyBonus = "HourlyBonus" + tokens;
    known.Add("effect",
              {std::string(currency.fillEffect), tokens, tokens + "Hit", ofHourlyBonus, ofHourlyBonus + "Hit"});
  }
}

}  // namespace

void AddHud(FeatureRegistry& features) {
  features.AddRootModule<HudBindings>();
  // The same string that HudBindings triggers on the low premium signal; change both together.
  features.Table<sequencer::EventNames>().Add({"LowPremium"});
  features.AddLoadable<SmallEffectsController>();
  features.Table<config::DocumentTypes>().Add<EffectsMetaConfig>("EffectsMeta");
  // Goes through the currency table, so a new row there brings its effect names along.
  AddEffectNames(features.Table<config::KnownNames>());
  features.Table<config::DocumentTypes>().Add<HudMetaConfig>("HudMeta");
  AddWidgetExpander(features);
  features.AddComponent<CurrencyAwardsDialog>("CurrencyAwardsDialog");
  features.AddComponent<DoubleXPBoostHUD>("DoubleXPBoostHUD");
  features.AddComponent<LevelUpEducationDialog>("LevelUpEducationDialog");
  features.AddComponent<RollUpDownTextField>("RollUpDownTextField");
  features.AddComponent<RollUpTextField>("RollUpTextField");
  features.AddComponent<VIPFrame>("VIPFrame");
  features.AddComponent<VIPIcon>("VIPIcon");
  features.AddComponent<VIPMeter>("VIPMeter");
}

}  // namespace velkor::ui
