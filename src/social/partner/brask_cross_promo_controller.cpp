/*
 * Shows cross promotions that the partner's SDK announces, and reports back what became of them. A
 * query at startup or on the return to the lobby may lead to a display event, which arrives
 * through the poller. A message with an icon first becomes a corner icon, whose press opens the
 * popup; one without opens the popup at once. `RemoveIcon` ends both a loading and a visible icon,
 * and `popup_` lets only one popup be queued or open at a time.
 */
#include "social/partner/brask_cross_promo_controller.h"

#include "analytics/events/bi_events_list.h"
#include "analytics/events/event_action_context.h"
#include "analytics/i_event_tracker.h"
#include "base/files.h"
#include "base/log/log.h"
#include "config/i_asset_bundle_loader.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/draw/texture_loader.h"
#include "engine/templates/templates.h"
#include "engine/text/text.h"
#include "framework/event_manager.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "social/partner/brask_cross_promo_views.h"
#include "social/partner/brask_sdk_event_poller.h"
#include "social/partner/sdk/brask_sdk.h"
#include "ui/client_config_loader.h"
#include "ui/dialogs/dialog.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/hud/i_main_view.h"
#include "ui/navigation/i_main_controller.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::social {

using namespace brask;
namespace BIEventsList = analytics::BIEventsList;

namespace {

// Holds the icon's prefab and those of both popups.
constexpr const char* kBundle = "_holloquin/_promo/share";

}  // namespace

BraskCrossPromoController::BraskCrossPromoController(BraskSdk& sdk, BraskSdkEventPoller& poller, Dependencies services,
                                                     CoroutineRunner& runner, Named<Logger, "SOCIAL"> log)
    : sdk_(sdk), services_(services), runner_(runner), log_(log), tasks_(runner) {
  subscriptions_ += poller.BraskEventSignal().AddListener([this](const BraskSdkEvent& event) {
    // The poller's signal carries other event types too, so the type is tested before the event is
    // read as a display message.
    if (event.type == EventType::ServiceDisplayMessage) OnServiceDisplayMessage(event.As<EventServiceDisplayMessage>());
  });
  // The icon would cover loading screens and a game's controls.
  subscriptions_ += services.Get<ui::IMainView>().MainViewHide().AddListener([this] { RemoveIcon(); });
  subscriptions_ += services.Get<EventManager>().subViewLoadSignal.AddListener([this] { ++screensSinceLoad_; });
  // Screens loaded during startup don't count, as the counter starts again once the initial load
  // is complete.
  subscriptions_ +=
      services.Get<EventManager>().initialLoadCompleteSignal.AddListener([this] { screensSinceLoad_ = 0; });
  // The query comes after the listener has been attached, so the event that answers it finds a
  // receiver.
  sdk.ServiceProcessQuery(kServiceContextStartapp, kServicePlacementNoPlacement);
}

void BraskCrossPromoController::BackToLobby() {
  // One screen since the load isn't yet a return. With a count of 1 nothing is asked; with 2, and
  // the home screen current, the query goes out.
  if (screensSinceLoad_ > 1 && IsHome()) QueryBackToLobby();
}

bool BraskCrossPromoController::IsHome() const {
  const sequencer::EventAction* current = services_.Get<ui::IMainController>().GetCurrentAction();
  const auto& presets = services_.Get<sequencer::PresetEventActionLoader>();
  // Without a current action the player isn't taken to be at home.
  return current && current->Matches(presets.GetActionFromPreset(sequencer::EventActionPreset::Home), false);
}

void BraskCrossPromoController::QueryBackToLobby() {
  const float interval = services_.Get<ui::ClientConfigLoader>().ClientMetaConfig().crossPromoQueryMinimumInterval;
  // With an interval of 60, a query at 100 blocks further ones until 160. The time is noted
  // whatever the SDK returns, so a refused query uses up the interval as well. The startup query
  // doesn't count.
  if (runner_.Time() - lastQueryTime_ < interval) return;
  lastQueryTime_ = runner_.Time();
  log_.Info("Start query : back to lobby.");
  log_.Info("returned bool {}",
            sdk_.ServiceProcessQuery(kServiceContextTransition, kServicePlacementBackToMainMenu) ? "True" : "False");
}

