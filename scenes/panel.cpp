/*
 * Lays a bar and a list of scenes over the scene being shown, to step through it or choose
 * another. Show builds the parts and must run before the first OnUpdate, which uses them all. Keys
 * and buttons lead to the same actions: they open the list, let the stage go on, or call choose_
 * with a scene's index. Each frame then fits the grounds to the visible size and writes the state
 * anew.
 */
#include "scenes/panel.h"

#include "engine/draw/line_renderer.h"
#include "engine/input/box_collider.h"
#include "engine/input/pointers.h"
#include "scenes/scene_list.h"
#include "scenes/stage.h"

namespace velkor::scenes {
namespace {

/// No scene uses it.
constexpr RenderLayer kPanelLayer{31};
constexpr float kLineHeight = 72, kRowHeight = 54, kDepth = 100;
constexpr Color kDark{0.05f, 0.04f, 0.1f, 0.85f}, kBright{1, 0.95f, 0.8f, 1}, kFailed{1, 0.45f, 0.35f, 1};

// Passes a tap on to click, which must be set before the first one; an empty function would throw.
// AddButton sets it at once.
class PanelButton final : public Component, public PressTarget {
 public:
  std::function<void()> click;
  void OnClick(const Pointer&) override { click(); }
};

}  // namespace

void Panel::Show(Stage& stage, size_t present, std::function<void(size_t)> choose) {
  stage_ = &stage;
  present_ = present;
  choose_ = std::move(choose);

  auto& camera = Object().AddComponent<Camera>();
  camera.SetOrder(1000);
  camera.SetLayers({kPanelLayer});
  camera_ = camera;
  // The two cameras divide the layers: the panel's sees its own layer alone, the scene's all but
  // that one. Otherwise the panel would be drawn twice and move with the scene's camera.
  stage.GetCamera().SetLayers(RenderLayers::FromBits(~RenderLayers{kPanelLayer}.Bits()));

  GameObject& line = AddGround("Line", kDark);
  line_ = line;
  // list_ is filled only by AddList below; the button looks it up when it is clicked, so the order
  // does no harm.
  AddButton(line, "Scenes  F1", {-920, 0}, {180, kLineHeight}, [this] { list_->SetActive(!list_->IsActive()); });
  AddButton(line, "Again  F5", {-720, 0}, {170, kLineHeight}, [this] { choose_(present_); });
  step_ = AddButton(line, "", {-530, 0}, {1450, kLineHeight}, [this] { GoOn(); });
  AddList();
  // Last, because it reaches the objects that hang here by now; a part added later would stay on
  // its own layer and not be seen by this camera.
  Object().SetLayerRecursively(kPanelLayer);
}

// Makes a ground without a size; Fit gives it one in each frame.
GameObject& Panel::AddGround(const char* name, Color color) {
  auto& ground = stage_->Add<LineRenderer>(name, {}, &Object());
  ground.SetColors(color, color);
  ground.Object().AddComponent<BoxCollider>();  // so that nothing below is touched
  return ground.Object();
}

Text& Panel::AddButton(GameObject& parent, std::string text, Vector2 place, Vector2 size, Click click) {
  Text& label = stage_->AddText(std::move(text), {}, 30);
  label.SetColor(kBright);
  // Names and titles are shown as they are, even if they contain something like a tag.
  label.SetMarkup(false);
  label.SetAnchor(AnchorLocation::MiddleLeft);
  label.SetSortingOrder(1);
  GameObject& button = label.Object();
  button.SetParent(&parent);
  // One unit nearer than the ground, so that a touch meets the button before the ground's
  // collider.
  button.SetLocalPosition({place, -1});
  auto& collider = button.AddComponent<BoxCollider>();
  collider.SetSize(size);
  // The text begins at its place and runs to the right, so the touch area has to move by half its
  // width: 90 for a button of 180.
  collider.SetCenter({size.x / 2, 0});
  button.AddComponent<PanelButton>().click = std::move(click);
  return label;
}

void Panel::AddList() {
  const std::span<const SceneEntry> scenes = AllScenes();
  GameObject& list = AddGround("List", kDark);
  list.SetActive(false);
  list_ = list;
  constexpr int kRows = 16;
  for (size_t i = 0; i < scenes.size(); ++i) {
    const auto column = static_cast<float>(i / kRows), row = static_cast<float>(i % kRows);
    // Fills columns of 16 from the top. Scene 17 has column 1 and row 1 and stands at (-440, 386).
    const Vector2 place(-900 + column * 460, 440 - row * kRowHeight);
    // i is copied, since the button is clicked long after the loop has ended.
    AddButton(list, std::string(scenes[i].name), place, {450, kRowHeight}, [this, i] { choose_(i); });
  }
}

void Panel::OnUpdate() {
  const Input& input = stage_->GetInput();
  if (input.WasPressed(Key::F1)) list_->SetActive(!list_->IsActive());
  // Returns right after choosing, as do the keys below, so that nothing of the panel is used in
  // this frame after choose_.
  if (input.WasPressed(Key::F5)) return choose_(present_);
  if (input.WasPressed(Key::PageDown)) return GoOn();
  // Before the first scene comes the last; present_ is unsigned, so 0 - 1 would be a huge index.
  if (input.WasPressed(Key::PageUp)) return choose_(present_ == 0 ? AllScenes().size() - 1 : present_ - 1);
  Fit();
  ShowState();
}

// While the scene plays this leads to its next step, afterwards to the next scene; the remainder
// leads from the last one to the first.
void Panel::GoOn() {
  if (stage_->IsPlaying()) return stage_->GoOn();
  choose_((present_ + 1) % AllScenes().size());
}

// Runs in each frame, so the panel follows a window that changes its size. The buttons hang on the
// grounds and move with them.
void Panel::Fit() {
  const Vector2 size = camera_->VisibleSize();
  auto cover = [](GameObject& ground, Vector2 center, Vector2 area) {
    ground.SetLocalPosition({center, kDepth});
    auto& shape = *ground.GetComponent<LineRenderer>();
    // A level line as thick as the area is high makes a filled rectangle.
    shape.SetPoints({{-area.x / 2, 0}, {area.x / 2, 0}});
    shape.SetWidth(area.y);
    ground.GetComponent<BoxCollider>()->SetSize(area);
  };
  // With a visible size of 1920 x 1080 the bar has its centre at y = -504 and covers -540 to -468;
  // the list has its centre at 36 and covers the rest, up to 540.
  cover(*line_, {0, (kLineHeight - size.y) / 2}, {size.x, kLineHeight});
  cover(*list_, {0, kLineHeight / 2}, {size.x, size.y - kLineHeight});
}

void Panel::ShowState() {
  // Waiting is asked first, because a stage that waits counts as playing, too.
  const char* state = stage_->IsWaiting()   ? "PageDown"
                      : stage_->IsPlaying() ? "…"
                                            : "That was all. PageDown: next scene";
  // In the window no googletest case is running, so failed expectations gather in the ad hoc
  // result. Nothing here resets it: once red, the text stays red for the scenes that follow.
  const bool hasFailed = testing::UnitTest::GetInstance()->ad_hoc_test_result().Failed();
  step_->SetColor(hasFailed ? kFailed : kBright);
  step_->SetText(fmt::format("{}:   {}   {}", AllScenes()[present_].name, stage_->NextStep(), state));
}

}  // namespace velkor::scenes
