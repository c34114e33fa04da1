/*
 * Follows a Context through its life: modules are added, Start runs their steps, Get hands out
 * services with their constructor arguments filled in, and resetting the pointer closes it.
 * Modules, destructors and handlers report to one global list of calls, whose order most
 * expectations are about. The other tests read the wording of errors, either thrown at a request
 * or collected by CheckBindings without making the request. The list outlives a single test, so
 * SetUp empties it.
 */
#include "framework/context.h"

#include "base/exceptions.h"
#include "tests/support/test_context.h"

#include <gmock/gmock.h>

namespace velkor {
namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

std::vector<std::string> calls;

// Leaves the list empty, so the next expectation sees just what happened since this one.
std::vector<std::string> TakeCalls() { return std::exchange(calls, {}); }

// Gives a text even when nothing was thrown, so a missing exception fails the comparison of
// messages and shows up by name.
std::string MessageFrom(const std::function<void()>& action) {
  try {
    action();
  } catch (const std::exception& error) {
    return error.what();
  }
  return "nothing was thrown";
}

struct ContextTest : testing::Test {
  FrameClock clock;
  TaskLoop loop{clock};
  Context::Pointer root = Context::Create(loop);

  void SetUp() override { calls.clear(); }
  // Carries a task past one co_await NextFrame(). The clock moves first, so the tasks run in the
  // new frame.
  void Frame() {
    clock.Advance(0.01);
    loop.Run();
    loop.FreeAll();
  }
};

class Recorder : public ContextBindingModule {
 public:
  explicit Recorder(std::string name) : name_(std::move(name)) {}

