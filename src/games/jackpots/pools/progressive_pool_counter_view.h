#pragma once

#include "base/decimal.h"
#include "engine/scene/component.h"
#include "engine/scene/ref.h"
#include "games/forward.h"

#include <memory>
#include <optional>
#include <string>

namespace velkor::jackpots {

class ProgressivePool;

/// Shows a pool's counting amount in the first text of its object.
class ProgressivePoolCounterView final : public Component {
 public:
  /// A whole number with the language's group separators.
  static std::string TranslateAmount(const config::Localizer& texts, const Decimal& amount);

  void Inject(const config::Localizer& texts) { texts_ = &texts; }
  void OnCreated() override;
  void OnUpdate() override;

  /// May be null.
  void SetPool(std::shared_ptr<const ProgressivePool> pool);
  /// Follows the pool again.
  void Enable();
  /// Shows this amount, or nothing, until `Enable`.
  void Disable(const std::optional<Decimal>& overrideAmount = {});

 private:
  void Show(const std::optional<Decimal>& amount);

  const config::Localizer* texts_ = nullptr;
  Ref<Text> text_;
  std::shared_ptr<const ProgressivePool> pool_;
  bool isLive_ = true;
};

}  // namespace velkor::jackpots
