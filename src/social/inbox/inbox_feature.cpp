/*
 * Puts the inbox together: it registers the models, server calls, dialog, configuration documents
 * and two sources of rows, and lets a sequencer action open it. The source defined here turns the
 * game server's letters into rows. Pressing one collects its award, removes the letter once the
 * server has answered, and shows either the award or a message that it is gone. The fetched
 * letters live in `InboxMetaModel`, whose change signal is passed on as the source's own.
 */
#include "social/inbox/inbox_feature.h"

#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/i_event_tracker.h"
#include "config/client_meta_config.h"
#include "config/document_types.h"
#include "framework/event_manager.h"
#include "framework/feature_registry.h"
#include "sequencer/routing/i_action_responder.h"
#include "social/gifts/gifting_api_controller.h"
#include "social/inbox/inbox_api_controller.h"
#include "social/inbox/inbox_dialog.h"
#include "social/inbox/inbox_news.h"
#include "social/inbox/inbox_system.h"
#include "ui/client_config_loader.h"
#include "ui/dialogs/dialog_waits.h"
#include "ui/dialogs/i_felgan_dialog_displayer.h"
#include "ui/hud/i_main_view.h"

namespace velkor::social {

namespace {

/// The letters of the game server, each with an award to collect.
class ServerLetters final : public IInboxSource {
 public:
  using Dependencies = Uses<ui::ClientConfigLoader, ui::DialogServices, EventManager, analytics::IEventTracker,
                            ui::IFelganDialogDisplayer, ui::IMainView>;

  INJECT(ServerLetters(CoroutineRunner& runner, Dependencies services, InboxMetaModel& model, InboxApiController& api))
      : services_(services), model_(model), api_(api), tasks_(runner) {
    subscriptions_ += model.ChangedSignal().AddListener([this] { changed.Dispatch(); });
    // A letter may come with a new level. Lobbies ask for all others.
    subscriptions_ += services.Get<EventManager>().updatedUserLevelSignal.AddListener([this](int) {
      // Not waited for: the call's own callback puts the letters into the model. With the inbox
      // turned off nothing is asked.
      if (services_.Get<ui::ClientConfigLoader>().ClientMetaConfig().inboxEnabled) api_.GetServerMessages().Detach();
    });
  }

  std::vector<InboxRow> GetRows() override {
    std::vector<InboxRow> rows;
    for (const InboxServerItem& item : model_.ServerMessages()) {
      InboxItemType type = model_.GetItemType(item);
      // A letter "7" becomes row "Letter7", but its action keeps the bare "7", which the server
      // call and the model need.
      rows.push_back({"Letter" + item.id,
                      std::move(type.title),
                      std::move(type.text),
                      "INBOX/COLLECT",
                      {network::TotalAmount(item.awardInfo.items, "Chips")},
                      [this, id = item.id] { return tasks_.Start(CoCollect(id)); }});
    }
    return rows;
  }

  void OnSeen() override {
    // Without this check, each showing of the inbox would send a request, even with nothing new to
    // report.
    if (model_.UnReadsServerMessages().empty()) return;
    // The ids must be gathered before `MarkAllRead`, or none would be left to send. The model is
    // marked without waiting for the server's answer.
    api_.SetUnreadMessagesToRead().Detach();
    model_.MarkAllRead();
  }

 private:
  // Takes the id by value, because the coroutine still needs it after waiting for the server.
  Task<> CoCollect(std::string id) {
    // Shared so that the hold can outlast this coroutine: the award dialog's callback gets a copy.
    // On the other paths it ends with the coroutine.
    const auto meters = std::make_shared<Subscription>(services_.Get<ui::IMainView>().HoldMeters());
    const auto reply = co_await api_.CollectAward(id);
    // No reply and any other code both count as not granted, and both are logged as an error
    // below.
    const bool isGranted = reply && reply->code == "Triggered";
    analytics::AWSBIEventDetails details;
    details.contentKey = id;
    services_.Get<analytics::IEventTracker>().LogEvent(
        isGranted ? analytics::BIEventsList::ReceivingAwards : analytics::BIEventsList::ReceivingAwardsError, details);
    // Without an answer the award may still be there, so the letter stays and can be pressed
    // again.
    if (!reply) co_return;

    // Any answer removes the letter, even a refusal, since its row would otherwise keep offering
    // an award that can't be had.
    model_.RemoveServerMessage(id);
    if (!isGranted) co_return ui::ShowMessage(services_, ui::DialogPriority::SETTINGS, "INBOX/TITLE", "INBOX/GONE");
    // The callback does nothing itself. It is there to own `meters`, so the hold lasts as long as
    // the dialog keeps the callback.
    services_.Get<ui::IFelganDialogDisplayer>().ShowAward(ui::AwardDialogType::Inbox, reply->awardInfo, [meters] {});
  }

  Dependencies services_;
  InboxMetaModel& model_;
  InboxApiController& api_;
  TaskScope tasks_;
  // Declared last and so destroyed first: the listeners are let go before the other members.
  Subscriptions subscriptions_;
};

// Opens the inbox for the sequencer and returns an empty handle, so the sequence doesn't wait
// until the player has closed the dialog.
class InboxResponder final : public sequencer::IActionResponder {
 public:
  INJECT(InboxResponder(InboxSystem& inbox)) : inbox_(inbox) {}
  TaskHandle StartAction(const sequencer::EventAction& action) override {
    inbox_.Open(action.stringTriggeringContext, action.isUnasked);
    return {};
  }

 private:
  InboxSystem& inbox_;
};

class InboxBindings final : public ContextBindingModule {
  void OnBind() override {
    Bind<GiftingMetaModel>().ToSelf().CrossContext();
    Bind<GiftingApiController>().ToSelf().CrossContext();
    Bind<InboxMetaModel>().ToSelf().CrossContext();
    Bind<InboxApiController>().ToSelf().CrossContext();
    Bind<ServerLetters>().ToSelf();
    Bind<InboxNews>().ToSelf();
    Bind<InboxSystem>().ToSelf().CrossContext();
    // Bound under the action's name, which tells this responder from those of other actions.
    Bind<sequencer::IActionResponder>().To<InboxResponder>().ToName(sequencer::EventActionSystem::Inbox).CrossContext();
  }
  void OnInit() override { GetInstance<InboxSystem>(); }  // it keeps the badges up to date
};

}  // namespace

void AddInbox(FeatureRegistry& features) {
  features.AddRootModule<InboxBindings>();
  features.AddLoadable<InboxMetaModel>();
  features.AddLoadable<InboxNews>();
  features.AddComponent<InboxDialog>("InboxDialog");
  // A source has to be listed here as well as bound above. A new one needs both.
  features.Table<InboxSources>().Add<ServerLetters>();
  features.Table<InboxSources>().Add<InboxNews>();
  auto& documents = features.Table<config::DocumentTypes>();
  // The name picks the document, the type says what it is read into.
  documents.Add<InboxMetaConfig>("InboxMeta");
  documents.Add<InboxMessagesConfig>("InboxMessages");
  documents.Add<InboxItemTypesConfig>("InboxItemTypes");
}

}  // namespace velkor::social
