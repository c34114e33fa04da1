/*
 * Runs the input dialog for coupon codes. `SetCode` shows the field and `HideCode` the failure
 * image, both through `ShowField`, which also sets the redeem button. Each edit then passes
 * through `OnTextModified`, which enables the button by length and cuts off what is too long.
 */
#include "commerce/coupons/mobile_coupon_dialog.h"

#include "commerce/coupons/coupon_system.h"
#include "ui/widgets/buttons/base_button.h"
#include "ui/widgets/text/input_textfield.h"

namespace velkor::commerce {
namespace {

/// The byte at which each UTF-8 character begins.
std::vector<size_t> CharacterStarts(std::string_view text) {
  std::vector<size_t> starts;
  for (size_t i = 0; i < text.size(); ++i) {
    // Continuation bytes have the form 10xxxxxx and are skipped, so "é" (C3 A9) counts as one
    // character.
    if ((text[i] & 0xC0) != 0x80) starts.push_back(i);
  }
  return starts;
}

}  // namespace

void MobileCouponDialog::OnCreated() {
  Dialog::OnCreated();
  SetPriority(ui::DialogPriority::WARNING);
  ui::InputTextfield* field = Field();
  if (!field) return;
  // While the player types, a tap beside the field is only meant to put the keyboard away.
  const auto showCloseButton = [this](bool isShown) {
    return [this, isShown] {
      // Focus may also be lost because the dialog closes; the button is then left alone.
      if (CloseButton() && !IsClosing()) CloseButton()->SetActive(isShown);
    };
  };
  Keep(field->TextfieldGainFocusEvent().AddListener(showCloseButton(false)));
  Keep(field->TextfieldLoseFocusEvent().AddListener(showCloseButton(true)));
  Keep(field->TextfieldTextModifiedEvent().AddListener([this] { OnTextModified(); }));
}

ui::InputTextfield* MobileCouponDialog::Field() const {
  return Object().GetComponentInChildren<ui::InputTextfield>(true);
}

void MobileCouponDialog::SetCode(bool useKeys, const std::string& seededCode) {
  ShowField(true);
  if (!Field()) return;
  // A key sets the default text, which leaves the field empty; a code to correct becomes real text
  // that can be edited.
  useKeys ? Field()->SetDefaultText(true, seededCode) : Field()->SetText(seededCode);
}

std::string MobileCouponDialog::GetCode() const { return Field() ? Field()->GetText() : std::string(); }

void MobileCouponDialog::HideCode() { ShowField(false); }

void MobileCouponDialog::ShowField(bool isShown) const {
  if (Field()) Field()->Object().SetActive(isShown);
  if (GameObject* image = Object().FindDeep("NP-failImage")) image->SetActive(!isShown);
  // An empty field has nothing to redeem, while the failure image needs the button to dismiss the
  // dialog.
  EnableRedeemButton(!isShown);
}

void MobileCouponDialog::OnTextModified() {
  const std::string code = GetCode();
  const std::vector<size_t> starts = CharacterStarts(code);
  EnableRedeemButton(starts.size() >= CouponSystem::kMinCouponLength);
  if (starts.size() > CouponSystem::kMaxCouponLength) {
    // Cuts where the 13th character begins, never inside one: 13 times "é" is 26 bytes,
    // `starts[12]` is 24, and 12 whole characters remain.
    Field()->SetText(code.substr(0, starts[CouponSystem::kMaxCouponLength]));
  }
}

void MobileCouponDialog::EnableRedeemButton(bool isEnabled) const {
  if (auto* button = OkButton() ? OkButton()->GetComponent<ui::BaseButton>() : nullptr) {
    button->SetButtonEnabled(isEnabled);
  }
}

}  // namespace velkor::commerce
