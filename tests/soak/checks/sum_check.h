#pragma once

#include "base/decimal.h"
#include "engine/forward.h"
#include "server/http.h"
#include "tests/soak/checks/check.h"
#include "ui/forward.h"

#include <map>
#include <set>
#include <span>
#include <string>
#include <vector>

namespace velkor::soak {

/// Compares the sums of chips that the player reads with what the server credits:
///
/// - The sum on a banner has been credited, and so has any that a text names alone: "1,234 chips".
/// - What a dialog gives is a sum that the dialog has named.
/// - What has been credited is named somewhere, before or after.
/// - No banner counts up behind an open dialog, other than a warning or an error.
///
/// A sum may be that of several credits in a row, since the last bet.
class SumCheck final : public Check {
 public:
  /// What the server answers. The client may get nothing of it, or something else.
  void NoteReply(const server::HttpRequest& request, const server::HttpReply& reply, bool isLost);
  /// The client may show anything, until it is at rest again.
  void NoteWrongReply() { isConfused_ = true; }
  /// What has been credited needn't be named any more: the program starts anew, or a frame took seconds.
  void NoteInterruption() { firstToName_ = nextCredit_; }

  std::vector<Problem> Update(const CheckedFrame& frame) override;
  /// Whatever has been credited must have been named by now. A wrong document may spoil all that follows.
  std::vector<Problem> CheckAtRest(bool hasWrongDocument);

 private:
  struct Credit {
    int number, reply, bet;
    std::string source;
    Decimal amount;
    bool isNamed;
    bool isOfBooster = false;  // no banner may leave it out of the win before it
  };
  struct Shown {
    std::string text;
    std::vector<Decimal> numbers;
    double since;
    const GameObject* behind;  // the dialog that was open when it appeared
    bool isRead = false;       // at rest
  };

  void NoteScreen(Context& client);
  /// The play tokens of the offline slot, which the server doesn't know. It pays a win also when the player leaves.
  void NoteTokens(const Decimal& balance, bool isLeaving);
  /// A slot that opens goes on with what its last bet has won, without what boosters have added to its tumbles.
  void NoteEarlierWins(const std::string& game, const Json& state);
  void AddCredit(std::string source, int bet, const Decimal& amount, bool isNamed);
  bool IsOfLastBet(const Credit& credit) const;
  /// Whether the sum is that of credits in a row, the last of which came with that reply or a later one, or since the
  /// last bet in its game: the player may have left that meanwhile. A dialog may have waited behind others.
  bool FindCredits(const Decimal& sum, int earliestReply);
  static bool IsOwnWinOfSpin(const Decimal& amount, std::span<Credit* const> row);
  bool HasUnnamed() const;
  bool IsUnnamed(const Decimal& amount) const;
  std::string DescribeLatest() const;

  std::vector<Credit> credits_;
  int nextCredit_ = 0, firstToName_ = 0, replies_ = 0;
  std::map<std::string, int> bets_;   // by game
  std::set<std::string> requestIds_;  // of the replies with credits; a repeated request gets the first one again
  std::set<Decimal> offers_;          // sums in dialogs, since the last rest
  int level_ = 0;
  bool haveOffersRisen_ = false;  // with the level: a package then holds more than its dialog has said
  bool isOfferOpen_ = false, isConfused_ = false;
  std::map<const Text*, Shown> shown_;
  std::set<std::string> wrong_;  // texts that have been reported
  Decimal tokens_;
  bool isOnScreen_ = false;
  std::string brokenOffer_;
};

}  // namespace velkor::soak
