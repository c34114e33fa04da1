/*
 * Checks that enum values and their names find one another, by exact name, by name in any case or
 * by number, and that unknown input gives an empty name or nullopt.
 */
#include "base/reflect/enum_names.h"

#include <gtest/gtest.h>

namespace velkor::tests {

enum class Store : uint8_t { Unknown, Apple = 4, Google, Newest = 255 };
ENUM_NAMES(Store, Unknown, Apple, Google, Newest)

TEST(EnumNames, NamesAndValuesFindOneAnother) {
  for (const Store store : EnumValues<Store>()) EXPECT_EQ(ParseEnum<Store>(EnumName(store)), store);
  EXPECT_EQ(EnumName(Store::Apple), "Apple");
  EXPECT_EQ(EnumName(static_cast<Store>(77)), "");
  EXPECT_EQ(ParseEnum<Store>("google"), std::nullopt);
  EXPECT_EQ(ParseEnum<Store>("google", LetterCase::Ignored), Store::Google);
  EXPECT_EQ(ParseEnum<Store>("4"), Store::Apple);
  // 260 is 256 + 4 and would pass for Apple if cut to the enum's byte.
  EXPECT_EQ(ParseEnum<Store>("260"), std::nullopt);
}

}  // namespace velkor::tests
