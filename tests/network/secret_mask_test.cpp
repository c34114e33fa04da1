/*
 * Checks how MaskSecrets prepares a body for the log: values under certain keys become "***", text
 * that merely mentions a password stays, and binary data is replaced by its size.
 */
#include "network/transport/secret_mask.h"

#include <gtest/gtest.h>

namespace velkor::network {
namespace {

TEST(SecretMaskTest, HidesSecretsAndNothingElse) {
  const struct {
    std::string_view body, logged;
  } cases[] = {
      {R"({"QvaId":"7","Password":"a\"b"})", R"({"QvaId":"7","Password":"***"})"},
      {R"({"a":[{"accessToken" : "x","n":1}],"Email":null})", R"({"a":[{"accessToken" :"***","n":1}],"Email":"***"})"},
      {R"({"Tokens":["a",{"b":"}]"}],"FirstName":"Ann"})", R"({"Tokens":"***","FirstName":"***"})"},
      {R"({"Text":"the password: \"x\"","Count":3})", R"({"Text":"the password: \"x\"","Count":3})"},
      {R"({"id":"7","name":"Ann Lee","first_name":"Ann"})", R"({"id":"7","name":"***","first_name":"***"})"},
      {R"({"SessionKey":"cut o)", R"({"SessionKey":"***")"},
      {R"({"Password)", R"({"Password)"},
      {"<html>", "<html>"},
      {{"PK\a\0", 4}, "4 bytes"},
      {"", ""},
  };
  for (const auto& [body, logged] : cases) EXPECT_EQ(MaskSecrets(body), logged);
}

TEST(SecretMaskTest, CutsLongBodiesWithoutShowingHalfASecret) {
  // The password begins at offset 4070, behind the long filler, so a cut made before masking could
  // leave its first letters without their closing quote.
  const std::string body =
      "{\"a\":\"" + std::string(4'050, 'x') + R"(","Password":"abcdefghijklmnopqrstuvwxyz0123456789","b":1})";
  const std::string logged = MaskSecrets(body);
  EXPECT_EQ(logged.find("abc"), logged.npos);
  EXPECT_LT(logged.size(), body.size());
}

}  // namespace
}  // namespace velkor::network
