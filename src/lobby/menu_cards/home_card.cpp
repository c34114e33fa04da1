/*
 * Builds the art of a card without a game from a template in its bundle. Init sets the title and
 * leaves the rest to ProgressCard, which runs CoBuildArt once the card's bundles are loaded.
 */
#include "lobby/menu_cards/home_card.h"

#include "config/i_asset_bundle_loader.h"
#include "engine/templates/templates.h"
#include "lobby/cards/card_parallaxers.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::lobby {

void HomeCardV2::Init(const LobbyCard& lobbyCard) {
  ui::SetLabelKey(Part("Title"), lobbyCard.titleText);
  if (lobbyCard.hasCardSnipe) ui::ShowPart(Part("CardSnipe"), true);
  ProgressCard::Init(lobbyCard);
}

Task<bool> HomeCardV2::CoBuildArt() {
  const auto asset = co_await services_.Get<config::IAssetBundleLoader>().GetAssetFromBundle<Template>(
      {Config().cardBundle, "homecarddata"});
  const auto* data = asset ? asset->Root().GetComponent<MenuCardData>() : nullptr;
  // False leaves the placeholder in place, and the next Refresh of ProgressCard tries again.
  if (!data) co_return false;
  const auto add = [this](const std::string& name, const MenuCardData::Layer& layer, int order) -> GameObject* {
    SpriteRenderer* sprite = AddSprite(name, {.texture = layer.texture, .position = layer.position}, order);
    if (!sprite) return nullptr;
    // The scale isn't passed to AddSprite, so the object keeps scale 1 and a stored (4, 3) becomes
    // a size of 4 by 3. With (1, 1) the sprite's size is left alone.
    if (layer.scale.XY() != Vector2(1, 1)) sprite->SetSize(layer.scale.XY());
    return &sprite->Object();
  };
  add("Background", data->background, 0);
  GameObject* foreground = add("Foreground", data->foreground, 1);
  if (auto* parallaxer = GetComponent<GameCardParallaxer>()) parallaxer->Initialize(foreground, nullptr, nullptr);
  ui::ShowPart(Part("Top/DefaultSprite"), false);
  ui::ShowPart(Part("Title"), true);
  co_return true;
}

}  // namespace velkor::lobby
