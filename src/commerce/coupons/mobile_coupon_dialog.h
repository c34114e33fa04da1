#pragma once

#include "commerce/forward.h"
#include "ui/dialogs/dialog.h"

#include <string>

namespace velkor::commerce {

/// Asks for a coupon code in "NP-couponCode", or shows "NP-failImage" in its place.
class MobileCouponDialog final : public ui::Dialog {
 public:
  /// Shows the field, with a code to correct, or the key of the text that it has while it is empty.
  void SetCode(bool useKeys, const std::string& seededCode);
  std::string GetCode() const;
  void HideCode();

  void OnCreated() override;

 private:
  ui::InputTextfield* Field() const;
  void OnTextModified();
  void EnableRedeemButton(bool isEnabled) const;
  void ShowField(bool isShown) const;
};

}  // namespace velkor::commerce
