/*
 * Fills a fresh record from the document and rejects the document when it left nothing in it.
 */
#include "config/config_loader.h"

namespace velkor::config {

std::shared_ptr<const void> ReadConfig(const Json& document, const ConfigType& type) {
  std::shared_ptr<void> config = type.make();
  FieldContext context;
  type.form->Read(context, document, config.get());
  const auto isUnchanged = [&] {
    return type.form->Write(context, config.get()) == type.form->Write(context, type.make().get());
  };
  // Missing members alone are accepted, as long as something differs from a fresh record.
  if (!context.missing.empty() && isUnchanged())
    throw JsonError("this is another document: it has nothing for this record");
  return config;
}

}  // namespace velkor::config
