#pragma once

#include "devtools/content_check/mistakes.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "server/slots/slot_rules.h"

#include <string>
#include <string_view>
#include <utility>
#include <vector>

/// A machine whose document is compared with the server's rules, and where to report what differs.
struct CheckedSlot {
  void AddInRules(std::string path, std::string message) const {
    mistakes.Add(rulesFile, std::move(path), std::move(message));
  }
  void AddInManifest(std::string_view path, std::string message) const;
  /// In the machine's document, or the part of it that has the path.
  void AddInDocument(std::string path, std::string message) const {
    Document().Add(std::move(path), std::move(message));
  }
  /// What all its parts together lack.
  void AddMissing(std::string path, std::string message) const;

  velkor::devtools::DocumentReport Document() const { return {content.documents.At(id), mistakes}; }
  /// The client's jackpots of this machine, an entry of "ProgressiveGames"; missing when it has none.
  const velkor::Json& ProgressiveGame() const;
  /// Of the document itself and of those that are added to its context.
  std::vector<const velkor::devtools::Content::Document*> Group() const;

  const velkor::devtools::Content& content;
  velkor::devtools::MistakeList& mistakes;
  const velkor::Json& game;     // its entry in the manifest
  const std::string id;         // of its document
  const std::string rulesFile;  // "rules/Slots/Belfry.json"
};

/// Symbols may reach over their neighbours, but not hide them, nor be too small to be seen.
void CheckSymbolPictures(const CheckedSlot& slot, const velkor::slots::BasicSlotsConfig& config);

/// The moments and steps that the machine's document puts together.
void CheckChoreography(const CheckedSlot& slot, const velkor::slots::SlotsFeaturesChoreographyConfig& choreography);
/// Whether the machine shows what the mechanisms of its rules do.
void CheckMechanisms(const CheckedSlot& slot, const velkor::slots::BasicSlotsConfig& config,
                     const velkor::server::SlotRules& rules);

/// The manifest and the rules have the same ones, and each document knows all prizes.
void CheckBonusGames(const CheckedSlot& slot, const velkor::server::SlotRules& rules);
