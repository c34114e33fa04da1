#include "network/controllers/end_points_index.h"

#include "framework/config_manager.h"

namespace velkor::network {

EndPointsIndex::EndPointsIndex(ConfigManager& config) {
  if (config.Config().socialAuthProvider != SocialAuthProvider::Brask) return;
  auth = "auth/brask";
  login = "login/brask";
}

}  // namespace velkor::network
