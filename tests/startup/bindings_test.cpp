/*
 * Proves that the bindings of the root context and of a slot are both complete and needed. Each
 * test drives the program through screens and games, asks by hand for what such a run doesn't
 * request, and then lets the recorder list the bindings that were never used. CheckBindings covers
 * the opposite mistake, a binding that can't be resolved. A binding that becomes unused has to be
 * removed or gain a request here.
 */
#include "base/reflect/binding_recorder.h"
#include "games/core/context/game_sub_view_hooks.h"
#include "games/core/game_cheat_resolver.h"
#include "games/core/game_root_view.h"
#include "games/slots/features/i_slots_feature.h"
#include "games/slots/model/playfield/slots_playfield_factory.h"
#include "games/slots/model/server/basic_slots_network_delegate.h"
#include "games/slots/model/slots_locking_model.h"
#include "meta/saga/friends/saga_leaderboards.h"
#include "network/account/sign_in_controllers.h"
#include "onboarding/terms/gdpr_controller.h"
#include "onboarding/tutorial/hq_tutorial_manager.h"
#include "platform/thread_manager.h"
#include "sequencer/actions/count_down_util.h"
#include "sequencer/playback/event_sequence_executor.h"
#include "sequencer/routing/i_action_responder.h"
#include "sequencer/routing/i_action_router.h"
#include "tests/support/slot_fixture.h"
#include "tests/support/test_context.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/dynamic_sprite_manager.h"
#include "ui/elements/element_config.h"
#include "ui/elements/params/lunet_event_params_factory.h"

namespace velkor::startup {
namespace {

using sequencer::EventActionSystem;
using sequencer::IActionResponder;
using testing::ElementsAre;
using testing::IsEmpty;
using ui::InitParamsCreatorInfo;

/// Bound to see that the test would find it.
struct Unneeded {};

// Requests each listed type in turn and drops the result, since the request itself is what counts.
template <class... T>
void Ask(Context& context) {
  (context.Get<T>(), ...);
}

/// Removing any binding makes some request here fail: one of the program's own, or of those that it can't show.
struct BindingsTest : SlotTest {
  BindingsTest() {
    // The deliberately useless binding guards the test itself: if the recorder found nothing at
    // all, the root test would fail for want of it.
    bind = [](TestModule& module) { module.Bind<Unneeded>().ToSelf(); };
  }
  void Open(const char* gameId, const char* button) {
    Get<sequencer::IActionRouter>().StartAction(sequencer::EventAction(EventActionSystem::Game, "", gameId));
    // Waiting for the button as well as for IsHome makes sure that the game's view is really there
    // before the bindings are checked. The ASSERT leaves only this helper, so the calling test
    // goes on.
    ASSERT_TRUE(RunUntil([&] { return FindActive(button) && IsHome(); }));
    EXPECT_THAT(program->Root().CheckBindings(), IsEmpty());
  }

  // As a member it exists before a test body starts the program, so it is there for the first
  // requests.
  BindingRecorder recorder;
};

TEST_F(BindingsTest, EachOfTheRootContextIsNeeded) {
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  EXPECT_THAT(program->Root().CheckBindings(), IsEmpty());
  // Three kinds of game are opened because each asks for services that the others may not need.
  Open("LanternMoor", "SpinButton");
  Open("LuckyDice", "RollButton");
  Open("Gacha", "DrawOne");
  Get<sequencer::IActionRouter>().StartAction(sequencer::EventAction(EventActionSystem::Rewards));
  RunFor(5);
  Get<ui::ILegacyDialogFactory>().ShowDialogInAssetBundle(ui::DialogPriority::SETTINGS,
                                                          "dunmarrow/_dialogs/_main/share", "SettingsDialog");
  RunFor(1);
  Context& root = program->Root();
  // Checked again at the end, when the games, the rewards and the dialog have been opened.
  EXPECT_THAT(root.CheckBindings(), IsEmpty());

  // Named by documents.
  for (const std::string_view name : kLoggerNames) root.Get<Logger>(name);
  for (const auto creator : {InitParamsCreatorInfo::QuestMainDialog, InitParamsCreatorInfo::SagaChallengeDialog,
                             InitParamsCreatorInfo::AwardDialog}) {
    root.Get<ui::ILunetInitParamsCreator>(creator);
  }
  for (const auto system : EnumValues<EventActionSystem>()) {
    using enum EventActionSystem;
    // These four have no responder in the root context. AdditiveGame and Cheat are asked of the
    // slot's context in the next test.
    if (system != Root && system != AdditiveGame && system != Lunet && system != Cheat) {
      root.Get<IActionResponder>(system);
    }
  }
  // The actions "LockSlots" and "UnlockSlots", and the challenges' leaderboards.
  Ask<slots::SlotsLock, meta::SagaLeaderboards>(root);
  // The fixture has replaced an interface of each.
  Ask<onboarding::GdprController, onboarding::HQTutorialManager>(root);
  // For games to come.
  Ask<network::LogoutApiController, platform::ThreadManager, ui::DynamicSpriteManager>(root);

  // Exactly one entry may remain; a second one names a binding that nothing asked for.
  EXPECT_THAT(recorder.FindUnused(root), ElementsAre(testing::HasSubstr("Unneeded")));
}

TEST_F(BindingsTest, EachOfASlotIsNeeded) {
  ASSERT_TRUE(OpenSlot());
  Context& slot = *SlotContext();
  EXPECT_THAT(slot.CheckBindings(), IsEmpty());

  // Named by documents.
  for (const auto feature : EnumValues<slots::SlotsFeatureType>().subspan(1)) slot.Get<slots::ISlotsFeature>(feature);
  for (const auto system : {EventActionSystem::AdditiveGame, EventActionSystem::Cheat}) {
    slot.Get<IActionResponder>(system);
  }
  // The action "CountDown".
  Ask<sequencer::CountDownUtil>(slot);
  // Contexts of other kinds may lack them.
  Ask<sequencer::IReadyVerifier, games::GameSubViewHooks, games::GameCheatResolver, slots::JackpotCheatResolver>(slot);
  // For games to come.
  Ask<games::GameRootView, slots::SlotsPlayfieldFactory>(slot);

  // Unneeded is reported for the root and not here, so this list must be wholly empty.
  EXPECT_THAT(recorder.FindUnused(slot), IsEmpty());
}

}  // namespace
}  // namespace velkor::startup
