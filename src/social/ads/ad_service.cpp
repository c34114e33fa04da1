/*
 * Fills the ad settings from a JSON text resource, with `Describe` mapping its keys to the fields.
 * Without the resource the strings stay empty.
 */
#include "social/ads/ad_service.h"

#include "base/reflect/fields.h"
#include "engine/resources.h"

namespace velkor::social {

static void Describe(Fields& f, AdiscopeSettings& s) {
  f("MediaId", s.mediaId)("MediaSecret", s.mediaSecret);
  f("RewardedVideoUnitId", s.rewardedVideoUnitId)("OfferWallUnitId", s.offerWallUnitId);
}

AdiscopeSettings::AdiscopeSettings(Resources& resources) {
  if (const auto text = resources.Load<TextAsset>("AdiscopeSettings")) ReadInto(Json::Parse(text->text), *this);
}

}  // namespace velkor::social
