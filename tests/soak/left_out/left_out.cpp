/*
 * Finds out which members of the served documents a game can't do without. `PlayWithoutEachMember`
 * first plays with an `Editor` that merely lists members, then picks a share of them and plays
 * again for each with a new `Editor` and `Player`. The player's interceptor passes successful
 * replies through `Editor::Edit`, so the client sees a document with one change while the server's
 * own data stay whole. If the first play fails, it throws, because later failures would then prove
 * nothing.
 */
#include "tests/soak/left_out/left_out.h"

#include "tests/support/slot_fixture.h"

#include <map>
#include <set>

namespace velkor::soak {
namespace {

// Seed 9 takes the members 1, 9, 17 and so on; eight seeds in a row cover the whole list.
constexpr int kShares = 8;  // each seed takes one

/// A member of a document, by its path: "Views[].Parent" is that of the first view that has one.
struct Member {
  std::string document, path;
  bool isMisspelt = false;  // or else left out
  // Gives `std::set` its order: by document, then path, then left out before misspelt. The shares
  // rely on that order being the same in each run.
  auto operator<=>(const Member&) const = default;
};

/// Stands between the server and the client.
class Editor {
 public:
  /// Only lists the members.
  Editor() = default;
  explicit Editor(Member changed) : changed_(std::move(changed)) {}

  std::string Edit(const std::string& path, const std::string& reply) {
    constexpr std::string_view kFolder = "yendraconfig/";
    if (!path.starts_with(kFolder)) return reply;
    // "yendraconfig/Lobby/7" gives "Lobby". Without a second slash the length is far too large,
    // and `substr` cuts it to the rest, so "yendraconfig/batch" gives "batch".
    const std::string id = path.substr(kFolder.size(), path.find('/', kFolder.size()) - kFolder.size());
    const Json json = Json::Parse(reply);
    // A batch holds several documents by name, so each is edited under its own name, as if it had
    // been requested alone.
    if (id != "batch") return EditDocument(id, json).ToText();
    Json documents = json;
    for (const auto& [name, document] : json.Members()) documents.Set(name, EditDocument(std::string(name), document));
    return documents.ToText();
  }

  std::set<Member> members;

 private:
  /// Scripts stay as they are.
  Json EditDocument(const std::string& id, const Json& document) {
    // Starts afresh for each document, so a document that is requested again loses the same member
    // again.
    isChanged_ = false;
    return !document.IsObject() || (changed_ && changed_->document != id) ? document : Visit(document, {id, ""});
  }

  Json Visit(const Json& json, const Member& place) {
    if (json.IsArray()) {
      Json copy = Json::Array();
      // The items share one path, without an index, so a list of many views adds its members just
      // once.
      for (const Json& item : json.Items()) copy.Append(Visit(item, {place.document, place.path + "[]"}));
      return copy;
    }
    if (!json.IsObject()) return json;
    // Changes go into the copy, because the loop below still walks through the members of `json`.
    Json copy = json;
    for (const auto& [key, value] : json.Members()) {
      const Member member{place.document, place.path.empty() ? std::string(key) : JoinJsonPath(place.path, key)};
      const bool isName = value.IsText() && (key == "Bundle" || key == "Asset");
      // While listing, a text under "Bundle" or "Asset" is entered twice, once to be left out and
      // once to be misspelt.
      if (!changed_) {
        members.insert(member);
        if (isName) members.insert({member.document, member.path, true});
      }
      // `isChanged_` limits the change to the first match. If two views have a "Parent", the
      // second keeps its own.
      const bool isHere = changed_ && !isChanged_ && changed_->path == member.path;
      if (!isHere) {
        copy.Set(key, Visit(value, member));
      } else if (changed_->isMisspelt) {
        copy.Set(key, "misspelt");
      } else {
        copy.Remove(key);
      }
      // Set after the nested visits, which may have set it already; hence the `|=`.
      isChanged_ |= isHere;
    }
    return copy;
  }

