/*
 * Builds elements from documents and plays them through their life: created under a screen anchor,
 * built, introduced, tapped and sent out. The documents are first copied into the host, where the
 * config ids used in the actions refer to them. The cards and the drawer are created directly by
 * the host, while the dialog is opened by an action through the router, as the client would do it.
 * References that may outlive their objects are held as Ref, so that the checks can ask whether
 * the object still exists.
 */
#include "base/async/workers.h"
#include "engine/content.h"
#include "scenes/stage.h"
#include "sequencer/init_data.h"
#include "sequencer/params/event_params.h"
#include "sequencer/routing/i_action_router.h"
#include "server/documents.h"
#include "tests/support/element_host.h"
#include "ui/viewport/viewport_manager.h"

namespace velkor::scenes {
namespace {

using sequencer::EventAction;
using sequencer::InitData;

// Leaves the first two arguments empty, so the config id alone tells which document is meant.
EventAction Opening(std::string configId) { return EventAction({}, "", std::move(configId)); }

// Makes a page from the shared page document and lays its own message over the event parameters.
// The function keeps a copy of the message, since the argument is gone by the time the page is
// built.
sequencer::ExternalElement Page(std::string id, std::string message) {
  const auto overlay = [message](sequencer::EventParams& params) { params.message = message; };
  return sequencer::ExternalElement::Create("SampleElementPage", std::move(id),
                                            std::make_shared<InitData>(InitData{overlay}));
}

}  // namespace

// Everything here is described by content/documents/samples/.
Task<> CoUiElements(Stage& stage) {
  Workers workers(0);
  ElementHost host(stage.GetEngine(), workers);
  // All documents go in before the first Create, which names them by id.
  for (const auto& [id, document] : server::ContentDocuments::Read(ContentFolder()).byId) {
    host.configs.documents[id] = document.json;
  }
  stage.GetCamera().SetEnabled(false);
  GameObject* screen = host.Get<ui::ViewportManager>().GetDepthAnchor("ViewAnchor");
  stage.Add("Fair/Background", screen).SetLocalPosition({0, 0, 50});

  co_await stage.Step("Two cards come from one document, each with its own model and a nested badge");
  ui::Element& gold = host.Create(Opening("SampleElementCard").WithModelId("SampleModelGold"), screen);
  ui::Element& lake = host.Create(Opening("SampleElementCard").WithModelId("SampleModelLake"), screen);
  gold.Object().SetLocalPosition({-680, 0});
  lake.Object().SetLocalPosition({680, 0});
  // The builds run one after the other, and the lake card is not built if the gold one fails. The
  // intros that follow play at the same time.
  EXPECT_TRUE(co_await gold.CoBuild() && co_await lake.CoBuild());
  co_await CoAll({gold.Intro(), lake.Intro()});
  EXPECT_EQ(gold.Object().Require<Text>("Card/Title").GetText(), "Gold");
  EXPECT_EQ(lake.Object().Require<Text>("Card/Badge/Badge/Text").GetText(), "RARE");

  co_await stage.Step("A tap tosses a coin from the card's pool");
  co_await stage.CoTap(gold.Object());
  co_await Seconds(0.2);
  // Fetched while the coin is in the air and kept as a Ref, to be looked at again after its
  // flight.
  const Ref<GameObject> coin = gold.Object().Require("Card/Coins/Coin1");
  co_await stage.Step("The coin goes back to the pool");
  co_await Seconds(0.5);
  // Both halves matter: a destroyed coin would make the Ref empty, while a pooled one still exists
  // and is only inactive.
  EXPECT_TRUE(coin && !coin->IsActive());

  co_await stage.Step("A widget expands at a tap");
  EventAction opening = Opening("SampleElementDrawer");
  // The module has to be on the action before the drawer is created from it.
  opening.bindingModules = {"widgetexpander"};
  ui::Element& drawer = host.Create(opening, screen);
  drawer.Object().SetLocalPosition({-680, -400});
  EXPECT_TRUE(co_await drawer.CoBuild());
  co_await stage.CoTap(drawer.Object());
  co_await Seconds(0.4);
  EXPECT_EQ(drawer.Object().Require("Drawer/Gem").LocalPosition().x, 150);
  co_await stage.CoTap(drawer.Object());
  co_await Seconds(0.4);

  co_await stage.Step("A dialog with two pages opens");
  const InitData pages{.pages = {Page("One", "The fair opens at dusk."), Page("Two", "Follow the lanterns!")}};
  const EventAction open(sequencer::EventActionSystem::Dialog, "LunetDialog", "SampleDialog");
  host.Get<sequencer::IActionRouter>().StartAction(open.WithInitData(std::make_shared<InitData>(pages)));
  co_await Seconds(0.6);
  // The parent is kept because the pages are looked up beside Book, by paths such as One/Page. The
  // Ref also lets the last check see that the dialog is gone.
  const Ref<GameObject> book = stage.GetScene().FindDeep("Book")->Parent();

  co_await stage.Step("Its button turns the page");
  co_await stage.CoTap(book->Require("Book/Next"));
  co_await Seconds(0.6);
  // The page that was turned is still there, only squeezed to no width, so it can be looked up
  // after the turn.
  EXPECT_EQ(book->Require("One/Page").LocalScale().x, 0);
  EXPECT_EQ(book->Require<Text>("Two/Page/Text").GetText(), "Follow the lanterns!");

  co_await stage.Step("After the last page it closes itself");
  co_await stage.CoTap(book->Require("Book/Next"));
  co_await Seconds(0.6);
  EXPECT_FALSE(book);

  co_await stage.Step("The cards leave");
  co_await CoAll({gold.Outro(), lake.Outro()});
}

}  // namespace velkor::scenes
