/*
 * Keeps a cache of app requests in step with a provider whose fetch, delete and send steps the
 * subclasses supply. Refresh starts a loop that fetches, stores and waits for the configured
 * interval; it first runs on the initial-load signal, and the reset signal stops it and empties
 * the cache. Deletions run beside that loop and take their entry out as soon as the provider
 * confirms, so the two share a set of deleted ids. Listeners hear of a change only when the cached
 * ids differ.
 */
#include "social/requests/app_request_controller.h"

#include "base/log/log.h"
#include "config/localizer.h"
#include "framework/config_manager.h"
#include "framework/event_manager.h"
#include "network/account/i_sign_in_flow.h"
#include "social/inbox/inbox_meta_model.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"

namespace velkor::social {

AppRequestController::AppRequestController(Dependencies services, CoroutineRunner& runner, Logger& log)
    : services_(services), runner_(runner), log_(log), tasks_(runner) {
  // Signing in or out ends with a restart.
  auto& events = services.Get<EventManager>();
  subscriptions_ += events.initialLoadCompleteSignal.AddListener([this] { Refresh(); });
  subscriptions_ += events.resetPlayerStateSignal.AddListener([this] {
    refreshing_.Stop();
    Store({});
  });
}

void AppRequestController::Refresh() {
  // Stopping the old loop first leaves one at a time, and the new one fetches at once instead of
  // waiting out the interval.
  refreshing_.Stop();
  refreshing_ = tasks_.Start(CoUpdateMessageCache());
}

Task<> AppRequestController::CoUpdateMessageCache() {
  const auto& signIn = services_.Get<network::ISignInFlow>();
  for (;;) {
    // A fetch may return a request that was deleted while it ran. Clearing here, before the fetch,
    // leaves exactly those ids to filter out below.
    deleted_.clear();
    Items items;
    if (signIn.IsLoggedIn()) items = co_await CoFetch();
    // Asked again because the player may have signed out during the fetch. A failed fetch matches
    // neither branch, so the old cache stays.
    if (!signIn.IsLoggedIn()) {
      Store({});
    } else if (items) {
      std::erase_if(*items, [this](const AppRequestItem& item) { return deleted_.contains(item.id); });
      Store(std::move(*items));
    }
    co_await Seconds(std::max(1, services_.Get<InboxMetaModel>().Config().giftingRefreshInterval));
  }
}

void AppRequestController::Store(std::vector<AppRequestItem> items) {
  // Compares ids in order, so a new order counts as a change, but new text under the same ids is
  // neither stored nor announced.
  if (std::ranges::equal(items, cache_, {}, &AppRequestItem::id, &AppRequestItem::id)) return;
  cache_ = std::move(items);
  changed_.Dispatch();
}

TaskHandle AppRequestController::OpenInviteDialog(bool isUnasked) {
  if (!services_.Get<network::ISignInFlow>().IsLoggedIn()) {
    return services_.Get<ui::ILegacyDialogFactory>().ShowDialogInAssetBundle(
        {ui::DialogPriority::NONE, isUnasked}, ui::MainDialogBundle(services_.Get<ConfigManager>().Config()),
        "FacebookLoginDialog");
  }
  // While one invitation runs, another call starts nothing; either way the returned handle is
  // empty.
  if (!inviting_.IsRunning()) inviting_ = tasks_.Start(CoInvite());
  return {};
}

Task<> AppRequestController::CoInvite() {
  const std::optional<bool> isSent =
      co_await CoSendAppRequest({.message = services_.Get<config::Localizer>().GetTranslation("META/FACEBOOK_REQUEST"),
                                 .data = "",
                                 .type = std::string(EnumName(AppRequestType::Invite)),
                                 .filters = {"app_non_users"}});
  log_.Info("OpenInviteDialog result {}", isSent.value_or(false));
}

Task<bool> AppRequestController::CoDeleteAppRequest(std::string id) {
  if (!co_await CoDelete(id)) co_return false;
  deleted_.insert(id);
  if (std::erase_if(cache_, [&id](const AppRequestItem& item) { return item.id == id; }) > 0) changed_.Dispatch();
  co_return true;
}

Task<> AppRequestController::CoDeleteAndLog(std::string id) {
  const bool isDeleted = co_await CoDeleteAppRequest(id);
  log_.Info("DeleteAppRequest {} {}", id, isDeleted);
}

void AppRequestController::DeleteAllAppRequest() {
  log_.Info("DeleteAllAppRequest count : {}", cache_.size());
  // Loops over a copy, since each deletion erases from the cache.
  for (const AppRequestItem& item : GetCachedAppRequests()) Delete(item.id);
}

}  // namespace velkor::social
