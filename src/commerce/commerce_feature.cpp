#include "commerce/commerce_feature.h"

#include "commerce/i_store_currency_resolver.h"
#include "framework/feature_registry.h"

namespace velkor::commerce {
namespace {

class CommerceBindings final : public ContextBindingModule {
  void OnBind() override { Bind<IStoreCurrencyResolver>().To<AlwaysUsdStoreCurrencyResolver>().CrossContext(); }
};

}  // namespace

void AddCommerce(FeatureRegistry& features) { features.AddRootModule<CommerceBindings>(); }

}  // namespace velkor::commerce
