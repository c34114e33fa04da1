#include "engine/audio/audio_clip.h"
#include "engine/input/input.h"
#include "framework/context.h"
#include "scenes/stage.h"
#include "ui/view_locker_manager.h"
#include "ui/viewport/viewport_manager.h"
#include "ui/widgets/gui_widget_base.h"
#include "ui/widgets/widget_services.h"

namespace velkor::scenes {
namespace {

/// Counts the taps on a lantern, except while the screen is locked.
class Lantern final : public ui::GuiWidgetBase {
 public:
  void Inject(ui::WidgetServices& services, ui::ViewLockerManager& locker) {
    GuiWidgetBase::Inject(services);
    locker_ = &locker;
  }
  void OnCreated() override {
    GuiWidgetBase::OnCreated();
    Keep(locker_->LockViewSignal().AddListener([this] { Show(Color::FromRgb(0x767676)); }));
    Keep(locker_->UnlockViewSignal().AddListener([this] { Show(Color()); }));
  }

  Shared<AudioClip> click;
  int taps = 0;

 private:
  bool HandlePress() override {
    const Touch* touch = PressingTouch();
    if (touch && touch->IsDown()) return false;
    if (touch && !locker_->IsLocked() && ColliderHit(touch->position)) {
      ++taps;
      PlaySound(click);
    }
    return true;
  }
  void Show(Color color) { GetComponent<SpriteRenderer>()->SetColor(color); }

  ui::ViewLockerManager* locker_ = nullptr;
};

}  // namespace

Task<> CoUiWidgets(Stage& stage) {
  Context& context = stage.StartRootContext();
  auto& viewport = context.Get<ui::ViewportManager>();
  stage.Add("Fair/Background", viewport.GetDepthAnchor("BackgroundAnchor"));
  GameObject* views = viewport.GetDepthAnchor("ViewAnchor");
  auto add = [&](std::string_view sprite, Vector3 place) -> Lantern& {
    GameObject& object = stage.AddSprite(sprite, place, views);
    object.SetLocalScale({4, 4, 1});
    auto& lantern = object.AddComponent<Lantern>();
    lantern.click = stage.GetResources().Load<AudioClip>("audio/SFX_ui_clickping_05");
    return lantern;
  };
  Lantern& gold = add("Fair/LanternGold", {-300, 0});
  Lantern& behind = add("Fair/LanternLake", {240, 0, 10});
  Lantern& inFront = add("Fair/LanternEmber", {340, -60});

  co_await stage.Step("A tap on a lantern is heard");
  co_await stage.CoTap(gold.Object());
  EXPECT_EQ(gold.taps, 1);

  co_await stage.Step("A covered lantern ignores the tap");
  co_await stage.CoTap(inFront.Object());
  EXPECT_EQ(inFront.taps, 1);
  EXPECT_EQ(behind.taps, 0);

  co_await stage.Step("While the screen is locked, lanterns are grey and ignore taps");
  auto& locker = context.Get<ui::ViewLockerManager>();
  Subscription lock = locker.Lock(ui::LockerResponsible::Purchase);
  co_await stage.CoTap(gold.Object());
  EXPECT_EQ(gold.taps, 1);

  co_await stage.Step("A lantern that is held through a lock keeps its press");
  lock.End();
  stage.Press(gold.Object().Position().XY());
  co_await Seconds(0.2);
  lock = locker.Lock(ui::LockerResponsible::Dialog);
  co_await Seconds(0.2);
  lock.End();
  stage.Lift();
  co_await Seconds(0.1);
  EXPECT_EQ(gold.taps, 2);
}

}  // namespace velkor::scenes
