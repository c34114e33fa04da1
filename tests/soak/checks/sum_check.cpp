/*
 * Keeps a ledger of credits, each with the number of its reply and of the bet it followed, and
 * matches it with the numbers in the scene's texts. NoteReply, NoteEarlierWins and NoteTokens fill
 * the ledger through AddCredit. Update reads the texts in each frame, and FindCredits marks the
 * credits that a number accounts for, singly or as a run. CheckAtRest then closes the period by
 * looking for a credit that is still unmarked. A reply has to be noted before a text that shows
 * its sum has come to rest.
 */
#include "tests/soak/checks/sum_check.h"

#include "base/json/json.h"
#include "base/text/text.h"
#include "engine/scene/scene.h"
#include "engine/text/text.h"
#include "framework/context.h"
#include "network/models/inventory.h"
#include "network/transport/request.h"
#include "player/player_progress_manager.h"
#include "tests/soak/checks/interruption_check.h"
#include "ui/dialogs/dialog.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/navigation/i_main_controller.h"
#include "ui/widgets/roll_up_text_field.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <ranges>
#include <span>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::soak {
namespace {

constexpr double kSecondsAtRest = 0.5;
/// While a banner shows one, the next tumble's reply and that to a purchase may arrive.
constexpr int kLatestReplies = 3;
constexpr size_t kMostCredits = 300;
constexpr int kSmallestSum = 100;  // a banner's smaller numbers count free spins

/// What may go on under an open dialog: games, what comes by itself, and the retry of an earlier purchase.
constexpr std::array<std::string_view, 5> kUnderDialogs{"Velkor/", "hourlybonus/", "luckydice/", "purchase/",
                                                        "triggeredaward/"};

constexpr std::string_view kDigits = "0123456789";

/// What short numbers end with.
constexpr std::array<std::pair<std::string_view, int64_t>, 9> kFactors{{{"k", 1'000},
                                                                        {"Mio.", 1'000'000},
                                                                        {"Mrd.", 1'000'000'000},
                                                                        {"M", 1'000'000},
                                                                        {"B", 1'000'000'000},
                                                                        {"万", 10'000},
                                                                        {"萬", 10'000},
                                                                        {"億", 100'000'000},
                                                                        {"亿", 100'000'000}}};

constexpr std::string_view kNumberBytes = "0123456789,.\u00A0";

/// "1,234", "1.234" and, with a space that breaks no line, "1 234" are one number; "1.5M" and "1,5M" are 1,500,000.
std::vector<Decimal> NumbersIn(std::string_view text) {
  std::vector<Decimal> numbers;
  for (size_t end = 0, start; (start = text.find_first_of(kDigits, end)) != text.npos;) {
    end = std::min(text.find_first_not_of(kNumberBytes, start), text.size());
    std::string number(text.substr(start, end - start));
    const auto isNext = [rest = text.substr(end)](const auto& factor) { return rest.starts_with(factor.first); };
    // The first match wins, so "Mio." and "Mrd." must stand before "M": otherwise "2Mrd." would
    // become 2,000,000.
    if (const auto factor = std::ranges::find_if(kFactors, isNext); factor != kFactors.end()) {
      std::ranges::replace(number, ',', '.');
      numbers.emplace_back(std::llround(std::strtod(number.c_str(), nullptr) * static_cast<double>(factor->second)));
    } else {
      std::erase_if(number, [](char c) { return kDigits.find(c) == kDigits.npos; });
      numbers.emplace_back(ParseInteger<int64_t>(number).value_or(0));
    }
  }
  return numbers;
}

/// A number alone on a banner, or anywhere with the word for chips.
bool NamesCredit(const Text& text) {
  const std::string_view shown = text.GetText();
  const size_t end = shown.find_first_not_of(kNumberBytes);
  // The text must hold a digit, as Update makes sure, or front() would read an empty list. "+500"
  // fails here because it starts with another character.
  if (end == 0 || NumbersIn(shown).front() < kSmallestSum) return false;
  if (end == shown.npos) return text.GetSortingLayer() == SortingLayer::Celebration;
  static const std::set<std::string_view> kUnits{" chips", " Chips", "チップ", " 籌碼", " 筹码"};
  return kUnits.contains(shown.substr(end));
}

}  // namespace

void SumCheck::NoteReply(const server::HttpRequest& request, const server::HttpReply& reply, bool isLost) {
  if (request.path.starts_with("initial")) NoteInterruption();  // signing in also starts the game anew
  if (reply.status != 200 || reply.body.find("\"Deltas\"") == std::string::npos) return;
  const std::string id(request.headers[network::kRequestIdHeader]);
  // A request without an ID is counted each time. Only replies with deltas get this far, so a
  // failed first attempt doesn't use up the ID for its retry.
  if (!id.empty() && !requestIds_.insert(id).second) return;

  const std::string_view path = request.path;
  const bool isPurchase = path.starts_with("purchase/") && !path.ends_with("/retry");
  const auto begins = [path](std::string_view start) { return path.starts_with(start); };
  // While a dialog shows a sum of at least 100, a request whose path isn't in kUnderDialogs counts
  // as accepting its offer.
  const bool isOrder = isPurchase || (isOfferOpen_ && std::ranges::none_of(kUnderDialogs, begins));
  const std::string_view source = path.substr(0, path.find('/', path.find('/') + 1));  // the game, for example
  const Json body = Json::Parse(reply.body);
  if (path.ends_with("/state")) NoteEarlierWins(std::string(source), body);
  const int level = body["Common"]["Balances"]["Level"].AsInt(level_);
  if (std::exchange(level_, level) != level) haveOffersRisen_ = true;
  bool isFirst = true;
  for (const Json& delta : body["Common"]["Balances"]["Deltas"].Items()) {
    if (delta["CurrencyType"] != Json("Credits")) continue;
    const Decimal amount = delta["Amount"].AsDecimal();
    // A charge opens the next bet of this source; credits listed after it carry the new number and
    // can't be added to those of the bet before.
    if (amount < 0) ++bets_[std::string(source)];
    if (amount <= 0) continue;
    // The reply is counted, and compared with the offers, at its first positive credit only, so
    // the credits of its deltas share one number.
    if (std::exchange(isFirst, false)) {
      ++replies_;
      if (isOrder && !isConfused_ && !(isPurchase && haveOffersRisen_) && !offers_.contains(amount))
        brokenOffer_ = fmt::format("{} credits {} chips, but dialogs have named {}.", request.path, amount.ToText(),
                                   fmt::join(offers_ | std::views::transform(&Decimal::ToText), ", "));
    }
    const std::string_view reason = delta["Reason"].AsText(), detail = delta["MetaData"].AsText("");
    const bool isOfBooster = reason == "SlotsGamePlay" && !detail.empty();
    // A booster's detail is left out, which gives its credit the same source as the spin's own
    // win, since FindCredits adds up only equal sources. It counts as named from the start, so
    // nothing has to show it by itself.
    AddCredit(fmt::format("{} {} {}", source, reason, isOfBooster ? "" : detail), bets_[std::string(source)], amount,
              isLost || isOfBooster);
    // What a bonus game has won is shown without it.
    credits_.back().isOfBooster = isOfBooster && body["BonusId"].IsMissing();
  }
}

void SumCheck::NoteEarlierWins(const std::string& game, const Json& state) {
  const Decimal tumbles = state["TumblingReelState"]["AmountWonInTumblesSoFar"].AsDecimal(0);
  const Decimal freeSpins = state["FreeSpinStates"][0]["AmountWonInBatchSoFar"].AsDecimal(0);
  if (tumbles > 0 || freeSpins > 0) ++replies_;
  // With 500 from free spins, 200 of it from tumbles, this adds 300 and then 200, so that both the
  // 200 and the whole 500 can be found. They count as named, so CheckAtRest doesn't ask for them.
  for (const Decimal& amount : {freeSpins - tumbles, tumbles}) {
    if (amount > 0) AddCredit(game + " SlotsGamePlay ", bets_[game], amount, true);
  }
}

void SumCheck::NoteTokens(const Decimal& balance, bool isLeaving) {
  const Decimal before = std::exchange(tokens_, balance);
  if (balance < before) ++bets_["tokens"];
  // The first balance read would otherwise look like a win, as tokens_ starts at 0.
  if (before == 0 || balance <= before) return;
  ++replies_;
  AddCredit("tokens", bets_["tokens"], balance - before, isLeaving);
}

/// A game that the player leaves needn't name what its last bet has won.
void SumCheck::NoteScreen(Context& client) {
  const auto& screens = client.Get<ui::IMainController>();
  const bool wasOnScreen = std::exchange(isOnScreen_, screens.GetCurrentAction() && !screens.IsTransitioning());
  if (!wasOnScreen || isOnScreen_) return;
  // IsOfLastBet is false for a credit that no bet came before, so those of the latest reply are
  // excused as well.
  for (Credit& credit : credits_) credit.isNamed |= IsOfLastBet(credit) || credit.reply == replies_;
}

bool SumCheck::IsOfLastBet(const Credit& credit) const {
  const auto bet = bets_.find(credit.source.substr(0, credit.source.find(' ')));
  return credit.bet > 0 && bet != bets_.end() && bet->second == credit.bet;
}

void SumCheck::AddCredit(std::string source, int bet, const Decimal& amount, bool isNamed) {
  credits_.push_back({nextCredit_++, replies_, bet, std::move(source), amount, isNamed || offers_.contains(amount)});
  if (credits_.size() > kMostCredits) credits_.erase(credits_.begin());
}

/// A spin's own win isn't part of what its bonus game has won, nor is what boosters have added to it.
bool SumCheck::IsOwnWinOfSpin(const Decimal& amount, std::span<Credit* const> row) {
  // The row runs from newest to oldest, so its back belongs to the earliest reply that the sum
  // reaches.
  const int spin = row.back()->reply;
  const bool isFollowed = row.front()->reply != spin;
  for (; !row.empty(); row = row.subspan(1)) {
    Decimal own;
    for (const Credit* credit : row) {
      if (credit->reply != spin) break;
      own += credit->amount;
      // The surplus may end with a booster's credit only if a later reply follows in the row.
      // Credits are positive, so a surplus of 0 or less never matches.
      if (own == amount && (!credit->isOfBooster || isFollowed)) return true;
    }
  }
  return false;
}

bool SumCheck::FindCredits(const Decimal& sum, int earliestReply) {
  bool isFound = false;
  // Tries each credit as the end of a run, newest first, and extends the run backwards. A run that
  // is already named makes the result true, but the search goes on for an older unnamed one.
  for (size_t last = credits_.size(); last-- > 0;) {
    if (credits_[last].reply < earliestReply && !IsOfLastBet(credits_[last])) continue;
    const auto isBoosting = [&](const Credit& c) {
      return c.isOfBooster && c.number > credits_[last].number && c.reply == credits_[last].reply &&
             c.source == credits_[last].source;
    };
    // A win of 500 with a booster's 100 after it in the same reply can't end at the 500: 600 is
    // found, 500 isn't.
    if (std::ranges::any_of(credits_, isBoosting)) continue;
    Decimal total;
    std::vector<Credit*> row;
    bool fits = false;
    for (size_t i = last + 1; i-- > 0 && !fits;) {
      if (credits_[i].source != credits_[last].source) continue;
      if (credits_[i].bet != credits_[last].bet) break;
      total += credits_[i].amount;
      row.push_back(&credits_[i]);
      // With 300 and 200 from one reply and 700 from a later one, all of one bet, a text of 1,000
      // fits: the total is 1,200, and the surplus of 200 is a win of the first reply.
      fits = total == sum || IsOwnWinOfSpin(total - sum, row);
    }
    if (!fits) continue;
    isFound = true;
    if (std::ranges::all_of(row, &Credit::isNamed)) continue;  // perhaps an earlier one of the same amount
    for (Credit* credit : row) credit->isNamed = true;
    break;
  }
  return isFound;
}

std::vector<Problem> SumCheck::Update(const CheckedFrame& frame) {
  Context& client = frame.client;
  const double now = frame.now;
  NoteScreen(client);
  // Needs NoteScreen first, which sets isOnScreen_: a win paid out while the player leaves then
  // counts as named.
  NoteTokens(client.Get<player::PlayerProgressManager>().Balance(network::MetaCurrencyTypes::LocalChips), !isOnScreen_);
  const ui::IActiveDialog* active = client.Get<ui::IDialogQueueManager>().CurrentDialog();
  // This one stands in for a dialog that may have named an award.
  const auto* message = dynamic_cast<const ui::Dialog*>(active);
  if (message && message->GetTitleKey() == "DIALOG/LOAD_FAILED_TITLE") NoteInterruption();

  std::vector<Problem> problems;
  if (!brokenOffer_.empty()) problems.push_back({std::exchange(brokenOffer_, {})});
  const GameObject* dialog = active ? &active->Object() : nullptr;
  isOfferOpen_ = false;
  // Just the texts found in this frame enter the new map. The old keys may point to destroyed
  // texts, so they are compared but never followed.
  std::map<const Text*, Shown> before = std::exchange(shown_, {});
  for (const GameObject* root : frame.scene.Roots()) {
    for (const Text* text : root->GetComponentsInChildren<Text>()) {
      const std::string& wording = text->GetText();
      const bool isBalance = text->GetComponent<ui::RollUpTextField>();
      if (!text->IsEnabled() || isBalance || wording.find_first_of(kDigits) == wording.npos) continue;
      const auto known = before.find(text);
      const bool isInDialog = dialog && text->Object().IsBelow(*dialog);
      const bool isNew = known == before.end() || known->second.text != wording;
      // A text keeps the dialog noted at its first appearance. One that was there before the
      // dialog opened holds null, so its counting up isn't reported.
      const GameObject* behind = known != before.end() ? known->second.behind : isInDialog ? nullptr : dialog;
      Shown& shown = shown_[text] = isNew ? Shown{wording, NumbersIn(wording), now, behind} : std::move(known->second);
      if (isNew && known != before.end() && behind && behind == dialog && !IsUrgent(*active) && NamesCredit(*text)) {
        problems.push_back(
            {fmt::format("{} counts up to {} behind {}.", text->Object().Path(), wording, dialog->Name())});
        shown.behind = nullptr;
      }
      for (const Decimal& number : shown.numbers) {
        // Called to mark credits; the result doesn't matter here. An unchanged text is tried again
        // only if an unnamed credit has exactly this amount, because the credit may arrive after
        // the text.
        if (isNew ? HasUnnamed() : IsUnnamed(number)) FindCredits(number, 0);
      }
      if (isInDialog) {
        offers_.insert(shown.numbers.begin(), shown.numbers.end());
        isOfferOpen_ |= std::ranges::max(shown.numbers) >= kSmallestSum;
      }
      if (shown.isRead || now < shown.since + kSecondsAtRest) continue;
      shown.isRead = true;
      // Outside a dialog, a sum must end in one of the latest three replies, 8 to 10 if replies_
      // is 10, or in a credit of the last bet. The insertion comes last, so only texts that really
      // fail are remembered.
      if (!isConfused_ && NamesCredit(*text) &&
          !FindCredits(shown.numbers.front(), isInDialog ? 0 : replies_ - kLatestReplies + 1) &&
          wrong_.insert(text->Object().Path() + wording).second)
        problems.push_back({fmt::format("{} says \"{}\"; {}", text->Object().Path(), wording, DescribeLatest())});
    }
  }
  return problems;
}

bool SumCheck::HasUnnamed() const {
  return std::ranges::any_of(credits_,
                             [this](const Credit& credit) { return credit.number >= firstToName_ && !credit.isNamed; });
}

bool SumCheck::IsUnnamed(const Decimal& amount) const {
  return std::ranges::any_of(credits_, [&](const Credit& credit) {
    return credit.number >= firstToName_ && !credit.isNamed && credit.amount == amount;
  });
}

std::string SumCheck::DescribeLatest() const {
  constexpr size_t kMost = 5;
  std::string text = "the latest credits are";
  for (const Credit& credit : std::span(credits_).last(std::min(kMost, credits_.size())))
    text += fmt::format(" {} ({})", credit.amount.ToText(), credit.source);
  return text;
}

std::vector<Problem> SumCheck::CheckAtRest(bool hasWrongDocument) {
  // The flag's old value covers the period that ends here, the new one the period that begins.
  const bool wasConfused = std::exchange(isConfused_, hasWrongDocument);
  // Each credit is checked at one rest only, and of several unnamed ones the first is reported.
  const int first = std::exchange(firstToName_, nextCredit_);
  offers_.clear();
  haveOffersRisen_ = false;
  const auto unnamed =
      std::ranges::find_if(credits_, [&](const Credit& credit) { return credit.number >= first && !credit.isNamed; });
  if (unnamed == credits_.end() || wasConfused) return {};
  return {{fmt::format("Nothing has named the {} chips of {}.", unnamed->amount.ToText(), unnamed->source)}};
}

}  // namespace velkor::soak
