#include "engine/animation/skeleton.h"

#include "base/files.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/templates/templates.h"
#include "tests/engine/animation_fixture.h"
#include "tests/support/temporary_folder.h"

namespace velkor {
namespace {

constexpr std::string_view kMachine = R"({
  "Components": {
    "Skeleton": { "Skin": "Silver", "Skins": { "Silver": { "Arm/Reel": "S1" }, "Gold": { "Arm/Reel": "G12" } } },
    "Animator": { "Animation": "Machine" } },
  "Children": [ { "Name": "Arm", "Position": [10, 0, 5], "Children": [
    { "Name": "Reel", "Position": [0, 20], "Components": { "Sprite": {} } } ] } ] })";
constexpr std::string_view kTurn = R"({ "States": { "Turn": { "Tracks": {
  "Arm": { "Rotation": [[0, 0], [0.1, 90]] },
  "Arm/Reel": { "Sprite.Sprite": [[0, "S1"], [0.1, "S22"]] } } } } })";

TEST_F(AnimationTest, FiguresHaveBonesToFollowAndSkins) {
  TemporaryFolder folder;
  WriteFile(folder / "Machine.template", kMachine);
  WriteFile(folder / "Machine.animation", kTurn);
  resources.AddFolder(folder.Path());
  resources.AddType<Sprite>([](Resources&, std::string_view path) {  // as wide as the name is long
    return Shared(new Sprite({}, {}, Vector2(static_cast<float>(path.size()), 1), {}));
  });
  AddAnimationResources(resources, components);
  Templates templates(frames, components, resources);
  EXPECT_TRUE(templates.Check().empty());

  GameObject& machine = scene.Instantiate(*resources.Load<Template>("Machine"));
  auto& skeleton = *machine.GetComponent<Skeleton>();
  auto& sprite = *machine.GetComponentInChildren<SpriteRenderer>();
  EXPECT_EQ(sprite.Size().x, 2);
  // An unknown skin is refused, and the next line shows that a known one can still follow.
  EXPECT_FALSE(skeleton.SetSkin("Wood"));
  EXPECT_TRUE(skeleton.SetSkin("Gold"));
  EXPECT_EQ(sprite.Size().x, 3);

  figure.SetPosition({0, 0, -7});
  figure.AddComponent<BoneFollower>().Follow(skeleton, "Reel", true, false);
  frames.Run(0.1);
  frames.Run(0.1);
  // The arm at x = 10 has turned by 90 degrees, so the reel's 20 up has become 20 to the left: 10
  // - 20 = -10.
  EXPECT_NEAR(figure.Position().x, -10, 1e-3f);
  // The follower keeps its own depth instead of taking the arm's 5.
  EXPECT_EQ(figure.Position().z, -7);
  EXPECT_NEAR(figure.Rotation().z, 90, 0.01f);
  // At 0.1 seconds the track sets S22, which is 3 wide; the S1 at its beginning would be 2.
  EXPECT_EQ(sprite.Size().x, 3) << "the animation's last picture";
}

}  // namespace
}  // namespace velkor
