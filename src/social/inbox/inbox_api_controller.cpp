/*
 * Fetches the inbox's messages, reports them as read and collects their awards. Fetched messages
 * are put into the model by the callback. The other calls don't change it, so their caller has to
 * mark messages read or remove a collected one.
 */
#include "social/inbox/inbox_api_controller.h"

namespace velkor::social {

using network::ApiCall;
using network::Request;

void Describe(Fields& f, InboxCollectResponse& r) { f("Code", r.code)("AwardInfo", r.awardInfo)("Common", r.common); }
void Describe(Fields& f, InboxReadResponse::Item& i) { f("Code", i.code)("Id", i.id); }
void Describe(Fields& f, InboxReadResponse& r) { f("InboxItems", r.inboxItems); }

ApiCall<InboxServerMessages> InboxApiController::GetServerMessages() {
  return Send<InboxServerMessages>(Background, MayBeEmpty, Request::Get(GetPath()), {},
                                   [this](InboxServerMessages& messages) {
                                     model_.SetInboxServerMessages(messages);
                                     return network::ApiCallbackResult::Ok;
                                   });
}

ApiCall<InboxReadResponse> InboxApiController::Read(const std::vector<std::string>& ids) {
  // The ids are written into the request before this returns, so the caller's list may go away
  // while the call is running, as the one in `SetUnreadMessagesToRead` does.
  return Send<InboxReadResponse>(Background, MayBeEmpty,
                                 Request::Post(GetPath("read"), Json::Object({{"InboxItems", Write(ids)}})),
                                 {.recovery = network::RecoveryStrategy::NoRecovery});
}

ApiCall<InboxReadResponse> InboxApiController::SetUnreadMessagesToRead() {
  std::vector<std::string> ids;
  // Gathered at once, so the caller may mark the messages read in the model right after this call.
  for (const InboxServerItem& item : model_.UnReadsServerMessages()) ids.push_back(item.id);
  return Read(ids);
}

ApiCall<InboxCollectResponse> InboxApiController::CollectAward(std::string_view id) {
  return Send<InboxCollectResponse>(Interactive, Result, Request::Post(GetPath("trigger", id)));
}

}  // namespace velkor::social
