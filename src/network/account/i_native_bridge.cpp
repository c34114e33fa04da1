/*
 * Reads the configured store at each call and answers "gp" for Google Play alone.
 */
#include "network/account/i_native_bridge.h"

#include "framework/config_manager.h"

namespace velkor::network {

std::string DesktopBridge::GetStoreName() const {
  return config_.Config().storeType == StoreType::GooglePlay ? "gp" : "android";
}

}  // namespace velkor::network
