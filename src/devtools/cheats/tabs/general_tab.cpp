/*
 * Builds the "General" and "Language" tabs. SetupGeneralCheat passes one form through a series of
 * helpers, whose order is the order of the rows: ids, player, frame rate, time scale, and then
 * application actions and overlays. Most callbacks copy the services bundle and look a service up
 * when pressed, while labels and inputs are captured by reference and so must live as long as the
 * buttons. Work that waits for a reply runs as a coroutine on CheatManager. Several cheats end by
 * dispatching an EventManager signal that restarts the client, so their changes have to be
 * complete before that.
 */
#include "base/text/letter_case.h"
#include "base/text/number_format.h"
#include "base/text/text.h"
#include "config/assets/asset_bundle_cache.h"
#include "config/documents/yendra_active_cache.h"
#include "config/documents/yendra_device_cache.h"
#include "config/i_asset_bundle_loader.h"
#include "config/localizer.h"
#include "config/texts/language_loader.h"
#include "devtools/cheats/balance_cheats.h"
#include "devtools/cheats/cheat_api_controllers.h"
#include "devtools/cheats/cheat_log.h"
#include "devtools/cheats/cheat_manager.h"
#include "devtools/cheats/cheat_panel.h"
#include "devtools/cheats/tabs/cheat_tabs.h"
#include "devtools/overlays/debug_overlays.h"
#include "engine/device/device.h"
#include "engine/gui/button.h"
#include "engine/gui/input_text.h"
#include "engine/gui/toggle.h"
#include "engine/scene/scene.h"
#include "engine/text/text.h"
#include "framework/event_manager.h"
#include "framework/prefs/player_prefs.h"
#include "network/account/device_profile.h"
#include "platform/notifications/notification_manager.h"
#include "platform/quality_manager.h"
#include "player/player_progress_manager.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "social/auth/social_auth_flow_controller.h"
#include "social/auth/social_user.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/i_slots_tutorial_manager.h"
#include "ui/navigation/i_main_controller.h"
#include "ui/navigation/i_root_elements.h"

