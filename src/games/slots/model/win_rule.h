#pragma once

namespace velkor::slots {

/// How a slot pays. It decides which list of a reply holds the wins, and which multiplier of a betting tier applies.
/// Bound in the slot's context; a variant module replaces it:
///
///   Rebind<WinRule>().To(std::make_unique<WinRule>(WinRule::Ways));
enum class WinRule { Paylines, Ways, Adjacent };

}  // namespace velkor::slots
