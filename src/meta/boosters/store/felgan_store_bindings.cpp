/*
 * Fills the booster store, opens the popups of its packages and buys them. Sequence actions call
 * FelganStoreView, either directly to add the current packages or through buttons that open or
 * purchase one. The view asks the packages model for records and prices, writes them into event
 * parameters and plays an event with them. Items and popups share that conversion and differ in
 * the prefab they take from the package's type. Adding packages also registers the analytics
 * labels of their groups, ahead of the report that a purchase has started.
 */
#include "meta/boosters/store/felgan_store_bindings.h"

#include "base/log/log.h"
#include "base/reflect/field_rules.h"
#include "framework/feature_registry.h"
#include "framework/source.h"
#include "meta/boosters/action_buttons.h"
#include "meta/boosters/store/felgan_draw_packages_meta_model.h"
#include "meta/boosters/store/felgan_store_controller.h"
#include "meta/boosters/store/felgan_store_group_bi_tracker.h"
#include "player/player_progress_manager.h"
#include "sequencer/params/event_params_factory.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/event_executor.h"
#include "sequencer/playback/event_names.h"
#include "sequencer/playback/local_actions.h"
#include "ui/dialogs/i_dialog_queue_manager.h"

namespace velkor::meta {

namespace {

using Params = sequencer::IEventExecutor::Params;

/// The lists are parallel.
struct FelganStoreParams {
  std::vector<std::string> groups, biPositions, biPurposes, biDetails;
};
void Describe(Fields& f, FelganStoreParams& p) {
  // The tag is the one under which FelganDrawPackagesConfig defines the keys of its groups.
  f("FelganDrawPackageGroups", p.groups, Names<"draw package group">)("BIPositions", p.biPositions);
  f("BIPurposes", p.biPurposes)("BIDetails", p.biDetails);
}

struct PackageButtonParams : sequencer::TargetsParams {
  // Throws for an empty id. The button actions call it while they create the button, so a missing
  // parameter shows up then and not at the first click.
  const std::string& Id() const {
    if (packageId.empty()) throw std::invalid_argument("felganDrawPackageId");
    return packageId;
  }
  std::string packageId;
};
void Describe(Fields& f, PackageButtonParams& p) {
  // The cast selects the overload of the base. Without it the call would resolve to this very
  // function and never end.
  Describe(f, static_cast<sequencer::TargetsParams&>(p));
  f("FelganDrawPackageId", p.packageId);
}

/// Plays the events of the store's element.
class FelganStoreView {
 public:
  using Dependencies =
      Uses<ISource<sequencer::EventAction>, FelganStoreController, sequencer::ICommonEventParamsFactory,
           ui::IDialogQueueManager, player::PlayerProgressManager, QuessaFlavorModel>;

  INJECT(FelganStoreView(CoroutineRunner& runner, Dependencies services, const FelganDrawPackagesMetaModel& packages,
                         FelganStoreGroupBITracker& analytics, sequencer::IEventExecutor& events,
                         Named<Logger, "FELGAN"> log))
      : services_(services), packages_(packages), analytics_(analytics), events_(events), log_(log), tasks_(runner) {}

  TaskHandle AddCurrentPackages(const FelganStoreParams& p) {
    // Cleared before the loop registers the current packages, or those of an earlier call would
    // stay among them.
    analytics_.CleanCurrentFelganStoreGroups();
    const auto labels = ReadLabels(p);
    std::vector<Params> items;
    for (const FelganDrawState& state : packages_.GetFelganStoreState(p.groups)) {
      const FelganDrawConfig* package = packages_.GetFelganAwardPackage(state.packageId);
      if (!package) {
        log_.Error("Trying to load an un-existent felganDrawPackageId: {}. Check naming in FelganDrawPackages config.",
                   state.packageId);
        // One unknown package costs only its own item; the rest of the store still fills.
        continue;
      }
      // Looked up by the group's name and not by position, because the model leaves out unknown
      // and empty groups. A group without a label is still shown, just not registered.
      if (const FelganStoreBIData* label = labels.Find(state.group)) {
        analytics_.RegisterCurrentFelganStoreBIData(state.packageId, *label, BoosterPurchaseSource::BoosterStore);
      }
      // The reference is good only until the next emplace_back, which may move the items, so it is
      // used within this pass alone.
      const Params& item =
          items.emplace_back(CreateParams(*package, state.packageId, &FelganDrawPackageConfigType::itemPrefab));
      // Locked packages are added too, along with the level they need. With a minimum of 12, level
      // 11 is locked and level 12 is not.
      item->lockedFelganDrawGroup = services_.Get<player::PlayerProgressManager>().ActualLevel() < state.minimumLevel;
      item->minimumLevel = state.minimumLevel;
      item->name = state.group;
    }
    constexpr std::string_view kEvent = "AddFelganDrawPackage";
    // All items go out in a single call, and the returned handle stands for all of them. Without
    // the event the caller gets an empty handle.
    if (events_.HasEvent(kEvent)) return events_.DoEvents(kEvent, std::move(items));
    log_.Warn("Event {} doesn't exist", kEvent);
    return {};
  }

