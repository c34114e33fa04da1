/*
 * Measures a context's whole life: binding 100 services, constructing them through injection and
 * destroying them. The services form a chain in which asking for the last one reaches back to the
 * first four, which need nothing.
 */
#include "framework/context.h"
#include "framework/context_binding_module.h"

#include <benchmark/benchmark.h>

namespace velkor {
namespace {

constexpr int kServices = 100;

/// Each needs four others: the ones before it.
template <int kNumber>
struct Service {
  // The sum makes the result depend on every injected service: number 4 gets 1 + 1 + 1 + 1 = 4,
  // number 5 gets 7. Large numbers wrap around, which is well defined for unsigned.
  INJECT(Service(Service<kNumber - 1>& a, Service<kNumber - 2>& b, Service<kNumber - 3>& c, Service<kNumber - 4>& d))
      : sum(a.sum + b.sum + c.sum + d.sum) {}
  unsigned sum;
};
// Ends the recursion, as numbers below 4 lack four predecessors.
template <int kNumber>
  requires(kNumber < 4)
struct Service<kNumber> {
  unsigned sum = 1;
};

class ManyServices : public ContextBindingModule {
 private:
  struct PostBinder : IContextPostBinder {
    void PostBindings() override {}
  };
  void OnBind() override {
    Bind<IContextPostBinder>().To<PostBinder>();
    // Expands 0 to 99 at compile time, because the number is a template argument and a normal loop
    // couldn't supply it.
    [this]<int... kNumber>(std::integer_sequence<int, kNumber...>) {
      (Bind<Service<kNumber>>().ToSelf(), ...);
    }(std::make_integer_sequence<int, kServices>());
  }
};

/// Binds, makes and destroys a game's worth of services.
void BuildContext(benchmark::State& state) {
  FrameClock clock;
  TaskLoop loop(clock);
  for (auto _ : state) {
    Context::Pointer context = Context::Create(loop);
    context->AddModule<ManyServices>();
    context->Start();
    benchmark::DoNotOptimize(context->Get<Service<kServices - 1>>().sum);
    context.reset();
    loop.FreeAll();
  }
}
BENCHMARK(BuildContext)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace velkor
