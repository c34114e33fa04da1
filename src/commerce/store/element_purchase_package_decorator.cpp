/*
 * Fills an element's labels with the prices and amounts of purchase packages and connects its buy
 * buttons. Once the element is initialized, SetDecorations takes each configured decoration,
 * resolves its variables, finds its package and hands the award to Populate; it does so again at
 * each store update, with the button list rebuilt from nothing. A press leads to Buy, which starts
 * an InAppPurchase action and blocks the buttons for a moment. Enabling, view locks, that timeout
 * and a missing package all meet in UpdateButtons, so code that changes one of these states must
 * call it afterwards.
 */
#include "commerce/store/element_purchase_package_decorator.h"

#include "analytics/bi_event_facts.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/events/event_action_context.h"
#include "analytics/i_event_tracker.h"
#include "base/containers/collections.h"
#include "base/log/log.h"
#include "base/reflect/fields.h"
#include "commerce/purchases/purchase_package_store.h"
#include "config/localizer.h"
#include "framework/context.h"
#include "framework/source.h"
#include "network/i_consumables.h"
#include "network/i_network_error_handler.h"
#include "network/transport/network_manager.h"
#include "sequencer/params/element_model_variable_replacer.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/views/view_lookup.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/elements/element_config.h"
#include "ui/elements/initialized_signal.h"
#include "ui/sound/sound_manager.h"
#include "ui/view_locker_manager.h"
#include "ui/widgets/buttons/scaling_button.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::commerce {

using analytics::AWSBIEventDetails;
using sequencer::EventAction;

namespace {

// Used where a decoration leaves its format empty. The percent sign is plain text: the value has
// already been multiplied by 100.
constexpr std::string_view kDefaultValueFormat = "{0:n0}", kDefaultBonusFormat = "+ {0:n0}",
                           kDefaultBonusPercentFormat = "+ {0:n0}%";
// How long the buttons stay disabled after a purchase has been started.
constexpr double kPurchaseTimeoutSeconds = 2;

}  // namespace

ElementPurchasePackageDecorator::ElementPurchasePackageDecorator(Dependencies element, PurchasePackageStore& store,
                                                                 Named<Logger, "LUNET"> log)
    : element_(element), store_(store), log_(log), tasks_(element.Get<CoroutineRunner>()) {
  // After a failed initialization Init doesn't run, so no label is filled and no button connected.
  subscriptions_ += element.Get<ui::InitializedSignal>().AddListener([this](bool success) {
    if (success) Init();
  });
}

void ElementPurchasePackageDecorator::Init() {
  auto& locker = element_.Get<ui::ViewLockerManager>();
  // Serves both signals by asking the locker for its current state, so it needn't know which of
  // them arrived.
  const auto readLock = [this, &locker] {
    locked_ = locker.IsLocked();
    UpdateButtons();
  };
  subscriptions_ += locker.LockViewSignal().AddListener(readLock);
  subscriptions_ += locker.UnlockViewSignal().AddListener(readLock);
  subscriptions_ += store_.UpdatedSignal().AddListener([this] { SetDecorations(); });
  SetDecorations();
}

// May be called before Init: the button list is still empty then, but the flag is kept and applied
// when SetDecorations ends.
void ElementPurchasePackageDecorator::SetEnabled(bool isEnabled) {
  enabled_ = isEnabled;
  UpdateButtons();
}

void ElementPurchasePackageDecorator::SetDecorations() {
  const auto& decorations = element_.Get<ISource<ui::ElementConfig>>().Get().purchasePackageDecorations;
  if (!decorations) return;
  // Old entries and press listeners go first; otherwise each store update would add another
  // listener, and one press would buy more than once.
  buttons_.clear();
  presses_.Clear();
  for (const Json& decoration : *decorations) {
    const PurchaseDecorationConfig config = Resolve(Read<PurchaseDecorationConfig>(decoration));
    const std::optional<std::string> id = FindPackageId(config);
    // Find can be dereferenced because FindPackageId returns only ids that packageAwards contains.
    if (id) Populate(*id, *store_.Packages().packageAwards.Find(*id), config);
    // Also called without a package, so that the button is listed and then disabled.
    SetPurchaseButton(id, config);
  }
  UpdateButtons();
}

// Works on a copy, which leaves the element's config with its variables, so the next store update
// resolves them afresh.
PurchaseDecorationConfig ElementPurchasePackageDecorator::Resolve(PurchaseDecorationConfig c) const {
  const auto& variables = element_.Get<sequencer::IConfigVariableReplacer>();
  for (std::string* text : {&c.purchasePackageId, &c.smartPackageId, &c.biPosition, &c.biPurpose, &c.biDetails,
                            &c.credits.total.format, &c.credits.bonusPercent.path, &c.credits.bonusPercent.format,
                            &c.premium.total.format, &c.premiumSilver.total.format, &c.premiumGold.total.format,
                            &c.consumableAmountPath, &c.consumableAmountFormat, &c.consumableIconPath}) {
    *text = variables.ReplaceVariableIfValid(*text);
  }
  if (c.consumableTag) c.consumableTag = variables.ReplaceVariableIfValid(*c.consumableTag);
  return c;
}

