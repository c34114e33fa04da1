/*
 * Connects request paths with the running engine: a screenshot, the object tree, queries and
 * touches. Each request that needs a SceneQuery makes its own, so none is kept in between. Touch
 * gets a screen point from a query path or from pixel coordinates and passes it to Input as finger
 * events. Replies to whatever acts on the game are held back for some frames, so that the scene
 * can react first.
 */
#include "devtools/automation/scene_routes.h"

#include "base/json/json.h"
#include "base/text/text.h"
#include "devtools/automation/automation_server.h"
#include "devtools/automation/scene_query.h"
#include "devtools/automation/touch_point.h"
#include "engine/draw/camera.h"
#include "engine/draw/drawing.h"
#include "engine/draw/renderer.h"
#include "engine/input/box_collider.h"
#include "engine/input/input.h"
#include "engine/input/pointers.h"
#include "startup/engine.h"

#include <ranges>

namespace velkor::devtools {
namespace {

using Request = AutomationServer::Request;
using Reply = AutomationServer::Reply;

enum class Gesture { Tap, Press, Move, Lift };
ENUM_NAMES(Gesture, Tap, Press, Move, Lift)

/// Until a tap has pressed, lifted and been answered by the scene.
constexpr int kFramesOfTap = 3;

/// "/touch?x=640&y=360", in pixels from the screenshot's upper left corner, or "/touch/scene//Collect".
Reply Touch(startup::Engine& engine, const Request& request, std::string_view path) {
  const auto query = ParseQueryString("?" + request.query);
  // A missing parameter falls back on otherwise; where that is empty, too, the parameter is
  // required. Text that is no number throws even if there is a default.
  const auto number = [&query](std::string_view name, std::optional<int> otherwise) {
    const std::string* text = query.Find(name);
    const std::optional<int> value = text ? ParseInteger<int>(*text) : otherwise;
    if (!value) throw std::invalid_argument(fmt::format("\"{}\" must be a number.", name));
    return *value;
  };
  const int finger = number("finger", 0);
  const std::string* name = query.Find("gesture");
  const auto gesture = name ? ParseEnum<Gesture>(*name, LetterCase::Ignored) : Gesture::Tap;
  if (!gesture) throw std::invalid_argument("A gesture is Tap, Press, Move or Lift.");

  Vector2 point;
  if (!path.empty()) {
    const SceneQuery scene(engine.scene, engine.components, engine.resources);
    const std::vector<GameObject*> objects = scene.Find(QueryPath::Parse(path).selectors);
    if (objects.empty()) return AutomationServer::Text(fmt::format("There is no {}.\n", path), 404);
    // Only the first match is touched, and FindTouchPoint throws if a tap wouldn't reach it.
    point = FindTouchPoint(engine.scene, *objects[0]);
  } else if (gesture != Gesture::Lift) {
    // The request counts y from the top, the point from the bottom: on a screen 720 pixels high,
    // y=100 becomes 620. A Lift needs no point, so it may come without x and y.
    point = {static_cast<float>(number("x", {})),
             static_cast<float>(engine.scene.System<Drawing>().GetScreen().height - number("y", {}))};
  }

  auto& input = engine.scene.System<Input>();
  // A Tap presses and lifts within one call, so the press has to stay above the lift.
  if (gesture == Gesture::Tap || gesture == Gesture::Press) input.PressFinger(finger, point);
  if (gesture == Gesture::Move) input.MoveFinger(finger, point);
  if (gesture == Gesture::Tap || gesture == Gesture::Lift) input.LiftFinger(finger);
  // The other gestures wait as long as a tap.
  return AutomationServer::After(kFramesOfTap, AutomationServer::Text(""));
}

Reply Query(startup::Engine& engine, std::string_view path) {
  const SceneQuery scene(engine.scene, engine.components, engine.resources);
  const QueryPath query = QueryPath::Parse(path);
  // The query runs at once. After an action only the reply waits a frame, so a client that waits
  // for it finds the scene one frame further.
  Reply reply = AutomationServer::OfJson(scene.Run(query));
  return query.action == QueryPath::Action::None ? reply : AutomationServer::After(1, std::move(reply));
}

}  // namespace

// The handlers keep a reference to the engine, which must outlive them.
void AddSceneRoutes(AutomationServer& server, startup::Engine& engine) {
  server.AddRoute("/picture", [&engine](const Request&, std::string_view) {
    return Reply{.headers = {{"Content-Type", "image/png"}}, .body = EncodePng(engine.TakeScreenshot())};
  });
  server.AddRoute("/scene", [&engine](const Request&, std::string_view) {
    return AutomationServer::Text(SceneQuery(engine.scene, engine.components, engine.resources).DescribeTree());
  });
  server.AddRoute("/q", [&engine](const Request&, std::string_view path) { return Query(engine, path); });
  server.AddRoute("/touch",
                  [&engine](const Request& request, std::string_view path) { return Touch(engine, request, path); });
}

}  // namespace velkor::devtools