void BraskCrossPromoController::OnServiceDisplayMessage(const EventServiceDisplayMessage* display) {
  log_.Info("EventServiceDisplayMessage received!");
  // The switch is read for each message, not before the queries, so queries go out even while it
  // is off.
  if (!services_.Get<ui::ClientConfigLoader>().ClientMetaConfig().crossPromoEnabled) {
    return log_.Info("Crosspromo disabled in client config");
  }
  // An event without data and an id that the SDK has no message for both end here.
  const std::optional<ServiceMessage> message = display ? sdk_.ServiceGetMessage(display->messageId) : std::nullopt;
  if (!message) return;
  log_.Info("Display message {} {}", EnumName(message->type), EnumName(message->viewType));
  if (!sdk_.ServiceGetMessageResource(message->messageId, kServiceResourceKeyIcon)) {
    log_.Info("OnServiceDisplayMessage: message has no icon!");
    // Nothing was tapped, so the popup is shown as unasked.
    return RenderView(*message, false);
  }
  log_.Info("OnServiceDisplayMessage: message has an icon!");
  // The newest message wins: an earlier icon goes, even if it is still loading.
  RemoveIcon();
  loadingIcon_ = tasks_.Start(CoShowIcon(*message));
}

// Takes the message by value, because the coroutine outlives the caller's copy while the bundle
// loads.
Task<> BraskCrossPromoController::CoShowIcon(ServiceMessage message) {
  const Shared<Template> prefab =
      co_await services_.Get<config::IAssetBundleLoader>().GetAssetFromBundle<Template>({kBundle, "DogEar_P"});
  // Tested after the wait, since the player may have left the lobby while the prefab was loading.
  const bool canShow = prefab && IsHome() && !services_.Get<ui::IMainController>().IsTransitioning();
  // The SDK hears of the outcome either way; the first flag says that no icon was tapped, the
  // second whether the icon is shown.
  sdk_.ServiceMessageDisplayed(message.messageId, false, canShow);
  if (!canShow) co_return;
  icon_ = services_.Get<ui::IMainView>().InstantiateAndAnchorPrefab(*prefab, AnchorLocation::LowerLeft, {0, 0, -100});
  GameObject* picture = icon_->FindDeep("Icon");
  // A prefab without a child named "Icon" shows the picture on its root object.
  ShowImage(picture ? picture : icon_.Get(), message.messageId, kServiceResourceKeyIcon);
  iconPress_ = ui::GetOrAddButton(*icon_).ButtonPressedEvent().AddListener([this, message] {
    sdk_.ServiceExecuteMessageAction(message.messageId, kServiceActionKeyIcon);
    RenderView(message, true);
    // The icon goes last, as it is the object whose press is being handled.
    RemoveIcon();
  });
}

void BraskCrossPromoController::RemoveIcon() {
  // Stopping the task matters as much as destroying the object: otherwise an icon still loading
  // could turn up after the main view has been hidden.
  loadingIcon_.Stop();
  if (icon_) icon_->Destroy();
}

void BraskCrossPromoController::RenderView(const ServiceMessage& message, bool isIconTouch) {
  // While another popup is queued or open, the message is dropped, not queued behind it.
  if (!popup_.expired()) return;
  const uint32_t id = message.messageId;
  const auto reportFailure = [this, id, isIconTouch] { sdk_.ServiceMessageDisplayed(id, isIconTouch, false); };
  const bool isSimple = message.viewType == ServiceMessageViewType::Simple;
  // Only these two view types have a prefab; for the others the SDK is told that nothing was
  // displayed.
  if (!isSimple && message.viewType != ServiceMessageViewType::Multilink5) {
    log_.Error("A cross promotion of the view type {} can't be shown.", static_cast<int>(message.viewType));
    return reportFailure();
  }
  // The value is never read; only the pointer's lifetime counts. The fill function and the cancel
  // callback hold copies, so `popup_` expires when the last of them is released, with no need to
  // reset it by hand.
  const auto showing = std::make_shared<bool>();
  popup_ = showing;
  const auto fill = [this, id, isIconTouch, isSimple, showing](ui::Dialog& dialog) {
    // Drops the listeners on the former popup's buttons before the new ones are added.
    links_.Clear();
    // The captured `showing` keeps `popup_` alive after the fill function is gone, for as long as
    // the dialog holds this callback.
    dialog.SetCancelCallback([this, id, showing](ui::Dialog&) {
      sdk_.ServiceExecuteMessageAction(id, kServiceActionKeyClose);
      services_.Get<analytics::IEventTracker>().LogEvent(BIEventsList::HitCloseInCrossPromo, {});
    });
    isSimple ? FillSimple(dialog, id) : FillMultilink5(dialog, id);
    // Reported only once the dialog exists and has been filled; if it can't be shown,
    // `reportFailure` is there instead.
    sdk_.ServiceMessageDisplayed(id, isIconTouch, true);
    if (!isSimple) return;
    const sequencer::EventAction* screen = services_.Get<ui::IMainController>().GetCurrentAction();
    const auto trigger = screen ? screen->triggeringContext : nullptr;
    // The event takes over the details of what led to the current screen, or empty ones if that
    // isn't known. Multilink popups have returned above and don't log it.
    services_.Get<analytics::IEventTracker>().LogEvent(
        BIEventsList::CrossPromoOpenWhenBackToLobby,
        trigger ? trigger->loggingDetails : analytics::AWSBIEventDetails());
  };
  // A popup that follows an icon's press was asked for by the player; any other is marked as
  // unasked.
  services_.Get<ui::ILegacyDialogFactory>().ShowDialogInAssetBundle({ui::DialogPriority::DEFAULT, !isIconTouch},
                                                                    kBundle, isSimple ? "Simple_P" : "Multilink5_P",
                                                                    fill, reportFailure);
}

