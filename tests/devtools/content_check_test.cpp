/*
 * Builds a small set of documents, templates, bundles and scripts in a temporary folder and checks
 * which mistakes the content check reports for it. The fixture's constructor writes the files and
 * registers the known types and names, so that a plain card has no mistakes. A test adds documents
 * with Give and then calls Check, which writes the card, runs the check of the content and after
 * it the check of the names, and returns both as lines of text. Because the card is valid by
 * itself, each line comes from what the test has put in.
 */
#include "devtools/content_check/content_check.h"

#include "base/async/workers.h"
#include "base/files.h"
#include "config/document_types.h"
#include "config/known_names.h"
#include "devtools/content_check/name_check.h"
#include "engine/content.h"
#include "sequencer/playback/event_names.h"
#include "startup/engine.h"
#include "tests/support/temporary_folder.h"
#include "ui/elements/element_config.h"

namespace velkor::devtools {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// Holds a minimal content without mistakes, to which each test adds its own.
struct ContentCheckTest : testing::Test {
  ContentCheckTest() {
    startup::AddAllResources(resources, engine.components, engine.textures, engine.audio);
    // The bundle cards gets audio/Ding through its dependency on shared, while Loose is in a
    // bundle that cards doesn't depend on. Several tests rely on this difference.
    WriteFile(folder / "bundles/all.json", R"({"cards": {"Files": ["Card.*"], "Dependencies": ["shared"]},
                                               "shared": {"Files": ["audio/*"]}, "other": {"Files": ["Loose.*"]}})");
    WriteFile(folder / "resources/Card.template",
              R"({"Components": {"Text": {"Font": "Names"}},
                  "Children": [{"Name": "Title", "Components": {"Text": {"Font": "Names"}}}]})");
    WriteFile(folder / "resources/Fonts/Names.font", R"({"File": "Names.ttf"})");
    Resources game;
    AddContent(game);
    // The font has to be a real one, so it is copied from the game's own content under the name
    // that Names.font refers to.
    WriteFile(folder / "resources/Fonts/Names.ttf", *ReadFile(*game.FindFile("Fonts/LeckerliOne-Regular.ttf", {""})));
    WriteFile(folder / "resources/Loose.template", "{}");
    WriteFile(folder / "sound/cards/Ding.score", "");
    // The folder is added after its files have been written.
    resources.AddFolder(folder / "resources");
    auto& types = engine.features.Table<config::DocumentTypes>();
    types.Add<ui::ElementConfig>("Card");
    types.AddAction<ui::ElementConfig>("Coupon", "Element");
    // Views whose names fit this pattern are made by code, so no template has to contain them.
    types.AddCodeView("FromCode*");
    engine.features.Table<sequencer::EventNames>().Add({"Init"});
    // Most cards here don't use the preset Open; naming it as used keeps it from being reported in
    // each test.
    engine.features.Table<config::KnownNames>().Add("used preset", {"Open"});
    Give("Languages", R"({"AvailableLanguages": [{"Code": "en"}, {"Code": "de"}]})");
    Give("EventActionPresets",
         R"({"Presets": [{"PresetId": "Open", "Action": {"System": "Coupon", "SystemType": "Element"}}]})");
  }

  // Adds a document or replaces the one with the same id. Its file is called after the id, which
  // is why the expected mistakes begin with names such as "Card.json".
  void Give(const std::string& id, std::string_view json) {
    content.documents[id] = {Json::Parse(json), {{id + ".json", {}}}};
  }
  /// The mistakes of a card with one view and these further members.
  std::vector<std::string> Check(const std::string& members) {
    // The members are put into the JSON as they are, after a comma, so they must be at least one
    // valid member and must not end in a comma.
    Give("Card", R"({"Decorations": [{"Id": "Card", "Prefab": {"Bundle": "cards", "Asset": "Card"}}],
                     "Views": [{"GameObjectName": "Top", "InstantiatableId": "Card"}], )" +
                     members + "}");
    std::vector<std::string> lines;
    // This collects names while CheckContent runs, so FindMistakes has to be called after it. Its
    // lines therefore come last, which the tests that compare an order depend on.
    NameCheck names;
    for (const ContentMistake& mistake : CheckContent(content, engine.features, names))
      lines.push_back(mistake.ToText());
    for (const ContentMistake& mistake : names.FindMistakes()) lines.push_back(mistake.ToText());
    return lines;
  }
  // Gives the members for a sequence Init with a single item. The doubled braces are single ones
  // in the result, as fmt reads a single brace as a placeholder.
  static std::string Item(std::string_view method, std::string_view params) {
    return fmt::format(R"("EventSequences": [{{"Id": "Init", "Root": "a", "Items": [
                         {{"Id": "a", "Method": "{}", "MethodParams": {{{}}}}}]}}])",
                       method, params);
  }

  // The order of these members matters: the engine is built from the workers, the templates from
  // the engine and the resources, and the content from the folder and the resources. C++ builds
  // them in the order of their declaration, before the constructor's body fills them.
  Workers workers{0};
  startup::Engine engine{workers, nullptr};
  TemporaryFolder folder;
  Resources resources;
  Templates templates{engine.frames, engine.components, resources};
  Content content{{}, folder.Path(), resources};
};

