/*
 * Plugs the saga into the app. `AddSaga` registers a root module with the bindings of the models,
 * the loader that fills them, the map screen, the challenges and the types of the config
 * documents. When the module starts, it asks for the map's model at once. A challenge dialog later
 * gets its parameters from a creator bound by name, which reads the current target from that same
 * model type.
 */
#include "meta/saga/saga_feature.h"

#include "config/document_types.h"
#include "framework/feature_registry.h"
#include "framework/prefs/player_prefs.h"
#include "framework/source.h"
#include "meta/saga/challenge/saga_challenges_feature.h"
#include "meta/saga/friends/saga_leaderboards.h"
#include "meta/saga/map/saga_map_feature.h"
#include "meta/saga/model/saga_api_controller.h"
#include "meta/saga/model/saga_bi_logger.h"
#include "meta/saga/model/saga_event_action_factory.h"
#include "meta/saga/model/saga_loader.h"
#include "meta/saga/model/saga_map_meta_model.h"
#include "meta/saga/model/saga_meta_model.h"
#include "meta/saga/model/saga_quest_model.h"
#include "sequencer/init_data.h"
#include "ui/elements/element_config.h"
#include "ui/elements/params/lunet_event_params_factory.h"

namespace velkor::meta {

namespace {

// Fills the parameters in layers: the root ones first, then what the dialog's own data adds, and
// last the saga's values, which therefore win where both set the same field.
class SagaChallengeDialogInitParamsCreator final : public ui::ILunetInitParamsCreator {
 public:
  using Dependencies = Uses<ISource<sequencer::InitData>*, ui::RootEventParamsFactory>;  // only dialogs have data

  INJECT(SagaChallengeDialogInitParamsCreator(Dependencies dialog, const PlayerPrefs& prefs,
                                              const SagaMapMetaModel& journey))
      : dialog_(dialog), prefs_(prefs), journey_(journey) {}

  std::shared_ptr<sequencer::EventParams> CreateEventParams() override {
    std::shared_ptr<sequencer::EventParams> params = dialog_.Get<ui::RootEventParamsFactory>().CreateEventParams();
    if (const auto& baseData = dialog_.TryGet<ISource<sequencer::InitData>>()->Get().baseData) baseData(*params);
    // A player without a stored index starts at step 0.
    params->ftueIndex = prefs_.GetInt(PlayerPrefsKey::saga_challenge_FTUE_Index, 0);
    // Zone and node come from one call, so they belong to the same target.
    const SagaNode target = journey_.TargetLocation();
    params->zoneId = target.zoneId;
    params->nodeId = target.nodeId;
    return params;
  }

 private:
  Dependencies dialog_;
  const PlayerPrefs& prefs_;
  const SagaMapMetaModel& journey_;
};

/// The same in every edition: without the saga the map stays empty, and nothing is requested.
class SagaBindings final : public ContextBindingModule {
  void OnBind() override {
    Bind<SagaMap>().ToSelf().CrossContext();
    Bind<SagaMetaModel>().ToSelf().CrossContext();
    Bind<SagaQuestModel>().ToSelf().CrossContext();
    Bind<SagaMapMetaModel>().ToSelf().CrossContext();
    Bind<SagaApiController>().ToSelf().CrossContext();
    // One binding serves two keys: code that asks for `ISagaProgress` and code that asks for
    // `SagaLoader` both get the loader.
    Rebind<social::ISagaProgress>().Bind<SagaLoader>().To<SagaLoader>().CrossContext();
    Bind<SagaEventActionFactory>().ToSelf().CrossContext();
    Bind<SagaBILogger>().ToSelf().CrossContext();
    Bind<SagaFriendsApiController>().ToSelf();
    Bind<SagaLeaderboards>().ToSelf().CrossContext();
    Bind<ui::ILunetInitParamsCreator>()
        .To<SagaChallengeDialogInitParamsCreator>()
        .ToName(ui::InitParamsCreatorInfo::SagaChallengeDialog)
        .PerContext();
  }
  // The result is dropped on purpose: asking for the model gets it constructed at startup rather
  // than when something first needs it.
  void OnInit() override { GetInstance<SagaMapMetaModel>(); }
};

}  // namespace

void AddSaga(FeatureRegistry& features) {
  features.AddRootModule<SagaBindings>();
  features.AddLoadable<SagaLoader>();
  AddSagaMapScreen(features);
  AddSagaChallenges(features);
  // The strings have to match the spelling in the configs, since the compiler can't check them.
  auto& documents = features.Table<config::DocumentTypes>();
  documents.Add<SagaMapClientConfig>("SagaMapClient");
  documents.Add<ui::ElementConfig>("SagaMapFrameContent");
  documents.Add<SagaClientOptionsConfig>("SagaClientOptions");
  documents.AddReference<SagaChallengeZoneConfig>("ZoneChallengesInAppId");
  documents.AddReference<SagaMapPageConfig>("ZoneElementId");
}

}  // namespace velkor::meta