  TaskHandle OpenFelganStorePopup(const std::string& packageId) {
    constexpr std::string_view kEvent = "PrepareFelganDrawPackagePopup";
    if (const FelganDrawConfig* package = packages_.GetFelganAwardPackage(packageId); !package) {
      log_.Error("Felgan Draw Package Id {} is doesn't exist", packageId);
    } else if (!events_.HasEvent(kEvent)) {
      log_.Error("Event doesn't exist");
    } else {
      // Reported only once the package and the event are known to exist, so a popup that can't
      // open doesn't count as a started purchase.
      analytics_.ReportStartedBoosterPurchase(packageId);
      return events_.DoEvent(kEvent, CreateParams(*package, packageId, &FelganDrawPackageConfigType::popupPrefab));
    }
    return {};
  }

  // The handle covers the wait for dialogs as well as the purchase, except when the store is
  // itself the current dialog.
  TaskHandle Purchase(const std::string& packageId) { return tasks_.Start(CoPurchase(packageId)); }

 private:
  // Takes the id by value: the coroutine outlives the call that started it, and a reference could
  // dangle after the first wait.
  Task<> CoPurchase(std::string packageId) {
    co_await services_.Get<FelganStoreController>().ObtainFelganDrawPackage(packageId, true);
    // A store that is itself a dialog would wait for its own end.
    auto& dialogs = services_.Get<ui::IDialogQueueManager>();
    if (!dialogs.IsCurrentDialog(services_.Get<ISource<sequencer::EventAction>>().Get()))
      co_await dialogs.WaitForAllDialogsFinished();
  }

  OrderedMap<std::string, FelganStoreBIData> ReadLabels(const FelganStoreParams& p) const {
    OrderedMap<std::string, FelganStoreBIData> labels;
    const size_t size = p.groups.size();
    // Lists of unequal length can't be paired with certainty, so all labels are dropped: 3 groups
    // with 2 positions give none. The packages are still added, without analytics.
    if (p.biPositions.size() != size || p.biPurposes.size() != size || p.biDetails.size() != size) {
      log_.Error("Error in the parameters of the method AddCurrentFelganDrawPackages");
      return labels;
    }
    // A group that is named twice keeps the labels of its last mention.
    for (size_t i = 0; i < size; ++i) labels[p.groups[i]] = {p.biPositions[i], p.biPurposes[i], p.biDetails[i]};
    return labels;
  }

  // The member pointer picks the prefab, itemPrefab for the store and popupPrefab for the popup,
  // and everything else is the same for both.
  Params CreateParams(const FelganDrawConfig& package, const std::string& packageId,
                      config::AssetData FelganDrawPackageConfigType::* view) const {
    Params params = services_.Get<sequencer::ICommonEventParamsFactory>().CreateEventParams();
    AddBoosters(package, *params);
    params->coinAwardFormat = packages_.GetCoinStringFormat(package);
    // Follows from the format, so the flag, the format and the arguments agree on whether the
    // package has coins.
    params->coinAwarded = params->coinAwardFormat.has_value();
    params->coinAwardArgs = std::make_shared<sequencer::ListParam>(packages_.GetCoinStringArgs(package));

    params->felganDrawPackageId = packageId;
    if (const auto tier = packages_.GetDrawPackageCostTier(packageId)) {
      // Only the first currency is passed on, and a tier that comes back has at least one. Without
      // a tier both fields stay as the factory left them.
      params->currencyType = EnumName(tier->currencies[0].currencyType);
      params->amount = tier->currencies[0].amount;
    }
    params->iapCost = packages_.GetDrawPackageIAPCost(packageId);
    // An unknown type gives an empty record, so the event still plays, with empty prefab names.
    const config::AssetData prefab = packages_.GetFelganAwardPackageType(package.felganDrawPackageType).*view;
    params->prefabAsset = prefab.asset;
    params->prefabBundle = prefab.bundle;
    return params;
  }

