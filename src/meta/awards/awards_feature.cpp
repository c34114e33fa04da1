/*
 * Shows awards as dialogs and registers what they need. ShowAward starts a task that takes the
 * award's containers one after another: it builds a dialog action, updates the collections, shows
 * the dialog and finally runs the callback. The state of the first collectible moves from NotYet
 * to Showing to Shown along the way and is kept in the player prefs, where the page factory reads
 * it too. AddAwards binds the displayer, the factory and the dialogs model, and registers the
 * document types.
 */
#include "meta/awards/awards_feature.h"

#include "base/log/log.h"
#include "config/document_types.h"
#include "config/known_names.h"
#include "framework/event_manager.h"
#include "framework/feature_registry.h"
#include "framework/prefs/player_prefs.h"
#include "meta/awards/composite_dialogs_model.h"
#include "meta/awards/felgan_init_data_factory.h"
#include "meta/collections/collection_data_model.h"
#include "ui/dialogs/dialog_waits.h"
#include "ui/elements/element_config.h"
#include "ui/navigation/i_main_controller.h"

namespace velkor::meta {

namespace {

class FelganDialogDisplayer final : public ui::IFelganDialogDisplayer {
 public:
  using Dependencies = Uses<ui::DialogServices, ui::IMainController>;

  INJECT(FelganDialogDisplayer(CoroutineRunner& runner, Dependencies services, const FelganInitDataFactory& pages,
                               const CompositeDialogsModel& dialogs, CollectionDataModel& collections,
                               PlayerPrefs& prefs, EventManager& events))
      : services_(services),
        pages_(pages),
        dialogs_(dialogs),
        collections_(collections),
        prefs_(prefs),
        tasks_(runner),
        reset_(events.resetPlayerStateSignal.AddListener([this] { tasks_.StopAll(); })) {}

  TaskHandle ShowAward(ui::AwardDialogType type, network::AwardInfo award, std::function<void()> callback,
                       bool isUnasked) override {
    // Each award gets a task of its own in tasks_, so a reset of the player state can stop all of
    // them at once.
    return tasks_.Start(CoShow(type, std::move(award), std::move(callback), isUnasked));
  }

 private:
  Task<> CoShow(ui::AwardDialogType type, network::AwardInfo award, std::function<void()> callback, bool isUnasked) {
    const auto& screens = services_.Get<ui::IMainController>();
    for (const network::AwardItemInfo& container : award.items) {
      std::optional<sequencer::EventAction> dialog = CreateDialogAction(type, award.sourceType, container);
      if (dialog) dialog->isUnasked = isUnasked;
      // Comes after the dialog's data is built, which captures the first-collectible state from
      // before this container, and before the dialog is shown, so its items can see the new state.
      // It runs even when there is no dialog, so the collections are updated in any case.
      UpdateCollections(container);
      // A false result is tried again only if a transition is running, and then after its end;
      // otherwise the dialog is given up. An exception ends only this container's dialog, and the
      // loop goes on with the next.
      try {
        // A change of screen drops dialogs, also those that nobody has seen yet.
        while (dialog && !co_await ui::CoShowDialog(services_, *dialog) && screens.IsTransitioning())
          co_await Until([&screens] { return !screens.IsTransitioning(); });
      } catch (const std::exception& error) {
        Logger::Get("LUNET").Error(error, "The award's dialog can't be opened:");
      }
      // Only the container that brought the first collectible sees Showing; the ones after it find
      // Shown.
      if (GetFirstCollectible(prefs_) == FirstCollectible::Showing) SetFirstCollectible(FirstCollectible::Shown);
    }
    // Runs once, after the last container, also when the award was empty or none of its dialogs
    // could be shown.
    if (callback) callback();
  }

