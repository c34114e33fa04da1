/*
 * Shows one payline in a slot's context, without a slot machine around it. A host supplies the
 * services, a configured context is created and started on the viewport's anchor, and the win
 * views are made from it. The line's view is then taken through its life: drawn, given an amount,
 * and hidden.
 */
#include "base/async/workers.h"
#include "games/slots/wins/paylines/payline_segment_view.h"
#include "games/slots/wins/win_views.h"
#include "scenes/stage.h"
#include "tests/support/element_host.h"
#include "ui/elements/configured_contexts.h"
#include "ui/viewport/viewport_manager.h"

namespace velkor::scenes {

// A slot gets such lines with "PaylineType": "LineSegment".
Task<> CoSlotsPaylineSegments(Stage& stage) {
  Workers workers(0);
  ElementHost host(stage.GetEngine(), workers);
  stage.GetCamera().SetEnabled(false);
  GameObject* screen = host.Get<ui::ViewportManager>().GetDepthAnchor("ViewAnchor");
  stage.Add("Fair/Background", screen).SetLocalPosition({0, 0, 50});
  Context& context =
      host.Get<ui::ConfiguredContexts>().Create("Slot", screen, ui::ViewPlacement::Anchored, {}).GetContext();
  context.Start();
  const auto views = Make<slots::WinViews>(context);

  const std::string bundle = "dunmarrow/slots/wins", folder = "Slots/Common/Wins/";
  slots::PaylinesConfig paylines;
  paylines.paylineSegment = {bundle, {folder + "Segment0", folder + "Segment1", folder + "Segment2"}};
  // The rows in `pos` agree with the heights in `cells`: row 0 is at 200, row 1 at 0 and row 2 at
  // -200.
  const slots::PaylineConfig line{.id = "1", .pos = {1, 0, 0, 2, 1}, .material = {}, .styleId = {}};
  const std::vector<Vector3> cells{{-512, 0}, {-256, 200}, {0, 200}, {256, -200}, {512, 0}};

  co_await stage.Step("A line is put together from pieces; those that climb are flipped");
  GameObject& object = views->CreateEmptyView("Payline1", AnchorLocation::MiddleCenter);
  slots::PaylineSegmentView view(context.Get<CoroutineRunner>(), *views, object, line, cells, paylines);
  co_await Seconds(0.2);
  // Five cells have four gaps between them, with one piece for each.
  EXPECT_EQ(object.Children().size(), 4);

  co_await stage.Step("Its amount appears at the last symbol");
  co_await view.ShowWinAmount({config::AssetData{bundle, folder + "LineAmount"}}, 12'500, cells.back());
  EXPECT_EQ(object.Require<Text>("LineAmount/Text").GetText(), "12,500");

  co_await stage.Step("Hiding the line removes the amount");
  view.HideInstant();
  // No frame runs after hiding, so the amount has to be gone at once.
  EXPECT_FALSE(object.Find("LineAmount"));
}

}  // namespace velkor::scenes
