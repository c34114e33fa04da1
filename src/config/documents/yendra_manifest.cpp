/*
 * Turns the server's reply into a YendraManifest, and the items of its list into short JSON arrays
 * and back. FromReply copes with two layouts of the reply, and throws a JsonError if the list or
 * the address is missing.
 */
#include "config/documents/yendra_manifest.h"

#include "base/reflect/fields.h"

namespace velkor {

void JsonForm<config::YendraManifestItem>::Read(FieldContext&, const Json& json, config::YendraManifestItem& item) {
  if (!json.IsArray() || json.Size() == 0) throw JsonError("expected [version, …], found " + json.Describe());
  item = {.version = json[0].AsInt()};
  // A 0 only holds the place: [12, 0, 7] gives version 12, no segment overlay and config overlay
  // 7.
  if (const int32_t segment = json[1].AsInt(0)) item.segmentConfigOverlayId = segment;
  if (json[2]) item.configOverlayId = json[2].AsInt();
}

Json JsonForm<config::YendraManifestItem>::Write(FieldContext&, const config::YendraManifestItem& item) {
  Json array = Json::Array({item.version});
  // The position tells the overlays apart, so a config overlay without a segment overlay needs a 0
  // before it: version 12 with config overlay 7 becomes [12, 0, 7]. With neither, the array is
  // just [12].
  if (item.segmentConfigOverlayId || item.configOverlayId) array.Append(item.segmentConfigOverlayId.value_or(0));
  if (item.configOverlayId) array.Append(*item.configOverlayId);
  return array;
}

namespace config {

std::string ToText(const std::optional<int32_t>& overlay) { return overlay ? std::to_string(*overlay) : ""; }

std::string YendraManifestItem::ToText() const {
  return fmt::format("version: {}, segmentOverlay: {}, overlay: {}", version, config::ToText(segmentConfigOverlayId),
                     config::ToText(configOverlayId));
}

YendraManifest YendraManifest::FromReply(const Json& reply) {
  const Json& manifest = reply["Manifest"];
  // The older layout is known by its lack of "ManifestList". The name of the test data is chosen
  // separately below.
  const bool isOlder = !manifest["ManifestList"];
  const Json& list = manifest[isOlder ? "yendraManifest" : "ManifestList"];
  if (!list.IsObject()) throw JsonError("expected a list of documents, found " + list.Describe(), "Manifest");

  YendraManifest read;
  read.yendraConfigUrl = reply["YendraConfigUrl"].AsText("");
  if (read.yendraConfigUrl.empty()) throw JsonError("expected an address", "YendraConfigUrl");
  ReadInto(list, read.manifestList);
  read.abTests = manifest[manifest["AbTests"] ? "AbTests" : "activatedSegments"];
  return read;
}

}  // namespace config

}  // namespace velkor
