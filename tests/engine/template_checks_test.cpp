/*
 * Writes templates into a temporary folder and compares the mistakes that CheckTemplate finds in
 * them with the expected texts. The fixture registers component types before the animation
 * resources, which are given that register, and then adds the folder to the resources. From there
 * a text goes into a file, through the general check of the templates, and loaded as a Template
 * into CheckTemplate.
 */
#include "engine/template_checks.h"

#include "base/files.h"
#include "engine/animation/resources.h"
#include "engine/draw/resources.h"
#include "engine/gui/components.h"
#include "engine/input/box_collider.h"
#include "engine/scene/components.h"
#include "tests/support/temporary_folder.h"

#include <gmock/gmock.h>

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class TemplateChecksTest : public testing::Test {
 protected:
  TemplateChecksTest() {
    AddDrawingComponents(components_);
    AddInputComponents(components_);
    AddGuiComponents(components_);
    AddAnimationComponents(components_);
    AddAnimationResources(resources_, components_);
    resources_.AddFolder(folder_.Path());
  }
  /// "Body/Title: …"
  std::vector<std::string> Check(std::string_view text) {
    // A new name for each call, "Template1", then "Template2", keeps Load from handing out a
    // template made from an earlier text.
    const std::string name = fmt::format("Template{}", ++count_);
    WriteFile(folder_ / (name + ".template"), text);
    // Unknown fields and wrong values are ruled out here, so what the caller compares comes from
    // CheckTemplate alone.
    EXPECT_THAT(templates_.Check(), IsEmpty());
    std::vector<std::string> texts;
    for (const auto& [file, object, message] : CheckTemplate(name, *resources_.Load<Template>(name))) {
      texts.push_back(object + ": " + message);
    }
    return texts;
  }

  TemporaryFolder folder_;
  FrameLoop frames_;
  Components components_;
  Resources resources_;
  // Built from the three members above, so it has to be declared after them.
  Templates templates_{frames_, components_, resources_};
  int count_ = 0;
};

TEST_F(TemplateChecksTest, AnimationsFitTheirObjects) {
  WriteFile(folder_ / "Nod.animation", R"({ "States": { "Nod": {
    "Tracks": { "Head": { "Scale": [[0, 1]], "Sprite.Color": [[0, "#FFFFFFFF"]] }, "Tail": { "Scale": [[0, 1]] } },
    "Events": [ { "Time": 0, "Message": "Bark" } ] } } })");
  // Head exists, so its Scale track fits and only the colour track lacks its sprite. Tail is
  // missing as a whole and is named once, without a component.
  EXPECT_THAT(Check(R"({ "Children": [ { "Name": "Fox", "Components": { "Animator": { "Animation": "Nod" } },
                                         "Children": [ { "Name": "Head" } ] } ] })"),
              ElementsAre("Fox: animation \"Nod\" finds no velkor::SpriteRenderer \"Head\"",
                          "Fox: animation \"Nod\" finds no object \"Tail\"",
                          "Fox: nobody takes the event \"Bark\" of animation \"Nod\""));
}

TEST_F(TemplateChecksTest, WhatIsSeenIsTouched) {
  struct Case {
    std::string_view position, look;  // of a button on a card
    std::vector<std::string> mistakes;
  };
  // A smaller z is nearer to the finger, while sorting order and layer decide what is drawn on
  // top. At z 1 the button is drawn over the card, but the card is hit. On the Background layer it
  // is the other way round. Moved 300 aside, the two don't overlap: their half widths are 150 and
  // 50.
  for (const Case& c : std::initializer_list<Case>{
           {"[0, 0, -1]", R"("SortingOrder": 1)", {}},
           {"[0, 0, 1]", R"("SortingOrder": 1)", {".: Button covers it, but a finger there hits this one"}},
           {"[0, 0]", R"("SortingLayer": "Background")", {"Button: . covers it, but a finger there hits this one"}},
           {"[300, 0, 1]", R"("SortingOrder": 1)", {}}}) {
    // Doubled braces are fmt's way to write one brace; the two single pairs take the position and
    // the look.
    EXPECT_EQ(Check(fmt::format(R"({{
      "Components": {{ "Sprite": {{ "Size": [300, 300] }}, "BoxCollider": {{ "Size": [300, 300, 0] }} }},
      "Children": [ {{ "Name": "Button", "Position": {}, "Components": {{
        "Sprite": {{ "Size": [100, 50], {} }}, "BoxCollider": {{ "Size": [100, 50, 0] }} }} }} ] }})",
                                c.position, c.look)),
              c.mistakes)
        << c.position << c.look;
  }
}

TEST_F(TemplateChecksTest, RectanglesAreLaidOutFirst) {
  // Before the layout both children stand at x 0 and overlap, with Left nearer at z -1. The layout
  // puts two widths of 200 side by side in 400, so no mistake is left if it runs before the
  // comparison.
  EXPECT_THAT(Check(R"({ "Components": { "Canvas": {}, "Rectangle": { "Size": [400, 100] }, "LinearLayout": {
                           "Direction": "Horizontal" } },
    "Children": [ { "Name": "Left", "Position": [0, 0, -1], "Components": {
                      "Rectangle": { "Size": [200, 100] }, "Sprite": {}, "BoxCollider": {} } },
                  { "Name": "Right", "Components": {
                      "Rectangle": { "Size": [200, 100] }, "Sprite": {}, "BoxCollider": {} } } ] })"),
              IsEmpty());
}

}  // namespace
}  // namespace velkor
