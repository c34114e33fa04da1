/*
 * Turns an action's system type into a `UtilAction` and carries it out through the service in
 * charge. `StartAction` parses the type and `Perform` picks the job, with `actionId` as its
 * address, sign-in origin or collection. Playing the last game and opening the collection book end
 * in a new action for the router. The jobs are started but not awaited, so the caller gets an
 * empty handle and failures after parsing mostly show up in the log.
 */
#include "platform/util_action_system.h"

#include "base/exceptions.h"
#include "base/log/log.h"
#include "base/text/letter_case.h"
#include "config/localizer.h"
#include "engine/device/device.h"
#include "framework/config_manager.h"
#include "framework/event_manager.h"
#include "framework/prefs/player_prefs.h"
#include "network/account/i_sign_in_flow.h"
#include "platform/native_bridge.h"
#include "platform/platform_hooks.h"
#include "platform/support/helpshift_manager.h"
#include "player/unlockables_manager.h"
#include "sequencer/campaigns/i_tessivar_controller.h"
#include "sequencer/routing/game_manifest_model.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"

namespace velkor::platform {

using sequencer::EventAction;
using Game = sequencer::GameManifestModel::Game;

namespace {

/// The unlocked slot with the lowest unlock level above 0; null if there is none.
Game FindFirstSlot(const sequencer::GameManifestModel& manifest, const player::UnlockablesManager& unlocks) {
  Game first;
  int firstLevel = 0;
  for (const Game& game : manifest.GetAll()) {
    if (!game->eventAction || game->eventAction->systemType != "BasicSlots") continue;
    const int level = unlocks.GetUnlockLevelForGameOrMetaFeature(game->id);
    // Level 0 doesn't count, and on equal levels the earlier game in the manifest stays. With
    // levels 0, 8, 5 and 5, all unlocked, the third game wins; if that one is locked, the fourth
    // does.
    if (level == 0 || (first && level >= firstLevel) || !unlocks.IsGameOrMetaFeatureUnlock(game->id)) continue;
    first = game;
    firstLevel = level;
  }
  return first;
}

/// For pages in several languages: the player's may differ from the browser's.
std::string FillLanguage(std::string url, std::string_view languageCode) {
  constexpr std::string_view kPlace = "{Language}";
  // Only the first place is filled: "/help/{Language}/faq" with "de" gives "/help/de/faq". An
  // address without the place stays as it is.
  const size_t place = url.find(kPlace);
  return place == url.npos ? url : url.replace(place, kPlace.size(), languageCode);
}

bool IsCloseReply(const std::string& reply) try {
  const Json json = Json::Parse(reply);
  // Both must match: a "close" with another response code doesn't count, nor does a reply that
  // isn't JSON.
  return json["response_code"] == Json(0) && json["value"] == Json("close");
} catch (const JsonError&) {
  return false;
}

}  // namespace

TaskHandle UtilActionSystem::StartAction(const EventAction& action) {
  // A number is accepted as well as a name, so the result may be a value that the enum doesn't
  // list. `Perform` handles that after its switch.
  const std::optional<UtilAction> job = ParseEnum<UtilAction>(action.systemType);
  if (!job) throw ConfigException(fmt::format("'{}' is not a utility action.", action.systemType));
  Perform(*job, action);
  return {};
}

void UtilActionSystem::Perform(UtilAction job, const EventAction& action) const {
  const std::string& parameter = action.actionId;
  switch (job) {
    case UtilAction::GoToURL:
      services_.Get<Device>().OpenAddress(
          FillLanguage(parameter, services_.Get<config::Localizer>().CurrentLanguageCode()));
      return;
    case UtilAction::WebView:
      if (CheckWebAddress(parameter)) services_.Get<NativeBridge>().ShowWebView(parameter);
      return;
    case UtilAction::TevashWebView:
      if (CheckWebAddress(parameter)) LoadTevashWebView(parameter);
      return;
    case UtilAction::TevashCustomerCenter:
      return OpenTevashCustomerCenter();
    case UtilAction::LoginToFacebook:
      // Without a parameter, the sign-in is put down to utility actions in general.
      services_.Get<network::ISignInFlow>().Login(parameter.empty() ? network::sign_in_origin::kUtilAction : parameter);
      return;
    case UtilAction::PlayLastSlotGame:
      return PlayLastGame();
    case UtilAction::OpenCollectionBook:
      return OpenCollectionBook(action);
    case UtilAction::ShowFAQs:
      return services_.Get<HelpshiftManager>().ShowFAQs();
    case UtilAction::ShowReviewReminder:
      // Triggered before the reminder is tried, so it also happens when the platform or a missing
      // desk prevents the dialog.
      services_.Get<sequencer::ITessivarController>().TriggerEvent("RatingsAndReviewDisplayed");
      return services_.Get<HelpshiftManager>().ShowReviewReminder();
  }
  // Each case returns, so only a number without a listed job gets here.
  log_.Error("No UtilAction exists for {}. Returning null.", static_cast<int>(job));
}

/// A web view would also load local files and run "javascript:" addresses.
bool UtilActionSystem::CheckWebAddress(const std::string& url) const {
  const std::string scheme = url.substr(0, url.find(':') + 1);
  if (EqualIgnoringCase(scheme, "https:") || EqualIgnoringCase(scheme, "http:")) return true;
  log_.Error("\"{}\" isn't opened: it is no web address", url);
  return false;
}

void UtilActionSystem::LoadTevashWebView(const std::string& url) const {
  // The callbacks hold the logger and the event manager instead of `this`, so both of those must
  // still exist when a reply comes.
  services_.Get<ISocialController>().LoadWebview(
      url, true,
      [&log = log_, &events = services_.Get<EventManager>()](const std::string& reply) {
        log.Info("OpenInteractiveWebView success: {}", reply);
        // Other successful replies are only logged; the close signal is for the page's own request
        // to close.
        if (IsCloseReply(reply)) events.webViewCloseSignal.Dispatch();
      },
      [&log = log_](const std::string& error) { log.Error("OpenInteractiveWebView fail: {}", error); });
}

void UtilActionSystem::OpenTevashCustomerCenter() const {
  // Other editions get a warning and no call to the social controller.
  if (!services_.Get<ConfigManager>().Config().edition.hasCustomerCenter) {
    return log_.Warn("UtilAction OpenTevashCustomerCenter only support Tevash.");
  }
  services_.Get<ISocialController>().OpenCustomerCenter(
      "", [&log = log_](const std::string& result) { log.Info("OpenCustomerCenter success: {}", result); },
      [&log = log_](const std::string& error) { log.Error("OpenCustomerCenter fail: {}", error); });
}

void UtilActionSystem::PlayLastGame() const {
  const auto& manifest = services_.Get<sequencer::GameManifestModel>();
  const auto& unlocks = services_.Get<player::UnlockablesManager>();
  const std::string last = services_.Get<PlayerPrefs>().GetString(PlayerPrefsKey::last_slot_game_name);
  // The stored name counts only while that game is unlocked. With no name, or a locked game, the
  // choice falls to the unlocked slot with the lowest level.
  const bool canReplay = !last.empty() && unlocks.IsGameOrMetaFeatureUnlock(last);
  const Game game = canReplay ? manifest.GetFromGameName(last) : FindFirstSlot(manifest, unlocks);
  // The manifest may have no game of that name, or a game without an action; neither can be
  // started.
  if (!game || !game->eventAction) return log_.Error("There is no slot game to play.");
  services_.Get<sequencer::IActionRouter>().StartAction(
      services_.Get<sequencer::PresetEventActionLoader>().CreateEventAction(*game->eventAction));
}

void UtilActionSystem::OpenCollectionBook(const EventAction& action) const {
  // The state "FirstOpen" is passed on as a flag; other states count as an ordinary opening.
  std::optional<EventAction> book = services_.Get<ICollectionBookActions>().GetCollectionBookDialogAction(
      action.actionId, action.actionStateId == "FirstOpen");
  if (!book) return log_.Error("There is no collection '{}'.", action.actionId);
  // The book's action is a new one, so whether the player asked for it has to be carried over from
  // the original.
  book->isUnasked = action.isUnasked;
  services_.Get<sequencer::IActionRouter>().StartAction(*book);
}

}  // namespace velkor::platform
