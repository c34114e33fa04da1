/*
 * Turns JSON from the sign-in partners into users and their permissions. A record that isn't an
 * object throws, while an unreadable permission list is logged and leaves a component that grants
 * nothing.
 */
#include "social/auth/social_user.h"

#include "base/log/static_logger.h"
#include "base/reflect/fields.h"
#include "base/text/letter_case.h"

#include <algorithm>

namespace velkor::social {
namespace {

// Turns away anything but an object, an array or a text as well as null, before any field of the
// user has changed.
void CheckPerson(const Json& person) {
  if (!person.IsObject()) throw std::invalid_argument("Can't initialize FacebookUserInfo with null data!");
}

}  // namespace

void Describe(Fields& f, FBPermissionModel& p) { f("permission", p.permission)("status", p.status); }

PermissionsComponent::PermissionsComponent(std::string permissionsData) : permissionsData_(std::move(permissionsData)) {
  if (permissionsData_.empty()) {
    QvLog::LogError("Can't deserialize permissions component, json data is missing!");
    return;
  }
  try {
    const Json list = Json::Parse(permissionsData_)["data"];
    // Kept before the entries are read, so the text is still there for display if that reading
    // throws.
    displayText_ = list.ToText();
    userPermissions_ = Read<std::vector<FBPermissionModel>>(list);
  } catch (const JsonError& error) {
    QvLog::LogError("Caught exception while trying to deserialize user's permission data, error message: {}",
                    error.what());
  }
}

// The first entry with exactly this name decides. A name that isn't listed counts like a declined
// one.
bool PermissionsComponent::HasGrantedPermission(std::string_view permissionKey) const {
  const auto found = std::ranges::find(userPermissions_, permissionKey, &FBPermissionModel::permission);
  return found != userPermissions_.end() && found->status == "granted";
}

void SocialUser::FromFacebookDictionary(const Json& person) {
  CheckPerson(person);
  userId = person["id"].AsText("");
  name = person["name"].AsText("");
  email = person["email"].AsText("");
  appInstalled = person["installed"].AsBool(false);
}

void SocialUser::FromTEvashDictionary(const Json& person) {
  CheckPerson(person);
  userId = person["member_id"].AsText("");
  name = person["nickname"].AsText("");
  email = person["email"].AsText("");
  // Not read from the record: everyone who comes from this partner counts as having the game.
  appInstalled = true;
}

bool SocialUser::operator<(const SocialUser& other) const { return LessIgnoringCase()(name, other.name); }

}  // namespace velkor::social
