/*
 * Supplies the actions with which event sequences pay out currencies, show balances, send events
 * to root elements, lock the back button and fetch user profiles. An action pairs a parameter
 * struct, whose fields its Describe function names, with a handler that takes that struct and then
 * the services it works with. Currency names go through one lookup, both when a document is
 * checked and when a claim runs, so the two can't disagree. The profile action only starts a
 * coroutine, and its results come back as events.
 */
#include "meta/overlays/overlay_actions.h"

#include "base/containers/collections.h"
#include "base/log/log.h"
#include "base/not_supported_exception.h"
#include "base/reflect/field_rules.h"
#include "base/text/nearest_name.h"
#include "base/text/text.h"
#include "config/localizer.h"
#include "engine/templates/fields.h"
#include "engine/text/text.h"
#include "framework/context.h"
#include "meta/overlays/root_elements_controller.h"
#include "player/player_progress_manager.h"
#include "sequencer/params/action_records.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/raise_event.h"
#include "social/auth/social_sdk_controller.h"
#include "social/profile_pic_controller.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/hud/currency_fly.h"
#include "ui/hud/hud_currencies.h"
#include "ui/hud/i_main_view.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::meta {

using sequencer::TargetsParams;

namespace {

[[noreturn]] void RefuseCurrency(std::string_view type) {
  throw NotSupportedException(fmt::format("Currency type '{}' not supported.", type));
}

// "hourlybonus" followed by a currency's name finds that same currency; only the look of the
// flight in ClaimCurrency depends on the prefix.
constexpr std::string_view kHourlyBonus = "hourlybonus";  // before the name of a currency

/// `name` is in lower case.
const ui::HudCurrency* FindCurrency(std::string_view name) {
  // A type that is nothing but the prefix leaves an empty name here, and the test for emptiness
  // below makes that a miss, so the result is null.
  if (name.starts_with(kHourlyBonus)) name.remove_prefix(kHourlyBonus.size());
  return FindIf(ui::kHudCurrencies,
                [&](const ui::HudCurrency& known) { return !name.empty() && Contains(known.names, name); });
}

// Finds a wrong currency name while the document is checked, before ClaimCurrency would throw on
// it. The name is put in lower case first, as in ClaimCurrency, so any mix of cases passes.
struct CurrencyRule {
  void Check(const Json& json, RecordCheck& check) const {
    if (json.IsText() && FindCurrency(InLowerCase(std::string(json.AsText())))) return;
    std::vector<std::string_view> names;
    for (const ui::HudCurrency& known : ui::kHudCurrencies)
      names.insert(names.end(), known.names.begin(), known.names.end());
    // A value that isn't text ends up here as well; it is printed as it stands, and the search for
    // a similar name then gets an empty string.
    check.mistakes.push_back(
        {"", fmt::format("there is no currency {}{}", json.ToText(), SuggestName(json.AsText(""), names))});
  }
};
constexpr velkor::detail::RuledForm<void, CurrencyRule{}> IsCurrency;

struct ClaimCurrencyParams : TargetsParams {
  Vector3 offset;
  std::string type;
  bool active = false;  // whether the origin of the flight stays visible
  Decimal amount;
  bool shouldDoober = true;
};
void Describe(Fields& f, ClaimCurrencyParams& p) {
  Describe(f, static_cast<TargetsParams&>(p));
  f("Offset", p.offset)("Type", p.type, IsCurrency)("Active", p.active)("Amount", p.amount)("ShouldDoober",
                                                                                            p.shouldDoober);
}

// Pays out through a flight from the first target, or straight into the HUD if there is nothing to
// fly from. An unknown type throws before anything is claimed.
void ClaimCurrency(const ClaimCurrencyParams& p, ui::IMainView& hud, ui::CurrencyFly& flights) {
  const std::string name = InLowerCase(p.type);
  const ui::HudCurrency* currency = FindCurrency(name);
  if (!currency) RefuseCurrency(p.type);

  // ShouldDoober being false, an empty target list and a first target without an object all lead
  // to the plain claim. Further targets are ignored.
  GameObject* origin = p.shouldDoober && !p.targets.empty() ? p.targets.front().TryGet() : nullptr;
  if (!origin) return hud.Claim(currency->type, p.amount).End();
  // The prefix is looked for in the lower-case name, since FindCurrency shortened only its own
  // view of it.
  flights.Fly(currency->type, p.amount, origin->Position() + p.offset,
              {.isHourlyBonus = name.starts_with(kHourlyBonus)});
  // Comes after the flight has taken its starting position. Active is false by default, so the
  // origin disappears unless the document says otherwise; after a plain claim it is left as it
  // was.
  origin->SetActive(p.active);
}

struct SetCurrentCurrencyTextParams : TargetsParams {
  network::MetaCurrencyTypes type{};
  bool isRecursive = false;
};
void Describe(Fields& f, SetCurrentCurrencyTextParams& p) {
  Describe(f, static_cast<TargetsParams&>(p));
  f("Type", p.type)("IsRecursive", p.isRecursive);
}

// Writes the player's balance on the targets as it is at this moment; nothing here keeps the
// labels up to date afterwards.
void SetCurrentCurrency(const SetCurrentCurrencyTextParams& p, player::PlayerProgressManager& player,
                        config::Localizer& texts) {
  using enum network::MetaCurrencyTypes;
  // These three are values of the same enum but are refused here, before their balance is asked
  // for.
  if (p.type == Loyalty || p.type == Level || p.type == Experience) RefuseCurrency(EnumName(p.type));
  // The fraction is dropped before formatting, so a balance of 1234.9 is shown as 1234. One text
  // serves all targets.
  const std::string text = texts.GetFormattedNumber(player.Balance(p.type).Truncate());
  for (const sequencer::TargetGameObject& target : p.targets) {
    ui::SetLabelText(&target.Get(), text);
    if (!p.isRecursive) continue;
    // With IsRecursive the labels below the target get the same text, in addition to the target
    // itself.
    for (Text* label : target.Get().GetComponentsInChildren<Text>(true)) ui::SetLabelText(&label->Object(), text);
  }
}

struct RootElementsParams {
  std::vector<std::string> targets;  // config ids; none means all
  std::string eventName;
};
void Describe(Fields& f, RootElementsParams& p) { f("Targets", p.targets)("EventName", p.eventName); }

void RootElementsEvent(const RootElementsParams& p, LunetRootElementsController& rootElements) {
  // Without this check an empty name would go on to the elements as an event.
  if (p.eventName.empty())
    throw sequencer::InvalidMethodParamsException("RootElementsEventSequenceAction:: Missing EventName");
  // An empty list means every live element, not none. The handle that either call returns is
  // dropped, so the action doesn't wait for the event to finish.
  p.targets.empty() ? rootElements.PlayEvent(p.eventName, {}) : rootElements.PlayEventOn(p.targets, p.eventName);
}

struct SetBackButtonStateParams {
  bool active = false;
};
void Describe(Fields& f, SetBackButtonStateParams& p) { f("Active", p.active); }

using ProfileServices = Uses<sequencer::EventServices, social::ISocialSdkController>;

// Takes its arguments by value, because the action that started it has returned long before the
// users arrive.
Task<> CoGetUserProfiles(ProfileServices element, std::vector<std::string> ids) {
  social::ISocialSdkController::Users users;
  try {
    users = co_await element.Get<social::ISocialSdkController>().CoGetUsers(std::move(ids));
  } catch (const std::exception& error) {
    // After a failure the list stays empty, the loop below doesn't run and no event is raised, so
    // a sequence can't count on an answer.
    Logger::Get("LUNET").Error(error, "GetUserProfile failed:");
  }
  // Raises one event for each user, in the order of the list and without waiting for the one
  // before; the index tells them apart.
  for (int i = 0; users && i < std::ssize(*users); ++i) {
    sequencer::RaiseEvent(element, "OnUserProfileReturn", [i, &user = (*users)[i]](sequencer::EventParams& params) {
      params.index = i;
      params.id = user.userId;
      params.name = user.name;
      params.firstName = user.firstName;
      params.lastName = user.lastName;
      params.url = user.avatarUrl;
    });
  }
}

}  // namespace

void AddOverlayActions(sequencer::EventSequencerActionMap& actions) {
  actions.AddInstant("ClaimCurrency", &ClaimCurrency);
  actions.AddInstant("SetCurrentCurrency", &SetCurrentCurrency);
  actions.AddInstant("RootElementsEvent", &RootElementsEvent);
  actions.AddInstant("SetBackButtonState", [](const SetBackButtonStateParams& p, ui::IDialogQueueManager& dialogs) {
    // Without a current dialog the action does nothing, and the setting isn't kept for a dialog
    // that opens later.
    if (ui::IActiveDialog* dialog = dialogs.CurrentDialog()) dialog->SetAllowCloseByEscapeKey(p.active);
  });
  // The sequence goes on at once; whatever needs the profiles has to listen for
  // "OnUserProfileReturn".
  actions.AddInstant("GetUserProfile",
                     [](const sequencer::ArgsParams& p, CoroutineRunner& runner, ProfileServices element) {
                       runner.Start(CoGetUserProfiles(element, p.args));
                     });
}

void AddProfileActions(sequencer::EventSequencerActionMap& actions) {
  for (const char* name : {"SetFacebookPic", "SetProfilePic"}) social::AddProfilePictureAction(actions, name);
}

}  // namespace velkor::meta
