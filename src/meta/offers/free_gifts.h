#pragma once

#include "meta/forward.h"
#include "ui/dialogs/dialog_waits.h"

namespace velkor::meta {

using FreeGiftsServices = Uses<ui::DialogServices, HourlyBonusModel, social::InboxMetaModel, PellaqController,
                               sequencer::PresetEventActionLoader>;

/// Shows a player without chips what is free at the moment: the daily gift, letters with gifts or the hourly bonus.
/// False when nothing is.
bool OfferFreeChips(FreeGiftsServices services);

}  // namespace velkor::meta