 private:
  struct PostBinder : IContextPostBinder {
    void PostBindings() override { calls.push_back("post-binder"); }
  };
  void OnBind() override {
    Note("bind");
    // A context with module "A" has the post-binder that Start demands; one with just "B" lacks
    // it. Tests choose the name accordingly.
    if (name_ == "A") Bind<IContextPostBinder>().To<PostBinder>();
  }
  void OnPostBind() override { Note("post-bind"); }
  void OnInit() override { Note("init"); }
  void OnLaunch() override { Note("launch"); }
  void OnRemove() override { Note("remove"); }
  void Note(const char* step) { calls.push_back(name_ + " " + step); }
  std::string name_;
};

// The steps interleave by step and not by module: both modules bind before either gets its
// post-bind, and the post-binder runs between the last post-bind and the first init.
TEST_F(ContextTest, EachStepRunsForAllModulesBeforeTheNext) {
  root->AddModule<Recorder>("A");
  root->AddModule<Recorder>("B");
  root->Start();
  EXPECT_THAT(TakeCalls(), ElementsAre("A bind", "B bind", "A post-bind", "B post-bind", "post-binder", "A init",
                                       "B init", "A launch", "B launch"));
  EXPECT_EQ(MessageFrom([&] { root->AddModule<Recorder>("C"); }), "Cannot add module after starting Context");
  EXPECT_EQ(MessageFrom([&] { root->Start(); }), "Cannot start context twice");

  Subscription listening = root->Get<ContextDestroyedSignal>().AddListener([] { calls.push_back("destroyed"); });
  // Closing announces itself first, then removes the modules in the order they were added, not in
  // reverse.
  root.reset();
  EXPECT_THAT(TakeCalls(), ElementsAre("destroyed", "A remove", "B remove"));
}

// The first module closes the context while it is binding, so Start has to notice this before it
// turns to the next module: "A" must not even note its bind.
TEST_F(ContextTest, GoesNoFurtherWhenAModuleClosesIt) {
  root->AddModule<TestModule>([this](TestModule&) { root.reset(); });
  root->AddModule<Recorder>("A");
  root->Start();
  EXPECT_THAT(TakeCalls(), IsEmpty());
}

TEST_F(ContextTest, NeedsAPostBinder) {
  root->AddModule<Recorder>("B");
  EXPECT_THAT(MessageFrom([&] { root->Start(); }), HasSubstr("velkor::IContextPostBinder, which no module"));
  // The missing post-binder is noticed after both binding steps and before any init, so no module
  // has been initialised when Start throws.
  EXPECT_THAT(TakeCalls(), ElementsAre("B bind", "B post-bind"));
}

struct IGreeter {
  virtual ~IGreeter() = default;
  virtual std::string Greet() = 0;
};
struct ICounter {
  virtual ~ICounter() = default;
  int count = 0;
};
struct Place {
  explicit Place(std::string name) : name(std::move(name)) {}
  std::string name;
};
// Has two unrelated bases, so its two interfaces are different parts of one object. Tests tell
// whether it is the same object by its count or by a dynamic_cast, not by comparing addresses
// across interfaces.
struct Greeter : ICounter, IGreeter {
  INJECT(Greeter(Place& place)) : place(place) {}
  std::string Greet() override { return "Hello " + place.name; }
  Place& place;
};
struct Shouter : IGreeter {
  std::string Greet() override { return "HELLO"; }
};

TEST_F(ContextTest, OneObjectAnswersForSeveralInterfaces) {
  Start(*root, [](TestModule& m) {
    m.Bind<ICounter>().Bind<IGreeter>().To<Greeter>();
    m.Bind<Place>().To(std::make_unique<Place>("home"));
  });
  EXPECT_EQ(root->Get<IGreeter>().Greet(), "Hello home");
  root->Get<ICounter>().count = 5;
  // The count written through ICounter is read back through IGreeter; two separate objects would
  // give 0.
  EXPECT_EQ(dynamic_cast<Greeter&>(root->Get<IGreeter>()).count, 5);
}

TEST_F(ContextTest, ALaterModuleReplacesABindingOnlyOnPurpose) {
  const TestModule::Bindings bind = [](TestModule& m) { m.Bind<IGreeter>().To<Shouter>(); };
  root->AddModule<TestModule>(bind);
  root->AddModule<TestModule>([](TestModule& m) { m.Rebind<IGreeter>().To<Greeter>(); });
  // Rebind also works where nothing was bound before: no earlier module has a Place.
  root->AddModule<TestModule>([](TestModule& m) { m.Rebind<Place>().To(std::make_unique<Place>("work")); });
  Start(*root);
  EXPECT_EQ(root->Get<IGreeter>().Greet(), "Hello work");

  Context::Pointer twice = Context::Create(loop);
  twice->AddModule<Recorder>("A");
  // Two plain Binds of one type clash, and the message has to name both sides and the way out.
  EXPECT_THAT(
      MessageFrom([&] { Start(*twice, [](TestModule& m) { m.Bind<IContextPostBinder>().To<EmptyPostBinder>(); }); }),
      AllOf(HasSubstr("velkor::IContextPostBinder is bound by the context's owner and again by"),
            HasSubstr("Recorder; to replace it, use Rebind")));
}

TEST_F(ContextTest, ABindingAfterOnBindIsAnError) {
  struct Late : ContextBindingModule {
    void OnBind() override {}
    // One step too late: bindings belong in OnBind, and the error names the module that broke this
    // rule.
    void OnInit() override { Bind<IGreeter>().To<Shouter>(); }
  };
  root->AddModule<Late>();
  EXPECT_THAT(MessageFrom([&] { Start(*root); }),
              AllOf(HasSubstr("IGreeter is bound by"), HasSubstr("Late after its OnBind")));
}

enum class Kind { Left };
// Asks for two Places whose names read alike, one a text and the other an enum value. They have to
// stay separate keys.
struct Traveller {
  INJECT(Traveller(Named<Place, "Left"> from, Named<Place, Kind::Left> to)) : way(from->name + " to " + to->name) {}
  std::string way;
};

TEST_F(ContextTest, NamesTellBindingsApart) {
  Start(*root, [](TestModule& m) {
    m.Bind<Place>().To(std::make_unique<Place>("a text")).ToName("Left");
    m.Bind<Place>().To(std::make_unique<Place>("a value")).ToName(Kind::Left);
    m.Bind<Traveller>().ToSelf();
  });
  EXPECT_EQ(root->Get<Traveller>().way, "a text to a value");
  // A request without a name does not fall back to a named binding.
  EXPECT_EQ(root->TryGet<Place>(), nullptr);
}

// Three kinds of sharing: a CrossContext binding is seen by descendants, a PerContext one gives
// each context its own object, and a plain one stays invisible to children.
TEST_F(ContextTest, ChildrenShareOrMakeTheirOwn) {
  Start(*root, [](TestModule& m) {
    m.Bind<Place>().To(std::make_unique<Place>("root")).CrossContext();
    m.Bind<IGreeter>().Bind<ICounter>().To<Greeter>().PerContext();
    m.Bind<Shouter>().ToSelf();
  });
  Context::Pointer child = Context::Create(*root), grandchild = Context::Create(*child);
  // Hides the root's Place from here downwards. The child's own Greeter is therefore given
  // "child", and the grandchild, which binds nothing itself, finds this same Place.
  Start(*child, [](TestModule& m) { m.Bind<Place>().To(std::make_unique<Place>("child")).CrossContext(); });
  Start(*grandchild);

  EXPECT_EQ(root->Get<IGreeter>().Greet(), "Hello root");
  EXPECT_EQ(child->Get<IGreeter>().Greet(), "Hello child");
  EXPECT_NE(&grandchild->Get<ICounter>(), &child->Get<ICounter>());
  EXPECT_EQ(&grandchild->Get<Place>(), &child->Get<Place>());
  EXPECT_EQ(child->TryGet<Shouter>(), nullptr);
}

// A needs C, C needs B and B needs A, a ring that cannot be built. C is declared ahead so that A
// can name it.
struct C;
struct A {
  INJECT(A(C& c));
};
struct B {
  INJECT(B(A& a)) { (void)a; }
};
struct C {
  INJECT(C(B& b)) { (void)b; }
};
A::A(C&) {}
struct Late {
  // Lazy puts off the request until the greeter is used, so Late can be made although its greeter
  // cannot.
  INJECT(Late(Lazy<IGreeter> greeter)) : greeter(greeter) {}
  Lazy<IGreeter> greeter;
};

TEST_F(ContextTest, ErrorsNameTheTypesAndWhoAsked) {
  Start(*root, [](TestModule& m) {
    m.Bind<A>().ToSelf();
    m.Bind<B>().ToSelf();
    m.Bind<C>().ToSelf();
    m.Bind<IGreeter>().To<Greeter>();
    m.Bind<Late>().ToSelf();
  });
  // The chain starts at the type asked for and ends at the one met a second time: A, C, B, A.
  EXPECT_THAT(MessageFrom([&] { root->Get<A>(); }), HasSubstr("A needs velkor::(anonymous namespace)::C needs "
                                                              "velkor::(anonymous namespace)::B needs "
                                                              "velkor::(anonymous namespace)::A, which is being made"));
  // The failure comes with the use of the greeter, after Late has been made, yet the chain still
  // begins with Late.
  EXPECT_THAT(MessageFrom([&] { root->Get<Late>().greeter->Greet(); }),
              HasSubstr("Late needs velkor::(anonymous namespace)::Greeter needs "
                        "velkor::(anonymous namespace)::Place, which no module"));
  EXPECT_EQ(root->CheckBindings().size(), 5);  // Late only fails at what it asks for later
}

// Takes a narrower set than Guide holds. Guide lists Uses<Place> inside its own Uses, and that
// lets it pass its services on to here.
std::string GreetFrom(Uses<Place> services) { return "From " + services.Get<Place>().name; }

struct Guide {
  // The pointer marks ICounter as optional: when unbound, it comes back as null and the check does
  // not complain. IGreeter is required.
  INJECT(Guide(Uses<Uses<Place>, IGreeter, ICounter*> services)) : services(services) {}
  Uses<Uses<Place>, IGreeter, ICounter*> services;
};

TEST_F(ContextTest, TheCheckFindsWhatAClassMayLookUp) {
  Start(*root, [](TestModule& m) {
    m.Bind<Place>().To(std::make_unique<Place>("here"));
    m.Bind<Guide>().ToSelf();
  });
  EXPECT_EQ(GreetFrom(root->Get<Guide>().services), "From here");
  EXPECT_EQ(root->Get<Guide>().services.TryGet<ICounter>(), nullptr);
  // Guide can be made and used without an IGreeter, so nothing but the check reveals the gap
  // before the first lookup.
  EXPECT_THAT(root->CheckBindings(), ElementsAre(HasSubstr("Guide needs velkor::(anonymous namespace)::IGreeter")));
}

struct Page {
  // The number comes from the factory's caller and the Place from the context, so just the Place
  // can be missing from the bindings.
  INJECT(Page(int number, Place& place)) { (void)number, (void)place; }
};
struct Book {
  INJECT(Book(Factory<Page(int)>& pages)) { (void)pages; }
};

// No page is ever made here. The check has to look through the factory in Book's constructor to
// find that Page lacks its Place.
TEST_F(ContextTest, TheCheckFindsWhatOnlyAFactorysObjectsNeed) {
  Start(*root, [](TestModule& m) { m.Bind<Book>().ToSelf(); });
  EXPECT_THAT(root->CheckBindings(), ElementsAre(HasSubstr("Page needs velkor::(anonymous namespace)::Place")));
}

template <int kNumber>
struct Noted {
  // Notes the end of an object by its number. First, Second and Third each need the one before, so
  // the numbers show the order of destruction.
  ~Noted() { calls.push_back(std::to_string(kNumber)); }
};
struct First : Noted<1> {};
struct Second : Noted<2> {
  INJECT(Second(First&)) {}
};
struct Third : Noted<3> {
  INJECT(Third(Second&)) {}
  std::string text = "closed";
};

// Takes the caller's own pointer by reference, so the reset closes the very context that runs this
// task. The service must stay readable until the next wait, and from that wait the task must not
// return.
Task<> CoClose(Context::Pointer& context, Third& service) {
  co_await NextFrame();
  context.reset();
  calls.push_back(service.text);
  co_await NextFrame();
  calls.push_back("not stopped");
}

TEST_F(ContextTest, ClosesFromInsideItsOwnTask) {
  Start(*root);
  Context::Pointer child = Context::Create(*root);
  Start(*child, [](TestModule& m) {
    m.Bind<First>().ToSelf();
    m.Bind<Second>().ToSelf();
    m.Bind<Third>().ToSelf();
  });
  TaskHandle task = child->Runner().Start(CoClose(child, child->Get<Third>()));
  Frame();
  EXPECT_EQ(task.Outcome(), TaskOutcome::Stopped);
  Frame();
  // "closed" comes first because the services outlive the running step. Then each object goes
  // before the one it was given: 3, 2, 1.
  EXPECT_THAT(TakeCalls(), ElementsAre("closed", "3", "2", "1"));
}

TEST_F(ContextTest, AParentClosesItsChildrenFirst) {
  Start(*root, [](TestModule& m) { m.Bind<First>().ToSelf().CrossContext(); });
  Context::Pointer child = Context::Create(*root);
  Start(*child, [](TestModule& m) { m.Bind<Second>().ToSelf(); });
  // Makes Second in the child and, for it, First in the root, so that closing has one object to
  // end on each level.
  child->Get<Second>();
  root.reset();
  Frame();
  EXPECT_THAT(TakeCalls(), ElementsAre("2", "1"));
  // The child's pointer is still set, but its context was closed along with the root and takes no
  // children any more.
  EXPECT_THROW(Context::Create(*child), std::logic_error);
}

struct ErrorList : IExceptionHandler {
  void Handle(const std::exception_ptr& error) override { calls.push_back(MessageOf(error)); }
};

Task<> CoFail() {
  // Waits a frame so that the error arises inside the loop, where no caller could catch it, and
  // not within Start.
  co_await NextFrame();
  throw std::runtime_error("No coins");
}

TEST_F(ContextTest, ErrorsOfItsTasksGoToTheExceptionHandler) {
  // Shared across contexts because the failing task runs in the child, which binds no handler of
  // its own.
  Start(*root, [](TestModule& m) { m.Bind<IExceptionHandler>().To<ErrorList>().CrossContext(); });
  Context::Pointer child = Context::Create(*root);
  child->Runner().Start(CoFail());
  Frame();
  EXPECT_THAT(TakeCalls(), ElementsAre("No coins"));
}

struct ICard {
  virtual ~ICard() = default;
  virtual std::string Text() = 0;
};
struct Card : ICard {
  // Mixes both sources. The two Places differ in constness, which decides whether a Place given by
  // the caller fills the first parameter or the second.
  INJECT(Card(std::string title, const Place& place, Place& other, int& counter))
      : text(title + " at " + place.name + " and " + other.name) {
    ++counter;
  }
  std::string Text() override { return text; }
  std::string text;
};
struct Deck {
  INJECT(Deck(Factory<ICard(std::string, const Place&, int&)>& interfaces, Factory<Card(std::string, int&)>& cards))
      : interfaces(interfaces), cards(cards) {}
  Factory<ICard(std::string, const Place&, int&)>& interfaces;
  Factory<Card(std::string, int&)>& cards;
};

TEST_F(ContextTest, FactoriesTakeValuesFromTheirCallerAndServicesFromTheContext) {
  Start(*root, [](TestModule& m) {
    m.Bind<Place>().To(std::make_unique<Place>("home"));
    m.Bind<Deck>().ToSelf();
    // An interface does not tell which class to make, so its factory needs a binding. The factory
    // of Card itself works without one.
    m.BindFactory<ICard(std::string, const Place&, int&)>().To<Card>();
  });
  int counter = 0;
  const Place work("work");
  // The caller's const Place fills the const parameter, and the other Place comes from the
  // context.
  EXPECT_EQ(root->Get<Deck>().interfaces("Ace", work, counter)->Text(), "Ace at work and home");
  EXPECT_EQ(root->Get<Deck>().cards("Ten", counter)->Text(), "Ten at home and home");
  // Both cards raised the caller's own variable, so the reference went through the factory without
  // being copied.
  EXPECT_EQ(counter, 2);
}

}  // namespace
}  // namespace velkor
