/*
 * Checks that a ContextView ties a context to a scene object, so that the end of either ends the
 * other. CreateView puts a TitleView below the view that reads its injected service while being
 * destroyed, which works only if components go before the services they use.
 */
#include "framework/context_view.h"

#include "engine/scene/scene.h"
#include "tests/support/test_context.h"

#include <gtest/gtest.h>

namespace velkor {
namespace {

struct Title {
  std::string text = "Level 18!";
};

class TitleView : public Component {
 public:
  void Inject(Title& title) { title_ = &title; }
  void OnDestroyed() override { last = title_->text; }
  // Static because the test reads it after the component is gone.
  inline static std::string last;

 private:
  Title* title_ = nullptr;
};

struct ContextViewTest : testing::Test {
  FrameLoop frames;
  Scene scene{frames};
  Context::Pointer root = Context::Create(frames.Tasks());

  ContextView& CreateView() {
    Context::Pointer context = Context::Create(*root);
    Start(*context, [](TestModule& m) { m.Bind<Title>().ToSelf(); });
    ContextView& view = ContextView::Create(scene, "Dialog", nullptr, std::move(context));
    scene.Create("Title", &view.Object()).AddComponent<TitleView>();
    TitleView::last.clear();
    return view;
  }
};

// Never ends by itself, so a task that is no longer running must have been stopped.
Task<> CoWait() {
  while (true) co_await NextFrame();
}

TEST_F(ContextViewTest, TheContextEndsWithItsObject) {
  ContextView& view = CreateView();
  TaskHandle task = view.GetContext().Runner().Start(CoWait());
  view.Object().SetActive(false);
  frames.Run(0.01);
  EXPECT_TRUE(task.IsRunning());  // it may be loading what the object will show
  view.Object().Destroy();
  // Holds straight after Destroy(), without another frame.
  EXPECT_FALSE(task.IsRunning());
  EXPECT_EQ(TitleView::last, "Level 18!");
  frames.Run(0.01);
}

TEST_F(ContextViewTest, TheObjectEndsWithItsContext) {
  Ref<ContextView> view = CreateView();
  // The view's context is a child of this one and closes with it.
  root.reset();
  EXPECT_TRUE(view.IsGone());
  EXPECT_EQ(TitleView::last, "Level 18!");
  frames.Run(0.01);
}

TEST_F(ContextViewTest, ServicesEndWithTheScene) {
  const auto sound = std::make_shared<std::string>("Bell");
  {
    Scene game(frames);
    Context::Pointer context = Context::Create(frames.Tasks());
    context->AddValueBinding(std::make_unique<std::shared_ptr<std::string>>(sound));
    ContextView::Create(game, "Game", nullptr, std::move(context));
  }
  // The context held the second owner, so a count of 1 shows that its services went with the
  // scene.
  EXPECT_EQ(sound.use_count(), 1) << "what they use may be gone a moment later";
}

}  // namespace
}  // namespace velkor
