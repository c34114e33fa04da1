// The tabs "Gacha", "Booster" and "Counter".

#include "base/text/letter_case.h"
#include "base/text/text.h"
#include "devtools/cheats/cheat_api_controllers.h"
#include "devtools/cheats/cheat_log.h"
#include "devtools/cheats/cheat_manager.h"
#include "devtools/cheats/cheat_message_widget.h"
#include "devtools/cheats/cheat_panel.h"
#include "devtools/cheats/tabs/cheat_tabs.h"
#include "engine/gui/input_text.h"
#include "engine/gui/toggle.h"
#include "meta/collections/collection_data_model.h"
#include "meta/consumables/quessa_consumables_api_controller.h"
#include "meta/consumables/quessa_signals.h"
#include "meta/draws/basic_gacha_api_controller.h"

namespace velkor::devtools {
namespace {

using meta::QuessaCheatApiController;
using network::VelkorCounterCheatType;

/// "all", a collection, "<collection>-<how many to leave out>", "<collection number> <item number>" or a collectible.
std::vector<std::string> ChooseCollectibles(const meta::CollectionDataModel& model, std::string_view text) {
  // Stays empty for a text that fits no form or names an unknown collection, and
  // CoUnlockCollectibles then sends nothing. The forms are tried from the most exact to the
  // loosest, so their order matters: an id that has a '-' of its own is still taken whole if the
  // model knows it.
  std::vector<std::string> ids;
  const auto add = [&](std::string_view collection, int leftOut) {
    const std::vector<meta::CollectibleConfig> all = model.GetCollectiblesInCollection(collection);
    // std::ssize is signed, so leaving out more than there are ends the loop at once instead of
    // wrapping round. With 9 items and leftOut 2, the indices 0 to 6 are added. The max keeps a
    // negative number from running past the end.
    for (int i = 0; i < std::ssize(all) - std::max(leftOut, 0); ++i) ids.push_back(all[i].collectibleId);
  };
  if (EqualIgnoringCase(text, "all")) {
    for (const meta::CollectionConfig& collection : model.GetAllCollections()) add(collection.collectionId, 0);
  } else if (model.HasCollection(text)) {
    add(text, 0);
  } else if (const auto parts = Split(text, '-'); parts.size() > 1) {
    // "c1-2" splits into "c1" and "2": all of c1 but its last two, in the order of the model.
    const int leftOut = ToInteger(parts[1]);
    if (model.HasCollection(parts[0])) add(parts[0], leftOut);
  } else if (const auto numbers = Split(text, ' '); numbers.size() > 1) {
    // "1 4" becomes "c1_i4". Neither number is looked up in the model, so an id that does not
    // exist is sent as it is.
    ids.push_back(fmt::format("c{}_i{}", numbers[0], numbers[1]));
  } else if (text.find('_') != std::string_view::npos) {
    // An underscore marks a full collectible id. A single word without one is dropped, as it is
    // not a known collection either.
    ids.emplace_back(text);
  }
  return ids;
}

/// One after the other, as each reply replaces the state of all collections.
Task<> CoUnlockCollectibles(CollectionsCheatApiController& api, std::vector<std::string> ids) {
  for (const std::string& id : ids) co_await api.SetCollectibleIdUnlock(id);
}

// The strings are taken by value because the coroutine can be suspended while the request runs,
// long after the button's handler has returned.
Task<> CoConsumeBoost(Uses<meta::QuessaCheatApiController, meta::QuessaSignals> services, std::string definitionId,
                      std::string value, std::string currencyName) {
  // Covers the parsing as well as the request, so a mistyped currency ends up in the log like a
  // failed call does. The signals below are outside, so an exception from one of their listeners
  // is not logged as a problem of this cheat.
  try {
    const auto currency = ParseEnum<network::MetaCurrencyTypes>(Trim(currencyName));
    if (!currency) throw std::invalid_argument(fmt::format("'{}' is not a currency.", currencyName));
    // A false result ends the cheat without signals, so listeners hear of a boost only after the
    // request has succeeded.
    if (!co_await services.Get<QuessaCheatApiController>().ConsumeBoost(definitionId, ToDecimal(value), *currency))
      co_return;
  } catch (const std::exception& error) {
    CheatLog().Error(error, "Problem executing Consume Consumable cheat:");
    co_return;
  }
  // Both boost types are announced whatever definition was consumed, since the id typed in is not
  // matched to a type here.
  auto& activated = services.Get<meta::QuessaSignals>().boostActivated;
  activated.Dispatch(meta::QuessaBoostType::SpinBoostActivated);
  activated.Dispatch(meta::QuessaBoostType::CommonBlockBoostActivated);
}

// The try block spans the whole body, so an exception from reading the number or from the widget
// is logged and does not reach the button's handler.
void OnChangeVelkorCounter(CheatMessageWidgetServices services, const std::string& id, const std::string& delta,
                           const std::string& value) try {
  // Comparing the two empty() results demands exactly one of the fields: they are equal when both
  // are filled and when both are blank. Delta "5" with no value passes, while delta "5" with value
  // "80" is refused.
  if (id.empty() || delta.empty() == value.empty()) return CheatLog().Error("Wrong Input for Velkor Counter cheat.");
  // The check above leaves one field filled, so testing value alone decides both the type and the
  // number: a blank value with delta "5" gives Delta and 5.
  const network::VelkorCounterCheatRequest change{
      value.empty() ? VelkorCounterCheatType::Delta : VelkorCounterCheatType::Value,
      ToDecimal(value.empty() ? delta : value)};
  CheatMessageWidget::Create(services).CheatVelkorCounter(id, change);
} catch (const std::exception& error) {
  CheatLog().Error(error, "Problem executing Velkor Counter cheat:");
}

/// An id, a whole number and the button that sends both.
void AddDelta(Uses<QuessaCheatApiController> services, CheatPanel& panel, DebugForm& form, const std::string& group,
              const char* idHint, const char* numberName,
              QuessaCheatApiController::Call (QuessaCheatApiController::*send)(std::string_view, int)) {
  // The handler outlives this function. Capturing id and amount by reference still works, as they
  // are references themselves and the capture binds to the inputs, not to local variables.
  InputText& id = form.AddInput(group + "/InputFieldId", idHint);
  InputText& amount = form.AddInput(group + "/" + numberName, "delta");
  form.AddButton(group + "/Button", "Add", panel.Closing([services, &id, &amount, send] {
    // A text that is no whole number sends nothing and logs nothing. Zero and negative numbers do
    // go out, so this can also take away.
    if (const auto delta = ParseInteger<int>(Trim(amount.GetText()))) {
      (services.Get<QuessaCheatApiController>().*send)(id.GetText(), *delta).Detach();
    }
  }));
  form.NewLine();
}

void SetupGachaCheat(Uses<meta::GachaCheatData> services, CheatPanel& panel) {
  DebugForm form = panel.AddTab("Gacha");
  std::vector<std::pair<const char*, Toggle*>> currencies;
  // The first pair is written out so that the type of the list can be deduced from it. The first
  // text goes into the control's path, the second is both the caption and the award's type.
  for (const auto& [name, type] :
       {std::pair{"P1", "Premium"}, {"P2", "PremiumSilver"}, {"P3", "PremiumGold"}, {"Chips", "Chips"}}) {
    currencies.emplace_back(type, &form.AddToggle(fmt::format("GachaCheat/{}", name), type, 300));
  }
  form.NewLine();
  InputText& collectible = form.AddInput("GachaCheat/CollectiblId", "collectible id");
  InputText& consumable = form.AddInput("GachaCheat/AwarderProfileInAppId", "consumable id");
  // The vector of currencies is local and has to be copied into the handler. The two inputs are
  // references and are captured as such.
  form.AddButton("GachaCheat/Cheat", "Force the next draw", [&, services, currencies] {
    // emplace() replaces the cheat of an earlier press, so awards do not add up over several
    // presses. It runs before anything is tested, so a press with nothing chosen sets a cheat too.
    auto& awards = services.Get<meta::GachaCheatData>().cheat.emplace().cheatedAwards;
    for (const auto& [type, toggle] : currencies) {
      // The awards follow the order of the form: with Premium and Chips on and "c1_i4" as the
      // collectible, the list is Premium, Chips, Collectible.
      if (toggle->IsOn()) awards.push_back({type});
    }
    if (!collectible.GetText().empty())
      awards.push_back({.type = "Collectible", .collectibleId = collectible.GetText()});
    if (!consumable.GetText().empty())
      awards.push_back({.type = "Consumable", .awarderProfileInAppId = consumable.GetText()});
  });
}

using BoosterTabServices = Uses<CheatManager, CollectionsCheatApiController, meta::CollectionDataModel,
                                QuessaCheatApiController, meta::QuessaSignals>;

// The services are handed on to helpers that ask for fewer of them, so BoosterTabServices has to
// cover what each helper needs.
void SetupBoosterCheat(BoosterTabServices services, CheatPanel& panel) {
  DebugForm form = panel.AddTab("Booster");
  auto& manager = services.Get<CheatManager>();
  AddDelta(services, panel, form, "SetConsumableDelta", "consumable id", "InputFieldAmount",
           &QuessaCheatApiController::AddConsumableAmount);

  InputText& definition = form.AddInput("ConsumeConsumable/ConsumeDefinitionIdInputText", "boost definition id");
  InputText& value = form.AddInput("ConsumeConsumable/OriginalValueInputText", "original value");
  InputText& currency = form.AddInput("ConsumeConsumable/CurrencyTypeInputText", "currency: Chips");
  form.AddButton("ConsumeConsumable/Button", "Consume boost", panel.Closing([&, services] {
    // The fields are read at the press, and CoConsumeBoost gets its own copies, so later typing
    // does not affect a request under way.
    manager.Run(CoConsumeBoost(services, definition.GetText(), value.GetText(), currency.GetText()));
  }));
  form.NewLine();

  InputText& wanted = form.AddInput("UnlockCollectible/InputField", "all, c1, c1-2 (all but two), 1 4 or c1_i4", 610);
  form.AddButton("UnlockCollectible/Button", "Unlock collectibles", panel.Closing([&, services] {
    std::vector<std::string> ids =
        ChooseCollectibles(services.Get<meta::CollectionDataModel>(), Trim(wanted.GetText()));
    // The list is complete before the first request starts, so the replies that change the
    // collections cannot alter which ids are sent.
    manager.Run(CoUnlockCollectibles(services.Get<CollectionsCheatApiController>(), std::move(ids)));
  }));
}

void SetupCounterCheat(Uses<CheatMessageWidgetServices, QuessaCheatApiController> services, CheatPanel& panel) {
  DebugForm form = panel.AddTab("Counter");
  AddDelta(services, panel, form, "SetCounterDelta", "counter id", "InputFieldDelta",
           &QuessaCheatApiController::SetCounterDelta);

  InputText& id = form.AddInput("VelkorCounterDelta/VCounterIdInputText", "slot counter id");
  InputText& delta = form.AddInput("VelkorCounterDelta/DeltaVCOunterInputText", "delta");
  InputText& value = form.AddInput("VelkorCounterDelta/SetVCOunterInputText", "or new value");
  form.AddButton("VelkorCounterDelta/Button", "Change", panel.Closing([&, services] {
    OnChangeVelkorCounter(services, id.GetText(), delta.GetText(), value.GetText());
  }));
  form.NewLine();
  form.AddButton("ShowVCounter", "Show or hide the slot's counters", panel.Closing([&, services] {
    // One button does both: when Remove reports that it took nothing away, a widget is created and
    // refreshed.
    if (!CheatMessageWidget::Remove(services)) CheatMessageWidget::Create(services).OnRefresh();
  }));
}

}  // namespace

// The setup functions have internal linkage, so other files reach them only through these getters.
// They differ in the services they take, and CheatTab hides that difference.
CheatTab GachaTab() { return &SetupGachaCheat; }
CheatTab BoosterTab() { return &SetupBoosterCheat; }
CheatTab CounterTab() { return &SetupCounterCheat; }

}  // namespace velkor::devtools
