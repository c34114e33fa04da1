/*
 * Checks that the framework's bindings are complete and reach child contexts.
 */
#include "framework/framework_bindings.h"

#include "framework/loading_progress.h"
#include "tests/support/test_context.h"

#include <gmock/gmock.h>

namespace velkor {
namespace {

TEST(FrameworkBindingsTest, EveryContextSeesTheSameServices) {
  FrameClock clock;
  TaskLoop loop(clock);
  Context::Pointer root = Context::Create(loop);
  root->AddModule<FrameworkBindings>();
  Start(*root);
  EXPECT_THAT(root->CheckBindings(), testing::IsEmpty());

  // Has no modules and is not started, so the model it finds must be the root's.
  Context::Pointer game = Context::Create(*root);
  EXPECT_EQ(&game->Get<LoadingProgressModel>(), &root->Get<LoadingProgressModel>());
}

}  // namespace
}  // namespace velkor
