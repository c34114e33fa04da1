/*
 * Imports rows of text held in memory into a real `Localizer`, so that a test needs no
 * localization document. The constructor selects English and then imports its rows; `Add` imports
 * rows for a further language and leaves the current language as it is.
 */
#pragma once

#include "base/async/task_loop.h"
#include "base/log/log.h"
#include "config/localizer.h"
#include "config/texts/localization_config.h"
#include "engine/resources.h"
#include "framework/prefs/player_prefs.h"

#include <initializer_list>
#include <string>
#include <utility>

namespace velkor::config {

/// The texts of a test, for a player who reads English:
///
///   GivenTexts texts{{"META/LEVEL", "Level {0}"}};
///   TestServices services(texts.localizer);
struct GivenTexts {
  using Row = std::pair<std::string, std::string>;

  GivenTexts(std::initializer_list<Row> rows) {
    localizer.SetCurrentLanguageCode("en");
    Add("en", rows);
  }
  void Add(std::string languageCode, std::initializer_list<Row> rows) {
    LocalizationConfig document{.language = std::move(languageCode)};
    for (const auto& [key, text] : rows) document.languageSource.data.push_back({key, text});
    localizer.Import(document);
  }

  // The order counts, as each member is built from those above it: the loop takes the clock, the
  // preferences take the loop, and the localizer takes the preferences and the resources.
  FrameClock clock;
  TaskLoop loop{clock};
  PlayerPrefs prefs{loop};
  Resources resources;
  Localizer localizer{prefs, resources, Logger::Get("LOC")};
};

}  // namespace velkor::config
