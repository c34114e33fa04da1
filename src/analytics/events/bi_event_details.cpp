/*
 * Describes how an event's details become JSON, and merges two sets of details. The Describe()
 * functions name each field with its short key and, where needed, a special form, and call a
 * visitor for it. Writer collects the fields that are set into a JSON object, and Merger copies
 * them into another record. Because both walk the same list, that list decides what is sent and
 * what is merged.
 */
#include "analytics/events/bi_event_details.h"

#include "analytics/events/object_text.h"
#include "base/reflect/fields.h"
#include "base/reflect/member_forms.h"

namespace velkor::analytics {

namespace {

/// The evaluation of the events takes a number for an amount only when it has a point.
struct AmountForm {
  static void Read(FieldContext&, const Json& json, Decimal& amount) { amount = json.AsDecimal(); }
  static Json Write(FieldContext&, const Decimal& amount) { return WithPoint(amount); }
};
struct AmountsForm {
  static void Read(FieldContext& context, const Json& json, std::vector<Decimal>& amounts) {
    // Reading needs no special treatment, so it is left to the ordinary form of a list; the point
    // matters when writing.
    kFieldType<std::vector<Decimal>>.Read(context, json, &amounts);
  }
  static Json Write(FieldContext&, const std::vector<Decimal>& amounts) {
    Json array = Json::Array();
    for (const Decimal& amount : amounts) array.Append(WithPoint(amount));
    return array;
  }
};
constexpr AmountForm AsAmount;
constexpr AmountsForm AsAmounts;

/// Writes what is there, though it be zero or empty.
class Writer final : public FieldVisitor {
 public:
  ObjectText object;

 private:
  void OnField(const Field& field) override {
    // An unset chipsUp gives no key at all, while one set to 0 is written as 0.0.
    if (!field.type->IsDefault(field.place)) object.Add(field.key, field.type->Write(context_, field.place));
  }
  FieldContext context_;
};

// Copies the set fields of one record over those of another. It finds the target by distance: a
// field that lies 40 bytes into the source is written 40 bytes into the target. This requires that
// Describe() passes places inside the record itself, and that both records have the same type.
class Merger final : public FieldVisitor {
 public:
  Merger(const AWSBIEventDetails& from, AWSBIEventDetails& to)
      : from_(reinterpret_cast<const char*>(&from)), to_(reinterpret_cast<char*>(&to)) {}

