/*
 * Gives the sequencer the recent winners of a progressive game in two ways: as lists in the
 * opening parameters of a help dialog, and through actions that fill views or play an event per
 * winner. Winners come from the meta model by progressive game id. The configured edition decides
 * whether picture urls are made from social ids, or profiles are asked for from the social SDK. A
 * late answer to that request delays the display by a limited wait and leads to a second pass, run
 * in the decorator's task scope. The module binds the creator and the decorator first, and adds
 * the actions after binding.
 */
#include "games/jackpots/help/progressive_education_binding_module.h"

#include "base/async/wait_at_most.h"
#include "base/containers/collections.h"
#include "config/localizer.h"
#include "engine/scene/game_object.h"
#include "engine/text/text.h"
#include "framework/config_manager.h"
#include "games/jackpots/pools/progressives_meta_model.h"
#include "sequencer/params/action_records.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/event_executor.h"
#include "sequencer/views/view_lookup.h"
#include "social/auth/social_sdk_controller.h"
#include "social/profile_pic_controller.h"
#include "ui/elements/element_config.h"
#include "ui/elements/params/lunet_event_params_factory.h"
#include "ui/elements/params/root_event_params_factory.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::jackpots {

using sequencer::EventParams;
using sequencer::RecentWinnersParams;

namespace {

// Serves as both size arguments of the image url, so the picture asked for is square.
constexpr int kPictureSize = 200;
/// The dialog opens only afterwards.
constexpr double kLongestWaitForNames = 1;

// Adds the winners to the root parameters as parallel lists: the same position in each list
// belongs to the same winner.
class ProgressivesHelpDialogInitParamsCreator final : public ui::ILunetInitParamsCreator {
 public:
  INJECT(ProgressivesHelpDialogInitParamsCreator(const ISource<ui::ElementConfig>& config,
                                                 const ProgressivesMetaModel& meta, ui::RootEventParamsFactory& root))
      : config_(config), meta_(meta), root_(root) {}

  std::shared_ptr<EventParams> CreateEventParams() override {
    auto params = root_.CreateEventParams();
    const auto& data = config_.Get().elementData.progressiveData;
    // An element without a progressive game still gets the root parameters, with the winner fields
    // left untouched.
    if (!data || data->progressiveGameId.empty()) return params;
    std::vector<std::string> anonymous, amounts, ids;
    for (const ProgressiveWinnerData& winner : meta_.GetRecentWiners(data->progressiveGameId)) {
      anonymous.emplace_back(winner.isAnonymous ? "True" : "False");
      amounts.push_back(winner.winAmount.ToText());
      ids.push_back(winner.facebookId);
    }
    // Counted before `ids` is moved from below; afterwards its size would say nothing about the
    // winners.
    params->winnersCount = static_cast<int>(ids.size());
    params->isWinnersAnonymous = std::make_shared<sequencer::ListParam>(std::move(anonymous));
    params->winnerWinAmouonts = std::make_shared<sequencer::ListParam>(std::move(amounts));
    params->winnerFacebookIds = std::make_shared<sequencer::ListParam>(std::move(ids));
    return params;
  }

 private:
  const ISource<ui::ElementConfig>& config_;
  const ProgressivesMetaModel& meta_;
  ui::RootEventParamsFactory& root_;
};

// The photo goes to the first of the targets, and the first entry of "Args" is the social id.
struct SetWinnerPhotoParams : sequencer::TargetsParams {
  std::vector<std::string> args;
};

void Describe(Fields& f, SetWinnerPhotoParams& p) {
  Describe(f, static_cast<sequencer::TargetsParams&>(p));
  f("Args", p.args);
}

// Without a view, a picture component or an id nothing happens, so the view of an anonymous winner
// keeps the picture it has.
void ShowPhoto(const GameObject* view, const std::string& socialId) {
  auto* picture = view ? view->GetComponent<social::ProfilePicController>() : nullptr;
  if (picture && !socialId.empty()) picture->SetFacebookFriendInfo(socialId);
}

/// Views that are missing, and those for which there is no winner, stay as they are.
class ElementProgressiveRecentWinnersDecorator {
 public:
  using Dependencies = Uses<ConfigManager, sequencer::ICommonEventParamsFactory, sequencer::IEventExecutor,
                            social::ISocialSdkController, config::Localizer, sequencer::ViewLookup>;

  INJECT(ElementProgressiveRecentWinnersDecorator(Dependencies services, const ProgressivesMetaModel& meta,
                                                  CoroutineRunner& runner))
      : services_(services), meta_(meta), runner_(runner), tasks_(runner) {}