void BraskCrossPromoController::FillSimple(ui::Dialog& dialog, uint32_t messageId) {
  log_.Info("Message count : {}", sdk_.ServiceGetSubMessageCount(messageId));
  const auto& view = dialog.Object().Require<CrossPromoSimple>();
  ShowImage(view.background.Get(), messageId, kServiceResourceKeyBackground);
  ShowText(view.title.Get(), messageId, kServiceTextKeyTitle);
  ShowText(view.description.Get(), messageId, kServiceTextKeyDescription);
  ShowText(view.buttonText.Get(), messageId, kServiceTextKeyButton);
  // `ShowText` hides only the label, so a message without button text needs its whole button
  // hidden here.
  if (view.button) view.button->SetActive(sdk_.ServiceGetMessageText(messageId, kServiceTextKeyButton).has_value());
  ConnectLink(dialog, view.button.Get(), messageId);
}

void BraskCrossPromoController::FillMultilink5(ui::Dialog& dialog, uint32_t messageId) {
  const auto& view = dialog.Object().Require<CrossPromoMultilink5>();
  const uint32_t count = sdk_.ServiceGetSubMessageCount(messageId);
  log_.Info("Message count : {}", count);
  // The shortest list sets the limit, so that each index is valid in all three: 5 backgrounds, 5
  // buttons and 4 texts give 4 slots.
  for (uint32_t i = 0; i < std::min({view.backgrounds.size(), view.buttons.size(), view.texts.size()}); ++i) {
    // Slots beyond the message's links get the null id and a hidden button: with 3 links, this
    // holds from index 3 on.
    const uint32_t link = i < count ? sdk_.ServiceGetSubMessageByIndex(messageId, i) : kServiceNullMessageId;
    ShowImage(view.backgrounds[i].Get(), link, kServiceResourceKeyBackground);
    ShowText(view.texts[i].Get(), link, kServiceTextKeyButton);
    if (view.buttons[i]) view.buttons[i]->SetActive(i < count);
    ConnectLink(dialog, view.buttons[i].Get(), link);
  }
}

void BraskCrossPromoController::ConnectLink(ui::Dialog& dialog, GameObject* button, uint32_t messageId) {
  if (!button) return;
  links_ += ui::GetOrAddButton(*button).ButtonPressedEvent().AddListener([this, &dialog, messageId] {
    // A second tap while the dialog closes is ignored, so the link is followed and logged once.
    if (dialog.IsClosing()) return;
    sdk_.ServiceExecuteMessageAction(messageId, kServiceActionKeyLink);
    dialog.OnClose();
    services_.Get<analytics::IEventTracker>().LogEvent(BIEventsList::HitDownloadInCrossPromo, {});
  });
}

// Does nothing for an absent object or one without a text component, so prefabs may leave labels
// out.
void BraskCrossPromoController::ShowText(GameObject* label, uint32_t messageId, std::string_view key) const {
  auto* text = label ? label->GetComponent<Text>() : nullptr;
  if (!text) return;
  const std::optional<std::string> content = sdk_.ServiceGetMessageText(messageId, key);
  label->SetActive(content.has_value());
  text->SetText(content.value_or(""));
}

void BraskCrossPromoController::ShowImage(GameObject* image, uint32_t messageId, std::string_view key) const {
  auto* renderer = image ? image->GetComponent<SpriteRenderer>() : nullptr;
  if (!renderer) return;
  const std::optional<ServiceResource> resource = sdk_.ServiceGetMessageResource(messageId, key);
  // Hidden first and shown again only when the new sprite is set, so a missing resource or a
  // failed load doesn't leave the prefab's placeholder in view.
  image->SetActive(false);
  if (!resource) return;
  try {
    // A file that can't be read goes on as empty data. A runtime error from loading it is logged
    // below, and the popup goes on without this image.
    std::string file = ReadFile(resource->filename).value_or("");
    renderer->SetSprite(Shared(new Sprite(services_.Get<TextureLoader>().LoadWebImage(std::move(file)))));
    image->SetActive(true);
  } catch (const std::runtime_error& error) {
    log_.Error(error, "The image {} of a cross promotion can't be read:", key);
  }
}

}  // namespace velkor::social