namespace velkor::devtools {
namespace {

using player::PlayerProgressManager;
using sequencer::EventAction;
using sequencer::EventActionSystem;

// In ascending order, because the buttons for the frame rate move through it by index.
constexpr std::array kFrameRates{5, 10, 15, 25, 30, 60};

// Saves right after deleting, since CoNewPlayer goes on to restart the application.
void ClearPlayerPrefs(Uses<PlayerPrefs> services) {
  services.Get<PlayerPrefs>().DeleteAll();
  services.Get<PlayerPrefs>().Save();
}

using GeneralTabServices =
    Uses<BalanceCheats, BalancesCheatApiController, CheatManager, CheatPanelMemory, DebugOverlays,
         HourlyBonusCheatApiController, ResetApiController, config::AssetBundleCache, config::IAssetBundleLoader,
         config::YendraActiveCache, config::YendraDeviceCache, Device, EventManager, PlayerPrefs,
         network::DeviceProfile, platform::NotificationManager, platform::QualityManager, player::PlayerProgressManager,
         sequencer::IActionRouter, social::ISocialAuthFlowController, ui::ILegacyDialogFactory, ui::IMainController,
         ui::IRootElements, ui::ISlotsTutorialManager>;

/// The dialog of the fatal failure restarts the application.
Task<> CoNewPlayer(GeneralTabServices services) {
  // If the server refuses the reset, nothing local is touched and the client goes on with the old
  // player.
  if (!co_await services.Get<ResetApiController>().ResetPlayer()) co_return;
  ClearPlayerPrefs(services);
  services.Get<ui::ISlotsTutorialManager>().Reset();
  // Comes last, because the restart must find the preferences and the tutorial already reset.
  services.Get<EventManager>().fatalFailureSignal.Dispatch();
}

/// A running client takes a lower level for an overtaken reply, so that needs a restart.
Task<> CoGoToLevel(GeneralTabServices services, int level) {
  co_await services.Get<BalancesCheatApiController>().ToLevel(level);
  // The comparison follows the server's reply. A player at level 40 who goes to 12 gets a restart,
  // one who goes to 50 doesn't.
  if (level < services.Get<PlayerProgressManager>().ActualLevel())
    services.Get<EventManager>().restartAppWithStartup.Dispatch();
}

void ClearAssetCache(GeneralTabServices services) {
  // Bundles are unloaded before the cache is cleared, since clearing fails while the cache is in
  // use.
  services.Get<config::IAssetBundleLoader>().UnloadAllBundles();
  try {
    services.Get<config::AssetBundleCache>().Clear();
  } catch (const std::system_error& error) {
    // Returns without quitting, so after a failure the client keeps running and the log tells why.
    return CheatLog().Error(error, "cache cleaning failed because cache was in use.");
  }
  CheatLog().Info("cache cleaning succeeded.");
  services.Get<Device>().Quit();
}

Task<> CoReloadConfig(GeneralTabServices services) {
  // Both caches are emptied before the screen is rebuilt, so that it can't be filled from the old
  // documents.
  services.Get<config::YendraActiveCache>().ClearAll();
  services.Get<config::YendraDeviceCache>().ClearSavedCache();
  const EventAction* current = services.Get<ui::IMainController>().GetCurrentAction();
  // Without a current action there is no screen to rebuild, but the caches have been cleared all
  // the same.
  if (!current) co_return;
  auto& elements = services.Get<ui::IRootElements>();
  elements.TransitionDestroy(EventAction());
  // The intro has to wait until the new elements have been created.
  co_await elements.TransitionCreate(*current);
  elements.Intro();
}

void TestNotification(Uses<platform::NotificationManager> services) {
  // The notification's text names the delay too, so the two must be changed together.
  constexpr int kSeconds = 10;
  CheatLog().Info("Testing Local Notification with {}", kSeconds);
  services.Get<platform::NotificationManager>().ScheduleLocalNotification(
      "NOTIF_MSG_TEST_KEY", "Zelvara", "This is a test notification triggered\nfrom the cheat menu.:blush: 10sec delay",
      kSeconds);
}

void ShowPermissionsDialog(Uses<ui::ILegacyDialogFactory, social::ISocialAuthFlowController> services) {
  const social::SocialUser* user = services.Get<social::ISocialAuthFlowController>().GetCurrentUser();
  // There is no user before sign-in, and the permissions below are read through this pointer.
  if (!user) return CheatLog().Warn("Nobody is signed in.");
  ui::GenericDialog dialog;
  dialog.useKeys = false;
  dialog.title = "CURRENT PERMISSIONS";
  dialog.message = user->permissions.DisplayText();
  dialog.messageMaxLineWidth = 1000;
  dialog.messageWrapText = true;
  dialog.messageScale = 0.85f;
  dialog.ok = "Ok";
  dialog.cancel = "Cancel";
  dialog.hideCloseButton = true;
  services.Get<ui::ILegacyDialogFactory>().ShowDialog(ui::DialogPriority::NONE, dialog);
}

void SetupDisplayIds(GeneralTabServices services, DebugForm& form) {
  const auto add = [&form](const std::string& name, const std::string& id) {
    // The name and its id share one label, on two lines.
    form.AddLabel("Info/" + name, name + "\n" + id, 590, 2);
  };
  add("SessionId", services.Get<PlayerProgressManager>().SessionId());
  add("PlayerId", services.Get<PlayerPrefs>().GetString(PlayerPrefsKey::user_qvaid));
  add("DeviceId", services.Get<network::DeviceProfile>().DeviceId());
  form.NewLine();
}

void AddPlayerCheats(GeneralTabServices services, CheatPanel& panel, DebugForm& form) {
  auto& player = services.Get<PlayerProgressManager>();
  auto& api = services.Get<BalancesCheatApiController>();
  auto& manager = services.Get<CheatManager>();

  InputText& level = form.AddInput("General/LevelTo/InputField", "level", 140);
  form.AddButton("General/LevelTo/Button", "Go to level", [&, services] {
    // Text that isn't a number becomes 0, which the next check rejects. Unlike ToInteger, this
    // doesn't throw.
    const int wanted = ParseInteger<int>(Trim(level.GetText())).value_or(0);
    // The level that the player already has is ignored as well, so no request is sent for it.
    if (wanted > 0 && wanted != player.CurrentLevel()) manager.Run(CoGoToLevel(services, wanted));
  });
  form.AddButton("General/LevelEnd-1", "Level end - 1", [&player, services] {
    // Leaves the player one point short of the level's total: for a total of 500 the balance
    // becomes 499.
    services.Get<BalanceCheats>().SetBalance(BalanceEnum::Lip, player.GetLevelInfo().levelIndexPointTotal - 1);
  });
  form.AddButton("General/LP-1/Button", "LP - 1", panel.Closing([&api] { api.LPMinusOne(); }));
  // The label is chosen when the tab is built, whereas the callback reads the state again at the
  // press and reverses it.
  form.AddButton("General/LockContent", manager.IsContentUnlocked() ? "Lock Content" : "Unlock Content",
                 panel.Closing([&manager] { manager.SetContentUnlocked(!manager.IsContentUnlocked()); }));
  form.AddButton("General/HourlyBonus/Button", "Hourly bonus ready",
                 panel.Closing([services] { services.Get<HourlyBonusCheatApiController>().ForceHourlyBonusReady(); }));
  // The coroutine goes to the CheatManager and not to the panel, which this button closes.
  form.AddButton("General/NewPlayer/Button", "New player",
                 panel.Closing([&manager, services] { manager.Run(CoNewPlayer(services)); }));
  form.NewLine();
}

void AddFrameRate(GeneralTabServices services, DebugForm& form) {
  form.AddLabel("General/FPS/Name", "Frame rate", 150);
  Text& label = form.AddLabel("General/FPS/Text",
                              std::to_string(services.Get<platform::QualityManager>().CurrentFrameRate()), 60);
  // Makes the callback for one direction. Both buttons move the same index, which is kept in
  // CheatPanelMemory and not in the closures.
  const auto step = [services, &label](int by) {
    return [services, &label, by] {
      size_t& index = services.Get<CheatPanelMemory>().fpsIndex;
      // The sum is computed with a sign, because stepping down from an unsigned 0 would wrap to a
      // huge index. Clamping then holds the index at the ends: from 5, the last of the six rates,
      // "+" stays at 5.
      index = std::clamp<ptrdiff_t>(static_cast<ptrdiff_t>(index) + by, 0, std::ssize(kFrameRates) - 1);
      services.Get<platform::QualityManager>().SetCurrentFrameRate(kFrameRates[index]);
      label.SetText(std::to_string(kFrameRates[index]));
    };
  };
  form.AddButton("General/FPS/Down", "-", step(-1), 100);
  form.AddButton("General/FPS/Up", "+", step(1), 100);
  form.NewLine();
}

void AddTimeScale(CheatPanel& panel, DebugForm& form) {
  FrameClock& clock = panel.GetScene().Frames().Clock();
  form.AddLabel("General/Time/Name", "Time scale", 150);
  Text& label = form.AddLabel("General/Time/Text", {}, 60);
  const auto display = [&clock, &label] {
    const float scale = clock.TimeScale();
    // Above 1 the scale is shown as a whole number, with a fraction cut off. Up to 1 it is printed
    // as it is, for example 0.25.
    label.SetText(scale > 1 ? FormatNumberToCharacters(static_cast<int64_t>(scale), 4) : fmt::format("{}", scale));
  };
  // Takes a plain function pointer, so the rules passed in can't capture anything. The scale is
  // read from the clock at the press, which also respects changes made elsewhere.
  const auto change = [&clock, display](float (*next)(float scale)) {
    return [&clock, display, next] {
      clock.SetTimeScale(next(clock.TimeScale()));
      display();
    };
  };
  // Goes down by whole steps to 1 and by halves below it, so 3 becomes 2, 1, 0.5 and 0.25 without
  // ever turning negative.
  form.AddButton("General/Time/Down", "-", change([](float scale) { return scale > 1 ? scale - 1 : scale / 2; }), 100);
  // Mirrors the way down: 0.25 becomes 0.5, 1, 2 and 3. At 0 neither button has an effect, because
  // halving or doubling 0 gives 0 again.
  form.AddButton("General/Time/Up", "+", change([](float scale) { return scale >= 1 ? scale + 1 : scale * 2; }), 100);
  // Any scale but 0 stops the clock, and 0 becomes 1. The scale from before the stop isn't
  // restored.
  form.AddButton("General/Time/Stop", "Stop / run", change([](float scale) { return scale == 0 ? 1.f : 0.f; }));
  display();
  form.NewLine();
}

void AddApplicationCheats(GeneralTabServices services, CheatPanel& panel, DebugForm& form) {
  form.AddButton("General/RestartSession/Button", "Restart session",
                 panel.Closing([services] { services.Get<EventManager>().restartAppWithStartup.Dispatch(); }));
  form.AddButton("General/ReloadConfig/Button", "Reload config",
                 panel.Closing([services] { services.Get<CheatManager>().Run(CoReloadConfig(services)); }));
  form.AddButton("General/CloseDialog/Button", "Close dialog", panel.Closing([services] {
    services.Get<sequencer::IActionRouter>().StartAction(sequencer::EventActionPreset::CloseCurrentDialog);
  }));
  form.AddButton("General/ClearPrefs", "Clear preferences", panel.Closing([services] { ClearPlayerPrefs(services); }));
  // Not wrapped in Closing: on success the application quits anyway, and after a failure the panel
  // stays open.
  form.AddButton("General/ClearAssetCache/Button", "Clear asset cache and quit",
                 [services] { ClearAssetCache(services); });
  form.NewLine();

  // Builds the action at once and stores it in the returned callback, so a press only has to start
  // it.
  const auto start = [&panel](EventActionSystem system, const char* type, const char* id = "") {
    return [&panel, action = EventAction(system, type, id)] { panel.StartAction(action); };
  };
  form.AddButton("General/VideoAdTest/Button", "Video ad (regional)",
                 panel.Closing(start(EventActionSystem::Advertising, "ShowVideoAd")));
  form.AddButton("General/RateUs/Button", "Rate us (phones)",
                 panel.Closing(start(EventActionSystem::UtilActions, "ShowReviewReminder")));
  form.AddButton("General/Invite/Button", "Invite",
                 panel.Closing(start(EventActionSystem::Social, "AppRequest", "Invite")));
  form.AddButton("General/PellaqPrepare/Button", "Prepare punch card",
                 start(EventActionSystem::Pellaq, "CallServerPrepare"));
  form.AddButton("General/NotifTest/Button", "Test notification", [services] { TestNotification(services); });
  form.AddButton("General/ShowPermission/Button", "Permissions", [services] { ShowPermissionsDialog(services); });
  form.NewLine();

  auto& overlays = services.Get<DebugOverlays>();
  form.AddButton("Overlays/FrameRate", "Frame rate and log", [&overlays] { overlays.ToggleFPSCounterAndConsole(); });
  form.AddButton("Overlays/Memory", "Memory overlay", [&overlays] { overlays.ToggleDetectLeaks(); });
  form.AddButton("Overlays/Language", "Language overlay", [&overlays] { overlays.ToggleSimpleLanguage(); });
}

using LanguageTabServices = Uses<EventManager, config::LanguageLoader, config::Localizer>;

/// "de", or "en_us" with a region.
void OnLocale(LanguageTabServices services, std::string_view locale, bool restarts) {
  // Only an underscore separates the region: "en_us" gives "en" and "us", while "zh-Hant" stays
  // whole as the language code.
  const std::vector<std::string_view> parts = Split(locale, '_');
  auto& localizer = services.Get<config::Localizer>();
  localizer.SetCurrentLanguageCode(std::string(parts[0]));
  // Set even without a region, as otherwise going from "en_us" to "de" would keep "us".
  localizer.SetCurrentRegionCode(std::string(parts.size() > 1 ? parts[1] : ""));
  // Both codes are set by now, so the restart or the reload in place works with the new language.
  if (restarts) {
    services.Get<EventManager>().restartAppWithStartup.Dispatch();
  } else {
    services.Get<config::LanguageLoader>().InitLanguageSource();
  }
}

void SetupGeneralCheat(GeneralTabServices services, CheatPanel& panel) {
  DebugForm form = panel.AddTab("General");
  SetupDisplayIds(services, form);
  AddPlayerCheats(services, panel, form);
  AddFrameRate(services, form);
  AddTimeScale(panel, form);
  AddApplicationCheats(services, panel, form);
}

void LanguageCheat(LanguageTabServices services, CheatPanel& panel) {
  std::optional<DebugForm> header;
  DebugForm form = panel.AddTab("Language", &header);
  // In the header, apart from the language buttons. Its state is read when a language is chosen,
  // not when the tab is built.
  Toggle& restart = header->AddToggle("RestartToggle", "Restart afterwards");
  const auto& localizer = services.Get<config::Localizer>();
  const std::string& region = localizer.CurrentRegionCode();
  // Joined in the form of the list below, so that language "en" with region "us" gives "en_us" and
  // marks that button instead of "en".
  const std::string current = localizer.CurrentLanguageCode() + (region.empty() ? "" : "_" + region);
  // Each name is copied into a string of its own, which the callback then copies again, so nothing
  // refers to the loop variable later.
  for (const std::string locale : {"en", "en_us", "de", "ja", "zh-Hant", "zh-Hans"}) {
    const auto choose = [services, &restart, locale] { OnLocale(services, locale, restart.IsOn()); };
    Button& button = form.AddButton("Layout/" + locale, locale, panel.Closing(choose), 200);
    // Marks the current language in green. Case is ignored, so a region stored as "US" still
    // matches "en_us". A language outside the list leaves all buttons unmarked.
    if (EqualIgnoringCase(locale, current)) button.Object().Require<Text>("Text").SetColor({0, 1, 0, 1});
  }
}

}  // namespace

CheatTab GeneralTab() { return &SetupGeneralCheat; }
CheatTab LanguageTab() { return &LanguageCheat; }

}  // namespace velkor::devtools
