/*
 * Takes profile cards through opening, loading and closing, with one map entry for each card on
 * its way. An entry is added before the show event and erased after the hide event, and while it
 * exists no second card can open for that player. Once shown, a card is announced on a shared
 * signal, which makes the controllers listening to it dismiss their other cards. A card dismissed
 * before it is fully open is only marked, and closes itself at the end of its opening. The binding
 * module registers the action whose buttons toggle these cards.
 */
#include "meta/saga/friends/player_saga_profile_controller.h"

#include "engine/scene/game_object.h"
#include "framework/event_manager.h"
#include "meta/saga/friends/saga_leaderboards.h"
#include "sequencer/params/param_values.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/raise_event.h"
#include "social/auth/social_sdk_controller.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::meta {

using sequencer::EventParams;
using sequencer::RaiseEvent;

namespace {

void AddProfile(EventParams& params, const PlayerSagaProfile& profile) {
  params.name = profile.name;
  params.firstName = profile.firstName;
  params.lastName = profile.lastName;
  params.level = profile.level;
  sequencer::DictionaryParam::Map counts;
  // The dictionary holds text, so a count of 3 is stored as "3".
  for (const auto& [difficultyId, count] : profile.numCompletedDifficulties)
    counts[difficultyId] = std::to_string(count);
  params.numCompletedDifficulties = std::make_shared<sequencer::DictionaryParam>(std::move(counts), "0");
}

struct CreateViewPlayerSagaProfileParams : sequencer::TargetsParams {
  std::string socialUserId;
};

void Describe(Fields& f, CreateViewPlayerSagaProfileParams& p) {
  // The cast picks the overload for the base type. Without it this function would call itself
  // without end.
  Describe(f, static_cast<sequencer::TargetsParams&>(p));
  f("SocialUserId", p.socialUserId);
}

/// Holds a button's listener.
class ProfileButton final : public Component {
 public:
  // Kept on the button's own object. When the action runs again for that button, the new
  // subscription replaces the old one.
  Subscription pressed;
};

void CreateProfileButton(const CreateViewPlayerSagaProfileParams& p, PlayerSagaProfileController& cards,
                         social::ISocialSdkController& social) {
  for (const sequencer::TargetGameObject& target : p.targets) {
    auto& button = target.Get().GetOrAddComponent<ui::BaseButton>();
    // Removes listeners that the button already had, so a press does nothing but toggle the card.
    button.ClearButtonPressedEvent();
    // The login state is read once, when the action runs. A later login doesn't enable the button
    // until the action runs again.
    button.SetAcceptingInput(social.IsLoggedIntoSdk());
    // The id and the path are copied into the listener, because the parameters needn't outlive
    // this call.
    target.Get().GetOrAddComponent<ProfileButton>().pressed = button.ButtonPressedEvent().AddListener(
        [&cards, id = p.socialUserId, path = target.Path()] { cards.TogglePlayerSagaProfile(id, path); });
  }
}

}  // namespace

PlayerSagaProfileController::PlayerSagaProfileController(Dependencies element, CoroutineRunner& runner,
                                                         SagaLeaderboards& profiles, EventManager& events)
    : element_(element), profiles_(profiles), events_(events), tasks_(runner) {
  // The signal also brings back this controller's own announcements, which is why the announced
  // player is spared.
  shown_ = events.sagaProfileShowedSignal.AddListener([this](const std::string& playerId) { HideAllBut(playerId); });
}

TaskHandle PlayerSagaProfileController::ShowPlayerSagaProfile(const std::string& externalPlayerId,
                                                              std::string gameObjectPath) {
  // The path is copied into the entry and can still be moved into the coroutine below. If there is
  // an entry already, the caller gets an empty handle.
  if (!cards_.try_emplace(externalPlayerId, gameObjectPath).second) return {};
  return tasks_.Start(CoShow(externalPlayerId, std::move(gameObjectPath)));
}

void PlayerSagaProfileController::TogglePlayerSagaProfile(const std::string& externalPlayerId,
                                                          std::string gameObjectPath) {
  const auto card = cards_.find(externalPlayerId);
  // A card that is opening or closing takes the other branch, where its existing entry turns the
  // request down.
  if (card != cards_.end() && card->second.isOpen) {
    tasks_.Start(CoHide(externalPlayerId));
  } else {
    ShowPlayerSagaProfile(externalPlayerId, std::move(gameObjectPath));
  }
}

// The strings are taken by value, since the coroutine may run on after the caller's references
// have ended.
Task<> PlayerSagaProfileController::CoShow(std::string playerId, std::string path) {
  const auto addCard = [&](EventParams& params) {
    params.target = path;
    params.socialUserId = playerId;
  };
  co_await RaiseEvent(element_, "ShowPlayerSagaProfile", addCard);
  // If another card was announced during the show event, this one stays silent, or it would
  // dismiss the newer card.
  if (!cards_.at(playerId).isDismissed) events_.sagaProfileShowedSignal.Dispatch(playerId);
  const std::optional<PlayerSagaProfile> profile = co_await profiles_.CoRequestProfile(playerId);
  if (profile) {
    co_await RaiseEvent(element_, "PlayerSagaProfileLoaded", [&](EventParams& params) {
      addCard(params);
      AddProfile(params, *profile);
    });
  }
  // Nothing suspends between setting this flag and testing `isDismissed`, so `HideAllBut` can't
  // start a second hide in between.
  cards_.at(playerId).isOpen = true;
  if (!profile || cards_.at(playerId).isDismissed) co_await CoHide(playerId);
}

void PlayerSagaProfileController::HideAllBut(const std::string& playerId) {
  // The ids are collected first, because hiding erases entries and could invalidate the iterator
  // of the loop.
  std::vector<std::string> open;
  for (auto& [id, card] : cards_) {
    if (id == playerId) continue;
    card.isDismissed = true;
    if (card.isOpen) open.push_back(id);
  }
  for (std::string& id : open) tasks_.Start(CoHide(std::move(id)));
}

Task<> PlayerSagaProfileController::CoHide(std::string playerId) {
  Card& card = cards_.at(playerId);
  // Cleared before the first suspension, so neither another toggle nor `HideAllBut` starts hiding
  // this card again. The reference stays valid meanwhile, since a `std::map` doesn't move its
  // elements when others come or go.
  card.isOpen = false;
  co_await RaiseEvent(element_, "HidePlayerSagaProfile",
                      [&](EventParams& params) { params.target = card.gameObjectPath; });
  // From here on the player's card can be opened again.
  cards_.erase(playerId);
}

void PlayerSagaProfileBindingModule::OnBind() { Bind<PlayerSagaProfileController>().ToSelf(); }

void PlayerSagaProfileBindingModule::OnPostBind() {
  GetInstance<sequencer::EventSequencerActionMap>().AddInstant("CreateShowPlayerSagaProfileButton",
                                                               &CreateProfileButton);
}

}  // namespace velkor::meta
