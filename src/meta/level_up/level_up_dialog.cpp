/*
 * Takes the level and the awards from an action's overlay and writes them into the parts of a
 * dialog template. The HUD meters are held from creation to destruction, so the hold spans the
 * award flights that run before the base class's closing animation. Once the dialog has animated
 * in, a level that unlocks a game, a feature or a bet line gets a second phase, in which the
 * unlock text replaces the level text.
 */
#include "meta/level_up/level_up_dialog.h"

#include "engine/animation/tween.h"
#include "engine/draw/drawing.h"
#include "engine/scene/scene.h"
#include "framework/config_manager.h"
#include "player/player_progress_manager.h"
#include "player/unlockables_manager.h"
#include "sequencer/init_data.h"
#include "sequencer/params/event_params.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/hud/award_flights.h"
#include "ui/hud/i_main_view.h"
#include "ui/hud/vip_widgets.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::meta {

namespace {

constexpr double kLevelTweenTime = 0.5, kLevelWaitBeforeStartTween = 0.5;

}  // namespace

// Starts from the player's current level and lets the overlay overwrite the parameters, so an
// action without init data still opens the dialog for a sensible level. The callback captures
// copies, because the local parameters are gone if the dialog is created later.
TaskHandle LevelUpDialog::Show(LevelUpDialogServices services, const sequencer::EventAction& action) {
  sequencer::EventParams params;
  params.unlockLevel = services.Get<player::PlayerProgressManager>().CurrentLevel();
  if (action.initData && action.initData->baseData) action.initData->baseData(params);
  const Awards awards{params.cumulativeCreditsAwarded, params.cumulativeLoyaltyAwarded, params.cumulativePremiumAwarded,
                      params.cumulativePremiumSilverAwarded, params.cumulativePremiumGoldAwarded};
  return services.Get<ui::ILegacyDialogFactory>().ShowDialogInAssetBundle(
      ui::DialogPriority::DEFAULT, ui::MainDialogBundle(services.Get<ConfigManager>().Config()), "LevelUpDialog",
      [level = params.unlockLevel, awards](Dialog& dialog) {
        auto* levelUp = dialog.GetComponent<LevelUpDialog>();
        if (!levelUp) return;
        levelUp->SetLevel(level);
        levelUp->SetAwards(awards);
      },
      [] {});  // without the dialog the meters catch up by themselves
}

void LevelUpDialog::OnCreated() {
  Dialog::OnCreated();
  ui::ShowPart(FindBodyPart("VIPIcon/LevelUpEffect"), true);
  ui::ShowPart(FindBodyPart("InnerContentArea/YouveReachedLevelText"), true);
  ui::ShowPart(FindBodyPart("InnerContentArea/YouveUnlockedText"), false);
  // This makes the order of creation and SetAwards irrelevant: amounts set earlier are written to
  // the rows now, and amounts set later overwrite these.
  SetAwards(awards_);
  meters_ = services_.Get<ui::IMainView>().HoldMeters();
}

void LevelUpDialog::OnFirstFrame() {
  Dialog::OnFirstFrame();
  services_.Get<player::PlayerProgressManager>().UpdatePlayerLevel();
}

void LevelUpDialog::OnDestroyed() {
  meters_.End();
  Dialog::OnDestroyed();
}

void LevelUpDialog::SetLevel(int level) {
  currentLevel_ = level;
  if (auto* icon = ui::ComponentOf<ui::VIPIcon>(FindBodyPart("VIPIcon"))) icon->SetLevel(level);
}

void LevelUpDialog::SetAwards(const Awards& awards) {
  awards_ = awards;
  const std::pair<std::string_view, Decimal> rows[] = {{"Chip", awards.chips},
                                                       {"Loyalty", awards.loyalty},
                                                       {"Premium", awards.premium},
                                                       {"PremiumSilver", awards.premiumSilver},
                                                       {"PremiumGold", awards.premiumGold}};
  for (const auto& [currency, amount] : rows) {
    // The currency name yields both names: "Chip" leads to the row "ChipAward" and to
    // "ChipAmountText" inside it.
    GameObject* row = FindBodyPart(fmt::format("InnerContentArea/CurrencyAward/{}Award", currency));
    if (!row) continue;
    // An amount of 0.9 hides the row, while 1.9 shows it with the number 1.
    row->SetActive(amount >= 1);
    SetNumber(row->Find(fmt::format("{}AmountText", currency)), amount.Truncate());
  }
}

bool LevelUpDialog::ShouldDisplayUnlockedItem() const {
  // An entry of "CustomLevelUnlocks" only brings actions, such as the one that opens this dialog.
  const auto& unlockables = services_.Get<player::UnlockablesManager>();
  // The bet line lookup reports -1 for none, so it needs a comparison, unlike the optional
  // feature.
  return unlockables.GetUnlockingGameOrMetaFeature(currentLevel_) ||
         unlockables.GetUnlockingBetLine(currentLevel_) != -1;
}

void LevelUpDialog::OnAnimateInComplete() {
  Dialog::OnAnimateInComplete();
  // The dialog may already be closing when its opening animation completes; the reveal would then
  // move parts that are on their way out.
  if (ShouldDisplayUnlockedItem() && !IsClosing()) StartTask(CoRevealUnlock());
}

Task<> LevelUpDialog::CoRevealUnlock() {
  // The wait counts real seconds and the tween below is unscaled, so the game's time scale doesn't
  // stretch the reveal.
  co_await RealSeconds(kLevelWaitBeforeStartTween);
  ui::ShowPart(FindBodyPart("VIPIcon/LevelUpEffect"), false);
  ui::ShowPart(FindBodyPart("InnerContentArea/YouveReachedLevelText"), false);
  if (GameObject* badge = FindBodyPart("VIPIcon")) {
    const bool shrinks = Config().edition.shrinksLevelBadge;
    // The badge keeps its own z in either target, so only its place on the screen changes, not its
    // depth.
    const float z = badge->LocalPosition().z;
    const Screen screen = GetScene().System<Drawing>().GetScreen();
    // A screen of 1080 by 1920 gives -416; a wide or square one gives -540.
    const float corner = screen.height > screen.width ? -416 : -540;  // inside an upright screen
    co_await Tween(*badge, kLevelTweenTime, Ease::SineOut)
        .MoveTo(shrinks ? Vector3(-338, 213, z) : Vector3(corner, 450, z))
        .ScaleTo(shrinks ? Vector3(0.36f, 0.36f, 1) : badge->LocalScale())
        .Unscaled();
  }
  // Also reached when the template has no badge, in which case it follows the wait directly.
  DisplayUnlockedItem();
}

void LevelUpDialog::DisplayUnlockedItem() { ui::ShowPart(FindBodyPart("InnerContentArea/YouveUnlockedText"), true); }

// Chips, loyalty and premium fly; the silver and gold premium rows are only displayed. The base
// animation waits until the flights have ended.
Task<> LevelUpDialog::CoAnimateOut() {
  using enum network::MetaCurrencyTypes;
  co_await ui::CoFlyAwards(
      services_, Object().Position(),
      {{Chips, awards_.chips, FindBodyPart("InnerContentArea/CurrencyAward/ChipAward/ChipIcon")},
       {Loyalty, awards_.loyalty, FindBodyPart("InnerContentArea/CurrencyAward/LoyaltyAward/LoyaltyIcon")},
       {Premium, awards_.premium, FindBodyPart("InnerContentArea/CurrencyAward/PremiumAward/PremiumIcon")}});
  co_await Dialog::CoAnimateOut();
}

}  // namespace velkor::meta
