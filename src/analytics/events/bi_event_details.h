#pragma once

#include "analytics/forward.h"
#include "base/containers/ordered_map.h"
#include "base/decimal.h"
#include "base/json/json.h"
#include "base/time/date_time.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::analytics {

struct BISmartPackageInfo {
  std::string smartPackageId = {}, purchasePackageId = {};
  Json inAppPurchaseConfigProvidedData = {};
};
void Describe(Fields& f, BISmartPackageInfo& p);

struct BoosterInfo {
  std::string boosterId;
  int64_t delta = 0, totalCount = 0;
};
void Describe(Fields& f, BoosterInfo& b);

/// A collectible that was awarded, and what came with it in all.
struct CollectibleAward {
  std::string id = {}, rarity = {}, status = {};
  Decimal chipsUp = {}, premiumUp = {}, premiumSilverUp = {}, premiumGoldUp = {};
};
void Describe(Fields& f, CollectibleAward& a);

struct CollectibleAwardInfo {
  CollectibleAward collectibleAwardData;
};
void Describe(Fields& f, CollectibleAwardInfo& a);

struct CurrencyAwardInfo {
  Decimal chipsUp = {}, premiumUp = {}, premiumSilverUp = {}, premiumGoldUp = {};
};
void Describe(Fields& f, CurrencyAwardInfo& a);

struct BoosterPair {
  std::string boosterId;
  std::string amount;
};
void Describe(Fields& f, BoosterPair& b);

/// What is known about an event, beyond that it happened. Fill in what matters; the rest isn't sent.
struct AWSBIEventDetails {
  // Values of `lobbyName`.
  static constexpr int kLobbyHome = 0, kLobbyGames = 1, kLobbyRewards = 2, kLobbyWallet = 3, kLobbySaga = 4;
  static constexpr int kLobbyGacha = 5, kLobbyCollection = 6;

  AWSBIEventDetails();
  AWSBIEventDetails(const AWSBIEventDetails& other);
  AWSBIEventDetails(AWSBIEventDetails&& other) noexcept;
  AWSBIEventDetails& operator=(const AWSBIEventDetails& other);
  AWSBIEventDetails& operator=(AWSBIEventDetails&& other) noexcept;
  ~AWSBIEventDetails();

  /// Takes over what the other record has.
  AWSBIEventDetails& Merge(const AWSBIEventDetails& other);
  /// As it is sent: short keys, and only what is there.
  std::string ToJsonText() const;

  using Text = std::optional<std::string>;
  using Integer = std::optional<int64_t>;
  using Amount = std::optional<Decimal>;
  using Flag = std::optional<bool>;
  template <class T>
  using List = std::optional<std::vector<T>>;

