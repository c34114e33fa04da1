#pragma once

#include "engine/animation/animator.h"
#include "games/casual/gacha/basic_gacha_config.h"
#include "games/forward.h"
#include "network/models/award_info.h"

#include <string_view>

namespace velkor::casual {

/// Sets the animators of one machine and of its capsule, which follows the machine's bone "Reel".
class DrawerView {
 public:
  /// Throws a `ConfigException` when a template lacks its animator or skeleton.
  DrawerView(GameObject& background, GameObject& content, const DrawerConfig& config, const AwardMapConfig& awardMap,
             Logger& log);

  const DrawerConfig& Config() const { return config_; }
  void Activate() { Trigger("Active"); }
  void DrawStart() { Trigger("Start"); }
  /// Only an award of a single item changes the capsule, until the reset.
  void SetResult(const network::AwardInfo& award);
  void DrawStop() { Trigger("Stop"); }
  void Reveal() { background_->SetTrigger("WinStop"); }
  void Reset();

 private:
  static constexpr int kNone = -1;

  void Trigger(std::string_view name);
  void SetAward(std::string_view type, std::string_view rarity, std::string_view subtype);
  int Lookup(const AwardMapConfig::Map& map, std::string_view key) const;

  const DrawerConfig& config_;
  const AwardMapConfig& awardMap_;
  Logger& log_;
  Ref<Animator> background_, content_;
};

}  // namespace velkor::casual