std::optional<std::string> ElementPurchasePackageDecorator::FindPackageId(
    const PurchaseDecorationConfig& config) const {
  // A smart package id takes precedence when it is set; the plain id counts only without one.
  const std::optional<std::string> id =
      config.smartPackageId.empty() ? config.purchasePackageId : store_.FindPurchasePackageId(config.smartPackageId);
  // An id isn't enough: the store must hold an award for it. Past this line, a set id means that
  // the award is missing, and an empty one that the smart id led to no package. The log and the
  // event below tell the two apart.
  if (id && store_.Packages().packageAwards.Contains(*id)) return id;

  if (id) {
    log_.Error("No PurchasePackageId '{}' found. Can't set package decorations.", *id);
  } else {
    log_.Error("No SmartPackageId '{}' found. Can't set package decorations.", config.smartPackageId);
  }
  AWSBIEventDetails details = DetailsOf(config);
  details.smartPackageId = config.smartPackageId;
  details.purchasePackageId = id;
  element_.Get<analytics::IEventTracker>().LogEvent(
      id ? analytics::BIEventsList::PurchasePackageDisplayError : analytics::BIEventsList::SmartPackageDisplayError,
      details);
  return {};
}

void ElementPurchasePackageDecorator::Populate(const std::string& packageId, const PurchasePackageAward& award,
                                               const PurchaseDecorationConfig& config) const {
  log_.Info(
      "Populate {} {} chips={} chipsBase={} premium={} premiumBase={} premiumSilver={} premiumSilverBase={} "
      "premiumGold={} premiumGoldBase={}",
      packageId, award.pricingPackageId, award.chips.total, award.chips.base, award.premium.total, award.premium.base,
      award.premiumSilver.total, award.premiumSilver.base, award.premiumGold.total, award.premiumGold.base);
  SetText(config.pricePath, store_.GetDisplayPrice(award.pricingPackageId, config.priceFormat));
  // The chips' total is rounded down before the bonus is derived from it: a total of 1500.7 with a
  // base of 1000 gives a bonus of 500, not 500.7.
  PopulateCurrency({award.chips.total.Floor(), award.chips.base}, config.credits);
  PopulateCurrency(award.loyalty, config.loyalty);
  PopulateCurrency(award.premium, config.premium);
  PopulateCurrency(award.premiumSilver, config.premiumSilver);
  PopulateCurrency(award.premiumGold, config.premiumGold);
  // PopulateConsumables dereferences the tag, so it must be set.
  if (config.consumableTag) PopulateConsumables(award, config);
}

void ElementPurchasePackageDecorator::PopulateCurrency(const PackageAmount& amount,
                                                       const PurchaseDecorationConfig::Currency& config) const {
  const auto& texts = element_.Get<config::Localizer>();
  // Shows or hides one part and writes its text. The parts run in the order base, bonus,
  // percentage, total, so if two share a parent, the later one decides whether it is visible.
  const auto show = [&](const PurchaseDecorationConfig::Part& part, bool isShown, std::string_view defaultFormat,
                        const Decimal& value) {
    ShowParent(part.path, isShown && amount.total > 0);
    // Without an amount the part is hidden and its old text stays.
    if (amount.total <= 0) return;
    const std::string_view format = part.format.empty() ? defaultFormat : part.format;
    // The format may be a translation key or the pattern itself; a key that has a translation
    // wins.
    SetText(part.path, texts.HasTranslation(format) ? texts.GetTranslation(format, {value})
                                                    : texts.FormatRawTranslation(format, {value}));
  };
  // A base of 1000 and a total of 1500 give a bonus of 500 and a percentage of 500 * 100 / 1000 =
  // 50. When total and base are equal, both bonus parts are hidden.
  const Decimal bonus = amount.total - amount.base;
  show(config.base, config.base.active, kDefaultValueFormat, amount.base.Floor());
  show(config.bonus, config.bonus.active && bonus != 0, kDefaultBonusFormat, bonus);
  // A base of 0 would divide by zero, so the percentage is 0 then.
  show(config.bonusPercent, config.bonusPercent.active && bonus != 0, kDefaultBonusPercentFormat,
       amount.base == 0 ? Decimal() : bonus * 100 / amount.base);
  show(config.total, true, kDefaultValueFormat, amount.total);
}

