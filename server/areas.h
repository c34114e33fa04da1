#pragma once

#include "base/random.h"
#include "server/accounts.h"
#include "server/misbehaviour.h"
#include "server/player.h"
#include "server/routes.h"
#include "server/sessions.h"

#include <filesystem>
#include <string>
#include <vector>

namespace velkor::server {

/// What the areas of the server share.
struct World {
  const DeviceClock& clock;
  std::filesystem::path content;  // the folder of the edition that is played
  std::filesystem::path bundles;  // what the build has packed of it
  std::string url;                // of this server, with "/" at its end
  bool printsEvents;              // the client's analytics, as they arrive
  Random chance;
  Accounts accounts;
  Sessions sessions{clock, accounts};
  Misbehaviours misbehaviours;
  std::vector<ReplyPart> commonParts, startUpParts;

  /// What decides the games and gifts, from the edition's folder rules/, which clients never see. A new record when
  /// there is no such file.
  template <class T>
  T Rules(const std::string& name) const {
    return Read<T>(ReadRules(name));
  }
  Json ReadRules(const std::string& name) const;
  /// Without any bundles, where the build hasn't packed them.
  Json ReadAssetManifest() const;
};

/// An area of the server is a file in areas/ with one such function, which says who answers its paths.
using AddArea = void(Routes& routes, World& world);

AddArea AddAccounts, AddAnalytics, AddAssets, AddConfiguration, AddControl, AddPurse, AddSessions, AddSlots,
    AddSocialNetwork, AddStartUp;

inline constexpr AddArea* kAreas[] = {AddAccounts, AddAnalytics, AddAssets, AddConfiguration, AddControl,
                                      AddPurse,    AddSessions,  AddSlots,  AddSocialNetwork, AddStartUp};

}  // namespace velkor::server
