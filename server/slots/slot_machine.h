#pragma once

#include "server/slots/mechanism.h"

#include <memory>
#include <string>
#include <vector>

namespace velkor::server {

/// One player's slot machine. It decides outcomes and knows nothing of balances or requests.
///
///   SlotMachine machine(rules, random);
///   machine.Load(saved);
///   Pay won = machine.Spin(betMultiplier).TotalPay();
///   while (machine.LastRound().tumblesAgain) won += machine.Tumble().TotalPay();
class SlotMachine {
 public:
  SlotMachine(const SlotRules& rules, Random& random);

  /// Every position of a strip is equally likely. `stops`, if not empty, has one for each reel instead.
  const Round& Spin(const Decimal& betMultiplier, std::vector<int> stops = {});
  /// Only while the last round `tumblesAgain`.
  const Round& Tumble();

  const SlotRules& Rules() const { return rules_; }
  /// Its grid is empty before the first spin. After `Load` it has neither wins nor events.
  const Round& LastRound() const { return round_; }
  /// Its mechanism of that class; null when the rules have none.
  template <class T>
  T* Find() const {
    for (const auto& [name, mechanism] : mechanisms_) {
      if (auto* found = dynamic_cast<T*>(mechanism.get())) return found;
    }
    return nullptr;
  }
  /// Whether a mechanism wants the next spin to win.
  bool NeedsWin() const;
  /// Adds the state of all mechanisms to a reply.
  void Report(Json& reply) const;

  Json Save() const;
  /// A grid that no longer fits the rules is dropped, with its tumbles.
  void Load(const Json& saved);

 private:
  void Start(bool isTumble, Decimal betMultiplier);
  const Round& Finish();

  const SlotRules& rules_;
  Random& random_;
  OrderedMap<std::string, std::unique_ptr<Mechanism>> mechanisms_;
  Round round_;
};

}  // namespace velkor::server
