#pragma once

#include "base/async/started_task.h"

#include <string>

namespace velkor::network {

/// Where the player was asked to sign in, as analytics know it. Templates and documents may name further places.
namespace sign_in_origin {
inline constexpr char kBenefitsDialog[] = "1";
inline constexpr char kUtilAction[] = "2";
inline constexpr char kAccountReset[] = "5";
inline constexpr char kSettings[] = "6";
inline constexpr char kSignInPrompt[] = "?";
}  // namespace sign_in_origin

/// How players sign in with an account of a social network or partner: if they like, or before they can play.
class ISignInFlow {
 public:
  virtual ~ISignInFlow() = default;
  virtual TaskHandle Init() = 0;
  /// `origin` is one of `sign_in_origin`, or a word of its own.
  virtual TaskHandle Login(std::string origin) = 0;
  virtual TaskHandle Logout() = 0;
  virtual bool IsLoggedIn() const = 0;
  /// Nobody plays before signing in, and `Login` also fetches the player's state.
  virtual bool IsForced() const { return false; }
};

/// For editions without sign-in: everybody plays anonymously.
class AnonymousPlay final : public ISignInFlow {
 public:
  TaskHandle Init() override { return {}; }
  TaskHandle Login(std::string) override { return {}; }
  TaskHandle Logout() override { return {}; }
  bool IsLoggedIn() const override { return false; }
};

}  // namespace velkor::network
