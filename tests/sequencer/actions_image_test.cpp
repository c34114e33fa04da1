/*
 * Shows images from a scripted server on the Icon of the panel and checks which one ends up
 * visible. A relative address is joined to the asset root, requested through the downloader,
 * decoded by workers and handed to the graphics. The view stays hidden until its image is there,
 * also when the request fails.
 */
#include "base/async/workers.h"
#include "config/assets/asset_manifest_model.h"
#include "config/www_image_get.h"
#include "engine/device/device.h"
#include "engine/draw/graphics.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/draw/texture_loader.h"
#include "framework/config_manager.h"
#include "network/transport/downloader.h"
#include "network/transport/network_manager.h"
#include "tests/network/network_fixture.h"
#include "tests/sequencer/actions_fixture.h"
#include "tests/support/happens_soon.h"

namespace velkor::sequencer {
namespace {

class ActionsImageTest : public ActionsTest {
 protected:
  // The base constructor has already built the scene and the context; the two image services are
  // added to that context before a test runs an action.
  ActionsImageTest() {
    context->AddValueBinding(images);
    context->AddValueBinding(assets);
    assets.UpdateAssetRootUrl("https://assets.example/today/");
    Image image(30, 20);
    // Fills all channels, which makes an opaque white picture. Its size of 30 by 20 is what the
    // test later finds on the sprite.
    std::ranges::fill(image.Bytes(), uint8_t{255});
    SavePng(image, folder / "New.png");
    // The closure holds its own copy of the file's bytes, so the reply does not depend on the
    // folder.
    server.answers["today/New.png"] = [file = *ReadFile(folder / "New.png")](auto&) {
      return network::HttpReply{.status = 200, .body = file};
    };
    // Gives no reply, so this image cannot arrive and the view that asked for it stays hidden.
    server.answers["today/Old.png"] = [](auto&) { return std::nullopt; };
  }

  void SetImage(std::string_view url) {
    Do("SetImage", fmt::format(R"({{"Target": "Panel/Icon", "Url": "{}", "Scale": [2, 2, 1]}})", url));
  }

  std::unique_ptr<Graphics> graphics = MakeNullGraphics({});
  Workers workers;
  TextureLoader textures{workers};
  Device device{frames, folder.Path()};
  network::ScriptedServer server{frames};
  network::Downloader downloader{server, context->Runner()};
  ConfigManager app{{}, prefs};
  network::NetworkManager network{server, app, device, context->Runner(), Logger::Get("NETWORK")};
  config::WWWImageGet images{downloader, network, textures, Logger::Get("NETWORK")};
  config::AssetManifestModel assets{resources, localizer, Logger::Get("ASSETBUNDLES")};
};

TEST_F(ActionsImageTest, TheLatestImageOfAViewIsShown) {
  SetImage("Old.png");
  Run(0.1);
  EXPECT_FALSE(Get("Panel/Icon").IsActive());
  SetImage("New.png");
  // Decoding runs on worker threads in real time, so the number of frames it needs is not fixed.
  // The request count comes first in the condition, because before the request is made nothing is
  // in flight and the loader may be idle as well.
  EXPECT_TRUE(HappensSoon([&] {
    frames.Run(0.01);
    textures.HandOver(*graphics);
    return server.Count("today/New.png") > 0 && server.InFlight() == 0 && !textures.IsBusy();
  }));
  Run(0.1);
  EXPECT_TRUE(Get("Panel/Icon").IsActive());
  EXPECT_EQ(Get("Panel/Icon").LocalScale(), Vector3(2, 2, 1));
  EXPECT_EQ(Get("Panel/Icon").GetComponent<SpriteRenderer>()->Size(), Vector2(30, 20));
}

// A 404 must do two things: leave the view hidden and log the full address, with the asset root
// put in front.
TEST_F(ActionsImageTest, AMissingImageLeavesTheViewHidden) {
  server.answers["today/Gone.png"] = [](auto&) { return network::HttpReply{.status = 404}; };
  SetImage("Gone.png");
  Run(0.1);
  EXPECT_FALSE(Get("Panel/Icon").IsActive());
  EXPECT_THAT(log.Take(), testing::Contains(testing::Field(
                              &LogCapture::Line::text,
                              testing::StartsWith("Error loading image[https://assets.example/today/Gone.png]: "))));
}

// An address with another scheme is refused before the server hears of it, with one line in the
// log.
TEST_F(ActionsImageTest, OnlyTheWebIsAsked) {
  SetImage("file:///etc/passwd");
  Run(0.1);
  EXPECT_FALSE(Get("Panel/Icon").IsActive());
  EXPECT_THAT(server.requests, testing::IsEmpty());
  EXPECT_THAT(log.Take(), testing::SizeIs(1));
}

}  // namespace
}  // namespace velkor::sequencer
