#include "tests/soak/random_run/client_check.h"

#include "base/async/task_count.h"
#include "framework/context_view.h"
#include "network/account/stored_credentials.h"
#include "tests/soak/journal.h"
#include "tests/soak/options.h"
#include "tests/soak/random_run/faulty_network.h"
#include "ui/hud/i_main_view.h"
#include "ui/hud/main_view_hud_item.h"
#include "ui/widgets/roll_up_text_field.h"

#include <span>
#include <vector>

namespace velkor::soak {
namespace {

constexpr double kLongestRoll = 3;  // of a meter
/// Pools and caches fill on first use, so a few new peaks are normal. A leak makes one in every round.
constexpr int kMostNewPeaks = 8;

/// By path. Numbers in names don't count, nor do the objects that wait in a pool.
void CountObjects(std::span<GameObject* const> objects, std::map<std::string, int>& counts) {
  for (const GameObject* object : objects) {
    const GameObject* parent = object->Parent();
    if (parent && parent->Name().starts_with("Pool: ") && !object->IsActive()) continue;
    std::string path = object->Path();
    std::erase_if(path, [](char c) { return '0' <= c && c <= '9'; });
    ++counts[path];
    CountObjects(object->Children(), counts);
  }
}

/// "2 more Lobby/Card, 1 more Hud/Meter".
std::string DescribeGrowth(const std::map<std::string, int>& before, const std::map<std::string, int>& now) {
  std::vector<std::string> lines;
  for (const auto& [path, count] : now) {
    const auto old = before.find(path);
    const int growth = count - (old == before.end() ? 0 : old->second);
    if (growth > 0) lines.push_back(fmt::format("{} more {}", growth, path));
  }
  return fmt::to_string(fmt::join(lines, "\n  "));
}

}  // namespace

void ClientCheck::NoteStart() {
  objects_ = tasks_ = contexts_ = {};
  firstObjects_.clear();
}

void ClientCheck::CheckLog() {
  // When the player leaves a screen, whatever waits for the cancelled bundles misses them in this frame or the next.
  const bool wasLoadCancelled = std::exchange(isLoadCancelled_, false);
  for (const LogCapture::Line& line : client_.log.Take()) {
    isLoadCancelled_ |= line.logger == "ASSETBUNDLES" && line.text.find("ancelled") != std::string::npos;
    if (options_.isVerbose && line.level >= LogLevel::Warn) fmt::print("          {:.400}\n", line.text);
    if (line.level < LogLevel::Error || IsExpected(line.text) || wasLoadCancelled || isLoadCancelled_) continue;
    if (!options_.hasFaults && options_.failingRoute.empty())
      throw Violation(fmt::format("An error was logged: {}: {}", line.logger, line.text));
    // Error texts contain ids that differ from run to run, which the journal must not.
    journal_.Add("an error in the log " + line.logger);
  }
}

void ClientCheck::CheckAtRest(const std::function<void()>& playFrame) {
  CheckAccount();
  CheckMeters(playFrame);
  CheckUsage();
}

void ClientCheck::CheckAccount() {
  const std::string id = client_.Get<network::StoredCredentials>().GetQvaId();
  if (accountId_.empty()) network_.Watch(accountId_ = id);
  // Signing in and out changes the account on purpose.
  server::Accounts& accounts = client_.server.GetWorld().accounts;
  if (!accounts.Find(id)->socialUser.empty() || !accounts.Find(accountId_)->socialUser.empty())
    network_.Watch(accountId_ = id);
  if (id != accountId_ && network_.HasOrderedNewAccount()) network_.Watch(accountId_ = id);
  if (id != accountId_) throw Violation(fmt::format("The account was {} and is now {}.", accountId_, id));
}

void ClientCheck::CheckMeters(const std::function<void()>& playFrame) {
  using enum ui::MainViewHudItemType;
  if (!network_.ClientKnowsBalances()) return;
  server::Account& account = *client_.server.GetWorld().accounts.Find(accountId_);
  for (const auto& [type, currency] : {std::pair(CHIPS, "Credits"), {LOYALTY, "Loyalty"}, {PREMIUM, "Premium"}}) {
    const ui::MainViewHudItem* item = client_.Get<ui::IMainView>().GetItem(type);
    // A corrupted document can leave the HUD without the item.
    if (!item && options_.hasFaults) continue;
    const auto* meter = item ? item->Object().GetComponentInChildren<ui::RollUpTextField>(true) : nullptr;
    if (!meter) throw Violation(fmt::format("The HUD has no meter for {}.", currency));
    // A reply that has just come may still roll it.
    const auto isRight = [&] { return meter->DisplayedValue() == account.balances[currency].Floor(); };
    for (double end = journal_.Now() + kLongestRoll; !isRight() && journal_.Now() < end;) playFrame();
    if (isRight()) continue;
    throw Violation(fmt::format("The meter for {} shows {}, the server has {}.", currency,
                                meter->DisplayedValue().ToText(), account.balances[currency].ToText()));
  }
}

void ClientCheck::CheckUsage() {
  const std::span<GameObject* const> roots = client_.engine->scene.Roots();
  ObjectCounts objects;
  CountObjects(roots, objects);
  size_t contexts = 0;
  for (const GameObject* root : roots) contexts += root->GetComponentsInChildren<ContextView>(true).size();
  // A widget or a pool that is new makes one object of each path; a leak makes more and more.
  size_t objectCount = 0, repeated = 0;
  for (const auto& [path, count] : objects) {
    objectCount += count;
    repeated += count - 1;
  }
  const size_t tasks = CountRunningTasks();
  const std::string text =
      fmt::format("{} objects ({} repeated), {} tasks, {} contexts", objectCount, repeated, tasks, contexts);
  journal_.Add("at rest: " + text);
  if (firstObjects_.empty()) firstObjects_ = objects;
  for (const auto& [peak, now] : {std::pair(&objects_, repeated), {&tasks_, tasks}, {&contexts_, contexts}}) {
    if (now <= peak->value) continue;
    peak->value = now;
    if (++peak->count <= kMostNewPeaks) continue;
    journal_.Add("since the program's first rest there are\n  " + DescribeGrowth(firstObjects_, objects));
    throw Violation("The lobby keeps growing; it now has " + text + ".");
  }
}

}  // namespace velkor::soak
