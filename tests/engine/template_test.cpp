/*
 * Writes templates and texts into a temporary folder, checks them through Templates, loads them
 * through Resources and puts copies into a Scene. The small components below tell their fields and
 * messages through Describe, which ties names in the JSON to members and methods. The tests follow
 * a file from there to the finished objects, to the texts of its mistakes, to the receivers of a
 * message and to the moment when a resource is freed.
 */
#include "base/files.h"
#include "base/log/log_capture.h"
#include "engine/templates/fields.h"
#include "engine/templates/templates.h"
#include "tests/support/temporary_folder.h"

#include <gmock/gmock.h>

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// The defaults differ from the values in the templates, so a test can tell a field that was left
// out from one that was read.
class Label final : public Component {
 public:
  std::string text = "none";
  int size = 10;
  friend void Describe(Fields& f, Label& l) { f("Text", l.text)("Size", l.size); }
};

// Has both kinds of reference: a Ref is filled from a path to an object in the same template, a
// Shared from the name of a resource.
class Dialog final : public Component {
 public:
  void Collect() {
    // Counted before the callback, so a call that throws counts as well.
    ++collected;
    if (onCollect) onCollect();
  }
  // Adds to the same counter as Collect, so one number shows both messages: 1 from Collect and 5
  // from Choose make 6.
  void Choose(int choice) { collected += choice; }

  Ref<Label> title;
  Ref<GameObject> body;
  Shared<Template> row;
  Shared<TextAsset> note;
  int collected = 0;
  std::function<void()> onCollect;
  friend void Describe(Fields& f, Dialog& d) {
    f("Title", d.title)("Body", d.body)("Row", d.row)("Note", d.note);
    f.Message("Collect", &Dialog::Collect).Message("Choose", &Dialog::Choose);
  }
};

// Takes the same message as Dialog, so that one Send has two receivers. The fixture doesn't
// register it, so tests add it in code and not through a template.
class OtherDialog final : public Component {
 public:
  void Collect() { ++collected; }
  int collected = 0;
  friend void Describe(Fields& f, OtherDialog&) { f.Message("Collect", &OtherDialog::Collect); }
};

class Button final : public Component {
 public:
  MessageCall click;
  // Passes on to the fields of the MessageCall, so "Target" and "Message" stand directly in the
  // Button's JSON without a level of their own.
  friend void Describe(Fields& f, Button& b) { Describe(f, b.click); }
};

class TemplateTest : public testing::Test {
 protected:
  TemplateTest() {
    components.Add<Label>("Label");
    components.Add<Dialog>("Dialog");
    components.Add<Button>("Button");
    resources.AddFolder(folder.Path());
  }
  void Write(std::string_view name, std::string_view text) { WriteFile(folder / name, text); }
  std::vector<std::string> Check() {
    std::vector<std::string> texts;
    for (const TemplateMistake& mistake : templates.Check()) texts.push_back(mistake.ToText());
    return texts;
  }

  TemporaryFolder folder;
  FrameLoop frames;
  Scene scene{frames};
  Components components;
  Resources resources;
  // Members are made in this order and destroyed in reverse, so the templates come after the
  // frames, components and resources they are given.
  Templates templates{frames, components, resources};
};

// Gift uses this one as a part. Its scale, the label's position and size, and Light are not
// repeated there, so they show what is taken over.
constexpr std::string_view kButton = R"({
  "Name": "Button", "Scale": 0.5, "Components": { "Button": {} },
  "Children": [ { "Name": "Label", "Position": [1, 2], "Components": { "Label": { "Text": "OK", "Size": 30 } } },
                { "Name": "Light" } ] })";

// Collect takes over Parts/Button and changes it: a child with a known name, Label, is merged with
// the one from there, and a new name, Glow, is added. The button's target "." means the root,
// Gift, and not the object that has the Button.
constexpr std::string_view kDialog = R"({
  "Name": "Gift", "Active": false, "Layer": "Dialog",
  "Components": { "Dialog": { "Title": "Body/Title", "Body": "Body", "Row": "Parts/Button", "Note": "Notes/Rules" } },
  "Children": [
    { "Name": "Body", "Rotation": 90, "Children": [ { "Name": "Title", "Components": { "Label": {} } } ] },
    { "Name": "Collect", "Template": "Parts/Button", "Position": [0, -250, -1],
      "Components": { "Button": { "Target": ".", "Message": "Collect" } },
      "Children": [ { "Name": "Label", "Components": { "Label": { "Text": "Take it" } } },
                    { "Name": "Glow", "Layer": "Effects" } ] } ] })";