  Integer lobbyName;  // one of the constants above
  Integer lobbyCardPageNumber, lobbyCardPosition;
  Text rewardsSortGroup, rewardsSortGroupChild;
  Integer periodicBonusName;
  Text configInAppId;  // the configuration document
  Integer configVersion, configSegment, configOverlay;
  Json progressionFeature;  // a list of the features that a level unlocks
  Amount chipsDown, chipsUp, loyaltyDown, loyaltyUp, premiumDown, premiumUp, premiumSilverDown, premiumSilverUp;
  Amount premiumGoldDown, premiumGoldUp;
  Text collectibleId, collectibleStatus, rarity;
  Integer payTier;
  Text chipBalanceChangeEvent, couponCode, couponId, couponErrorCode, errorString, errorCode, gameName, bonusGameName;
  Integer gameSpinMode, numSpinsThisSession, betAmount, betChangeType;
  Text dialogName, buttonName, questionValue, questionAnswer;
  Integer buttonPressTime;     // milliseconds
  Text eventTriggeringAgent;   // "Dialog" or "card"
  Text eventTriggeringOrigin;  // the action that led here, as its logging name
  Integer loadTime;            // milliseconds
  Integer settingsAudioState;  // 1 for music, 2 for sound effects, 3 for both
  Text settingsLanguageCode;
  Flag socialNetworkState;
  Text deviceModel, deviceUniqueAdjustDeviceId, deviceUniqueAdvertisingId, deviceUniqueAuthId, deviceOS;
  Integer deviceSystemMemorySize;      // megabytes
  Integer deviceLocalDateTimeInEpoch;  // see `GetCurrentLocalEpochTime`
  Text contentKey;                     // for received awards, their campaign
  Text deviceLocale, storeName, storeLocale, pricingPackageId, purchasePackageId, smartPackageId;
  Integer levelsDefinitionVersion;
  Text inAppPurchaseFunnelKey;
  Json inAppPurchaseServiceProvidedData, inAppPurchaseConfigProvidedData, tevashExchangeProvidedData;
  Integer socialNetworkName;
  Text genericInformationField;
  Flag isNewInstall;
  Amount loyaltyCost;
  Integer rewardOfferId;
  Text redemptionCode, deviceLocationCountryFromIPMatch, deviceLocationCityFromIPMatch;
  Text deviceLocationRegionFromIPMatch, deviceLocationContinentFromIPMatch;
  Flag loyaltyLocked;
  Text progressiveGameId;
  List<std::string> progressivePoolsIds;
  Text questInstanceId, questType, questDefinitionId;
  Integer questMilestoneIndex;
  Amount questPointsBalanceAfterIncrement, questPointsIncrementalAmount;
  Text questActionsName, questAwardBundleId, questCampaignId, questCampaignItemId;
  Integer questCampaignItemRoundCount;
  Text collectionId;
  Integer delta;
  Integer totalCount;  // after the change
  List<std::string> bundleList;
  Text shareChannel;
  Flag shareCompleted;
  Text deeplinkType;
  Integer deeplinkTriggerType;
  Flag startFromDeeplink;
  Text actionId, systemType, deeplinkSource;
  Integer facebookAppRequestType, facebookRequestSentCount;
  Amount fromFacebookId;  // the sender
  Text consumableId;
  Integer boosterMode, remainingConsumables;
  List<BISmartPackageInfo> smartPackages;
  List<BoosterInfo> boosters;
  List<CollectibleAwardInfo> collectibleAwards;
  Text sagaZoneId, sagaNodeId, sagaDifficultyId;
  Flag challengeWildAppeared;
  std::optional<OrderedMap<std::string, std::string>> tasksProgressionInformation;  // progress by task
  Amount sagaPercentageProgression;
  Flag result;
  Integer stars;
  Amount averegeBet, difficultyBonus, totalSpinUsed, totalCoinsIn;
  Integer missedDays;
  Text widgetPosition;
  Amount spinsRemaining;
  Text date;
  Flag retryFlag, isRecovery;
  Integer autoSpinsRemaining;
  Flag isInSagaChallengeMode;
  Text ipAddress, gachaId, loadingLobbyName;
  Integer tumbleSpin;
  Text url;
  std::optional<TimeSpan> remainingTime;
  Amount boostDelta;
  Text image;
  Integer imagePosition;
  Text system;
  Flag isSendAll;
  Integer isReceiveAll;
  Amount experienceUp;
  std::optional<CurrencyAwardInfo> completedPrize, speedBonus, betupBonus;
  Text termsVersion, biPosition, biPurpose, biDetails;
  Flag remotePush;
  Text campaignId;
  Integer currentStampCount, targetStampCount;
  List<Decimal> purchasesForPurchaseBonus;
  Amount averageIapChipsAmount, totalIapChipsAmount, awardCollected;
  Flag localNotification, deeplink;
  List<BoosterPair> boosterAwarded;
  Text awardProfileId;
};
void Describe(Fields& f, AWSBIEventDetails& d);

/// For texts that are empty where nothing is known: those aren't sent.
inline void SetIfKnown(AWSBIEventDetails::Text& field, const std::string& text) {
  if (!text.empty()) field = text;
}

/// An amount for one of the members that are JSON: 1500 is written 1500.0.
Json WithPoint(const Decimal& amount);

}  // namespace velkor::analytics
