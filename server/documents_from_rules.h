#pragma once

#include "server/documents.h"

#include <filesystem>

namespace velkor::server {

/// What clients must know of the rules, so that authors write it once:
///
/// - "GachaCostTiers" and "DiceCostTiers" have the prices of draws and dice.
/// - "BettingTiers" has the bets of the slots, and "BetTiers" of "FeaturesUnlock" the levels that open them.
/// - "CollectionsCollectiblesMapping" has what the collections consist of.
/// - The documents that the zones of "SagaMapClient" name as "ZoneChallengesInAppId" have the challenges.
/// - In "SagaMapClient" itself, the stops get their branches and gifts, and the zones their first and last stop.
///
/// What the content's own documents say stays, except in the map.
void AddDocumentsFromRules(ContentDocuments& documents, const std::filesystem::path& content);

/// Adds the "QualifyingBetTiers" that the documents of jackpots leave out, also those of a single edition.
void CompleteJackpots(ContentDocuments& documents, const std::filesystem::path& content);

}  // namespace velkor::server
