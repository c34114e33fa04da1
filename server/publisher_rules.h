#pragma once

#include "base/containers/ordered_map.h"
#include "base/decimal.h"
#include "base/forward.h"

#include <string>
#include <vector>

namespace velkor::server {

/// rules/Publisher.json: what the regional publisher's pages and ad network offer. Prizes are in usual bets.
struct PublisherRules {
  struct Page {
    struct Button {
      std::string label, message;  // "{0}" in the message stands for the chips of the first entry of `betsForGems`
    };
    std::string title, text;
    std::vector<Button> buttons;
    OrderedMap<std::string, std::string> results;  // a message for the app, or a text
  };

  int videoSeconds = 0, videosPerDay = 0;
  Decimal betsForVideo;
  OrderedMap<std::string, Decimal> betsForOffers, betsForGems;
  OrderedMap<std::string, Page> pages;  // by address
};
void Describe(Fields& f, PublisherRules::Page& p);
void Describe(Fields& f, PublisherRules& r);

}  // namespace velkor::server
