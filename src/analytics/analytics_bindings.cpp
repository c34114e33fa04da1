/*
 * Binds the event tracker, the loggers and the services they send to, and then creates the object
 * that reports events.
 */
#include "analytics/analytics_bindings.h"

#include "analytics/backends/adjust_logger.h"
#include "analytics/backends/aws_logger.h"
#include "analytics/backends/http_services.h"
#include "analytics/backends/other_levels_logger.h"
#include "analytics/bi_event_facts.h"
#include "analytics/event_tracker.h"
#include "analytics/events/app_rating_bi_logger.h"
#include "analytics/events/reported_events.h"

namespace velkor::analytics {

void AnalyticsBindings::OnBind() {
  Bind<IEventTracker>().To<EventTracker>().CrossContext();
  Bind<BIEventFacts>().ToSelf().CrossContext();
  Bind<AppRatingBILogger>().ToSelf().CrossContext();
  Bind<ReportedEvents>().ToSelf();

  Bind<AWSLogger>().ToSelf();
  Bind<AdjustLogger>().ToSelf();
  Bind<OtherLevelsLogger>().ToSelf();

  // The HTTP services read these in their constructors, to learn whether they are on and where
  // they send to.
  Bind<AWSSettings>().ToSelf();
  Bind<AdjustSettings>().ToSelf();
  Bind<OtherLevelsSettings>().ToSelf();
  // The loggers ask for the interfaces, so another transport is chosen here without a change to
  // them.
  Bind<IDataStream>().To<HttpDataStream>();
  Bind<IAttributionService>().To<HttpAttributionService>();
  Bind<IPushService>().To<HttpPushService>();
}

// The result is dropped: asking for the instance is what gets it made at start-up.
void AnalyticsBindings::OnInit() { GetInstance<ReportedEvents>(); }

}  // namespace velkor::analytics