  // Returns nothing both for a container without pages and for one whose data can't be built, so
  // the caller treats the two alike.
  std::optional<sequencer::EventAction> CreateDialogAction(ui::AwardDialogType type, const std::string& sourceType,
                                                           const network::AwardItemInfo& container) {
    try {
      auto data = std::make_shared<sequencer::InitData>(pages_.CreateInitData(type, sourceType, container));
      // Happens for a hidden container, or for one whose inner items all have an amount of 0 or
      // less.
      if (data->pages.empty()) return {};
      sequencer::EventAction action(sequencer::EventActionSystem::Dialog, "LunetDialog",
                                    dialogs_.GetAwardConfigId(type));
      action.initData = std::move(data);
      action.actionParams["AwardNumber"] = ++awardCount_;  // or else the queue takes the next award for a duplicate
      // Above the inbox, and above what has waited behind the store: these come back after it.
      if (type == ui::AwardDialogType::Inbox) action.actionParams["Priority"] = EnumName(ui::DialogPriority::SETTINGS);
      if (type == ui::AwardDialogType::IAPAward)
        action.actionParams["Priority"] = EnumName(ui::DialogPriority::REWARDS);
      return action;
    } catch (const std::exception& error) {
      Logger::Get("LUNET").Error(error, "The award can't be shown:");
      return {};
    }
  }

  void UpdateCollections(const network::AwardItemInfo& container) {
    for (const network::AwardItemInfo& item : container.items) {
      if (!item.collection) continue;
      collections_.SetUpdatedCollectionState(*item.collection);
      // Only NotYet may advance, so later collectibles don't bring the state back from Shown.
      if (GetFirstCollectible(prefs_) == FirstCollectible::NotYet) SetFirstCollectible(FirstCollectible::Showing);
    }
    // The first pref guards both writes, so completing another collection doesn't raise the second
    // flag again.
    if (prefs_.GetInt(PlayerPrefsKey::firstTimeCompleteCollection) == 0 && collections_.IsAnyCollectionCompleted()) {
      prefs_.SetInt(PlayerPrefsKey::firstTimeCompleteCollection, 1);
      prefs_.SetInt(PlayerPrefsKey::ftue_flag_show_firstTimeCompleteCollection, 1);
    }
  }

  void SetFirstCollectible(FirstCollectible state) {
    // The number is saved and GetFirstCollectible casts it back, so renumbering the enum would
    // change the meaning of stored prefs.
    prefs_.SetInt(PlayerPrefsKey::firstTimeGetCollectible, static_cast<int>(state));
  }

  Dependencies services_;
  const FelganInitDataFactory& pages_;
  const CompositeDialogsModel& dialogs_;
  CollectionDataModel& collections_;
  PlayerPrefs& prefs_;
  // Raised before use, so the first dialog gets 1. It counts dialogs across all awards, and a
  // reset of the player state leaves it alone.
  int awardCount_ = 0;
  TaskScope tasks_;
  // Declared after tasks_, so it is destroyed before the scope that its listener stops.
  Subscription reset_;
};

class AwardsBindings final : public ContextBindingModule {
  void OnBind() override {
    Bind<CompositeDialogsModel>().ToSelf();
    Bind<FelganInitDataFactory>().ToSelf();
    Bind<ui::IFelganDialogDisplayer>().To<FelganDialogDisplayer>().CrossContext();
  }
};

}  // namespace

void AddAwards(FeatureRegistry& features) {
  features.AddRootModule<AwardsBindings>();
  // The model's getters throw until its document is loaded, so binding it alone isn't enough.
  features.AddLoadable<CompositeDialogsModel>();
  // Describe for CompositeDialogsConfig refers to this table name for its keys, so the two strings
  // must stay equal.
  features.Table<config::KnownNames>().Add<ui::AwardDialogType>("award dialog");
  auto& documents = features.Table<config::DocumentTypes>();
  documents.Add<CompositeDialogsConfig>("CompositeDialogs");
  // Matches the field name in Describe for CompositeAwardDialogConfig.
  documents.AddReference<ui::ElementConfig>("ContainerConfigId");
}

}  // namespace velkor::meta
