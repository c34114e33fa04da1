/*
 * Works out what sets each edition apart. An edition is a JSON file of changes to the common
 * configuration. `LoadEdition` turns one into a function that applies those changes, and
 * `DeriveEdition` computes the traits from the resulting values. `ReadEditions` does both for
 * every listed file.
 */
#include "framework/editions.h"

#include "base/files.h"
#include "base/reflect/fields.h"
#include "framework/app_config.h"

#include <fmt/ranges.h>

namespace velkor {

namespace {

// Fields that a row doesn't name keep the defaults of `EditionTraits`.
EditionTraits TraitsOf(SocialAuthProvider provider) {
  switch (provider) {
    case SocialAuthProvider::Facebook:
      return {.providerMenu = ProviderMenu::Friends,
              .asksGuestsToSignIn = true,
              .winnerProfiles = WinnerProfiles::Pictures};
    case SocialAuthProvider::Tevash:
      return {.providerMenu = ProviderMenu::Publisher,
              .hasNotificationSwitch = true,
              .hasCustomerCenter = true,
              .menuBackground = "Prefabs/Transitions/Menu/BackgroundKO",
              .menuLogo = "Prefabs/Transitions/Menu/MenuLogoKO",
              .helpDialog = "HelpDialogKO",
              .quitDialog = "ExitDialogKO",
              .hasRewardsEducationDialog = false};
    case SocialAuthProvider::Brask:
      // Only an upper limit: `DeriveEdition` turns the saga off again if the configuration does.
      return {.hasSaga = true,
              .hasCollections = true,
              .tutorials = TutorialKind::HQ,
              .hasConfiguredReminders = true,
              .providerMenu = ProviderMenu::Friends,
              .winnerProfiles = WinnerProfiles::Reported,
              .menuLogo = "",
              .shrinksLevelBadge = true,
              .authEndPoint = "auth/brask",
              .loginEndPoint = "login/brask"};
    case SocialAuthProvider::Unknown:
      break;
  }
  return {};
}

}  // namespace

std::vector<std::string> ListEditions(const std::filesystem::path& content) {
  std::vector<std::string> names;
  // With an error code, a missing folder yields an empty list instead of an exception.
  std::error_code noFolder;
  for (const auto& file : std::filesystem::directory_iterator(content / "editions", noFolder)) {
    // "beta.json" is listed as "beta", the form that `LoadEdition` expects.
    if (file.path().extension() == ".json" && file.is_regular_file()) names.push_back(file.path().stem().string());
  }
  // Directories are read in no particular order.
  std::ranges::sort(names);
  return names;
}

std::function<void(AppConfig&)> LoadEdition(const std::filesystem::path& content, std::string_view name) {
  // The name is checked before it becomes part of a path. A bad name and a missing file end in the
  // same error, which lists the choices.
  const auto text =
      IsPlainFileName(name) ? ReadFile(content / "editions" / fmt::format("{}.json", name)) : std::nullopt;
  if (!text) {
    throw std::invalid_argument(
        fmt::format("There is no edition \"{}\". Choose from: {}.", name, fmt::join(ListEditions(content), ", ")));
  }
  // Parsed here, so malformed JSON fails at once and not when the changes are applied.
  return [changes = Json::Parse(*text)](AppConfig& config) { ReadInto(changes, config); };
}

EditionTraits DeriveEdition(const AppConfig& config) {
  EditionTraits traits = TraitsOf(config.socialAuthProvider);
  // Needs both the provider's row and the setting.
  traits.hasSaga &= config.sagaEnabled;
  if (config.appName.ends_with("KO")) traits.regionSuffix = "_KO";
  return traits;
}

TraitsByEdition ReadEditions(const std::filesystem::path& content) {
  const auto common = Read<AppConfig>(Json::Parse(ReadFile(content / "AppConfig.json").value_or("{}")));
  // The common configuration without changes stands under the default name.
  TraitsByEdition editions{{std::string(kDefaultEdition), DeriveEdition(common)}};
  for (const std::string& name : ListEditions(content)) {
    // A fresh copy each time, so that one edition's changes don't reach the next.
    AppConfig config = common;
    LoadEdition(content, name)(config);
    editions[name] = DeriveEdition(config);
  }
  return editions;
}

}  // namespace velkor