TEST_F(ContentCheckTest, WhatCanWorkIsNoMistake) {
  // Title is a child in the template, FromCode2 fits the pattern for views made by code, and the
  // names with "@" and "^" can't be looked up in this card, so none of the four may be reported.
  EXPECT_THAT(Check(Item("SetActive", R"("Targets": ["Top/Title", "Top/FromCode2/Deep", "@Target", "^Hud/Chips"])")),
              ElementsAre());
  // The asset isn't listed in cards itself but in shared, on which cards depends.
  EXPECT_THAT(Check(R"("ViewPools": [{"Prefab": {"Bundle": "cards", "Asset": "audio/Ding"}}])"), ElementsAre());
}

TEST_F(ContentCheckTest, EachKindOfMistakeIsNamedWithItsFileAndKey) {
  // Gives the members for a button with one action, whose own members are the argument.
  const auto button = [](std::string_view action) {
    return fmt::format(R"("ButtonsActions": [{{"GameObjectPath": "Top", "Actions": [{{{}}}]}}])", action);
  };
  const std::pair<std::string, std::string> cases[] = {
      {R"("UsesAnchors": "maybe")", "UsesAnchors"},
      {R"("ViewPools": [{"PoolSise": 3}])", "ViewPools[0].PoolSise: there is no such key"},
      {Item("Dance", ""), R"(EventSequences[Init].Items[a]: Method: there is no action "Dance")"},
      {Item("Log", R"("Text": "@Amunt")"), R"(events have no value "Amunt")"},
      {Item("SetActive", R"("Target": "Top/Titel")"), R"(MethodParams.Target: there is no view "Top/Titel")"},
      {Item("SetText", R"("Target": "Top", "Text": "META/NONE")"), R"(there is no text "META/NONE")"},
      {button(R"("Preset": "Hom")"), R"(ButtonsActions[0].Actions[0].Preset: there is no preset "Hom")"},
      {button(R"("System": "Dialogue")"), R"(there is no action system "Dialogue")"},
      {button(R"("System": "Game", "BindingModules": ["wayz"])"), R"(there is no binding module "wayz")"},
      {button(R"("Preset": "Open", "ActionId": "Gift")"), R"(ActionId: there is no document "Gift")"},
      {R"("ViewPools": [{"Prefab": {"Bundle": "cards", "Asset": "Loose"}}])",
       R"("Loose" is not in the bundle "cards")"},
      {R"("ViewPools": [{"Prefab": {"Bundle": "cards", "Asset": "Crad"}}])", R"(there is no asset "Crad")"},
  };
  for (const auto& [members, mistake] : cases) {
    // ElementsAre with one matcher demands exactly one mistake, so a single error may not bring
    // others with it.
    EXPECT_THAT(Check(members), ElementsAre(testing::AllOf(testing::StartsWith("Card.json: "), HasSubstr(mistake))));
  }
}

TEST_F(ContentCheckTest, ScriptsMustLoad) {
  // The script can be parsed but fails when it runs, and the mistake must name its line.
  Give("Script", R"json({"Lua": "error('no')"})json");
  EXPECT_THAT(Check(R"("LuaScriptIds": ["Script"])"), ElementsAre(HasSubstr("Script.json: line 1: no")));
}

