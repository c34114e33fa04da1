#pragma once

namespace velkor::social {

/// The dialogs that only the regional edition has.
inline constexpr const char* kPublisherBundle = "_dunmarrow/_dialogs/_main/share";

}  // namespace velkor::social
