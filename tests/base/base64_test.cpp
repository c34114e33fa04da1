/*
 * Encodes and decodes texts of zero to three bytes, so that no, one and two padding signs occur,
 * and expects undecodable text to give an empty string.
 */
#include "base/text/base64.h"

#include <gtest/gtest.h>

namespace velkor {

TEST(Base64, TextsOfAnyLengthGoThereAndBack) {
  const std::pair<std::string_view, std::string_view> kCases[] = {
      {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"\xFF\xFE", "//4="}};
  for (const auto& [bytes, text] : kCases) {
    EXPECT_EQ(EncodeBase64(bytes), text);
    EXPECT_EQ(DecodeBase64(text), bytes);
  }
  EXPECT_EQ(DecodeBase64("no base 64!"), "");
}

}  // namespace velkor
