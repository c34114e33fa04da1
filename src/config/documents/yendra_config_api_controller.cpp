/*
 * Builds the paths for one document or a batch and sends both through `Fetch`. The base address is
 * read from the manifest at each call, so a new manifest counts from the next request on. The
 * manifest must have been loaded before.
 */
#include "config/documents/yendra_config_api_controller.h"

#include "config/documents/yendra_model.h"

namespace velkor::config {

using network::ApiCall;
using network::HttpReply;

YendraConfigApiController::YendraConfigApiController(network::ApiDependencies& api, const YendraModel& model)
    : ApiController(api, ""), model_(model) {}

ApiCall<HttpReply> YendraConfigApiController::LoadConfig(network::CallKind kind, std::string_view configId,
                                                         const YendraManifestItem& item) {
  return Fetch(kind, GetPath(configId, item.version, item.segmentConfigOverlayId, item.configOverlayId));
}

ApiCall<HttpReply> YendraConfigApiController::LoadBatchConfig(
    network::CallKind kind, const std::vector<std::pair<std::string, YendraManifestItem>>& batch) {
  Json configs = Json::Object();
  // The whole batch travels in the query, as an object with the ids as members and their manifest
  // items as values.
  for (const auto& [id, item] : batch) configs.Set(id, Write(item));
  return Fetch(kind, "batch?configs=" + network::EscapeUri(configs.ToText(), ":,"));
}

ApiCall<HttpReply> YendraConfigApiController::Fetch(network::CallKind kind, std::string_view path) {
  std::string address = model_.Manifest()->yendraConfigUrl;
  // A base that ends in "configs" and one that ends in "configs/" give the same address.
  if (!address.ends_with('/')) address += '/';
  return Send<HttpReply>(kind, network::Request::Get(address.append(path)),
                         {.showsNotice = false, .unauthenticated = network::HttpHeaders()});
}

}  // namespace velkor::config
