#include "config/config_loader.h"

namespace velkor::config {

std::shared_ptr<const void> ReadConfig(const Json& document, const ConfigType& type) {
  std::shared_ptr<void> config = type.make();
  FieldContext context;
  type.form->Read(context, document, config.get());
  if (!context.missing.empty()) throw JsonError("a required member is missing", context.missing.front());
  return config;
}

}  // namespace velkor::config
