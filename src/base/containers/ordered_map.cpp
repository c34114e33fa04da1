/*
 * Holds the one shared instantiation of the key index for string keys.
 */
#include "base/containers/ordered_map.h"

namespace velkor::detail {

template class KeyIndex<std::string>;

}  // namespace velkor::detail
