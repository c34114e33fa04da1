/*
 * Checks the progress that LoadingProgressModel publishes on two signals, one for the start of the
 * app and one for changes of screen. The fixture records what each signal sends as pairs of
 * message and progress, and the tests compare those lists after setting states.
 */
#include "framework/loading_progress.h"

#include "base/files.h"
#include "base/json/json.h"

#include <gmock/gmock.h>

namespace velkor {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::FloatEq;
using testing::Pair;

struct LoadingProgressTest : testing::Test {
  using Published = std::vector<std::pair<std::string, float>>;

  // The listener keeps a reference to the list, so the list must outlive the subscription. The
  // fixture declares its lists before the listeners, which are therefore destroyed first.
  static Subscription Record(ReadOnlySignal<std::string, float>& signal, Published& published) {
    return signal.AddListener(
        [&published](const std::string& message, float progress) { published.emplace_back(message, progress); });
  }

  LoadingProgressModel model;
  Published start, transition;
  Subscription startListener = Record(model.BootstrapSignal(), start);
  Subscription transitionListener = Record(model.TransitionSignal(), transition);
};

TEST_F(LoadingProgressTest, StagesFollowOneAnotherOnOneScaleEachWithAText) {
  using enum BootstrapProgressState;
  for (auto state : {LoadingStore, InitializingSocialSdk, CreatingAccount, LoadingManifest, LoadingPlayerState,
                     PreloadingItems, LoadingMetaItems, BuildingHud, BuildingSubview}) {
    // Nothing is sent on subscribing before a first state is set, so the list may still be empty.
    float before = start.empty() ? 0 : start.back().second;
    model.SetBootstrapLoadingProgressState(state, 0);
    // A stage at 0 stands where the one before ended at 1, so the bar neither jumps nor falls
    // back.
    EXPECT_EQ(start.back().second, before);
    model.SetBootstrapLoadingProgressState(state, 1);
  }
  EXPECT_THAT(start.back(), Pair("META/LOADING_COMPLETE", 100));

  std::vector<std::string> texts;
  const Json document = Json::Parse(ReadFile("content/resources/Localization/Texts/Localization_en.json").value());
  for (const Json& term : document["LanguageSource"]["Data"].Items()) texts.emplace_back(term["Key"].AsText());
  // Each message must be a key of the English texts.
  for (const auto& [message, progress] : start) EXPECT_THAT(texts, Contains(message));
}

TEST_F(LoadingProgressTest, AChangeOfScreenMovesBothScales) {
  model.SetSubviewLoadingProgressState(SubViewProgressState::ClearingView, 0);
  model.SetSubviewLoadingProgressState(SubViewProgressState::BuildingView, 1);
  EXPECT_THAT(transition, ElementsAre(Pair("testTransition", FloatEq(0.01f)), Pair("testTransition", FloatEq(1))));
  // Both pairs fit 70 + 30 * transition: 0.01 gives 70.3 and 1 gives 100.
  EXPECT_THAT(start,
              ElementsAre(Pair("META/LOADING_COMPLETE", FloatEq(70.3f)), Pair("META/LOADING_COMPLETE", FloatEq(100))));
}

TEST_F(LoadingProgressTest, ALateLoadingScreenShowsTheLastProgressAtOnce) {
  model.SetBootstrapLoadingProgressState(BootstrapProgressState::PreloadingItems, 0.5f);
  Published late;
  Subscription listener = Record(model.BootstrapSignal(), late);
  // Sent on subscribing, as no state is set after that.
  EXPECT_THAT(late, ElementsAre(Pair("META/LOADING_BUNDLES", FloatEq(40))));
}

}  // namespace
}  // namespace velkor
