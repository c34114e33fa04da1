/*
 * Opens the gift dialog over the slot screen, taps its button and checks that the dialog has
 * closed. The tap reaches the animator through a listener added here.
 */
#include "engine/animation/animator.h"
#include "engine/gui/button.h"
#include "framework/context.h"
#include "scenes/stage.h"

namespace velkor::scenes {

Task<> CoFairDialog(Stage& stage) {
  stage.Add("Screens/Slot", nullptr, &stage.StartRootContext());
  co_await stage.Step("A gift arrives");
  GameObject& gift = stage.Add("Dialogs/Gift");
  co_await Seconds(0.5);

  co_await stage.Step("It is collected");
  auto& collect = *gift.Find("Body/Collect")->GetComponent<Button>();
  const Subscription clicks =
      collect.Clicked().AddListener([&gift] { gift.GetComponent<Animator>()->SetTrigger("Leave"); });
  co_await stage.CoTap(collect.Object());
  co_await Seconds(0.3);
  // The leaving animation shrinks the body to nothing, so a width of 0 means it has played.
  EXPECT_EQ(gift.Find("Body")->LocalScale().x, 0);
}

}  // namespace velkor::scenes
