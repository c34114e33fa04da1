/*
 * Builds a tab that sends and collects gifts, sends app requests, clears social data and triggers
 * the cross promotion. The handlers read the fields at the press and pass copies to small
 * coroutines, which the cheat manager runs. The gift coroutines await the reply and log its
 * outcome by comparing its code with the one expected for success.
 */
#include "base/text/text.h"
#include "devtools/cheats/cheat_log.h"
#include "devtools/cheats/cheat_manager.h"
#include "devtools/cheats/cheat_panel.h"
#include "devtools/cheats/tabs/cheat_tabs.h"
#include "engine/gui/input_text.h"
#include "engine/gui/toggle.h"
#include "player/player_progress_manager.h"
#include "social/gifts/gifting_api_controller.h"
#include "social/partner/i_cross_promo_controller.h"
#include "social/requests/social_request_controller.h"

namespace velkor::devtools {
namespace {

using social::GiftingApiController;
using social::ISocialRequestController;

// Takes its strings by value, as the caller's temporaries are gone by the time the reply arrives.
Task<> CoSendGift(GiftingApiController& api, std::string sessionId, std::string giftId, std::string recipients) {
  if (recipients.empty()) {
    CheatLog().Error("You must input at least one recipient!");
    co_return;
  }
  const std::vector<std::string_view> ids = Split(recipients, ' ');
  // The ids are views into recipients and are turned into strings of their own for the call.
  // Without a reply nothing is logged here.
  if (const auto sent = co_await api.SendGift(network::CallKind::Interactive, sessionId, giftId,
                                              std::vector<std::string>(ids.begin(), ids.end()))) {
    // A reply alone is no success: any code but "Added" means that the gift was refused, and the
    // code is logged as the reason.
    if (sent->code != "Added") co_return CheatLog().Warn("No gift was sent: {}", sent->code);
    CheatLog().Info("Send gift succeed ExpireDate : {}", sent->expireDate.ToIso());
  }
}

Task<> CoCollectGift(GiftingApiController& api, std::string giftId) {
  const auto reply = co_await api.CollectGift("", giftId);
  // Tested first because the code can be read only from a reply that exists.
  if (!reply) co_return;
  if (reply->code != "Collected") co_return CheatLog().Warn("No gift was collected: {}", reply->code);
  CheatLog().Info("Collect gift succeed!");
}

// Keeps the request in its own frame until it is moved into the call, and gives the manager a
// plain Task to run. What the call yields is dropped.
Task<> CoSendAppRequest(ISocialRequestController& requests, social::OutgoingAppRequest request) {
  co_await requests.CoSendAppRequest(std::move(request));
}

using SocialTabServices = Uses<CheatManager, GiftingApiController, social::ICrossPromoController,
                               player::PlayerProgressManager, ISocialRequestController>;

void SetupSocialCheat(SocialTabServices services, CheatPanel& panel) {
  DebugForm form = panel.AddTab("Social");
  // These are references to the services, so the handlers below can capture them with [&] and use
  // them after this function has returned. A local value captured that way would be gone by then.
  auto& manager = services.Get<CheatManager>();
  auto& gifts = services.Get<GiftingApiController>();
  auto& requests = services.Get<ISocialRequestController>();

  InputText& sent = form.AddInput("SendGift/InputGiftId", "gift id");
  InputText& recipients = form.AddInput("SendGift/InputRecipients", "account ids, with spaces between", 610);
  // Holds the progress manager, not the session id, so the id is the one in force at the press and
  // not the one from when the panel was built.
  form.AddButton("SendGift/ButtonSend", "Send gift", [&, &player = services.Get<player::PlayerProgressManager>()] {
    manager.Run(CoSendGift(gifts, player.SessionId(), sent.GetText(), recipients.GetText()));
  });
  form.NewLine();

  InputText& collected = form.AddInput("CollectGift/InputGiftId", "gift id");
  form.AddButton("CollectGift/ButtonCollect", "Collect gift",
                 [&] { manager.Run(CoCollectGift(gifts, collected.GetText())); });
  form.NewLine();

  InputText& title = form.AddInput("SendAppRequest/InputTitle", "title");
  InputText& message = form.AddInput("SendAppRequest/InputMessage", "message");
  InputText& data = form.AddInput("SendAppRequest/InputData", "data");
  form.AddButton("SendAppRequest/ButtonSend", "Send app request", [&] {
    // Designated initializers have to follow the order in which the struct declares its members,
    // which is why title comes last. The type stays at its default value.
    manager.Run(CoSendAppRequest(
        requests, {.message = message.GetText(), .data = data.GetText(), .type = {}, .title = title.GetText()}));
  });
  form.NewLine();

  Toggle& history = form.AddToggle("ClearData/ToggleServerHistory", "Gifts sent", 300);
  Toggle& appRequests = form.AddToggle("ClearData/ToggleFacebookRequst", "App requests", 300);
  form.AddButton("ClearData/ButtonClear", "Clear", panel.Closing([&] {
    // The two toggles are independent: both, one or neither can be cleared with one press.
    if (history.IsOn()) gifts.ClearServerSendHistory().Detach();
    if (appRequests.IsOn()) requests.DeleteAllAppRequest();
  }));
  form.NewLine();
  form.AddButton("CrossPromo/BackToLobby", "Cross promotion: back to lobby",
                 [services] { services.Get<social::ICrossPromoController>().QueryBackToLobby(); });
}

}  // namespace

CheatTab SocialTab() { return &SetupSocialCheat; }

}  // namespace velkor::devtools
