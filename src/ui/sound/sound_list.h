/*
 * Turns shared sounds into constants whose spelling is data: `SoundAsset` puts "audio/" before the
 * name that `EnumName` returns, and `SoundName` uses the bare name to find a sound that plays.
 * `SFX_back_button` thus loads "audio/SFX_back_button". Renaming a constant therefore means
 * renaming its file.
 */
#pragma once

#include "base/reflect/enum_names.h"

#include <cstdint>

namespace velkor::ui {

/// Sounds that several screens share. Each has the name of its file in the folder "audio" of its bundle.
enum class SoundList : uint8_t {
  SFX_back_button,
  SFX_card_down,
  SFX_cards_fanup,
  SFX_cards_in,
  SFX_cards_out,
  SFX_card_spin_forward,
  SFX_card_click_generic,
  SFX_challenge_window_close_chipsrise,
  SFX_game_card_click,
  SFX_generic_chip_count_loop,
  SFX_generic_coin_count_loop_V2,
  SFX_HUD_XP_meter_click_open,
  SFX_level_window_appear,
  SFX_message_click_vanish_generic,
  SFX_message_click_vanish_generic_V2_flourish,
  SFX_miscl_cha_ching,
  SFX_settings_button_toggle,
  SFX_settings_message_window_open,
  SFX_ui_small_infowindow_appear_generic,
  SFX_ui_card_slide_enter_bottom,
  SFX_ui_card_slide_exit_bottom,
  SFX_ui_clickping_05,
  SFX_ui_clickthru_generic2,
  SFX_ui_coin_rollover,
  SFX_ui_intro_sparkle,
  SFX_quest_milestone_change,
  SFX_share_button_click,
  SFX_ui_doober_chips,
  SFX_ui_doober_loyalty,
  SFX_ui_doober_premium,
  // The prefix is part of the file name too, so it can't be changed just to match the others.
  CMN_SFX_max_bet_bar_up,
  CMN_SFX_Level_up,
};
// Repeats the enumerators in the same order, for `EnumName`. A new sound has to be added both
// above and here.
ENUM_NAMES(SoundList, SFX_back_button, SFX_card_down, SFX_cards_fanup, SFX_cards_in, SFX_cards_out,
           SFX_card_spin_forward, SFX_card_click_generic, SFX_challenge_window_close_chipsrise, SFX_game_card_click,
           SFX_generic_chip_count_loop, SFX_generic_coin_count_loop_V2, SFX_HUD_XP_meter_click_open,
           SFX_level_window_appear, SFX_message_click_vanish_generic, SFX_message_click_vanish_generic_V2_flourish,
           SFX_miscl_cha_ching, SFX_settings_button_toggle, SFX_settings_message_window_open,
           SFX_ui_small_infowindow_appear_generic, SFX_ui_card_slide_enter_bottom, SFX_ui_card_slide_exit_bottom,
           SFX_ui_clickping_05, SFX_ui_clickthru_generic2, SFX_ui_coin_rollover, SFX_ui_intro_sparkle,
           SFX_quest_milestone_change, SFX_share_button_click, SFX_ui_doober_chips, SFX_ui_doober_loyalty,
           SFX_ui_doober_premium, CMN_SFX_max_bet_bar_up, CMN_SFX_Level_up)

}  // namespace velkor::ui
