/*
 * Connects the lobby's hook interfaces to the collections, inbox, punch card, purchase bonus and
 * campaign condition code. Small adapters hold references to injected objects and translate
 * between their types and the lobby's own. Requests return a task handle that the lobby can wait
 * on: those for collections and the inbox are limited in time, and the purchase bonus gives an
 * empty handle at once. OnBind ties each adapter to its interface for all contexts.
 */
#include "lobby/lobby_meta_bindings.h"

#include "base/async/wait_at_most.h"
#include "lobby/lobby_hooks.h"
#include "meta/collections/collections_api_controller.h"
#include "meta/consumables/model/quessa_consumables_model.h"
#include "meta/offers/purchase_bonus_controller.h"
#include "meta/punch_cards/pellaq_controller.h"
#include "sequencer/campaigns/tessivar_context_validator.h"
#include "social/inbox/inbox_api_controller.h"
#include "ui/client_config_loader.h"

namespace velkor::lobby {

namespace {

/// The lobby doesn't wait longer for what it asks by itself. A later reply still counts.
constexpr double kLongestWaitSeconds = 3;

class LobbyConditions final : public ILobbyConditions {
 public:
  INJECT(LobbyConditions(const sequencer::TessivarContextValidator& validator)) : validator_(validator) {}

  bool IsContextValid(const Json& conditionSet) override {
    // The lobby keeps a condition set as raw Json, which is read into the validator's type anew on
    // each call.
    return validator_.IsContextValid(Read<sequencer::TessivarConditionSet>(conditionSet));
  }

 private:
  const sequencer::TessivarContextValidator& validator_;
};

class LobbyCollections final : public ILobbyCollections {
 public:
  INJECT(LobbyCollections(CoroutineRunner& runner, meta::CollectionsApiController& api,
                          meta::CollectionDataModel& model, const meta::QuessaConsumablesModel& consumables))
      : runner_(runner), api_(api), model_(model), consumables_(consumables), tasks_(runner) {}

  TaskHandle GetCollectionsState() override {
    // Two tasks are started: the inner one makes the request and the outer one only waits for it.
    // If the reply takes 5 seconds, the handle is done after 3 while the request runs on to its
    // end.
    return tasks_.Start(CoWaitAtMost(runner_, tasks_.Start(CoGetState()), kLongestWaitSeconds));
  }

  Subscription WatchStates(std::function<void()> listener) override {
    // The listener gets no data, so it has to call FindCollection again for the new state.
    return model_.StatesChanged().AddListener(std::move(listener));
  }

  std::shared_ptr<const LobbyCollection> FindCollection(std::string_view id) override {
    // Checked before the lookups below, which take the id as known.
    if (!model_.HasCollection(id)) return nullptr;
    const meta::CollectionConfig& config = model_.GetCollectionConfig(id);
    const network::CollectionState state = model_.GetCollectionState(id);
    // A snapshot: later finds don't change an object that was already handed out. The values are
    // matched by position, so their order must follow the fields of LobbyCollection. The compiler
    // wouldn't notice if two of the three counts were swapped. With 4 collectibles found out of 10
    // mapped, numOwned is 4 and numTotal is 10.
    return std::make_shared<LobbyCollection>(LobbyCollection{
        config.collectionId, config.name, config.characterName, config.layoutId, config.story, config.prompt,
        config.prefab.value_or(config::AssetData()), config.lobbyPrefab.value_or(config::AssetData()),
        state.numCompletions, static_cast<int>(state.collectibles.size()),
        static_cast<int>(model_.GetMapping(id).collectibles.size()), GetAward(model_.GetMapping(id))});
  }

  sequencer::EventAction GetScrollableCollectionBookDialogAction(int index,
                                                                 const std::vector<std::string>& ids) override {
    return model_.GetScrollableCollectionBookDialogAction(index, ids);
  }