 private:
  void OnField(const Field& field) override {
    // Unset fields are skipped, so they can't erase what the target already has.
    if (field.type->IsDefault(field.place)) return;
    field.type->Copy(context_, field.place, to_ + (static_cast<const char*>(field.place) - from_));
  }
  const char* from_;
  char* to_;
  FieldContext context_;
};

}  // namespace

// Adding a zero with one decimal place raises the scale without changing the value: 1500 becomes
// 1500.0. An amount such as 2.5 has a scale already and stays as it is.
Json WithPoint(const Decimal& amount) { return amount.Scale() ? amount : amount + Decimal::FromUnits(0, 1); }

// Defaulted here and not in the header, so the lengthy code for copying, moving and destroying so
// many members is generated in this file alone.
AWSBIEventDetails::AWSBIEventDetails() = default;
AWSBIEventDetails::AWSBIEventDetails(const AWSBIEventDetails& other) = default;
AWSBIEventDetails::AWSBIEventDetails(AWSBIEventDetails&& other) noexcept = default;
AWSBIEventDetails& AWSBIEventDetails::operator=(const AWSBIEventDetails& other) = default;
AWSBIEventDetails& AWSBIEventDetails::operator=(AWSBIEventDetails&& other) noexcept = default;
AWSBIEventDetails::~AWSBIEventDetails() = default;

// Where both records have a field, the other one's value wins: chipsUp 5 merged with chipsUp 7
// gives 7. Lists are replaced as a whole, not joined. The result is this record, so calls can be
// chained.
AWSBIEventDetails& AWSBIEventDetails::Merge(const AWSBIEventDetails& other) {
  Merger merger(other, *this);
  // Describe() takes a record that can be changed, because the same list can serve for reading.
  // Merger merely reads from this one, so the cast changes nothing.
  Describe(merger, const_cast<AWSBIEventDetails&>(other));
  return *this;
}

std::string AWSBIEventDetails::ToJsonText() const {
  Writer writer;
  Describe(writer, const_cast<AWSBIEventDetails&>(*this));
  return writer.object.Take();
}

void Describe(Fields& f, BISmartPackageInfo& p) {
  f("sp", p.smartPackageId)("pp", p.purchasePackageId)("cInfo", p.inAppPurchaseConfigProvidedData);
}

/// An award knows only how many it adds, the inventory only how many there are.
void Describe(Fields& f, BoosterInfo& b) {
  f("bid", b.boosterId);
  // A delta of 3 is written under "num" and the total is left out; with a delta of 0 and a total
  // of 12, the 12 goes under "inv".
  b.delta != 0 ? f("num", b.delta) : f("inv", b.totalCount);
}

void Describe(Fields& f, CollectibleAward& a) {
  f("clid", a.id)("rr", a.rarity)("cls", a.status)("c1", a.chipsUp, AsAmount)("t1", a.premiumUp, AsAmount);
  f("ts1", a.premiumSilverUp, AsAmount)("tg1", a.premiumGoldUp, AsAmount);
}

// Puts the award one level deeper, so an entry of the list looks like {"clInfo": {"clid": …}}.
void Describe(Fields& f, CollectibleAwardInfo& a) { f("clInfo", a.collectibleAwardData); }

// The keys are those that the event itself uses for gains. They don't clash, since this object is
// nested under a key of its own, such as "cpp" or "sb".
void Describe(Fields& f, CurrencyAwardInfo& a) {
  f("c1", a.chipsUp, AsAmount)("t1", a.premiumUp, AsAmount);
  f("ts1", a.premiumSilverUp, AsAmount)("tg1", a.premiumGoldUp, AsAmount);
}

void Describe(Fields& f, BoosterPair& b) { f("bid", b.boosterId)("num", b.amount); }

// A new member of the struct has to be named here too: without that it is neither sent nor merged,
// and nothing reports it. The keys are what the receiver sees, so renaming a member is harmless
// but changing its key isn't.
void Describe(Fields& f, AWSBIEventDetails& d) {
  f("lbn", d.lobbyName)("lbpg", d.lobbyCardPageNumber)("lbps", d.lobbyCardPosition)("lbrg", d.rewardsSortGroup);
  f("lbrgc", d.rewardsSortGroupChild)("pbn", d.periodicBonusName)("ci", d.configInAppId)("cv", d.configVersion);
  f("cs", d.configSegment)("co", d.configOverlay)("pgf", d.progressionFeature)("c0", d.chipsDown, AsAmount);
  f("c1", d.chipsUp, AsAmount)("l0", d.loyaltyDown, AsAmount)("l1", d.loyaltyUp, AsAmount);
  f("t0", d.premiumDown, AsAmount)("t1", d.premiumUp, AsAmount)("ts0", d.premiumSilverDown, AsAmount);
  f("ts1", d.premiumSilverUp, AsAmount)("tg0", d.premiumGoldDown, AsAmount)("tg1", d.premiumGoldUp, AsAmount);
  f("ciid", d.collectibleId)("cis", d.collectibleStatus)("rr", d.rarity)("pt", d.payTier);
  f("cn", d.chipBalanceChangeEvent)("cpnc", d.couponCode)("cpni", d.couponId)("cpnec", d.couponErrorCode);
  f("es", d.errorString)("ec", d.errorCode)("g", d.gameName)("bg", d.bonusGameName)("gm", d.gameSpinMode);
  // The bet is an integer and gets no point: 500 is sent as 500, whereas the average bet under
  // "ab" is an amount and would be 500.0.
  f("n", d.numSpinsThisSession)("b", d.betAmount)("bct", d.betChangeType)("dn", d.dialogName)("bn", d.buttonName);
  f("qv", d.questionValue)("qa", d.questionAnswer)("tbp", d.buttonPressTime)("ta", d.eventTriggeringAgent);
  f("to", d.eventTriggeringOrigin)("tl", d.loadTime)("seta", d.settingsAudioState)("setl", d.settingsLanguageCode);
  // The form is chosen flag by flag. The flags under "dpl", "rs", "r", "rcv" and "sa" go without
  // AsZeroOrOne, so a new flag needs a deliberate choice.
  f("sn", d.socialNetworkState, AsZeroOrOne)("dm", d.deviceModel)("adjdid", d.deviceUniqueAdjustDeviceId);
  f("adid", d.deviceUniqueAdvertisingId)("did", d.deviceUniqueAuthId)("dos", d.deviceOS);
  f("dsms", d.deviceSystemMemorySize)("dtl", d.deviceLocalDateTimeInEpoch)("ck", d.contentKey)("dloc", d.deviceLocale);
  f("stn", d.storeName)("stl", d.storeLocale)("pi", d.pricingPackageId)("pp", d.purchasePackageId);
  f("sp", d.smartPackageId)("ldv", d.levelsDefinitionVersion)("ifk", d.inAppPurchaseFunnelKey);
  // These members are JSON already, so no form reaches the amounts inside them; whoever fills them
  // has to use WithPoint().
  f("sInfo", d.inAppPurchaseServiceProvidedData)("cInfo", d.inAppPurchaseConfigProvidedData);
  f("xInfo", d.tevashExchangeProvidedData)("snn", d.socialNetworkName)("msg", d.genericInformationField);
  f("ni", d.isNewInstall, AsZeroOrOne)("lp", d.loyaltyCost, AsAmount)("oi", d.rewardOfferId)("rc", d.redemptionCode);
  f("lcn", d.deviceLocationCountryFromIPMatch)("lct", d.deviceLocationCityFromIPMatch);
  f("lcr", d.deviceLocationRegionFromIPMatch)("lcc", d.deviceLocationContinentFromIPMatch);
  f("ll", d.loyaltyLocked, AsZeroOrOne)("pgi", d.progressiveGameId)("ppi", d.progressivePoolsIds);
  f("qiid", d.questInstanceId)("qt", d.questType)("qdid", d.questDefinitionId)("qmid", d.questMilestoneIndex);
  f("bq", d.questPointsBalanceAfterIncrement, AsAmount)("q1", d.questPointsIncrementalAmount, AsAmount);
  f("qan", d.questActionsName)("qaid", d.questAwardBundleId)("qcid", d.questCampaignId);
  // Unlike in BoosterInfo, "num" and "inv" are independent here and can both be sent.
  f("qciid", d.questCampaignItemId)("qcir", d.questCampaignItemRoundCount)("cid", d.collectionId)("num", d.delta);
  f("inv", d.totalCount)("bl", d.bundleList)("chn", d.shareChannel)("sts", d.shareCompleted, AsZeroOrOne);
  f("lk", d.deeplinkType)("lt", d.deeplinkTriggerType)("dpl", d.startFromDeeplink)("aid", d.actionId);
  f("stp", d.systemType)("ls", d.deeplinkSource)("fbrt", d.facebookAppRequestType)("fn", d.facebookRequestSentCount);
  // The sender's id is held as an amount and so gets a point as well: 12345 is written 12345.0.
  f("frm", d.fromFacebookId, AsAmount)("bid", d.consumableId)("bm", d.boosterMode)("rq", d.remainingConsumables);
  f("spkgs", d.smartPackages)("bst", d.boosters)("cll", d.collectibleAwards)("zid", d.sagaZoneId)("nid", d.sagaNodeId);
  f("di", d.sagaDifficultyId)("cwpa", d.challengeWildAppeared, AsZeroOrOne)("tinf", d.tasksProgressionInformation);
  f("np", d.sagaPercentageProgression, AsAmount)("rs", d.result)("st", d.stars)("ab", d.averegeBet, AsAmount);
  f("db", d.difficultyBonus, AsAmount)("tsp", d.totalSpinUsed, AsAmount)("tci", d.totalCoinsIn, AsAmount);
  f("md", d.missedDays)("ps", d.widgetPosition)("sr", d.spinsRemaining, AsAmount)("dt", d.date)("r", d.retryFlag);
  f("rcv", d.isRecovery)("asn", d.autoSpinsRemaining)("cm", d.isInSagaChallengeMode, AsZeroOrOne)("ip", d.ipAddress);
  f("gi", d.gachaId)("lb", d.loadingLobbyName)("ts", d.tumbleSpin)("url", d.url)("rt", d.remainingTime);
  f("cbs", d.boostDelta, AsAmount)("img", d.image)("cps", d.imagePosition)("sys", d.system)("sa", d.isSendAll);
  f("ra", d.isReceiveAll)("e1", d.experienceUp, AsAmount)("cpp", d.completedPrize)("sb", d.speedBonus);
  f("bb", d.betupBonus)("tv", d.termsVersion)("pst", d.biPosition)("pps", d.biPurpose)("pdt", d.biDetails);
  f("rp", d.remotePush, AsZeroOrOne)("cpi", d.campaignId)("cst", d.currentStampCount)("tst", d.targetStampCount);
  // The point is added to each element, so the purchases 5 and 2.5 are written [5.0, 2.5].
  f("iapl", d.purchasesForPurchaseBonus, AsAmounts)("iapa", d.averageIapChipsAmount, AsAmount);
  f("iapt", d.totalIapChipsAmount, AsAmount)("awd", d.awardCollected, AsAmount);
  // The amounts in "bst1" are texts, and therefore take no amount form. The key is distinct from
  // "bst", which holds BoosterInfo entries.
  f("ln", d.localNotification, AsZeroOrOne)("dp", d.deeplink, AsZeroOrOne)("bst1", d.boosterAwarded);
  f("awp", d.awardProfileId);
}

}  // namespace velkor::analytics
