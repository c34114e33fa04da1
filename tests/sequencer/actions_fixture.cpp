/*
 * Sets up the world in which the action tests run: templates and an animation written to a
 * temporary folder, the component kinds, two languages, the service bindings and the registered
 * actions. ResetScene rebuilds the panel from its template, and Describe turns the whole scene
 * into text that tests compare. That text is produced by a visitor which walks the objects and the
 * fields that their components list.
 */
#include "tests/sequencer/actions_fixture.h"

#include "base/files.h"
#include "base/time/device_clock.h"
#include "config/texts/localization_config.h"
#include "config/texts/localized_text.h"
#include "engine/animation/resources.h"
#include "engine/draw/resources.h"
#include "engine/text/resources.h"
#include "sequencer/actions/actions.h"
#include "sequencer/actions/count_down_util.h"
#include "tests/support/test_context.h"

#include <fmt/format.h>

#include <fstream>

namespace velkor::sequencer {

namespace {

// Tests count on these values: Icon at x 100 and turned by 30 degrees, the 1,500 in Title, the
// half-transparent Shown and the inactive Hidden. A change here shifts expected numbers in several
// test files.
constexpr const char* kPanel = R"({ "Name": "Panel", "Position": [10, 20], "Children": [
  { "Name": "Icon", "Position": [100, 0], "Rotation": [0, 0, 30], "Components": { "Sprite": { "Color": "#FF0000FF" } } },
  { "Name": "Title", "Components": { "Text": { "Text": "1,500 chips" } } },
  { "Name": "Group", "Position": [0, 50], "Components": { "Sprite": {} }, "Children": [
    { "Name": "Shown", "Components": { "Sprite": { "Color": "#00FF0080" } } },
    { "Name": "Hidden", "Active": false, "Components": { "Sprite": {} } } ] },
  { "Name": "Fox", "Components": { "Animator": { "Animation": "Fox" } } } ] })";

constexpr const char* kPrize = R"({ "Name": "Prize", "Components": { "Sprite": {} }, "Children": [
  { "Name": "Amount", "Components": { "Text": { "Text": "0" }, "LocalizedText": {} } } ] })";

// Show alone drives this animator: true leads from Away to Here and false leads back. Tests wait
// for the state Here.
constexpr const char* kFox = R"({ "Parameters": { "Show": false }, "States": {
  "Away": { "Transitions": [ { "To": "Here", "When": { "Show": true } } ] },
  "Here": { "Length": 0.5, "Transitions": [ { "To": "Away", "When": { "Show": false } } ] } } })";

// Write hands the visitor to the component's own describe function, which calls OnField for the
// fields it lists. The text grows with each call, so one writer collects a whole scene.
class FieldWriter final : public FieldVisitor {
 public:
  void Write(Component& component) {
    text += fmt::format("  {}{}\n", component.Type().key->name, component.IsEnabled() ? "" : " off");
    // A component kind may have no describe function; then its name and whether it is enabled are
    // all that is compared.
    if (component.Type().describe) component.Type().describe(*this, component);
  }
  std::string text;

 private:
  void OnField(const Field& field) override {
    FieldContext context;
    text += fmt::format("    {}: {}\n", field.key, field.type->Write(context, field.place).ToText());
  }
};

// Parents come before their children and siblings keep their order, so a changed order shows up as
// a difference. The format {:g} keeps six significant digits, which hides rounding noise:
// 30.000001 is written as 30.
void Write(const GameObject& object, FieldWriter& writer) {
  const auto numbers = [](Vector3 v) { return fmt::format("{:g} {:g} {:g}", v.x, v.y, v.z); };
  writer.text += fmt::format("{} {} {} at {} turned {} scaled {}\n", object.Path(), object.IsActive() ? "on" : "off",
                             EnumName(object.Layer()), numbers(object.LocalPosition()), numbers(object.LocalRotation()),
                             numbers(object.LocalScale()));
  for (const auto& component : object.Components()) writer.Write(*component);
  for (const GameObject* child : object.Children()) Write(*child, writer);
}

}  // namespace

// ResetScene has to come last: it loads the Panel template from the folder and creates its
// components, which need their kinds registered and the context started.
ActionsTest::ActionsTest() {
  resources.AddFolder(folder.Path());
  // Each stream is a temporary that closes at the end of its statement, so the files are complete
  // before anything loads them.
  std::ofstream(folder / "Panel.template") << kPanel;
  std::ofstream(folder / "Prize.template") << kPrize;
  std::ofstream(folder / "Fox.animation") << kFox;
  AddAnimationComponents(components);
  AddAnimationResources(resources, components);
  AddDrawingComponents(components);
  AddTextComponents(components);
  components.Add<config::LocalizedText>("LocalizedText");
  localizer.Import({.language = "en",
                    .languageSource = {.font = {}, .data = {{"TEST/CHIPS", "{0:L} chips"}, {"TEST/PLAY", "Play"}}}});
  localizer.Import({.language = "de", .languageSource = {.font = {}, .data = {{"TEST/CHIPS", "{0:L} Chips"}}}});
  localizer.SetCurrentLanguageCode("en");

  // Objects that are members of the fixture are bound as they are, so a test can look into the
  // same pools, prefabs and localizer that the actions use.
  Start(*context, [this](TestModule& module) {
    module.Bind<Logger>().To(Logger::Get("OMBRANT")).ToName("OMBRANT");
    module.Bind<Random>().To(random);
    module.Bind<DeviceClock>().ToSelf();
    module.Bind<CountDownUtil>().ToSelf();
    module.Bind<config::Localizer>().To(localizer);
    module.Bind<config::IAssetBundleLoader>().To(bundles);
    module.Bind<IViewContainer>().To(container);
    module.Bind<ViewPools>().To(pools);
    module.Bind<CoroutineWithIdTracker>().To(tasks);
    module.Bind<CachedPrefabsModel>().To(prefabs);
  });
  AddBasicActions(actions);
  AddExtraActions(actions);
  AddCountDownAction(actions);
  ResetScene();
}

// Clears every root, including those a test added, such as a copied Fox. The panel is created with
// the context, from which its components can get their services.
void ActionsTest::ResetScene() {
  while (!scene.Roots().empty()) scene.Roots().back()->Destroy();
  scene.Instantiate(*resources.Load<Template>("Panel"), nullptr, context.get());
}

std::string ActionsTest::Describe() const {
  FieldWriter writer;
  for (const GameObject* root : scene.Roots()) Write(*root, writer);
  return writer.text;
}

// Both strings go into the JSON as they stand, so params must be a complete object with its
// braces.
std::shared_ptr<const EventSequence> ActionsTest::Item(std::string_view method, std::string_view params) {
  return Sequence(
      fmt::format(R"({{"Root": "a", "Items": [{{"Id": "a", "Method": "{}", "MethodParams": {}}}]}})", method, params));
}

}  // namespace velkor::sequencer
