#pragma once

#include "engine/scene/component.h"

namespace velkor::social {

struct SocialUser;

/// A player's image and level.
// STUB: it always shows the template's default image, and no level; profile pictures are missing.
class ProfilePicController final : public Component {
 public:
  void SetPlayerProfileInfo(const SocialUser& /*user*/, int /*level*/) {}
  void SetLevel(int /*level*/) {}
  void ShowDefaultUserImage() {}
};

}  // namespace velkor::social
