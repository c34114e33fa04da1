#include "framework/framework_bindings.h"

#include "framework/context.h"
#include "framework/loading_progress.h"

#include <gmock/gmock.h>

namespace velkor {
namespace {

struct EmptyPostBinder : IContextPostBinder {
  void PostBindings() override {}
};

TEST(FrameworkBindingsTest, EveryContextSeesTheSameServices) {
  FrameClock clock;
  TaskLoop loop(clock);
  EmptyPostBinder postBinder;
  Context::Pointer root = Context::Create(loop);
  root->AddValueBinding<IContextPostBinder>(postBinder);
  root->AddModule<FrameworkBindings>();
  root->Start();
  EXPECT_THAT(root->CheckBindings(), testing::IsEmpty());

  Context::Pointer game = Context::Create(*root);
  EXPECT_EQ(&game->Get<LoadingProgressModel>(), &root->Get<LoadingProgressModel>());
}

}  // namespace
}  // namespace velkor
