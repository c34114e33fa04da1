#pragma once

#include "social/forward.h"

#include <string>
#include <string_view>
#include <vector>

namespace velkor::social {

struct FBPermissionModel {
  std::string permission;
  std::string status;  // "granted" or "declined"
};
void Describe(Fields& f, FBPermissionModel& p);

/// What a player lets the game see at the social network.
class PermissionsComponent {
 public:
  PermissionsComponent() = default;
  /// From the network's reply. What can't be read is logged and counts as not granted.
  explicit PermissionsComponent(std::string permissionsData);

  const std::string& PermissionsData() const { return permissionsData_; }
  bool HasGrantedPermission(std::string_view permissionKey) const;
  /// The whole list, for developers.
  const std::string& DisplayText() const { return displayText_; }

 private:
  std::string permissionsData_, displayText_;
  std::vector<FBPermissionModel> userPermissions_;
};

/// A person as the sign-in partner knows them: the player or a friend.
struct SocialUser {
  std::string userId;
  std::string name, firstName, lastName, email;
  std::string avatarUrl;
  bool appInstalled = false;  // plays this game
  PermissionsComponent permissions;

  // From a partner's own record of a person. What it lacks becomes empty; fields that it never has stay. Throws
  // `std::invalid_argument` when there is no record.
  void FromFacebookDictionary(const Json& person);
  void FromTEvashDictionary(const Json& person);

  /// By name, without regard to case.
  bool operator<(const SocialUser& other) const;
};

}  // namespace velkor::social
