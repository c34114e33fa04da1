/*
 * Registers the sequence actions that set a slot's bet, write the award for the current bet into
 * texts, and lock or unlock the slots. Most of them just forward to an object of the context.
 * SetBetTierAwardText does more: it finds the award in the slot's config by name and tier, and
 * hands it to the localizer as the argument of a text key.
 */
#include "games/slots/machine/slot_actions.h"

#include "base/text/number_format.h"
#include "config/localizer.h"
#include "engine/text/text.h"
#include "framework/source.h"
#include "games/core/i_bet_model.h"
#include "games/slots/machine/slot_bet_controller.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "games/slots/model/slots_locking_model.h"
#include "sequencer/params/param_values.h"
#include "sequencer/playback/action_map.h"

namespace velkor::slots {

namespace {

struct BetTierParams {
  int betTier = 0;  // a bet index
};
void Describe(Fields& f, BetTierParams& p) { f("BetTier", p.betTier); }

struct SetBetTierAwardTextParams : sequencer::TargetsParams {
  std::vector<std::string> args;  // the first names the award
  std::string text;
  Json texts;  // accepted, but not used
  bool isRecursive = false;
};
void Describe(Fields& f, SetBetTierAwardTextParams& p) {
  // The cast picks the overload for the base. Without it this function would call itself without
  // end.
  Describe(f, static_cast<sequencer::TargetsParams&>(p));
  f("Args", p.args)("Text", p.text)("Texts", p.texts)("IsRecursive", p.isRecursive);
}

Decimal GetBetTierAward(const BasicSlotsConfig& config, const games::IBetModel& bets, const std::string& name) {
  const std::span<const games::ValidBettingTier> tiers = bets.GetValidBetTiers();
  // The key is the tier's number, not the bet's index: if the bet at index 2 has tier 5, the
  // amount is found under "5". A config without awards, an unknown name, an index past the tiers
  // and a tier without an amount all end in the exception below.
  const auto* amounts = config.betTierAward ? config.betTierAward->Find(name) : nullptr;
  const std::string* amount = amounts && bets.CurrentBetIndex() < std::ssize(tiers)
                                  ? amounts->Find(std::to_string(tiers[bets.CurrentBetIndex()].bettingTier))
                                  : nullptr;
  if (!amount) {
    throw sequencer::InvalidMethodParamsException(fmt::format("BetTierAward has no '{}' for the current bet.", name));
  }
  // An amount that isn't a number counts as 0 and doesn't throw.
  return ParseNumber(*amount).value_or(0);
}

void SetBetTierAwardText(const SetBetTierAwardTextParams& p, const Source<BasicSlotsConfig>& config,
                         const games::IBetModel& bets, const config::Localizer& localizer) {
  // Without arguments the award is 0 and the config isn't consulted.
  const Decimal award = p.args.empty() ? 0 : GetBetTierAward(config.Get(), bets, p.args.front());
  for (const sequencer::TargetGameObject& target : p.targets) {
    const GameObject& object = target.Get();
    for (Text* text : p.isRecursive ? object.GetComponentsInChildren<Text>() : std::vector{&object.Require<Text>()}) {
      localizer.SetLocalizeComponentAndKey(text->Object(), p.text, {award});
    }
  }
}

}  // namespace

void AddBetActions(sequencer::EventSequencerActionMap& actions) {
  actions.AddInstant("SetBetTier", [](SlotBetController& bets, const BetTierParams& p) {
    // A negative index becomes 0, the first bet. ChooseForSlot leaves the player's own last bet as
    // it is.
    bets.ChooseForSlot(std::max(p.betTier, 0));
  });
  actions.AddInstant("SetBetTierAwardText", &SetBetTierAwardText);
}

void AddSlotLockActions(sequencer::EventSequencerActionMap& actions) {
  actions.AddInstant("LockSlots", [](SlotsLock& lock) { lock.Lock(); });
  actions.AddInstant("UnlockSlots", [](SlotsLock& lock) { lock.Unlock(); });
}

}  // namespace velkor::slots
