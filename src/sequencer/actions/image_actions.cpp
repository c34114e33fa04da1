/*
 * Registers SetImage, which loads a picture from the web and shows it on an object. SetImage hides
 * the object, works out the address and starts CoShowImage, which sets the texture and scale and
 * makes the object visible again. Both share the tracker only through an id made from the object's
 * creation number, which ties a download to one object.
 */
#include "base/log/log.h"
#include "base/text/letter_case.h"
#include "config/assets/asset_manifest_model.h"
#include "config/www_image_get.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/templates/fields.h"
#include "network/transport/request.h"
#include "sequencer/actions/action_groups.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/coroutine_with_id_tracker.h"

namespace velkor::sequencer {

namespace {

struct SetImageParams {
  TargetGameObject target;
  std::string url;
  Vector3 scale;
};
void Describe(Fields& f, SetImageParams& p) { f("Target", p.target)("Url", p.url)("Scale", p.scale); }

void Show(const Shared<Texture>& image, GameObject& view) {
  // An object with neither component is left as it is, though CoShowImage still scales and
  // activates it.
  if (auto* sprite = view.GetComponent<SpriteRenderer>()) {
    sprite->SetSprite(Shared(new Sprite(image)));
  } else if (auto* renderer = view.GetComponent<Renderer>()) {
    renderer->OwnMaterial().Set("_MainTex", image);
  }
}

Task<> CoShowImage(config::WWWImageGet& images, std::string url, Ref<GameObject> view, Vector3 scale, Logger& log) {
  const Shared<Texture> image = co_await images.CoGetDataForImageURL(url);
  if (!image) log.Error("Error loading image[{}]: there is no such image.", url);
  // The view may have been destroyed during the download, so it is tested only now. Without an
  // image, it stays hidden.
  if (!image || !view) co_return;
  Show(image, *view);
  view->SetLocalScale(scale);
  view->SetActive(true);
}

bool IsWebAddress(std::string_view url) {
  // For a text shorter than the prefix, substr returns what there is, which doesn't match, instead
  // of throwing.
  return EqualIgnoringCase(url.substr(0, 8), "https://") || EqualIgnoringCase(url.substr(0, 7), "http://");
}

/// Hides the view until the image has loaded, in the background. A later call for the same view cancels the download.
void SetImage(const SetImageParams& p, config::WWWImageGet& images, const config::AssetManifestModel& assets,
              CoroutineRunner& runner, CoroutineWithIdTracker& tasks, Named<Logger, "OMBRANT"> log) {
  GameObject& view = p.target.Get();
  view.SetActive(false);
  const std::string id = fmt::format("SetImage {}", view.CreationNumber());
  // Comes before the test for an empty url, so that an empty one also cancels a running download,
  // which would otherwise show the view again.
  tasks.Remove(id);
  if (p.url.empty()) return;
  const std::string url = assets.AssetRootUrl().empty() ? p.url : network::ResolveUri(assets.AssetRootUrl(), p.url);
  if (!IsWebAddress(url)) {
    log->Error("Error loading image[{}]: it is no address of the web.", url);
    return;
  }
  tasks.Add(id, runner.Start(CoShowImage(images, url, view, p.scale, log)));
}

}  // namespace

void AddImageActions(EventSequencerActionMap& actions) { actions.AddInstant("SetImage", &SetImage); }

}  // namespace velkor::sequencer