  const std::optional<Member> changed_;
  bool isChanged_ = false;
};

// The slot tests' fixture, used here as a plain object outside the test runner. It keeps a
// reference to the editor, which must outlive it.
struct Player : SlotTest {
  Player(Editor& editor, const std::string& slot) {
    game = slot;
    interceptor = [this, &editor](const server::HttpRequest& request) {
      server::HttpReply reply = server.Answer(request);
      // The account exists only once the server has answered, and the reply tells its id. The
      // level is raised before the client hears of the account.
      if (request.path == "users/device")
        server.GetWorld().accounts.Find(Json::Parse(reply.body)["QvaId"].AsText())->level = 20;
      if (reply.status == 200) reply.body = editor.Edit(request.path, reply.body);
      return reply;
    };
    OfferQuestCampaign();
  }
  // Google Test leaves this pure virtual; without a body the class couldn't be instantiated.
  void TestBody() override {}

  /// What can't be done, with the first errors; empty if all can.
  std::string Play() {
    // The steps stop at the first failure, whose message comes first here. Up to three logged
    // errors follow it as a hint at the cause.
    const testing::AssertionResult played = TryToPlay();
    if (played) return "";
    std::string problem = played.message();
    const std::vector<std::string> errors = TakeErrors();
    for (size_t i = 0; i < std::min<size_t>(errors.size(), 3); ++i) problem += "\n    " + errors[i];
    return problem;
  }

 private:
  testing::AssertionResult TryToPlay() {
    static const std::map<std::string, std::string> kBonusGames{{"LanternMoor", "FoxHollowFinished"},
                                                                {"OwlHours", "NightMailTimesFifty"},
                                                                {"ToadstoolTumble", "FullJar"},
                                                                {"Belfry", "ThreeBells"},
                                                                {"MoonWheel", "PopAndSpinTimesFive"}};
    StartProgram();
    if (!ArriveHome()) return testing::AssertionFailure() << "the lobby doesn't open";
    if (testing::AssertionResult tapped = TapCard(game); !tapped) return tapped;
    if (testing::AssertionResult opened = WaitFor(slots::SpinState::WaitingForInput); !opened) return opened;
    // A slot without an entry gets an empty second outcome, so its second spin isn't forced.
    const auto bonusGame = kBonusGames.find(game);
    for (const std::string& outcome :
         {std::string("BigWin"), bonusGame == kBonusGames.end() ? "" : bonusGame->second}) {
      if (!outcome.empty()) Force({outcome});
      if (testing::AssertionResult spun = Spin(120); !spun) return spun << " after " << outcome;
    }
    return LeaveSlot();
  }
};

/// All members of the lobby's and the slot's own documents, and of the others each path once.
std::vector<Member> ChooseMembers(const std::set<Member>& all, const std::string& slot) {
  std::vector<Member> chosen;
  std::set<std::pair<std::string, bool>> paths;
  // Own documents go first, so that their paths are known by the time the others are looked at. A
  // path that the lobby has too is then skipped in a third document.
  for (const bool isOwn : {true, false}) {
    for (const Member& member : all) {
      if (isOwn != (member.document == "Lobby" || member.document == slot)) continue;
      // `emplace` must stand on the left: it has to record the path even where `isOwn` alone
      // decides.
      if (paths.emplace(member.path, member.isMisspelt).second || isOwn) chosen.push_back(member);
    }
  }
  return chosen;
}

}  // namespace

int PlayWithoutEachMember(const SoakOptions& options) {
  const std::string slot = options.game.empty() ? "LanternMoor" : options.game;
  Editor lister;
  // The temporary player is gone before the next one starts; `lister` keeps what it has collected.
  if (const std::string problem = Player(lister, slot).Play(); !problem.empty()) throw std::runtime_error(problem);
  const std::vector<Member> members = ChooseMembers(lister.members, slot);
  int problems = 0;
  for (size_t i = options.seed % kShares; i < members.size(); i += kShares) {
    const Member& member = members[i];
    Editor editor(member);
    const std::string problem = Player(editor, slot).Play();
    if (problem.empty()) continue;
    ++problems;
    fmt::print("{}: {}{}: {}\n", member.document, member.path, member.isMisspelt ? ", misspelt" : "", problem);
    // Flushed at once, so that a crash in a later play doesn't take this finding with it.
    std::fflush(stdout);
  }
  fmt::print("{} of {} members are needed.\n", problems, members.size() / kShares);
  return problems;
}

}  // namespace velkor::soak
