/*
 * Sends a tap or a button press on to an address, or for a link also to a callback. The link's
 * setters all pass through `SetLink`, which stores the address, drops the callback and updates the
 * collider. An address needs the injected device, so `Inject` has to come before the first tap.
 */
#include "ui/widgets/text/hyper_link_text.h"

#include "base/log/static_logger.h"
#include "engine/device/device.h"
#include "ui/widgets/buttons/base_button.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::ui {

void HyperLinkText::Inject(WidgetDependencies& services, Device& device) {
  GuiWidgetBase::Inject(services);
  device_ = &device;
}

void HyperLinkText::SetHyperLink(std::string textLabel, std::string urlLink) {
  // The label comes first, because `SetLink` then updates the collider bounds.
  SetLabelText(Object().Find("text"), std::move(textLabel));
  SetLink(std::move(urlLink));
}

void HyperLinkText::SetHyperLink(std::string textLabel, std::function<void()> callback) {
  SetLabelText(Object().Find("text"), std::move(textLabel));
  SetLinkCallback(std::move(callback));
}

void HyperLinkText::SetLink(std::string urlLink) {
  url_ = std::move(urlLink);
  callback_ = nullptr;
  UpdateColliderBounds();
}

void HyperLinkText::SetLinkCallback(std::function<void()> callback) {
  // This also clears the callback, so the new one has to be stored afterwards.
  SetLink("");
  callback_ = std::move(callback);
}

void HyperLinkText::OnTapped() {
  if (!url_.empty()) {
    device_->OpenAddress(url_);
  } else if (const auto callback = callback_) {  // a copy, as it may set another link
    callback();
  } else {
    QvLog::LogWarning(this, "No url or callback link set!");
  }
}

void Describe(Fields& f, HyperLinkText& link) {
  Describe(f, static_cast<GuiWidgetBase&>(link));
  f("TargetURL", link.url_);
}

void HyperLinkTextWithDesc::SetHyperLink(std::string textLabel, std::string urlLink,
                                         std::optional<std::string> description) {
  GameObject* label = Object().Find("desctext");
  // Without a description the label is only hidden and keeps its old text.
  ShowPart(label, description.has_value());
  if (description) SetLabelText(label, std::move(*description));
  SetHyperLink(std::move(textLabel), std::move(urlLink));
}

void URLButton::OnCreated() {
  auto& button = Object().GetOrAddComponent<BaseButton>();
  // The address is read at the press, so one that is set after the listener was added still
  // counts.
  Keep(button.ButtonPressedEvent().AddListener([this] { device_->OpenAddress(targetUrl_); }));
}

void Describe(Fields& f, URLButton& button) { f("TargetURL", button.targetUrl_); }

}  // namespace velkor::ui