 private:
  // The result isn't passed on, as FindCollection reads from the model. Being a member, this
  // coroutine uses the object while it runs, so it is started in tasks_ and not directly on the
  // runner.
  Task<> CoGetState() { co_await api_.CoGetCollectionsState(network::CallKind::Background); }

  std::optional<LobbyCollection::ConsumableAward> GetAward(
      const meta::CollectionMappingConfig::Collection& mapping) const {
    // A collection without a consumable has no award, which is a normal case.
    if (mapping.consumableId.empty()) return std::nullopt;
    const meta::Consumable award = consumables_.GetConsumable(mapping.consumableId);
    // The outer braces make the optional and the inner ones the award, again by position. The
    // amount awarded comes from the mapping, while the count comes from the consumable.
    return {{award.id, award.flavor.name, award.flavor.description, mapping.awardAmount, award.count,
             award.flavor.iconPrefab, award.tags}};
  }

  CoroutineRunner& runner_;
  meta::CollectionsApiController& api_;
  meta::CollectionDataModel& model_;
  const meta::QuessaConsumablesModel& consumables_;
  TaskScope tasks_;
};

class LobbyInbox final : public ILobbyInbox {
 public:
  INJECT(LobbyInbox(CoroutineRunner& runner, social::InboxApiController& api, const social::InboxMetaModel& model,
                    const ui::ClientConfigLoader& configs))
      : runner_(runner), api_(api), model_(model), configs_(configs) {}

  TaskHandle GetServerMessages() override {
    // With the inbox switched off nothing is requested, and the empty handle leaves the lobby
    // nothing to wait for.
    if (!configs_.ClientMetaConfig().inboxEnabled) return {};
    // The wait can run directly on the runner, because it works on its own arguments and not on
    // this object.
    return runner_.Start(CoWaitAtMost(runner_, api_.GetServerMessages().Detach(), kLongestWaitSeconds));
  }
  bool HasUnreadServerMessages() const override { return !model_.UnReadsServerMessages().empty(); }

 private:
  CoroutineRunner& runner_;
  social::InboxApiController& api_;
  const social::InboxMetaModel& model_;
  const ui::ClientConfigLoader& configs_;
};

// Keeps no copy of the cards' state, so each answer is the controller's at the time of the call.
class LobbyPunchCards final : public ILobbyPunchCards {
 public:
  INJECT(LobbyPunchCards(meta::PellaqController& cards)) : cards_(cards) {}

  bool HasSomethingToShow() const override { return cards_.IsAvailableToday() || cards_.HasUnclaimedAward(); }
  bool HasNewCard() const override { return cards_.HasNewCard(); }
  bool TryShowPellaqDialog() override { return cards_.TryShowPellaqDialog(false); }
  bool IsShowing() const override { return cards_.IsShowing(); }

 private:
  meta::PellaqController& cards_;
};

class LobbyPurchaseBonus final : public ILobbyPurchaseBonus {
 public:
  INJECT(LobbyPurchaseBonus(meta::PurchaseBonusController& bonus)) : bonus_(bonus) {}

  /// The lobby doesn't wait for the reply: widgets follow the campaign's timer.
  TaskHandle GetPurchaseBonusState() override {
    bonus_.Refresh();
    return {};
  }

 private:
  meta::PurchaseBonusController& bonus_;
};

}  // namespace

// Each interface gets one adapter shared across contexts. A new hook needs its line here as well
// as its class above, and ILobbyJackpots isn't among those bound here.
void LobbyMetaBindings::OnBind() {
  Bind<ILobbyConditions>().To<LobbyConditions>().CrossContext();
  Bind<ILobbyCollections>().To<LobbyCollections>().CrossContext();
  Bind<ILobbyInbox>().To<LobbyInbox>().CrossContext();
  Bind<ILobbyPunchCards>().To<LobbyPunchCards>().CrossContext();
  Bind<ILobbyPurchaseBonus>().To<LobbyPurchaseBonus>().CrossContext();
}

}  // namespace velkor::lobby
