#pragma once

#include "base/reflect/enum_names.h"

#include <string>

namespace velkor {

/// Which tutorials a new player meets: `DMTutorialManager`'s or `HQTutorialManager`'s.
enum class TutorialKind { DM, HQ };

/// What the menu offers beside its entries.
enum class ProviderMenu { None, Friends, Publisher };
ENUM_NAMES(ProviderMenu, None, Friends, Publisher)

/// What is shown of those who have won a jackpot lately: nothing, the picture at the address that belongs to their id,
/// or name and picture as the sign-in provider reports them.
enum class WinnerProfiles { None, Pictures, Reported };

/// What sets an edition apart and is no setting of its own. `DeriveEdition` has a row for each sign-in provider; the
/// values here are those of an edition whose row says nothing else.
struct EditionTraits {
  bool hasSaga = false;
  bool hasCollections = false;
  TutorialKind tutorials = TutorialKind::DM;
  bool hasConfiguredReminders = false;  // the document "LocalNotification" says when a phone reminds its player

  ProviderMenu providerMenu = ProviderMenu::None;
  bool hasNotificationSwitch = false;  // in the settings
  bool asksGuestsToSignIn = false;     // in the settings, which otherwise call them guests
  bool hasCustomerCenter = false;      // of the publisher
  WinnerProfiles winnerProfiles = WinnerProfiles::None;

  std::string menuBackground = "Prefabs/Transitions/Menu/Background";
  /// On the loading screen. {} stands for the script of the player's language; empty for the screen's own logo.
  std::string menuLogo = "Prefabs/Transitions/Menu/MenuLogo_{}";
  std::string helpDialog = "HelpDialog";
  std::string quitDialog = {};  // in `publisherBundle`; empty for the general one
  std::string publisherBundle = "_dunmarrow/_dialogs/_main/share";
  bool hasRewardsEducationDialog = true;
  bool shrinksLevelBadge = false;  // when the level-up dialog shows what the level unlocks

  std::string authEndPoint = "auth", loginEndPoint = "login";
  std::string regionSuffix = {};  // of the documents and texts that a regional edition has for itself: "ConfigsMap_KO"
};

}  // namespace velkor
