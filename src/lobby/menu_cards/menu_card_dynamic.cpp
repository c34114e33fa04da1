/*
 * Fetches a card's image from the web and swaps it in for the placeholder. Init resets the card
 * and hands over to ProgressCard, which runs CoBuildArt; that task retries until it has an image
 * or is stopped.
 */
#include "lobby/menu_cards/menu_card_dynamic.h"

#include "base/log/static_logger.h"
#include "config/www_image_get.h"
#include "engine/scene/scene.h"
#include "ui/widgets/widget_parts.h"

#include <algorithm>

namespace velkor::lobby {

namespace {

constexpr double kFirstRetrySeconds = 2, kLongestRetrySeconds = 60;

}  // namespace

void MenuCardDynamic::Init(const LobbyCard& lobbyCard) {
  LobbyCard available = lobbyCard;
  // With AVAILABLE, ConfigureAvailability passes over its NEW and COMING_SOON cases.
  available.availability = CardAvailability::AVAILABLE;
  Object().SetLocalRotation({});  // a recycled card may be in mid-flip
  if (!lobbyCard.titleText.empty()) ui::SetLabelKey(Part("Bottom/Title"), lobbyCard.titleText);
  // Must precede ProgressCard::Init, which may start the task that shows the image.
  ShowCard(false);
  ProgressCard::Init(available);
}

void MenuCardDynamic::ShowCard(bool hasImage) {
  ui::ShowPart(Part("Top/DefaultSprite"), !hasImage);
  ui::ShowPart(Part("Top/Background"), hasImage);
}

void WebImageCard::ShowCard(bool hasImage) {
  MenuCardDynamic::ShowCard(hasImage);
  ui::ShowPart(Part("Bottom/Title"), hasImage);
}

Task<bool> MenuCardDynamic::CoBuildArt() {
  if (Config().path.empty()) co_return true;
  if (RequestDelay() > 0) co_await Seconds(RequestDelay());
  auto& images = services_.Get<config::WWWImageGet>();
  // Taken after the delay, so that the delay alone doesn't cause a flip.
  const double start = GetScene().Clock().UnscaledTime();
  Shared<Texture> image = co_await images.CoGetDataForImageURL(Config().path);
  if (!image) QvLog::LogError("Error loading image[{}]: it can't be downloaded or decoded", Config().path);
  // Waits 2, 4, 8, 16 and 32 seconds, then 60 each time. Only the first failure is logged.
  for (double wait = kFirstRetrySeconds; !image; wait = std::min(2 * wait, kLongestRetrySeconds)) {
    co_await RealSeconds(wait);
    image = co_await images.CoGetDataForImageURL(Config().path);
  }
  auto* background = ui::FindComponent<SpriteRenderer>(Object(), "Top/Background");
  if (background) background->SetSprite(Shared(new Sprite(image)));
  // Equal times mean that the image came within the same frame, so there is nothing to flip from.
  if (GetScene().Clock().UnscaledTime() == start) {
    ShowCard(true);  // from the cache
  } else {
    co_await CoFlip([this] { ShowCard(true); });
  }
  co_return true;
}

}  // namespace velkor::lobby