  /// The package's own title comes first, then that of its last named booster, then that of its random one.
  void AddBoosters(const FelganDrawConfig& package, sequencer::EventParams& params) const {
    std::vector<sequencer::BoosterRewardParam> lines;
    for (const auto& [id, amount] : package.specificBoosters) {
      const QuessaItemConfig flavor = services_.Get<QuessaFlavorModel>().GetConsumableFlavor(id);
      const FelganConsumableTierConfig tier = packages_.GetFelganConsumableTierConfig(flavor.consumableTier);
      lines.push_back({flavor.name, flavor.description, amount, tier.color, flavor.imagePrefab.asset,
                       flavor.imagePrefab.bundle, tier.amountRibbonPrefab.asset, tier.amountRibbonPrefab.bundle});
      // Each pass overwrites these three, which is how the last named booster wins.
      params.boosterTitle = flavor.name;
      params.description = flavor.description;
      params.colorTitle = tier.color;
    }
    if (!package.randomBoosterTier.empty()) {
      const FelganConsumableTierConfig tier = packages_.GetFelganConsumableTierConfig(package.randomBoosterTier);
      params.randomAssetPrefab = tier.randomPrefab.asset;
      params.randomBundlePrefab = tier.randomPrefab.bundle;
      // Still empty only if there was no named booster. The random one then lends its title and
      // color but no description.
      if (lines.empty()) {
        params.boosterTitle = tier.defaultTitle;
        params.colorTitle = tier.color;
      }
      // The amount of 0 and the empty ribbon mark a line whose booster isn't known yet.
      lines.push_back(
          {tier.defaultTitle, {}, 0, tier.color, tier.randomPrefab.asset, tier.randomPrefab.bundle, {}, {}});
    }
    params.AddRewards(lines);
    // These come last in order to override the boosters' texts, each on its own: a package with
    // just a title keeps the booster's description and color. A text that is set but empty
    // replaces too, since only its presence is tested.
    if (package.title) params.boosterTitle = package.title;
    if (package.description) params.description = package.description;
    if (package.colorTitle) params.colorTitle = package.colorTitle;
  }

  Dependencies services_;
  const FelganDrawPackagesMetaModel& packages_;
  FelganStoreGroupBITracker& analytics_;
  sequencer::IEventExecutor& events_;
  Logger& log_;
  // Declared last and so destroyed first, while the members that a running purchase uses still
  // exist.
  TaskScope tasks_;
};

void AddStoreActions(sequencer::EventSequencerActionMap& actions) {
  actions.AddCoroutine("AddCurrentFelganDrawPackages",
                       [](FelganStoreParams p, FelganStoreView& store) { return store.AddCurrentPackages(p); });
  actions.AddInstant("CreateTriggerBoosterStoreItemButton",
                     [](const PackageButtonParams& p, ActionButtons& buttons, FelganStoreView& store) {
                       // The id is copied into the callback, as the parameters belong to the
                       // action and the click comes later. The view is held by reference and has
                       // to outlive the button.
                       buttons.Add(p, {"Open"}, [&store, id = p.Id()] { return store.OpenFelganStorePopup(id); });
                     });
  actions.AddInstant("CreateTriggerBoosterStorePurchaseButton",
                     [](const PackageButtonParams& p, ActionButtons& buttons, FelganStoreView& store) {
                       buttons.Add(p, {"Purchase"}, [&store, id = p.Id()] { return store.Purchase(id); });
                     });
}

class FelganStoreBindingModule final : public ContextBindingModule {
  void OnBind() override {
    Bind<FelganStoreView>().ToSelf();
    Rebind<ActionButtons>().ToSelf();
  }
  // Runs after the bindings are made. The same function also goes into the table of local actions
  // below, so both places offer the same actions.
  void OnPostBind() override { AddStoreActions(GetInstance<sequencer::EventSequencerActionMap>()); }
};

}  // namespace

void AddFelganStore(FeatureRegistry& features) {
  // Has to match the spelling of the two kEvent constants in the view.
  features.Table<sequencer::EventNames>().Add({"AddFelganDrawPackage", "PrepareFelganDrawPackagePopup"});
  features.AddModule<FelganStoreBindingModule>("felganstore");
  features.Table<sequencer::LocalActions>().Add(&AddStoreActions, {"felganstore"});
}

}  // namespace velkor::meta
