/*
 * Takes the auth and login paths from the edition's configuration, while the other members keep
 * their in-class defaults.
 */
#include "network/controllers/end_points_index.h"

#include "framework/config_manager.h"

namespace velkor::network {

EndPointsIndex::EndPointsIndex(ConfigManager& config)
    : auth(config.Config().edition.authEndPoint), login(config.Config().edition.loginEndPoint) {}

}  // namespace velkor::network
