/*
 * Puts a HUD together by hand in an element host: a game object with the main view and a sidebar,
 * to which items are added from templates. The sidebar is filled first and shown afterwards, then
 * an item is tapped. Last, a panel that is not part of the sidebar is opened by its button and
 * closed by a touch elsewhere.
 */
#include "base/async/workers.h"
#include "engine/text/text.h"
#include "meta/menu/main_menu_tooltip.h"
#include "scenes/stage.h"
#include "tests/support/element_host.h"
#include "ui/hud/i_main_view.h"
#include "ui/hud/meta_sidebar_controller.h"
#include "ui/hud/vip_widgets.h"
#include "ui/navigation/sub_view_controller.h"
#include "ui/viewport/viewport_manager.h"
#include "ui/widgets/roll_up_text_field.h"
#include "ui/widgets/text/tooltip.h"

namespace velkor::scenes {

// The parts of the HUD that no screen of the sample edition uses.
Task<> CoUiHudExtras(Stage& stage) {
  Workers workers(0);
  ElementHost host(stage.GetEngine(), workers);
  stage.GetCamera().SetEnabled(false);
  GameObject& game =
      stage.GetScene().Create("Game", host.Get<ui::ViewportManager>().GetDepthAnchor("ViewAnchor"), &host.Root());
  stage.Add("Fair/Background", &game).SetLocalPosition({0, 0, 50});
  host.Get<ui::IMainView>().Init(game);
  auto& sidebar = game.AddComponent<ui::MetaSidebarController>();
  sidebar.Initialize(game.AddComponent<ui::SubViewController>());
  // The shared handles live as long as the scene, because the sidebar is given only the plain
  // pointers from Get.
  const Shared<Template> boost = stage.GetResources().Load<Template>("Samples/Hud/DoubleXp");
  const Shared<Template> countdown = stage.GetResources().Load<Template>("Samples/Hud/Countdown");
  int taps = 0;
  sidebar.AddSideItem(boost.Get(), "First");
  // Only the second item gets a callback. It holds taps by reference, which works as long as the
  // item is not tapped after this scene has ended.
  GameObject& second = sidebar.AddSideItem(boost.Get(), "Second", [&taps] { ++taps; });
  auto& counter = sidebar.AddTopItem(countdown.Get(), "Countdown").Require<ui::RollUpTextField>("Text");
  // A high target first, so that the counter has somewhere to fall from when it is set to 500
  // below.
  counter.SetRollUpTarget(90'000, true);

  co_await stage.Step("Two side items and a top item slide in");
  sidebar.ShowSideBar(true);
  co_await Seconds(0.5);
  // An exact comparison, so the slide has to be over within the half second.
  EXPECT_EQ(second.LocalPosition(), Vector3(-140, -655, -150));

  co_await stage.Step("The boost's button shows its tooltip, and the counter rolls down");
  counter.SetRollUpTarget(500, true);
  co_await stage.CoTap(second);
  co_await Seconds(0.5);
  // One tap must do two things: call the item's own callback once and open the tooltip.
  EXPECT_EQ(taps, 1);
  EXPECT_TRUE(second.Require<ui::Tooltip>("Tooltip").IsShowing());

  co_await stage.Step("A button slides a panel with a level badge in");
  GameObject& club = stage.Add("Samples/Hud/Club", &game);
  // Level and size are set before the button is tapped, so the panel slides in with its final
  // look.
  club.Require<ui::VIPIcon>("Panel/Frame/Plaque").SetLevel(12);
  club.Require<ui::VIPFrame>("Panel/Frame").SetSize(1.2f);
  co_await stage.CoTap(club.Require("Button"));
  co_await Seconds(0.5);
  EXPECT_EQ(club.Require("Panel").LocalPosition(), Vector3());
  EXPECT_FLOAT_EQ(club.Require("Panel/Frame/Plaque").LocalPosition().y, -84);

  co_await stage.Step("Any touch closes it");
  // This touch is aimed at a point of the screen and not at an object, since the panel has to
  // close wherever it is touched.
  co_await stage.CoTap(Vector2(300, -300));
  co_await Seconds(0.5);
  // Closing ends with the panel switched off, not just moved away.
  EXPECT_FALSE(club.Require("Panel").IsActive());
}

}  // namespace velkor::scenes
