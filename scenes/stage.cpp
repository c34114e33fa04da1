/*
 * Carries out what a scene asks of its stage: it loads content into the engine's scene, turns
 * places in the world into fingers and pixels, and runs the scene as a task. Missing templates and
 * sprites throw, and an exception that leaves the scene's task becomes a test failure through the
 * handler given to the task runner.
 */
#include "scenes/stage.h"

#include "base/exceptions.h"
#include "tests/support/root_context.h"
#include "ui/viewport/camera_manager.h"

namespace velkor::scenes {
Stage::Stage(Workers& workers, Graphics* window, Screen screen)
    : engine_(workers, window, screen), tasks_(Frames().Tasks(), [](const std::exception_ptr& error) {
        ADD_FAILURE() << "The scene has ended with an error: " << MessageOf(error);
      }) {
  camera_ = Add<Camera>("Camera", {0, 0, -5000});
  camera_->SetBackground(Color::FromRgb(0x0b1630));
}

// Closes the tasks before any member is destroyed, while the engine and camera that a scene refers
// to still exist.
Stage::~Stage() { tasks_.Close(); }

Context& Stage::StartRootContext() {
  Context& context = velkor::StartRootContext(GetScene(), GetResources(), GetAudio(), &engine_.features);
  context.Get<ui::CameraManager>();
  camera_->SetEnabled(false);
  return context;
}

GameObject& Stage::Add(std::string_view path, GameObject* parent, Services* services) {
  Shared<Template> original = GetResources().Load<Template>(path);
  if (!original) throw std::runtime_error(fmt::format("There is no template \"{}\".", path));
  return GetScene().Instantiate(*original, parent, services);
}

GameObject& Stage::AddSprite(std::string_view path, Vector3 place, GameObject* parent) {
  Shared<Sprite> sprite = GetResources().Load<Sprite>(path);
  if (!sprite) throw std::runtime_error(fmt::format("There is no sprite \"{}\".", path));
  // The object is named after the last part of the path: "Fair/LanternGold" gives "LanternGold".
  // Without a slash, `rfind` gives npos, and adding 1 wraps to 0, so the whole path is the name.
  auto& renderer = Add<SpriteRenderer>(std::string(path.substr(path.rfind('/') + 1)), place, parent);
  renderer.SetSprite(sprite);
  return renderer.Object();
}

Text& Stage::AddText(std::string text, Vector3 place, float size, std::string_view font) {
  auto& label = Add<Text>("Text", place);
  label.SetFont(GetResources().Load<Font>(font));
  label.SetSize(size);
  label.SetText(std::move(text));
  return label;
}

Task<> Stage::CoTap(Vector2 world) {
  Press(world);
  co_await NextFrame();
  Lift();
  co_await NextFrame();
  co_await NextFrame();  // the finger was reported after the last frame's input
}

Task<> Stage::CoTap(const GameObject& object) { co_await CoTap(object.Position().XY()); }

Color Stage::ColorAt(const Image& image, Vector2 world) const {
  const Vector2 place = ToScreen(world);
  // Screen heights count from the bottom and image rows from the top: in an image 100 high, y 0 is
  // row 99. The point has to be on the screen, as y 100 would give row -1.
  const uint8_t* pixel = image.At(static_cast<int>(place.x), image.Height() - 1 - static_cast<int>(place.y));
  return Color::FromBytes(pixel[0], pixel[1], pixel[2], pixel[3]);
}

void Stage::Play(Task<> (*scene)(Stage&)) { play_ = tasks_.Start(scene(*this)); }

}  // namespace velkor::scenes