// Half breaks off inside the function Ring. Other calls Ring, which must not be reported, because
// the unreadable script may define it; the wrong name behind Ombr is reported all the same.
TEST_F(ContentCheckTest, WhatAnUnreadableScriptMayHaveIsNotMissingElsewhere) {
  Give("Half", R"json({"Lua": "x = 1\nfunction Ring"})json");
  Give("Other", R"json({"Lua": "Ring()\nOmbr.Rnig()"})json");
  EXPECT_THAT(
      Check(R"("LuaScriptIds": ["Half", "Other"], "Veiws": [])"),
      testing::UnorderedElementsAre(HasSubstr("Half.json: Half:2: "), HasSubstr("Other.json: line 2: Ombr has no"),
                                    HasSubstr("Card.json: Veiws: there is no such key")));
  EXPECT_FALSE(content.isComplete) << "what compares it with the rules may lack the script, too";
}

// The names are put together while the script runs, so they can't be found by reading it. The
// handlers have to be called, and with different events to reach both sides of a condition.
TEST_F(ContentCheckTest, HandlersAreTriedWithSeveralEvents) {
  engine.features.Table<sequencer::EventNames>().Add({"Intro", "CardWon"});
  Give("Script", Json::Object({{"Lua", R"(
local function Play(name) Ombr.PlaySound({ ["audio/" .. name] = "cards" }) end
local function Show(path) Ombr.SetActive("Top/" .. path, true) end
function EVENT_Intro(event)
  Play("Ding")
  if event.Symbol == "Bell" then Play("Dong") end
  Show(event.RowIndex == 1 and "Title" or "FromCode1")
end
function EVENT_CardWon(event) Show("Titel") end)"}})
                     .ToText());
  EXPECT_THAT(
      Check(R"("LuaScriptIds": ["Script"])"),
      testing::UnorderedElementsAre(HasSubstr(R"(line 6: there is no asset "audio/Dong")"),
                                    HasSubstr(R"(line 9: there is no view "Top/Titel"; did you mean "Title"?)")));
}

TEST_F(ContentCheckTest, ScriptsNameWhatThereIs) {
  engine.features.Table<sequencer::EventNames>().Add({"Intro", "Outro", "CardWon"});
  // The clash of a script's handler with a sequence of the same name, expected for Intro below, is
  // checked under this setting.
  WriteFile(folder / "AppConfig.json", R"({"EVENT_EXECUTOR_TYPE": "JsonPreferred"})");
  Give("Script", Json::Object({{"Lua", R"(
-- Ombr.NotCalled() in a comment
local title = "Top/Title"
function EVENT_CardWon_Instant() Ombr.SetText({ "Top/Titel", title }, "Top/" .. title) end
function EVENT_CardWno() Ombr.SetTxt("Top") end
function EVENT_Intro() Ombr.CloneView("Top", "Top", "Copy") Ombr.SetActive("Copy", true) end)"}})
                     .ToText());
  EXPECT_THAT(
      Check(R"("LuaScriptIds": ["Script"], "EventSequences": [{"Id": "Intro", "Root": "a", "Items": [{"Id": "a"}]}])"),
      testing::UnorderedElementsAre(HasSubstr(R"(line 4: there is no view "Top/Titel"; did you mean "Title"?)"),
                                    HasSubstr(R"(line 5: Ombr has no "SetTxt"; did you mean "SetText"?)"),
                                    HasSubstr(R"(line 5: nothing raises the event "CardWno"; did you mean "CardWon"?)"),
                                    HasSubstr(R"(line 6: EventSequences of Card has "Intro", too)")));
}

// Child has no type of its own: it is read as an element because the card's Elements refer to it,
// and its $theme$ is filled from the model named beside it.
TEST_F(ContentCheckTest, DocumentsAreReadAsWhatRefersToThemWithTheirModels) {
  Give("Child", R"({"Veiws": [], "Decorations": [{"Id": "A", "Prefab": {"Bundle": "$theme$", "Asset": "Card"}}]})");
  // With this value the decoration looks for Card in the bundle other, which has just Loose.
  Give("Model", R"({"Variables": {"theme": "other"}})");
  Give("Orphan", "{}");
  EXPECT_THAT(
      Check(R"("Elements": [{"Id": "C", "ConfigId": "Child", "ModelId": "Model"}])"),
      ElementsAre(HasSubstr(R"(Child.json: Decorations[A].Prefab: "Card" is not in the bundle "other")"),
                  HasSubstr("Child.json: Veiws: there is no such key"), HasSubstr("Orphan.json: nothing names")));
}

// One document is used with three models, and a mistake that depends on the model must name it.
TEST_F(ContentCheckTest, TemplatesThatVariablesChooseAreCheckedWithEachModel) {
  Give("Child", R"({"Decorations": [{"Id": "A", "Prefab": {"Bundle": "$bundle$", "Asset": "$art$"}}],
                    "Views": [{"GameObjectName": "Top", "InstantiatableId": "A"}],
                    "ButtonsActions": [{"GameObjectPath": "Top/Title", "Actions": [{"Preset": "Open"}]}]})");
  // A variable may contain another: $art$ gives $name$, which gives Card. This model must cause no
  // mistake.
  Give("Fits", R"({"Variables": {"bundle": "cards", "art": "$name$", "name": "Card"}})");
  // Loose exists in the bundle other, but its template is empty, so the button's view Top/Title is
  // missing with this model alone.
  Give("NoTitle", R"({"Variables": {"bundle": "other", "art": "Loose"}})");
  // The misspelled atr leaves $art$ without a value, so no template can be chosen.
  Give("Typo", R"({"Variables": {"bundle": "cards", "atr": "Card"}})");
  EXPECT_THAT(Check(R"("Elements": [{"ConfigId": "Child", "ModelId": "Fits"}, {"ConfigId": "Child", "ModelId": "Typo"},
                                    {"ConfigId": "Child", "ModelId": "NoTitle"}])"),
              ElementsAre(HasSubstr(R"(there is no view "Top/Title" (with the model NoTitle))"),
                          HasSubstr(R"(a variable of "$art$" has no value (with the model Typo))")));
}

TEST_F(ContentCheckTest, AWrongValueDoesNotHideOtherMistakes) {
  // A wrong text, a number in place of a list and an unknown key must each be reported, even
  // though the first already makes the document invalid.
  EXPECT_THAT(Check(R"("UsesAnchors": "maybe", "ViewPools": 3, "Elemnts": [])"),
              testing::UnorderedElementsAre(HasSubstr("UsesAnchors"), HasSubstr("ViewPools"), HasSubstr("Elemnts")));
}

TEST_F(ContentCheckTest, OfTheFilesOfAMergedDocumentTheFaultyOneIsNamed) {
  // The merged document is given together with its two sources. The mistake names b.json, where
  // the wrong bundle is written, but the index 1 is its place in the merged list; in b.json itself
  // it would be 0.
  content.documents["PreloadItems"] = {Json::Parse(R"({"PreloadBundles": ["cards", "crads"]})"),
                                       {{"a.json", Json::Parse(R"({"PreloadBundles": ["cards"]})")},
                                        {"b.json", Json::Parse(R"({"PreloadBundles": ["crads"]})")}}};
  EXPECT_THAT(Check(R"("UsesAnchors": true)"),
              ElementsAre(R"(b.json: PreloadBundles[1]: there is no bundle "crads"; did you mean "cards"?)"));
}

// The languages are compared with each other: PLAY is missing in German, and WON has {0:L} in one
// language but {0} in the other, so the format belongs to the comparison, too.
TEST_F(ContentCheckTest, ATextMustBeThereWithItsItemsInEveryLanguage) {
  Give("Localization_en_default",
       R"({"Language": "en", "LanguageSource": {"Data": [{"Key": "META/PLAY", "Value": "Play"},
                                                                  {"Key": "META/WON", "Value": "{0:L} of {1}"}]}})");
  Give("Localization_de_default",
       R"({"Language": "de", "LanguageSource": {"Data": [{"Key": "META/WON", "Value": "{0} von {1}"}]}})");
  EXPECT_THAT(Check(R"("UsesAnchors": true)"),
              ElementsAre(R"(Localization_en_default.json: META/PLAY: there is no text in "de")",
                          R"(Localization_en_default.json: META/WON: the items in "en" differ from those in "de")"));
}

}  // namespace
}  // namespace velkor::devtools