TEST_F(TemplateTest, ACopyHasEverythingThatTheFilesSay) {
  Write("Parts/Button.template", kButton);
  Write("Dialogs/Gift.template", kDialog);
  Write("Notes/Rules.txt", "Be kind.");
  EXPECT_THAT(Check(), IsEmpty());

  Shared<Template> original = resources.Load<Template>("Dialogs/Gift");
  ASSERT_TRUE(original);
  GameObject& gift = scene.Instantiate(*original);
  Dialog& dialog = *gift.GetComponent<Dialog>();
  EXPECT_FALSE(gift.IsActive());
  EXPECT_EQ(dialog.title->Object().Path(), "Gift/Body/Title");
  // An empty "Label" in the file adds the component and leaves its defaults.
  EXPECT_EQ(dialog.title->text, "none");
  EXPECT_NEAR(dialog.body->LocalRotation().z, 90, 0.01);
  EXPECT_EQ(dialog.note->text, "Be kind.");
  EXPECT_EQ(scene.Instantiate(*dialog.row).Name(), "Button");

  GameObject& collect = *gift.Find("Collect");
  // The position comes from Gift, the scale from Parts/Button, where the single number 0.5 stands
  // for three axes.
  EXPECT_EQ(collect.LocalPosition(), Vector3(0, -250, -1));
  EXPECT_EQ(collect.LocalScale(), Vector3(0.5f, 0.5f, 0.5f));
  // Label and Light from the button, and Glow from the dialog. A Label that was added instead of
  // merged would make it four.
  EXPECT_EQ(collect.Children().size(), 3);
  EXPECT_EQ(collect.Find("Label")->LocalPosition(), Vector3(1, 2));
  EXPECT_EQ(collect.Find("Label")->GetComponent<Label>()->text, "Take it");
  // Gift changes just the text, so the size is still the button's 30 and not the default 10.
  EXPECT_EQ(collect.Find("Label")->GetComponent<Label>()->size, 30);
  // Light names no layer and gets the one of the root, Gift. Glow names its own and keeps it.
  EXPECT_EQ(collect.Find("Light")->Layer(), RenderLayer::Dialog);
  EXPECT_EQ(collect.Find("Glow")->Layer(), RenderLayer::Effects);

  // The click finds the Dialog at the root although Gift is inactive.
  collect.GetComponent<Button>()->click.Send();
  EXPECT_EQ(dialog.collected, 1);
  EXPECT_TRUE(gift.Send("Choose", 5));
  // Send tells whether somebody took the message; here nobody does, and the count stays as it was.
  EXPECT_FALSE(gift.Send("Refuse"));
  EXPECT_EQ(dialog.collected, 6);
}

