#include "scenes/stage.h"

#include "base/exceptions.h"
#include "config/texts/localized_text.h"
#include "engine/animation/resources.h"
#include "engine/draw/drawing.h"
#include "engine/draw/graphics.h"
#include "engine/draw/resources.h"
#include "engine/input/box_collider.h"
#include "engine/interface/components.h"
#include "engine/text/resources.h"
#include "sequencer/components.h"
#include "tests/content.h"
#include "tests/root_context.h"
#include "ui/components.h"
#include "ui/viewport/camera_manager.h"

#include <thread>

namespace velkor::scenes {
namespace {

/// Opened when the first picture is taken, since that takes a while. It lasts as long as the screen keeps its size.
Graphics& HiddenWindow(const Screen& screen) {
  static std::unique_ptr<Graphics> window;
  if (!window || window->GetScreen() != screen) {
    window.reset();
    window = OpenWindow({.width = screen.width, .height = screen.height, .isHidden = true});
  }
  return *window;
}

}  // namespace

Stage::Stage(Workers& workers, Graphics* window, Screen screen)
    : nothing_(window ? nullptr : MakeNullGraphics(screen)),
      graphics_(window ? *window : *nothing_),
      textures_(workers),
      tasks_(frames_.Tasks(), [](const std::exception_ptr& error) {
        ADD_FAILURE() << "The scene has ended with an error: " << MessageOf(error);
      }) {
  AddContent(resources_, graphics_.GetScreen());
  AddAnimationComponents(components_);
  AddDrawingComponents(components_);
  AddInputComponents(components_);
  AddInterfaceComponents(components_);
  AddTextComponents(components_);
  config::AddComponents(components_);
  sequencer::AddComponents(components_);
  ui::AddComponents(components_);
  AddAnimationResources(resources_, components_);
  AddDrawingResources(resources_, textures_);
  AddTextResources(resources_);
  AddSoundResources(resources_, audio_);

  scene_.System<Drawing>().SetGraphics(&graphics_);
  camera_ = Add<Camera>("Camera", {0, 0, -5000});
  camera_->SetBackground(Color::FromRgb(0x0b1630));
}

Stage::~Stage() { tasks_.Close(); }

Context& Stage::StartRootContext() {
  Context& context = velkor::StartRootContext(scene_, resources_, audio_);
  context.Get<ui::CameraManager>();
  camera_->SetEnabled(false);
  return context;
}

GameObject& Stage::Add(std::string_view path, GameObject* parent, Services* services) {
  Shared<Template> original = resources_.Load<Template>(path);
  if (!original) throw std::runtime_error(fmt::format("There is no template \"{}\".", path));
  return scene_.Instantiate(*original, parent, services);
}

GameObject& Stage::AddSprite(std::string_view path, Vector3 place, GameObject* parent) {
  Shared<Sprite> sprite = resources_.Load<Sprite>(path);
  if (!sprite) throw std::runtime_error(fmt::format("There is no sprite \"{}\".", path));
  auto& renderer = Add<SpriteRenderer>(std::string(path.substr(path.rfind('/') + 1)), place, parent);
  renderer.SetSprite(sprite);
  return renderer.Object();
}

Text& Stage::AddText(std::string text, Vector3 place, float size, std::string_view font) {
  auto& label = Add<Text>("Text", place);
  label.SetFont(resources_.Load<Font>(font));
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

Picture Stage::TakePicture() {
  auto& drawing = scene_.System<Drawing>();
  Graphics& window = nothing_ ? HiddenWindow(nothing_->GetScreen()) : graphics_;
  while (textures_.IsBusy()) {
    textures_.HandOver(window);
    std::this_thread::yield();
  }
  drawing.SetGraphics(&window);
  drawing.Draw();
  Picture picture = window.Capture();
  drawing.SetGraphics(&graphics_);
  return picture;
}

Color Stage::ColorAt(const Picture& picture, Vector2 world) const {
  const Vector2 place = ToScreen(world);
  const uint8_t* pixel = picture.At(static_cast<int>(place.x), picture.Height() - 1 - static_cast<int>(place.y));
  return Color::FromBytes(pixel[0], pixel[1], pixel[2], pixel[3]);
}

void Stage::Play(Task<> (*scene)(Stage&)) { play_ = tasks_.Start(scene(*this)); }

}  // namespace velkor::scenes
