#pragma once

#include "base/async/signal.h"
#include "base/async/task_loop.h"
#include "base/decimal.h"
#include "base/reflect/inject.h"
#include "base/reflect/service_function.h"
#include "base/text/format.h"
#include "network/models/inventory.h"
#include "social/forward.h"
#include "ui/dialogs/dialog_waits.h"

#include <functional>
#include <string>
#include <vector>

namespace velkor::social {

/// A line of the inbox.
struct InboxRow {
  std::string id;
  std::string title, text, button;        // keys
  std::vector<FormatArgument> arguments;  // of the title and the text
  /// The rows take no input until its task has ended.
  std::function<TaskHandle()> press;
  bool counts = true;   // for the badge
  bool isNews = false;  // listed last
};

/// A feature that has rows in the inbox.
class IInboxSource {
 public:
  virtual ~IInboxSource() = default;

  virtual std::vector<InboxRow> GetRows() = 0;
  virtual void OnOpened() {}
  /// The player sees its rows now: when the inbox opens, and when they change while it is open.
  virtual void OnSeen() {}

  /// It has other rows now.
  Signal<> changed;
  /// The player has got chips or gems from a row. The meter doesn't show them yet.
  Signal<const std::string& /*rowId*/, network::MetaCurrencyTypes, const Decimal& /*amount*/> collected;
};

/// The sources, in the order of their rows. A table of `FeatureRegistry`.
struct InboxSources {
  template <class Source>
  void Add() {
    sources.push_back([](Uses<Source> services) -> IInboxSource& { return services.template Get<Source>(); });
  }

  std::vector<ServiceFunction<IInboxSource&()>> sources;
};

/// Opens the inbox, and keeps the count on its badges up to date.
class InboxSystem {
 public:
  using Dependencies = Uses<ConfigManager, CoroutineRunner, ui::DialogServices, EventManager, analytics::IEventTracker>;

  INJECT(InboxSystem(Dependencies services, FeatureRegistry& features));

  /// Does nothing while it is open. What the player asks for replaces an inbox that still waits. `origin` is for
  /// analytics; it may be empty.
  void Open(const std::string& origin, bool isUnasked);
  std::vector<InboxRow> GetRows() const;
  void MarkSeen();
  ReadOnlySignal<>& ChangedSignal() { return changed_; }
  ReadOnlySignal<const std::string&, network::MetaCurrencyTypes, const Decimal&>& CollectedSignal() {
    return collected_;
  }
  /// Tells the badges again.
  void PublishCount() const;

 private:
  Task<> CoShow(bool isUnasked);

  Dependencies services_;
  std::vector<IInboxSource*> sources_;
  Signal<> changed_;
  Signal<const std::string&, network::MetaCurrencyTypes, const Decimal&> collected_;
  TaskHandle showing_;
  TaskScope tasks_;
  Subscriptions subscriptions_;
};

}  // namespace velkor::social
