/*
 * Gives configuration documents typed constants, so that code asks for them by constant instead of
 * by loose text. A key is just a view of its text, can be built at compile time and compares by
 * content. The constant's name is for the code alone; the text in quotes is what a lookup goes by,
 * and the two differ in several places.
 */
#pragma once

#include <string_view>

namespace velkor::config {

/// The stable name of a configuration document. Under which id the server publishes it, the `ConfigsMap` knows.
struct ConfigKey {
  // Doesn't own its text, so a key that is built at run time must not outlive the string behind
  // it. The constants below view literals, which last as long as the program.
  std::string_view key;
  bool operator==(const ConfigKey&) const = default;
};

// No two constants share a text, and a new one has to keep it so, since keys with equal texts
// can't be told apart.
struct ConfigKeys {
  static constexpr ConfigKey BettingTiers{"BettingTiers"};
  static constexpr ConfigKey CheatTrigger{"CheatTrigger"};
  static constexpr ConfigKey DiceCostTiers{"DiceCostTiers"};
  static constexpr ConfigKey GachaCostTiers{"GachaCostTiers"};
  static constexpr ConfigKey FeaturesUnlock{"FeaturesUnlock"};
  // The text differs from the constant's name here, so a search for "GameManifest" leads to
  // `GameConfigsList`.
  static constexpr ConfigKey GameConfigsList{"GameManifest"};
  static constexpr ConfigKey PellaqClientMeta{"PellaqClientMeta"};
  static constexpr ConfigKey InboxMessages{"InboxMessages"};
  static constexpr ConfigKey InboxMeta{"InboxMeta"};
  static constexpr ConfigKey InboxItemTypes{"InboxItemTypes"};
  static constexpr ConfigKey HudMeta{"HudMeta"};
  // Goes with `ClientMetaConfig`. `PellaqClientMeta` above is a separate document.
  static constexpr ConfigKey ClientMeta{"ClientMeta"};
  static constexpr ConfigKey InitialBet{"InitialBet"};
  static constexpr ConfigKey Languages{"Languages"};
  static constexpr ConfigKey LegacyTransitionsMap{"LegacyTransitionsMap"};
  static constexpr ConfigKey LobbyCards{"LobbyCards"};
  // Differs by its last letter from `LocalNotification` further down, which is another key.
  static constexpr ConfigKey LocalNotifications{"LocalNotifications"};
  static constexpr ConfigKey DravioTimers{"DravioTimers"};
  static constexpr ConfigKey ProgressivesClientMeta{"ProgressivesClientMeta"};
  static constexpr ConfigKey QuestsClientMeta{"QuestsClientMeta"};
  static constexpr ConfigKey RootElementsMeta{"RootElementsMeta"};
  static constexpr ConfigKey TessivarEvents{"TessivarEvents"};
  static constexpr ConfigKey QuessaTags{"QuessaTags"};
  static constexpr ConfigKey StartupLoadingItems{"PreloadItems"};
  static constexpr ConfigKey EventActionPresets{"EventActionPresets"};
  static constexpr ConfigKey NewLobby{"NewLobby"};
  static constexpr ConfigKey EffectsMeta{"EffectsMeta"};
  static constexpr ConfigKey SagaServerMeta{"Sagas"};
  static constexpr ConfigKey CollectionsClientData{"CollectionsClientData"};
  static constexpr ConfigKey CollectionMapping{"CollectionsCollectiblesMapping"};
  static constexpr ConfigKey CompositeDialogs{"CompositeDialogs"};
  // This key and the next differ only by the ending "Model" in their texts, while their names
  // differ in "Element" and "Model".
  static constexpr ConfigKey LevelUpGameElement{"LevelUpCard"};
  static constexpr ConfigKey LevelUpGameModel{"LevelUpCardModel"};
  static constexpr ConfigKey TutorialMeta{"TutorialMeta"};
  static constexpr ConfigKey QuessaFlavor{"QuessaClient"};
  static constexpr ConfigKey PricingPackages{"PurchasePricingPackages"};
  static constexpr ConfigKey GameSnipes{"GameSnipes"};
  static constexpr ConfigKey GdprVersion{"GdprVersion"};
  static constexpr ConfigKey OmbrantMeta{"OmbrantMeta"};
  static constexpr ConfigKey TriggeredEventsClient{"TriggeredEventsClient"};
  static constexpr ConfigKey AgeGate{"AgeGate"};
  static constexpr ConfigKey SagaMapClient{"SagaMapClient"};
  static constexpr ConfigKey SagaMapFrameContent{"SagaMapFrameContent"};
  static constexpr ConfigKey SagaClientOptions{"SagaClientOptions"};
  static constexpr ConfigKey DialogMeta{"DialogMeta"};
  static constexpr ConfigKey TutorialSurvey{"TutorialSurvey"};
  // `AssetManifestLoader` loads this one before it can tell where the manifest of the bundles is.
  static constexpr ConfigKey AssetManifests{"AssetManifests"};
  static constexpr ConfigKey LocalNotification{"LocalNotification"};
  static constexpr ConfigKey FelganDrawPackages{"FelganDrawPackages"};
  static constexpr ConfigKey FelganDrawStoreMapping{"FelganDrawStoreMapping"};
  static constexpr ConfigKey PurchaseBonusClientMeta{"PurchaseBonusClientMeta"};
};

}  // namespace velkor::config
