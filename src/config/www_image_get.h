#pragma once

#include "base/async/task.h"
#include "base/reflect/inject.h"
#include "config/forward.h"
#include "engine/draw/texture.h"

#include <deque>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::config {

/// Images from the web, PNG or JPEG: players' portraits, rewards, partners.
class WWWImageGet {
 public:
  INJECT(WWWImageGet(network::Downloader& downloader, const network::NetworkManager& network, TextureLoader& textures,
                     Named<Logger, "NETWORK"> log));

  /// Null when it can't be loaded, which is logged. Images come one at a time, in the order in which they were asked
  /// for; without a network they wait for one, unless they come from this machine. Those that have been shown lately
  /// come at once.
  Task<Shared<Texture>> CoGetDataForImageURL(std::string url);

 private:
  class Turn;
  Shared<Texture> FindInCache(std::string_view url) const;
  void Keep(std::string url, Shared<Texture> image);

  network::Downloader& downloader_;
  const network::NetworkManager& network_;
  TextureLoader& textures_;
  Logger& log_;
  std::deque<const Turn*> turns_;
  std::vector<std::pair<std::string, Shared<Texture>>> cache_;  // the oldest first
};

}  // namespace velkor::config