void ElementPurchasePackageDecorator::PopulateConsumables(const PurchasePackageAward& award,
                                                          const PurchaseDecorationConfig& config) const {
  const auto& consumables = element_.Get<network::IConsumables>();
  int amount = 0;
  // Adds up the items that carry the tag: amounts of 2 and 3 with it and 4 without it make 5. With
  // none, the label and the icon are hidden.
  for (const PurchasePackageConsumableAward& item : award.consumables) {
    if (Contains(consumables.GetConsumableTags(item.consumableId), *config.consumableTag)) amount += item.amount;
  }
  if (GameObject* label = Find(config.consumableAmountPath)) {
    label->SetActive(amount > 0);
    const std::string_view format =
        config.consumableAmountFormat.empty() ? kDefaultValueFormat : config.consumableAmountFormat;
    ui::SetLabelText(label, element_.Get<config::Localizer>().ReplaceTokens(format, {amount}));
  }
  if (GameObject* icon = Find(config.consumableIconPath)) icon->SetActive(amount > 0);
}

void ElementPurchasePackageDecorator::SetPurchaseButton(const std::optional<std::string>& packageId,
                                                        const PurchaseDecorationConfig& config) {
  GameObject* object = Find(config.buyButtonPath);
  if (!object) return;
  auto& button = object->GetOrAddComponent<ui::ScalingButton>();
  buttons_.push_back({button, config.respondsToLock, packageId.has_value()});
  // Drops what was connected to this button before, so the listener added below is the one that
  // handles a press.
  button.ClearButtonPressedEvent();
  // The id and the config are captured by value because both are locals of the loop in
  // SetDecorations and are gone by the time of a press.
  if (packageId)
    presses_ += button.ButtonPressedEvent().AddListener([this, id = *packageId, config] { Buy(id, config); });
}

void ElementPurchasePackageDecorator::Buy(const std::string& packageId, const PurchaseDecorationConfig& config) {
  // Checked first, so that without a network no action starts, no sound plays and the dialog stays
  // open.
  if (!element_.Get<network::NetworkManager>().IsReachable()) {
    return element_.Get<network::INetworkErrorHandler>().ShowNetworkUnreachableDialog({}, {});
  }
  EventAction action(sequencer::EventActionSystem::InAppPurchase, "Buy", packageId);
  // Carries the decoration's analytics details along with the action.
  action.triggeringContext = std::make_shared<analytics::EventActionContext>(DetailsOf(config));
  element_.Get<sequencer::IActionRouter>().StartAction(action);
  element_.Get<ui::SoundManager>().PlaySoundEffect({"main", ui::SoundList::SFX_miscl_cha_ching});
  tasks_.Start(CoReenable());

  // Last, because this may end the element. What waits behind its dialog stays: it may name an award.
  element_.Get<ui::IDialogQueueManager>().CloseCurrentDialog(false);
}

// The flag holds for the whole element, so one purchase blocks the buttons of its other packages
// too.
Task<> ElementPurchasePackageDecorator::CoReenable() {
  purchaseTimeout_ = true;
  UpdateButtons();
  co_await Seconds(kPurchaseTimeoutSeconds);
  purchaseTimeout_ = false;
  UpdateButtons();
}

void ElementPurchasePackageDecorator::UpdateButtons() const {
  for (const auto& [button, respondsToLock, hasPackage] : buttons_) {
    // All conditions must hold. A view lock stops only buttons that respond to it: with
    // respondsToLock false, a button stays enabled while the view is locked. The reference is
    // tested first because the button may be gone.
    if (button) button->SetButtonEnabled(hasPackage && enabled_ && !purchaseTimeout_ && !(respondsToLock && locked_));
  }
}

GameObject* ElementPurchasePackageDecorator::Find(const std::string& path) const {
  if (path.empty()) return nullptr;
  GameObject* object = element_.Get<sequencer::ViewLookup>().GetView(path);
  if (!object) log_.Error("Could not find GameObject: {}", path);
  return object;
}

void ElementPurchasePackageDecorator::SetText(const std::string& path, std::string text) const {
  ui::SetLabelText(Find(path), std::move(text));
}

void ElementPurchasePackageDecorator::ShowParent(const std::string& path, bool isShown) const {
  // Looks the view up without Find, so a wrong path isn't logged here; SetText logs it when there
  // is an amount to show. Switching the parent takes along whatever else sits under it.
  const GameObject* object = path.empty() ? nullptr : element_.Get<sequencer::ViewLookup>().GetView(path);
  if (object && object->Parent()) object->Parent()->SetActive(isShown);
}

AWSBIEventDetails ElementPurchasePackageDecorator::DetailsOf(const PurchaseDecorationConfig& config) const {
  AWSBIEventDetails details;
  element_.Get<analytics::BIEventFacts>().AddConfigDetails(details,
                                                           element_.Get<ISource<EventAction>>().Get().actionId);
  // Set after the general details, so that what the decoration names has the last word.
  analytics::SetIfKnown(details.biPosition, config.biPosition);
  analytics::SetIfKnown(details.biPurpose, config.biPurpose);
  analytics::SetIfKnown(details.biDetails, config.biDetails);
  return details;
}

}  // namespace velkor::commerce
