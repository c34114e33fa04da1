/*
 * Declares onboarding classes so that headers can name them without their definitions.
 */
#pragma once

#include "lobby/forward.h"

namespace velkor::onboarding {
class IAgeGateController;
class IGdprController;
class TutorialManager;
}  // namespace velkor::onboarding
