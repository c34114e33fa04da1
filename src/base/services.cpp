#include "base/services.h"

#include <fmt/core.h>

namespace velkor {

std::string BindingName::ToText() const {
  return enumeration ? fmt::format("{}({})", enumeration->name, number) : std::string(text);
}

}  // namespace velkor