// The list is compared in order: files by name, and within Wrong first the mistakes in the objects
// themselves, then those in the fields of their components. Button has none and doesn't appear.
TEST_F(TemplateTest, EveryMistakeIsNamedWithFileObjectAndField) {
  Write("Broken.template", "{ \"Name\": }");
  // A template inside itself is reported as one that doesn't exist, instead of being loaded
  // without end.
  Write("Circle.template", R"({ "Name": "Circle", "Children": [ { "Name": "Inner", "Template": "Circle" } ] })");
  // One mistake must not hide the next: Last has three, and the 5 after it is still looked at.
  // "Title" is right, because Body does have a Label, even if that Label's own fields are wrong.
  Write("Wrong.template", R"({
    "Name": "Wrong", "Posiion": [1, 2], "Components": { "Dialog": { "Title": "Body", "Note": "Notes/None" } },
    "Children": [
      { "Name": "Body", "Position": [1], "Layer": "Attic",
        "Components": { "Label": { "Size": "big", "Colour": 1 }, "Lable": {} } },
      { "Components": { "Button": { "Target": ".", "Message": "Refuse" } } },
      { "Name": "Last", "Template": "Parts/None", "Components": [], "Children": {} }, 5 ] })");
  Write("Button.template", kButton);
  // Light comes from Button already, so it can't take a second template. The root needs no Name
  // here, since Button gives it one.
  Write("Button2.template", R"({ "Template": "Button", "Children": [ { "Name": "Light", "Template": "Button" } ] })");
  EXPECT_THAT(Check(),
              ElementsAre("Broken: .: line 1, column 11: unexpected '}'",
                          "Button2: Light: Template: the object comes from another template already",
                          "Circle: Inner: Template: there is no template \"Circle\"",
                          "Wrong: .: Posiion: there is no such field; did you mean \"Position\"?",
                          "Wrong: Body: Layer: expected a name of velkor::RenderLayer, found text \"Attic\"",
                          "Wrong: Body: Position: expected 3 numbers, found [1]",
                          "Wrong: Body: Lable: there is no such component",  //
                          "Wrong: Unnamed: has no Name", "Wrong: Last: Template: there is no template \"Parts/None\"",
                          "Wrong: Last: Components: expected an object, found an array",
                          "Wrong: Last: Children: expected an array, found an object",
                          "Wrong: Unnamed: has no Name",  //
                          "Wrong: Unnamed: expected an object, found 5",
                          "Wrong: .: Dialog.Note: there is no TextAsset \"Notes/None\"",
                          "Wrong: Body: Label.Size: expected a whole number, found text \"big\"",
                          "Wrong: Body: Label.Colour: there is no such field",
                          "Wrong: Unnamed: Button.Message: Wrong has no message \"Refuse\""));
}

TEST_F(TemplateTest, MessagesReachAllWhoTakeThemWhateverOneOfThemDoes) {
  LogCapture log;
  GameObject& object = scene.Create("Object");
  auto& broken = object.AddComponent<Dialog>();
  // The exception ends in the log as one entry. Send goes on to the next component and still
  // returns true.
  broken.onCollect = [] { throw std::runtime_error("expected by the test"); };
  auto& gone = object.AddComponent<OtherDialog>();
  EXPECT_TRUE(object.Send("Collect"));
  EXPECT_EQ(gone.collected, 1);
  EXPECT_EQ(log.Take().size(), 1);
  // The first receiver removes the second while the message is on its way, so the count stays at
  // 1. This needs the Dialog to be called first, so it has to be added first.
  broken.onCollect = [&] { gone.Remove(); };
  EXPECT_TRUE(object.Send("Collect"));
  EXPECT_EQ(gone.collected, 1);
}

// Load gives a template in spite of the mistake, and Text is read although the wrong Size stands
// before it.
TEST_F(TemplateTest, AWrongFieldDoesNotCostTheRest) {
  Write("Row.template", R"({ "Name": "Row", "Components": { "Label": { "Size": "big", "Text": "Level 18!" } } })");
  EXPECT_EQ(resources.Load<Template>("Row")->Root().GetComponent<Label>()->text, "Level 18!");
}

TEST_F(TemplateTest, ResourcesStayWhileSomebodyUsesThem) {
  Write("Parts/Button.template", kButton);
  Write("Dialogs/Gift.template", kDialog);
  Write("Notes/Rules.txt", "Be kind.");
  Shared<Template> gift = resources.Load<Template>("Dialogs/Gift");
  // A plain pointer doesn't keep the note in use. From here on just the Dialog inside the loaded
  // template holds it.
  const TextAsset* note = resources.Load<TextAsset>("Notes/Rules").Get();
  resources.FreeUnused();
  EXPECT_EQ(resources.Load<TextAsset>("Notes/Rules").Get(), note);
  // The note can't go before the template that holds it, hence a second FreeUnused after a frame
  // has run.
  gift = {};
  resources.FreeUnused();
  frames.Run(0);
  resources.FreeUnused();
  Write("Notes/Rules.txt", "Be quick.");
  // The new words prove that the file was read again; a note that had stayed would still say "Be
  // kind."
  EXPECT_EQ(resources.Load<TextAsset>("Notes/Rules")->text, "Be quick.");
  // A name that leads out of the folder, or to no file, gives an empty pointer and no exception.
  EXPECT_FALSE(resources.Load<TextAsset>("../Notes/Rules"));
  EXPECT_FALSE(resources.Load<Template>("Dialogs/None"));
}

}  // namespace
}  // namespace velkor