  void DisplayWinnersAmount(const RecentWinnersParams& p) const {
    ForEachSlot(p, [this](const GameObject& view, const ProgressiveWinnerData& winner) {
      const Text* text = view.GetComponentInChildren<Text>(true);
      if (text)
        ui::SetLabelText(&text->Object(), services_.Get<config::Localizer>().GetFormattedNumber(winner.winAmount));
    });
  }

  // Shows at once what can be shown. Where profiles are reported, a task then asks for the users
  // and goes over the same views again, as this method itself can't wait.
  void DisplayWinnersPhoto(const RecentWinnersParams& p) {
    ShowPhotos(p);
    // The coroutine takes a copy of the parameters, because `p` is a reference and the task can
    // outlive this call.
    if (GetProfiles() == WinnerProfiles::Reported) tasks_.Start(CoShowReportedPhotos(p));
  }

  // Other editions play nothing. The winners are handed on by value, so a pool update during the
  // display doesn't alter the running sequence.
  Task<> CoStartDisplayWinners(std::string gameId) {
    if (GetProfiles() == WinnerProfiles::Reported) co_await CoDisplayProfiles(meta_.GetRecentWiners(gameId));
    if (GetProfiles() == WinnerProfiles::Pictures) co_await CoDisplayPictures(meta_.GetRecentWiners(gameId));
  }

 private:
  using Winners = std::vector<ProgressiveWinnerData>;
  using Users = std::vector<social::SocialUser>;

  WinnerProfiles GetProfiles() const { return services_.Get<ConfigManager>().Config().edition.winnerProfiles; }

  void ShowPhotos(const RecentWinnersParams& p) const {
    ForEachSlot(
        p, [](const GameObject& view, const ProgressiveWinnerData& winner) { ShowPhoto(&view, winner.facebookId); });
  }

  /// The publishing partner has pictures only of those whom the game has asked for.
  Task<> CoShowReportedPhotos(RecentWinnersParams p) const {
    // The users themselves are dropped here; the request is what counts. ShowPhotos then reads the
    // winners anew, so it shows the list as it stands after the wait.
    co_await CoGetUsers(meta_.GetRecentWiners(p.id));
    ShowPhotos(p);
  }

  // A failed request gives an empty list, so callers treat it like an answer in which nobody is
  // known.
  Task<Users> CoGetUsers(Winners winners) const {
    std::vector<std::string> ids;
    for (const ProgressiveWinnerData& winner : winners) {
      // Anonymous winners have no id to ask for, and someone who won twice is asked for once: "a",
      // "", "a", "b" becomes "a", "b".
      if (!winner.facebookId.empty()) AddDistinct(ids, winner.facebookId);
    }
    auto users = co_await services_.Get<social::ISocialSdkController>().CoGetUsers(std::move(ids));
    co_return std::move(users).value_or(Users());
  }

  // Puts the answer into a list shared with the caller, which can stop waiting while the request
  // goes on. Until the answer is there, the list is empty.
  Task<> CoAskForUsers(Winners winners, std::shared_ptr<Users> users) const {
    *users = co_await CoGetUsers(std::move(winners));
  }

  // Pairs winners and views by position and stops at the shorter list: five winners with three
  // names in "Args" fill three views, two winners leave the third view alone.
  void ForEachSlot(const RecentWinnersParams& p,
                   const std::function<void(const GameObject&, const ProgressiveWinnerData&)>& show) const {
    const Winners winners = meta_.GetRecentWiners(p.id);
    for (size_t index = 0; index < std::min(winners.size(), p.args.size()); ++index) {
      if (const GameObject* view = services_.Get<sequencer::ViewLookup>().GetView(p.args[index]))
        show(*view, winners[index]);
    }
  }

  // Needs no request, as the url follows from the id. An anonymous winner gets an empty id and no
  // url.
  Task<> CoDisplayPictures(Winners winners) const {
    const auto& social = services_.Get<social::ISocialSdkController>();
    co_await CoDisplay(winners, [&](const ProgressiveWinnerData& winner, EventParams& params) {
      params.facebookId = winner.facebookId;
      if (!winner.facebookId.empty())
        params.url = social.GetProfileImageUrl(winner.facebookId, kPictureSize, kPictureSize);
    });
  }

