/*
 * Fills a game's lobby card and tells the base card which bundles the game needs and whether it is
 * locked. CoBuildArt loads the card's data from its bundle and passes it to ShowArt, at once or
 * within a flip. ShowArt places the sprites and extras, then starts CoAddWidgets, which adds the
 * jackpot widgets and after them the badge of the active quest. The card doesn't wait for the
 * widgets.
 */
#include "lobby/menu_cards/slots_game_card.h"

#include "base/containers/collections.h"
#include "base/log/static_logger.h"
#include "config/i_asset_bundle_loader.h"
#include "engine/scene/scene.h"
#include "engine/templates/fields.h"
#include "engine/templates/templates.h"
#include "games/jackpots/pools/progressives_meta_model.h"
#include "lobby/cards/card_parallaxers.h"
#include "meta/quests/quest_meta_model.h"
#include "player/content_unlock_cheat.h"
#include "player/unlockables_manager.h"
#include "sequencer/routing/game_manifest_model.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::lobby {

namespace {

// The order handed to AddSprite and Adopt: 0 to 3 for the art, 20 for the widgets, which leaves 4
// to 19 free in between.
enum Order : uint8_t { kBackground, kForeground, kLogo, kExtras, kWidgets = 20 };

GameObject* ObjectOf(const SpriteRenderer* sprite) { return sprite ? &sprite->Object() : nullptr; }

/// Null, which is the plain one, for a name that no shader has.
Shared<Material> MaterialOf(std::string_view shaderName) {
  const std::optional<Shader> shader = ParseEnum<Shader>(shaderName);
  return shader ? Shared(new Material(*shader)) : Shared<Material>();
}

}  // namespace

static void Describe(Fields& f, SlotsGameCardData::Extra& extra) {
  f("Prefab", extra.prefab)("Position", extra.position)("Offset", extra.offset)("Scale", extra.scale);
}

void Describe(Fields& f, SlotsGameCardData& data) {
  // The cast picks the overload of the base. Without it the call would choose this function again
  // and never end.
  Describe(f, static_cast<MenuCardData&>(data));
  f("LogoTexture", data.logo.texture)("LogoPosition", data.logo.position)("LogoScale", data.logo.scale);
  f("Extras", data.extras);
}

std::vector<std::string> SlotsGameCard::GetDownloadBundles() const {
  // A name that the manifest doesn't know gives an empty list instead of a failure.
  const auto game = services_.Get<sequencer::GameManifestModel>().GetFromGameName(Config().gameName);
  return game ? game->requiredBundles : std::vector<std::string>();
}

bool SlotsGameCard::CheckIsLocked() const {
  // With the cheat on, no game is locked and the unlockables aren't even asked.
  return !services_.Get<player::ContentUnlockCheat>().IsOn() &&
         !services_.Get<player::UnlockablesManager>().IsGameOrMetaFeatureUnlock(Config().gameName);
}

Task<bool> SlotsGameCard::CoBuildArt() {
  // Path and name are joined as they stand, so the path must bring its own separator: "a/b/" gives
  // "a/b/slotsgamecarddata".
  const auto asset = co_await services_.Get<config::IAssetBundleLoader>().GetAssetFromBundle<Template>(
      {Config().cardBundle, Config().path + "slotsgamecarddata"});
  const auto* data = asset ? asset->Root().GetComponent<SlotsGameCardData>() : nullptr;
  if (!data) co_return false;
  if (playAnimation_) {
    // `data` points into the template, so the lambda holds `asset` too. The flip isn't awaited and
    // may call it after this coroutine has returned true.
    StartTask(CoFlip([this, asset, data] { ShowArt(*data); }, showEffectDuration_));
  } else {
    ShowArt(*data);
  }
  co_return true;
}

void SlotsGameCard::ShowArt(const SlotsGameCardData& data) {
  // Hidden only here, once the data is loaded, so a card whose art is missing keeps its default
  // sprite.
  ui::ShowPart(Part("Top/DefaultSprite"), false);
  SpriteRenderer* background = AddSprite("Background", data.background, kBackground);
  SpriteRenderer* foreground = AddSprite("Foreground", data.foreground, kForeground);
  SpriteRenderer* logo = AddSprite("Logo", data.logo, kLogo);
  // One material for all three sprites, so a later change to it would show on each of them.
  const Shared<Material> material = MaterialOf(Config().shaderName);
  for (SpriteRenderer* sprite : {background, foreground, logo}) {
    if (sprite) sprite->SetSharedMaterial(material);
  }
  GameObject* extras = Part("Top/Extras");
  for (const SlotsGameCardData::Extra& extra : data.extras) {
    if (!extras || !extra.prefab) continue;
    GameObject& object = GetScene().Instantiate(*extra.prefab, extras);
    Adopt(object, *extras, kExtras);
    object.SetLocalPosition(extra.position + extra.offset);
    object.SetLocalScale(extra.scale);
  }
  if (auto* parallaxer = GetComponent<GameCardParallaxer>()) {
    parallaxer->Initialize(ObjectOf(foreground), ObjectOf(logo), extras);
  }
  StartTask(CoAddWidgets());
}

/// They load their own bundles, so that one that is missing doesn't cost the card.
Task<> SlotsGameCard::CoAddWidgets() {
  // The place falls back from "Top/Jackpots" to "Top", and in the loop to the card itself.
  GameObject* jackpots = Part("Top/Jackpots") ? Part("Top/Jackpots") : Part("Top");
  auto& pools = services_.Get<jackpots::ProgressivesMetaModel>();
  const auto widgets = co_await pools.CoGetLobbyWidgetInstances(pools.GetProgressiveIdForVelkorGame(Config().gameName));
  for (const Ref<GameObject>& widget : widgets) {
    if (!widget) continue;
    Adopt(*widget, jackpots ? *jackpots : Object(), kWidgets);
    widget->SetActive(true);
  }

  const auto quest = services_.Get<meta::QuestMetaModel>().GetActiveQuest(meta::QuestType::Campaign);
  // Leaves the coroutine, so whatever doesn't depend on the quest has to come before this.
  if (!quest || !Contains(quest->Definition().games, Config().gameName)) co_return;
  const auto& badge = quest->Facets().lobby->lobby.lobbyCardWidget;
  if (!badge) {
    // Only a quest that names a lobby config is expected to have a badge. Without one, its absence
    // isn't logged.
    if (!quest->Definition().lobbyConfig.empty()) QvLog::LogError("Quest Lobby config is missing card widget info.");
    co_return;
  }
  const auto prefab =
      co_await services_.Get<config::IAssetBundleLoader>().GetAssetFromBundle<Template>(badge->lobbyWidgetAsset);
  if (!prefab) co_return;
  GameObject& widget = GetScene().Instantiate(*prefab, &Object());
  Adopt(widget, Object(), kWidgets);
  // The offset is added to the prefab's own position, so 10 with an offset of 5 gives 15, whereas
  // the scale replaces the prefab's own.
  widget.SetLocalPosition(widget.LocalPosition() + badge->lobbyWidgetOffset);
  widget.SetLocalScale(badge->lobbyWidgetScale);
}

void Describe(Fields& f, SlotsGameCard& card) {
  f("ShowEffectDuration", card.showEffectDuration_)("PlayAnimation", card.playAnimation_);
}

}  // namespace velkor::lobby
