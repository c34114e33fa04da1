/*
 * Checks how images are fetched from web addresses: shared between askers, refused when
 * unsuitable, and held back while there is no network. A fake server answers by path from its
 * table of handlers, and a coroutine started on the client's runner stores the resulting texture,
 * or null, in a variable of the test. Ask only starts such a task, while Run also waits for it, so
 * tests can overlap requests.
 */
#include "config/www_image_get.h"

#include "tests/config/config_program.h"
#include "tests/network/network_fixture.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace velkor::config {

using network::HttpReply;
using testing::ElementsAre;

struct WWWImageGetTest : network::NetworkTest {
  WWWImageGetTest() {
    // Started here and not in a base constructor, because AddModules would not reach this class's
    // override there, nor would program exist yet.
    StartContext();
    const std::string file = folder / "Fox.png";
    Image image(3, 2);
    std::ranges::fill(image.Bytes(), uint8_t{255});
    SavePng(image, file);
    fox = ReadFile(file).value();
    server.answers["fox.png"] = [this](auto&) { return HttpReply{200, {}, fox}; };
  }
  // The client must stop here, since program is destroyed before the base destructor runs.
  ~WWWImageGetTest() override { Quit(); }
  void AddModules(Context& root) override { program.AddTo(root); }

  // The path is taken by value because the coroutine outlives the call that starts it; the image
  // is a reference and has to live until the task ends.
  Task<> CoAsk(std::string path, Shared<Texture>& image) {
    image = co_await Get<WWWImageGet>().CoGetDataForImageURL("https://pictures.example/" + std::move(path));
  }
  TaskHandle Ask(std::string path, Shared<Texture>& image) {
    return context->Runner().Start(CoAsk(std::move(path), image));
  }
  Task<> CoAskHere(Shared<Texture>& image) {
    image = co_await Get<WWWImageGet>().CoGetDataForImageURL("http://127.0.0.1:8690/fox.png");
  }

  std::string fox;
  ConfigProgram program;
};

TEST_F(WWWImageGetTest, FetchesEachImageOnce) {
  Shared<Texture> first, second, third;
  // Not waited for, so the second ask comes while the first is still under way and has to share
  // its request.
  Ask("fox.png", first);
  Run(CoAsk("fox.png", second));
  ASSERT_TRUE(first);
  EXPECT_EQ(first->Width(), 3);
  EXPECT_TRUE(first->IsReady());
  EXPECT_EQ(second, first);
  Ask("fox.png", third);
  // No frame has run since the ask, so the texture came without waiting.
  EXPECT_EQ(third, first) << "at once";
  EXPECT_EQ(server.Count("fox.png"), 1);
}

TEST_F(WWWImageGetTest, FollowsRedirectsAndRefusesWhatIsNoImage) {
  server.answers["moved"] = [](auto&) { return HttpReply{302, {{"location", "/fox.png"}}}; };
  // This address leads back to itself, so following redirects has to end somewhere.
  server.answers["circle"] = [](auto&) { return HttpReply{302, {{"Location", "circle"}}}; };
  server.answers["page"] = [](auto&) { return HttpReply{200, {}, "<html>Not found</html>"}; };
  // Bytes 16 to 19 of a PNG hold its width, here set to 2,147,483,647. The replacement changes the
  // fixture's fox itself, so huge.png has to be asked for last.
  server.answers["huge.png"] = [this](auto&) { return HttpReply{200, {}, fox.replace(16, 4, "\x7F\xFF\xFF\xFF")}; };
  // This has 4,198,400 pixels, just 4,096 more than the square image that is accepted.
  server.answers["wide.png"] = [](auto&) { return HttpReply{200, {}, EncodePng(Image(4096, 1025))}; };
  server.answers["square.png"] = [](auto&) { return HttpReply{200, {}, EncodePng(Image(2048, 2048))}; };
  // The length is given because the text contains zero bytes, at the first of which it would
  // otherwise end.
  const std::string webp("RIFF\x1A\0\0\0WEBPVP8L\x0D\0\0\0\x2F\0\0\0\x10\x07\x10\x11\x11\x88\x88\xFE\x07\0", 34);
  EXPECT_NO_THROW(DecodeImage(webp)) << "only the game's own";
  server.answers["own.webp"] = [&](auto&) { return HttpReply{200, {}, webp}; };
  server.answers["broken.png"] = [this](auto&) { return HttpReply{200, {}, fox.substr(0, 40)}; };
  Shared<Texture> image;
  for (const char* path : {"moved", "square.png"}) {
    Run(CoAsk(path, image));
    EXPECT_TRUE(image) << path;
  }
  // The image still holds the square texture at first, so each refusal has to overwrite it with
  // null.
  for (const char* path : {"missing", "circle", "page", "broken.png", "own.webp", "wide.png", "huge.png"}) {
    Run(CoAsk(path, image));
    EXPECT_FALSE(image) << path;
  }
}

TEST_F(WWWImageGetTest, WaitsForANetworkAndItsTurn) {
  server.answers["silent"] = [](auto&) { return std::nullopt; };
  device.SetOnline(false);
  // The local fox hides the fixture's member of that name, which still holds the bytes that the
  // server sends.
  Shared<Texture> silent, fox, owl;
  Ask("silent", silent);
  const TaskHandle asking = Ask("fox.png", fox);
  const TaskHandle leaving = Ask("owl.png", owl);
  frames.RunFor(100);
  EXPECT_TRUE(server.requests.empty());
  leaving.Stop();
  device.SetOnline(true);
  // The silent request holds up the fox: it is still waiting after 14 and has arrived by 16.
  frames.RunFor(14);
  EXPECT_TRUE(asking.IsRunning());
  frames.RunFor(2);
  EXPECT_TRUE(fox);
  // These are the silent one and the fox; the owl was stopped before the network came back.
  EXPECT_EQ(server.requests.size(), 2);
}

TEST_F(WWWImageGetTest, NeedsNoNetworkForAServerOnThisMachine) {
  device.SetOnline(false);
  Shared<Texture> elsewhere, image;
  // This one waits for the network, and the request to this machine must not queue behind it.
  Ask("fox.png", elsewhere);
  Run(CoAskHere(image));
  EXPECT_TRUE(image);
}

}  // namespace velkor::config
