/*
 * Tests the controller against a scripted network in place of the real SDK. A test fills in the
 * replies, waits for the controller's task and then looks at the profile, the friends or the
 * recorded calls. Graph requests are answered within the call itself, whereas initialization stays
 * open until the test invokes the callback that the network has kept.
 */
#include "social/auth/facebook_sdk_controller.h"

#include "tests/social/sign_in_fixture.h"

namespace velkor::social {
namespace {

using testing::ElementsAre;

/// Answers when the test says so.
struct ScriptedNetwork final : ISocialNetwork {
  void Initialize(std::function<void()> done) override {
    calls.emplace_back("initialize");
    initialized = std::move(done);
  }
  bool IsInitialized() const override { return isInitialized; }
  void ActivateApp() override { calls.emplace_back("activate"); }
  // Answers at once with an empty result, so the entry in `calls` is what shows that a login got
  // this far.
  void LogIn(std::vector<std::string>, std::function<void(LoginResult)> done) override {
    calls.emplace_back("log in");
    done({});
  }
  void LogOut() override { token.reset(); }
  const std::optional<AccessToken>& CurrentAccessToken() const override { return token; }
  void Get(std::string path, std::function<void(GraphReply)> done) override {
    // The beginning of the path picks the reply; whatever asks for neither the profile nor the
    // friends gets the permissions.
    done(path.starts_with("/me?") ? profile : path.starts_with("/me/friends") ? friends : permissions);
  }
  // Neither this nor `AppRequest` ever calls back, so a task waiting for one of them would not
  // end.
  void Delete(std::string, std::function<void(GraphReply)>) override {}
  void AppRequest(AppRequestDialog, std::function<void(GraphReply)>) override {}

  std::vector<std::string> calls;
  std::function<void()> initialized;
  bool isInitialized = false;
  std::optional<AccessToken> token;
  GraphReply profile, friends, permissions{.text = R"({"data":[{"permission":"email","status":"granted"}]})"};
};

struct FacebookSdkControllerTest : SignInTest {
  FacebookSdkControllerTest() {
    // Has to be set before `StartContext`, so that the controller is given the scripted network.
    bindFlow = [this](TestModule& module) {
      module.Rebind<ISocialNetwork>().To(static_cast<ISocialNetwork&>(network));
    };
    StartContext(transport, gameServer.Url());
  }

  // The tests wait for a task's handle, so the result is left in `friends`, where it replaces that
  // of the call before.
  Task<> CoKeepFriends() { friends = co_await Sdk().CoGetFriends(); }

  ScriptedNetwork network;
  ISocialSdkController::Users friends;
};

TEST_F(FacebookSdkControllerTest, TheNetworkStartsOnceHoweverManyAsk) {
  const TaskHandle first = Sdk().InitSDK(), second = Sdk().InitSDK();
  frames.Run(0.1);
  Wait(Sdk().LoginSDK());  // dropped: the network isn't ready
  // Ready before the callback runs, as whoever is woken by it may ask. The exchange empties the
  // member, so the callback is used only once.
  network.isInitialized = true;
  std::exchange(network.initialized, {})();
  Wait(first);
  Wait(second);
  EXPECT_THAT(network.calls, ElementsAre("initialize", "activate"));
}

TEST_F(FacebookSdkControllerTest, AProfileThatCantBeHadLeavesTheOneBefore) {
  network.profile.text = R"({"id":"7","name":"Anna","email":"anna@example.com","installed":true})";
  Wait(Sdk().LoadPlayerProfile());
  EXPECT_EQ(Sdk().GetSDKUserId(), "7");
  EXPECT_TRUE(Sdk().GetPlayerProfile()->permissions.HasGrantedPermission("email"));
  EXPECT_EQ(Sdk().GetPlayerProfileImageUrl(200, 100),
            gameServer.Url() + "social-network/7/picture?width=200&height=100");
  EXPECT_EQ(Sdk().GetPlayerProfile()->avatarUrl, gameServer.Url() + "social-network/7/picture?width=200&height=200");

  // An error, no JSON, no object, an object that holds an error and a profile without an id: each
  // must leave "Anna" in place.
  for (const ISocialNetwork::GraphReply& reply : {ISocialNetwork::GraphReply{.error = "offline"},
                                                  {.text = "<html>"},
                                                  {.text = "[]"},
                                                  {.text = R"({"error":{"message":"old token"}})"},
                                                  {.text = R"({"name":"Nobody"})"}}) {
    network.profile = reply;
    Wait(Sdk().LoadPlayerProfile());
    ASSERT_TRUE(Sdk().GetPlayerProfile()) << reply.text;
    EXPECT_EQ(Sdk().GetPlayerProfile()->name, "Anna") << reply.text;
  }
  Wait(Sdk().LogoutSDK());
  EXPECT_EQ(Sdk().GetPlayerProfile(), nullptr);
  EXPECT_EQ(Sdk().GetPlayerProfileImageUrl(200, 100), "");
}

TEST_F(FacebookSdkControllerTest, FriendsComeWithTheirPictures) {
  network.friends.text = R"({"data":[{"id":"8","name":"Ben F","first_name":"Ben","last_name":"F","installed":true}]})";
  Wait(context->Runner().Start(CoKeepFriends()));
  ASSERT_EQ(friends->size(), 1u);
  EXPECT_EQ((*friends)[0].firstName, "Ben");
  EXPECT_TRUE((*friends)[0].appInstalled);
  EXPECT_THAT((*friends)[0].avatarUrl, testing::HasSubstr("/8/picture?width=200&height=200"));

  // An empty list is still an answer and gives a value; the error after it must give none, so that
  // callers can tell the two apart.
  network.friends.text = R"({"data":[]})";
  Wait(context->Runner().Start(CoKeepFriends()));
  EXPECT_TRUE(friends && friends->empty());
  network.friends.text = R"({"error":{"message":"not allowed"}})";
  Wait(context->Runner().Start(CoKeepFriends()));
  EXPECT_FALSE(friends);
}

}  // namespace
}  // namespace velkor::social
