#pragma once

#include "config/assets/local_asset_bundle_loader.h"
#include "config/localizer.h"
#include "engine/resources.h"
#include "engine/scene/components.h"
#include "engine/templates/templates.h"
#include "framework/prefs/player_prefs.h"
#include "sequencer/playback/cached_prefabs_model.h"
#include "sequencer/playback/coroutine_with_id_tracker.h"
#include "sequencer/views/child_view_container.h"
#include "sequencer/views/view_pools.h"
#include "tests/sequencer/sequencer_fixture.h"
#include "tests/support/temporary_folder.h"

#include <memory>
#include <string>
#include <string_view>

namespace velkor::sequencer {

/// A scene with a panel, and all that actions want.
class ActionsTest : public SequencerTest {
 protected:
  ActionsTest();

  /// The panel as it is at first, and nothing else.
  void ResetScene();
  /// The whole scene with all that its components list.
  std::string Describe() const;

  GameObject& Get(std::string_view path) const { return *views.GetView(path); }
  /// One item with this action.
  static std::shared_ptr<const EventSequence> Item(std::string_view method, std::string_view params);
  TaskHandle Do(std::string_view method, std::string_view params) {
    return sequencer.DoEvent("Test", Item(method, params), Params());
  }
  void Run(double seconds) {
    for (double time = 0; time < seconds - 1e-6; time += 0.05) frames.Run(0.05);
  }

  TemporaryFolder folder;
  Resources resources;
  Components components;
  Templates templates{frames, components, resources};
  PlayerPrefs prefs{frames.Tasks()};
  config::Localizer localizer{prefs, resources, Logger::Get("LOC")};
  config::LocalAssetBundleLoader bundles{resources, Logger::Get("ASSETBUNDLES")};
  ChildViewContainer container;
  ViewPools pools{scene, bundles, *context, context->Get<ContextDestroyedSignal>(), nullptr};
  CachedPrefabsModel prefabs{context->Runner(), bundles, variables};
  CoroutineWithIdTracker tasks{context->Runner()};
};

}  // namespace velkor::sequencer