  /// With the names of their records, if the partner doesn't answer in time. Its names then follow.
  Task<> CoDisplayProfiles(Winners winners) {
    auto users = std::make_shared<Users>();
    // Started as a task of its own, so that the wait below can end while the request continues.
    TaskHandle asking = tasks_.Start(CoAskForUsers(winners, users));
    co_await CoWaitAtMost(runner_, asking, kLongestWaitForNames);
    // Read before the display, which itself takes time. An answer that arrives halfway through
    // would otherwise look punctual, and the winners already shown would keep the names of their
    // records.
    const bool isLate = asking.IsRunning();
    co_await CoDisplayUsers(winners, users);
    // Not awaited: the caller goes on after the first pass.
    if (isLate) tasks_.Start(CoDisplayLateUsers(std::move(winners), std::move(users), std::move(asking)));
  }

  // Plays the whole sequence again with the same winners and indexes, so the second events address
  // the same places as the first. After a failed request it repeats the names of the records.
  Task<> CoDisplayLateUsers(Winners winners, std::shared_ptr<const Users> users, TaskHandle asking) const {
    co_await std::move(asking);
    co_await CoDisplayUsers(std::move(winners), std::move(users));
  }

  Task<> CoDisplayUsers(Winners winners, std::shared_ptr<const Users> users) const {
    const auto& social = services_.Get<social::ISocialSdkController>();
    co_await CoDisplay(winners, [&](const ProgressiveWinnerData& winner, EventParams& params) {
      params.firstName = winner.firstName;
      params.lastName = winner.lastName;
      // The test for an empty id keeps an anonymous winner from matching a player whose own id is
      // empty.
      params.isSelf = !winner.facebookId.empty() && winner.facebookId == social.GetSDKUserId();
      const auto user = std::ranges::find(*users, winner.facebookId, &social::SocialUser::userId);
      // The provider answers "Unknown", without the game, for those whom it doesn't know.
      if (user == users->end() || !user->appInstalled) return;
      // From here the reported profile replaces the names set above, which remain for the winners
      // who returned early.
      params.url = user->avatarUrl;
      params.name = user->name;
      params.firstName = user->firstName;
      params.lastName = user->lastName;
    });
  }

  // Waits for each event before it starts the next. The common fields are set before `describe`
  // runs, so that it can replace them, as CoDisplayUsers does with the name.
  Task<> CoDisplay(Winners winners, std::function<void(const ProgressiveWinnerData&, EventParams&)> describe) const {
    for (int index = 0; index < std::ssize(winners); ++index) {
      const auto params = services_.Get<sequencer::ICommonEventParamsFactory>().CreateEventParams();
      params->index = index;
      params->amount = winners[index].winAmount;
      params->isAnonymous = winners[index].isAnonymous;
      params->name = winners[index].firstName;
      describe(winners[index], *params);
      co_await services_.Get<sequencer::IEventExecutor>().DoEvent("SetupWinnerData", params);
    }
  }

  Dependencies services_;
  const ProgressivesMetaModel& meta_;
  CoroutineRunner& runner_;
  TaskScope tasks_;
};

using Decorator = ElementProgressiveRecentWinnersDecorator;

// Holds the parameters by value, so they last as long as the coroutine.
Task<> CoStartDisplayWinners(Decorator& decorator, RecentWinnersParams p) {
  co_await decorator.CoStartDisplayWinners(p.id);
}

}  // namespace

void ProgressiveEducationBindingModule::OnBind() {
  // Bound under a name, which tells this creator apart from others of the same interface.
  Bind<ui::ILunetInitParamsCreator>().To<ProgressivesHelpDialogInitParamsCreator>().ToName(
      ui::InitParamsCreatorInfo::ProgressivesHelpDialog);
  Bind<Decorator>().ToSelf();
}

// Runs after binding because it needs an instance of the action map.
void ProgressiveEducationBindingModule::OnPostBind() {
  AddRecentWinnersActions(GetInstance<sequencer::EventSequencerActionMap>());
}

void AddRecentWinnersActions(sequencer::EventSequencerActionMap& actions) {
  actions.AddInstant("DisplayProgressiveRecentWinnersAmount",
                     [](Decorator& decorator, const RecentWinnersParams& p) { decorator.DisplayWinnersAmount(p); });
  actions.AddInstant("DisplayProgressiveRecentWinnersPhoto",
                     [](Decorator& decorator, const RecentWinnersParams& p) { decorator.DisplayWinnersPhoto(p); });
  actions.AddInstant("SetWinnerPhoto", [](const SetWinnerPhotoParams& p) {
    // Both lists are tested because `front` on an empty one is undefined. A target that is gone
    // may give null, which ShowPhoto accepts.
    if (!p.targets.empty() && !p.args.empty()) ShowPhoto(p.targets.front().TryGet(), p.args.front());
  });
  actions.AddCoroutine("StartDisplayWinners", &CoStartDisplayWinners);
}

}  // namespace velkor::jackpots
