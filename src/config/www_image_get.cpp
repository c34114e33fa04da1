/*
 * Loads images from the web through a queue and keeps the latest in memory. A request looks in the
 * cache, waits in the queue until its Turn has come, looks again, downloads, and waits until the
 * texture is ready. Its Turn stays in the queue through all of this, so that the next request
 * starts after it. Failures give a null image and aren't cached, so asking again tries again.
 */
#include "config/www_image_get.h"

#include "base/async/task_loop.h"
#include "base/limits.h"
#include "base/log/log.h"
#include "engine/draw/texture_loader.h"
#include "network/transport/downloader.h"
#include "network/transport/network_manager.h"

namespace velkor::config {

/// A place in the queue. It is free again when the request ends, or whoever made it. Those without a network let others
/// pass.
class WWWImageGet::Turn {
 public:
  Turn(WWWImageGet& images, std::string_view url) : images_(images), url_(url) { images_.turns_.push_back(this); }
  Turn(const Turn&) = delete;
  Turn& operator=(const Turn&) = delete;
  ~Turn() { std::erase(images_.turns_, this); }
  // Reachability is asked anew at each call. If a web address stands before a local one and the
  // network is gone, the local one is first; once the network is back, the order of arrival counts
  // again.
  bool HasCome() const {
    const auto canLoad = [this](const Turn* turn) { return images_.network_.IsReachable(turn->url_); };
    const auto first = std::ranges::find_if(images_.turns_, canLoad);
    return first != images_.turns_.end() && *first == this;
  }

 private:
  WWWImageGet& images_;
  std::string_view url_;
};

WWWImageGet::WWWImageGet(network::Downloader& downloader, const network::NetworkManager& network,
                         TextureLoader& textures, Named<Logger, "NETWORK"> log)
    : downloader_(downloader), network_(network), textures_(textures), log_(log) {}

Task<Shared<Texture>> WWWImageGet::CoGetDataForImageURL(std::string url) {
  if (Shared<Texture> image = FindInCache(url)) co_return image;
  if (!network_.IsReachable(url)) log_.Info("Unable to reach the internet. Queueing transaction.");
  const Turn turn(*this, url);
  co_await Until([&] { return turn.HasCome(); });
  // An earlier request in the queue may have loaded the same image meanwhile.
  if (Shared<Texture> image = FindInCache(url)) co_return image;
  network::HttpReply reply = co_await downloader_.CoDownload(url, {}, limits::kWebImageFile);
  if (!reply.error.empty()) {
    log_.Warn("The image {} can't be loaded: {}", url, reply.error);
    co_return {};
  }
  Shared<Texture> image;
  try {
    image = textures_.LoadWebImage(std::move(reply.body));
  } catch (const std::exception& error) {
    log_.Warn(error, "{} shows nothing:", url);
    co_return {};
  }
  co_await Until([&] { return image->IsReady() || image->HasFailed(); });
  if (image->HasFailed()) co_return {};
  // The turn's url_ views this string, so nothing may suspend between this move and the end, where
  // the turn leaves the queue.
  Keep(std::move(url), image);
  co_return image;
}

// A hit doesn't move the entry, so its age counts from when it was loaded.
Shared<Texture> WWWImageGet::FindInCache(std::string_view url) const {
  const auto found = std::ranges::find(cache_, url, [](auto& entry) { return std::string_view(entry.first); });
  return found == cache_.end() ? Shared<Texture>() : found->second;
}

void WWWImageGet::Keep(std::string url, Shared<Texture> image) {
  cache_.emplace_back(std::move(url), std::move(image));
  size_t bytes = 0;
  const auto isTooMuch = [&bytes](const auto& entry) {
    // Tiny images count as a thousandth of the limit, which bounds their number, too.
    constexpr size_t kLeast = limits::kWebImagesKept / 1000;
    bytes += std::max(kLeast, static_cast<size_t>(entry.second->Width()) * entry.second->Height() * 4);
    return bytes > limits::kWebImagesKept;
  };
  // Adds up from the newest and drops the entry that passes the limit with all older ones. With a
  // limit of 100 and sizes 50, 30, 40, the sums are 40, 70 and 120, so the 50 goes. If none passes
  // it, base() is begin() and nothing goes.
  cache_.erase(cache_.begin(), std::find_if(cache_.rbegin(), cache_.rend(), isTooMuch).base());
}

}  // namespace velkor::config
