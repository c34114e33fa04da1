#pragma once

namespace velkor::server {

class Player;
struct World;

/// Counts one paid spin towards the player's loyalty points, and pays them when the meter is full. The call's common
/// block reports it.
void FillLoyaltyMeter(const World& world, Player& player);

}  // namespace velkor::server
