#include "framework/context.h"

#include "framework/context_binding_module.h"

#include <gmock/gmock.h>

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

struct NoPostBinder : IContextPostBinder {
  void PostBindings() override {}
};

/// A module whose bindings stand in the test.
class TestModule : public ContextBindingModule {
 public:
  explicit TestModule(std::function<void(TestModule&)> bind) : bind_(std::move(bind)) {}
  using ContextBindingModule::Bind;
  using ContextBindingModule::BindFactory;
  using ContextBindingModule::GetInstance;
  using ContextBindingModule::Rebind;
  using ContextBindingModule::Unbind;

 private:
  void OnBind() override { bind_(*this); }
  std::function<void(TestModule&)> bind_;
};

struct ContextTest : testing::Test {
  FrameClock clock;
  TaskLoop loop{clock};
  Context::Pointer root = Context::Create(loop);

  static void Start(Context& context, std::function<void(TestModule&)> bind) {
    context.AddModule<TestModule>([](TestModule& m) { m.Bind<IContextPostBinder>().To<NoPostBinder>(); });
    context.AddModule<TestModule>(std::move(bind));
    context.Start();
  }
  void Frame() {
    clock.Advance(0.01);
    loop.Run();
    loop.FreeAll();
  }
};

struct IGreeter {
  virtual ~IGreeter() = default;
  virtual std::string Greet() = 0;
};
struct ICounter {
  virtual ~ICounter() = default;
  int count = 0;
};
struct Name {
  std::string text = "you";
};
struct Greeter : ICounter, IGreeter {
  INJECT(Greeter(Name& name)) : name(name) {}
  std::string Greet() override { return "Hello " + name.text; }
  Name& name;
};

TEST_F(ContextTest, OneObjectAnswersForSeveralInterfaces) {
  Start(*root, [](TestModule& m) {
    m.Bind<IGreeter>().Bind<ICounter>().To<Greeter>();
    m.Bind<Name>().ToSelf();
  });
  EXPECT_EQ(root->Get<IGreeter>().Greet(), "Hello you");
  EXPECT_EQ(dynamic_cast<Greeter*>(&root->Get<ICounter>()), dynamic_cast<Greeter*>(&root->Get<IGreeter>()));
}

struct ICard {
  virtual ~ICard() = default;
  virtual std::string Text() = 0;
};
struct Card : ICard {
  INJECT(Card(IGreeter& greeter, std::string title, int number))
      : text(fmt::format("{} {} {}", greeter.Greet(), title, number)) {}
  std::string Text() override { return text; }
  std::string text;
};
struct Deck {
  INJECT(Deck(Factory<ICard(std::string, int)>& interfaces, Factory<Card(std::string, int)>& cards))
      : first(interfaces("a", 1)), second(cards("b", 2)) {}
  std::unique_ptr<ICard> first;
  std::unique_ptr<Card> second;
};

TEST_F(ContextTest, FactoriesTakeValuesFromTheirCaller) {
  Start(*root, [](TestModule& m) {
    m.Bind<IGreeter>().To<Greeter>();
    m.Bind<Name>().ToSelf();
    m.Bind<Deck>().ToSelf();
    m.BindFactory<ICard(std::string, int)>().To<Card>();
  });
  EXPECT_EQ(root->Get<Deck>().first->Text(), "Hello you a 1");
  EXPECT_EQ(root->Get<Deck>().second->Text(), "Hello you b 2");
}

}  // namespace
}  // namespace velkor
