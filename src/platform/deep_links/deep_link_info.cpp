/*
 * Turns the text of a link into a DeepLinkInfo and that into an action for the router. Parse
 * splits the query into views of the text, checks the type and copies out the values;
 * ToEventAction then builds the action by type, either from the link's fields or from a preset.
 * Unknown keys are ignored, though a repeated one still spoils the link.
 */
#include "platform/deep_links/deep_link_info.h"

#include "sequencer/routing/preset_event_action_loader.h"

#include <algorithm>
#include <map>

namespace velkor::platform {

using sequencer::EventAction;
using sequencer::EventActionPreset;
using sequencer::EventActionSystem;

namespace {

using Query = std::map<std::string_view, std::string_view>;

/// A key ends at "?", "=" or "&"; a value only at "&". Empty when a key is repeated.
std::optional<Query> ReadQuery(std::string_view text) {
  const auto takeUntil = [&text](std::string_view separators) {
    const std::string_view part = text.substr(0, text.find_first_of(separators));
    text.remove_prefix(part.size());
    return part;
  };
  Query query;
  while (!text.empty()) {
    const std::string_view key = takeUntil("?=&");
    if (key.empty()) {
      text.remove_prefix(1);
    } else if (text.starts_with('=') && !query.emplace(key, takeUntil("&").substr(1)).second) {
      return {};
    }
  }
  return query;
}

bool NeedsActionId(DeeplinkType type) {
  return type == DeeplinkType::Coupon || type == DeeplinkType::Dialog || type == DeeplinkType::Game;
}

}  // namespace

std::optional<DeepLinkInfo> DeepLinkInfo::Parse(std::string_view url) {
  if (std::ranges::any_of(url, [](unsigned char c) { return c < ' '; })) return {};
  std::optional<Query> query = ReadQuery(url);
  if (!query) return {};
  const auto type = query->contains("deeplink") ? ParseEnum<DeeplinkType>(query->at("deeplink")) : DeeplinkType::None;
  if (!type || EnumName(*type).empty()) return {};

  // The operator adds an empty view for an absent key, so missing fields become empty strings. The
  // copy frees the link from the lifetime of `url`.
  const auto valueOf = [&query](std::string_view key) { return std::string((*query)[key]); };
  DeepLinkInfo link{*type, valueOf("systemtype"), valueOf("actionid"), valueOf("source")};
  if (NeedsActionId(link.type) && link.actionId.empty()) return {};
  return link;
}

EventAction DeepLinkInfo::ToEventAction(const sequencer::PresetEventActionLoader& presets) const {
  switch (type) {
    case DeeplinkType::None:
      break;
    case DeeplinkType::Coupon:
      return EventAction(EventActionSystem::Coupon, systemType, actionId);
    case DeeplinkType::Dialog:
      // The system type is fixed, so one given in the link has no effect.
      return EventAction(EventActionSystem::Dialog, "LunetDialog", actionId);
    case DeeplinkType::Game:
      return EventAction(EventActionSystem::Game, systemType, actionId);
    case DeeplinkType::Wallet:
      return presets.GetActionFromPreset(EventActionPreset::Wallet);
    case DeeplinkType::Rewards:
      return EventAction(EventActionSystem::Rewards, systemType, actionId);
    case DeeplinkType::SagaMap: {
      EventAction action = presets.GetActionFromPreset(EventActionPreset::SagaMap);
      action.bindingModules.emplace_back("sagamap");
      return action;
    }
  }
  return {};
}

}  // namespace velkor::platform
