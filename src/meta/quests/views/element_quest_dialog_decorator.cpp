/*
 * Fills the quest dialog: it builds the path of badges and meters, and sets up the milestone
 * buttons, the countdown and the progress markers. A milestone's index ties the parts together, so
 * the quest's milestones, the progression nodes and the views passed in must be in the same order.
 * The methods fetch the quest when they run and cope with there being none. Progress and awards
 * leave through Raise as event parameters for the sequences.
 */
#include "meta/quests/views/element_quest_dialog_decorator.h"

#include "base/exceptions.h"
#include "config/i_asset_bundle_loader.h"
#include "engine/scene/scene.h"
#include "engine/templates/templates.h"
#include "meta/consumables/model/pending_consumables.h"
#include "meta/quests/quest_views.h"
#include "sequencer/params/event_params.h"
#include "sequencer/playback/raise_event.h"
#include "sequencer/views/view_lookup.h"
#include "social/auth/social_auth_flow_controller.h"
#include "social/auth/social_user.h"
#include "ui/widgets/buttons/scaling_button.h"

#include <algorithm>

namespace velkor::meta {

using sequencer::EventParams;
using sequencer::InvalidMethodParamsException;

namespace {

bool IsFinished(const QuestModel& quest) { return quest.Mode() == QuestMode::Completed; }

/// An offered round starts at the first milestone, however the last one has ended.
int GetNextIndex(const QuestModel& quest) {
  return quest.Mode() == QuestMode::Replayable ? 0 : quest.GetMilestoneIndex(quest.GetCurrentNextMilestone());
}

/// Null for a milestone that has been reached or has none.
const std::vector<QuestMilestoneAward>* GetComingAwards(const QuestModel& quest, int index) {
  const auto& milestones = quest.State().milestones;
  // With five milestones and the next at index 2, indexes 2 to 4 are coming, while 0, 1 and 5 give
  // null. The pointer leads into the quest's state, so it mustn't be kept beyond it.
  const bool isComing = GetNextIndex(quest) <= index && index < std::ssize(milestones);
  return isComing && milestones[index].awards ? &*milestones[index].awards : nullptr;
}

/// Of the way to the milestone with that position in the configuration.
float GetPercent(const QuestModel& quest, int index) {
  const std::vector<QuestMilestoneConfig>& milestones = quest.Facets().milestones->milestones;
  // Tested before the range, so that a finished quest gives 1 even for an index past the end.
  if (IsFinished(quest)) return 1;
  if (index >= std::ssize(milestones) || quest.Mode() == QuestMode::Replayable) return 0;
  return quest.GetPercentUntilNextMilestone(milestones[index].milestoneId, quest.State().Points());
}

// Takes the first award in the currency and doesn't add up later ones: 100 and 50 give 100.
// Without one, the result is a default Decimal.
Decimal GetFirstAward(const std::vector<QuestMilestoneAward>& awards, MilestoneAwardType currency) {
  const auto award = std::ranges::find_if(awards, [currency](const auto& a) { return a.Is(currency); });
  return award == awards.end() ? Decimal() : award->value;
}

}  // namespace

// The views keep the order of the paths, which callers rely on when they use a position as an
// index.
ElementQuestDialogDecorator::Views ElementQuestDialogDecorator::FindViews(const std::vector<std::string>& paths) const {
  Views views;
  for (const std::string& path : paths)
    views.emplace_back(sequencer::TargetGameObject(element_.Get<sequencer::ViewLookup>(), path).Get());
  return views;
}

void ElementQuestDialogDecorator::BuildQuestProgression(const sequencer::TargetsParams& p) {
  if (p.targets.empty()) throw InvalidMethodParamsException("BuildQuestProgression needs a target.");
  if (auto quest = GetQuest()) tasks_.Start(CoBuildProgression(p.targets.front().Get(), std::move(quest)));
}

// The quest is held by value, so it lasts through the loads even if the model moves on to another
// one. Pieces are loaded one after the other.
Task<> ElementQuestDialogDecorator::CoBuildProgression(Ref<GameObject> root, QuestMetaModel::Quest quest) {
  const QuestProgressionConfig& path = quest->ProgressionConfig();
  co_await CoPlace(path.startNode.startPrefab, root, path.startNode.startLocation, path.startNode.startScale);
  Views badges, meters;
  for (size_t index = 0; index < quest->State().milestones.size(); ++index) {
    // Checked on the way, so with four nodes and five milestones the first four pairs are placed
    // before this throws.
    if (index >= path.nodes.size()) throw ConfigException("The quest's progression has fewer nodes than milestones.");
    const QuestProgressionNode& node = path.nodes[index];
    // A piece that couldn't be placed is still added, as null. Skipping it would shift the later
    // badges to the wrong milestones.
    badges.push_back(co_await CoPlace(quest->GetMilestoneIcon(quest->State().milestones[index].milestoneId), root,
                                      node.milestoneLocation, node.milestoneScale));
    if (badges.back()) badges.back()->SetName(fmt::format("Milestone_{}", index));
    meters.push_back(co_await CoPlace(node.meterPrefab, root, node.meterPosition, node.meterScale));
    if (!meters.back()) continue;
    meters.back()->SetName(fmt::format("Meter_{}", index));
    meters.back()->SetRotation(node.meterRotation);
  }
  // Comes after the naming, because Raise identifies each target by its full name.
  SetMilestoneStatus(badges);
  SetMetersStatus(meters);
}

/// Null when the template can't be loaded.
Task<Ref<GameObject>> ElementQuestDialogDecorator::CoPlace(std::optional<config::AssetData> asset, Ref<GameObject> root,
                                                           Vector3 position, Vector3 scale) const {
  if (!asset) co_return nullptr;
  const auto prefab = co_await element_.Get<config::IAssetBundleLoader>().GetAssetFromBundle<Template>(*asset);
  // The dialog may have been closed during the load, so the root is tested after it.
  if (!prefab || !root) co_return nullptr;
  GameObject& piece = root->GetScene().Instantiate(*prefab, root.Get());
  piece.SetLocalPosition(position);
  piece.SetLocalScale(scale);
  co_return piece;
}

void ElementQuestDialogDecorator::SetMilestoneStatus(const Views& badges) const {
  const auto quest = GetQuest();
  for (int index = 0; quest && index < std::ssize(badges); ++index) {
    if (!badges[index]) continue;
    Raise("SetMilestoneStatus", *badges[index], [&](EventParams& params) {
      // With the next milestone at index 2, badges 0 and 1 are reached, 2 is the current one and
      // later ones are neither. A finished quest has all of them reached.
      params.isMilestoneReached = IsFinished(*quest) || index < GetNextIndex(*quest);
      params.isCurrentNextMilestone = index == GetNextIndex(*quest);
      params.progressPercent = GetPercent(*quest, index);
    });
  }
}

void ElementQuestDialogDecorator::SetMetersStatus(const Views& meters) const {
  const auto quest = GetQuest();
  for (int index = 0; quest && index < std::ssize(meters); ++index) {
    if (!meters[index]) continue;
    Raise("SetMetersStatus", *meters[index],
          [&](EventParams& params) { params.progressPercent = GetPercent(*quest, index); });
  }
}

void ElementQuestDialogDecorator::SetMilestoneButtons(const sequencer::ArgsParams& p) {
  const auto quest = GetQuest();
  for (int index = 0; const Ref<GameObject>& view : FindViews(p.args)) {
    auto& button = view->GetOrAddComponent<ui::ScalingButton>();
    buttons_ += button.ButtonPressedEvent().AddListener([this, view, index] { OnMilestoneTapped(*view, index); });
    // Only a milestone with awards still to come can be tapped; without a quest every button is
    // disabled.
    button.SetButtonEnabled(quest && GetComingAwards(*quest, index));
    ++index;
  }
}

void ElementQuestDialogDecorator::OnMilestoneTapped(const GameObject& button, int index) const {
  const auto quest = GetQuest();
  // Looked up again at the tap, because the milestone may have been reached since the button was
  // enabled.
  const auto* awards = quest ? GetComingAwards(*quest, index) : nullptr;
  if (!awards) return;
  // The event goes to the button's parent where there is one, otherwise to the button itself.
  Raise("OnMilestoneTapped", button.Parent() ? *button.Parent() : button, [&](EventParams& params) {
    params.currentCreditsAward = GetFirstAward(*awards, MilestoneAwardType::Chips);
    params.currentPremiumAward = GetFirstAward(*awards, MilestoneAwardType::Premium);
    AddConsumableAwards(params, quest->GetMilestones(index, index), element_.Get<PendingConsumables>());
  });
}

void ElementQuestDialogDecorator::SetupCountdownText(const sequencer::ArgsParams& p) {
  const Views texts = FindViews(p.args);
  if (texts.size() < 2) throw InvalidMethodParamsException("SetupCountdownText needs a timer and a word.");
  countDown_.SetCountDown(*texts[0], *texts[1]);
  countDown_.SetText();
}

void ElementQuestDialogDecorator::SetupProgressMarkers(const sequencer::TargetsParams& p) const {
  const auto quest = GetQuest();
  if (!quest || p.targets.empty()) return;
  const auto count = static_cast<int>(p.targets.size());
  // Whole markers for each milestone; the lower bound of 1 avoids a division by zero when none is
  // configured.
  const int perMilestone = count / std::max(static_cast<int>(quest->Facets().milestones->milestones.size()), 1);
  const int next = GetNextIndex(*quest);
  // With 20 markers and 5 milestones, each milestone has 4. Halfway to the one at index 2 gives 4
  // * 2.5 = 10, so marker 10 is shown.
  const float position = static_cast<float>(perMilestone) * (static_cast<float>(next) + GetPercent(*quest, next));
  // A full last milestone gives 4 * (4 + 1) = 20 in that example, one past the end, and is held at
  // 19.
  const int chosen = std::clamp(static_cast<int>(position), 0, count - 1);
  for (int index = 0; index < count; ++index) p.targets[index].Get().SetActive(index == chosen);

  const social::SocialUser* user = element_.Get<social::ISocialAuthFlowController>().GetCurrentUser();
  Raise("BuildAvatar", p.targets[chosen].Get(), [&](EventParams& params) {
    params.index = chosen;
    // The event is raised without a signed-in user too, with an empty address.
    params.url = user ? user->avatarUrl : std::string();
  });
}

void ElementQuestDialogDecorator::Raise(std::string_view event, const GameObject& target,
                                        const sequencer::EventParamsOverlay& fill) const {
  sequencer::RaiseEvent(element_, event, [&](EventParams& params) {
    if (const auto quest = GetQuest()) AddCampaignQuestParams(params, *quest);
    params.target = element_.Get<sequencer::ViewLookup>().GetFullNameOfObject(target);
    // Runs last, so the caller can replace the common values, the target included.
    fill(params);
  });
}

}  // namespace velkor::meta
