#pragma once

#include "base/random.h"
#include "framework/editions.h"
#include "server/jackpot_pools.h"
#include "server/json_files.h"
#include "server/levels.h"
#include "server/misbehaviour.h"
#include "server/players/accounts.h"
#include "server/players/player.h"
#include "server/players/sessions.h"
#include "server/quests/campaign_quest.h"
#include "server/routes.h"
#include "server/rules_types.h"
#include "server/server_clock.h"

#include <filesystem>
#include <functional>
#include <map>
#include <string>
#include <vector>

namespace velkor::server {

struct ChallengeId;
struct ChallengeRules;
struct EndedChallenge;

/// What the areas of the server share.
struct World {
  ServerClock clock;
  std::filesystem::path content = {};  // the folder of the edition that is played
  TraitsByEdition editions = ReadEditions(content);
  std::filesystem::path bundles = {};  // what the build has packed of it
  std::filesystem::path data = {};     // what it keeps; nowhere when empty
  std::string url = {};                // of this server, with "/" at its end
  bool printsEvents = false;           // the client's analytics, as they arrive
  Random random = {};
  Accounts accounts = Accounts({}, clock);
  Sessions sessions{clock, accounts};
  Misbehaviours misbehaviours = {};
  std::vector<ReplyPart> commonParts = {}, startUpParts = {};
  RulesTypes rulesTypes = {};
  mutable JsonFiles files = {};
  /// The saga's: null when the map has no such challenge.
  std::function<const ChallengeRules*(const ChallengeId& id)> findChallenge = {};
  /// The saga's: pays for a completed challenge, and notes the result for the reply.
  std::function<void(Player& player, const EndedChallenge& challenge)> onChallengeEnded = {};
  /// Who signs in next, at any provider: {"User": "ben"}, {"IsCancelled": true} or {"Error": "…"}.
  Json nextSignIn = Json::Object({{"User", "anna"}});
  CampaignQuest::Rules questRules = Rules<CampaignQuest::Rules>("Quests");  // without milestones there is no campaign
  LevelRules levels = Rules<LevelRules>("Levels");
  std::map<int, int> rewardsSold = {};  // by offer, since the server's start
  JackpotPools jackpots{clock, Rules<OrderedMap<std::string, JackpotRules>>("Jackpots")};

  /// What decides the games and gifts, from the edition's folder rules/, which clients never see. A new record when
  /// there is no such file. It stays for the whole call of a client. Throws a `ConfigException` that names the file
  /// and the key of a mistake.
  template <class T>
  const T& Rules(const std::string& name) const {
    static const T kNone{};
    JsonFiles::File* file = FindRules(name);
    if (!file || !file->json) return kNone;
    if (const T* known = std::any_cast<T>(&file->record)) return *known;
    try {
      return file->record.emplace<T>(ReadRecord<T>(file->json));
    } catch (const JsonError& error) {
      throw MistakeInRules(name, error);
    }
  }
  /// Missing when there is no such file.
  Json ReadRules(const std::string& name) const;
  /// The name and traits of the edition that the client names, or else of the default one.
  const TraitsByEdition::value_type& EditionOf(const Call& call) const;
  /// Without any bundles, where the build hasn't packed them.
  Json ReadAssetManifest() const;

 private:
  JsonFiles::File* FindRules(const std::string& name) const;
};

}  // namespace velkor::server
