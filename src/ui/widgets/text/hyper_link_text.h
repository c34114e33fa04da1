#pragma once

#include "ui/forward.h"
#include "ui/widgets/gui_widget_base.h"

#include <functional>
#include <optional>
#include <string>

namespace velkor::ui {

/// A label, the child "text", that opens an address or runs a callback when it is tapped. Setting one clears the other.
/// A template gives the address as "TargetURL".
class HyperLinkText : public GuiWidgetBase {
 public:
  void Inject(WidgetDependencies& services, Device& device);

  void SetHyperLink(std::string textLabel, std::string urlLink);
  void SetHyperLink(std::string textLabel, std::function<void()> callback);
  void SetLink(std::string urlLink);
  void SetLinkCallback(std::function<void()> callback);

 private:
  friend void Describe(Fields& f, HyperLinkText& link);
  void OnTapped() override;

  Device* device_ = nullptr;
  std::string url_;
  std::function<void()> callback_;
};
void Describe(Fields& f, HyperLinkText& link);

/// A link with a description, the child "desctext".
class HyperLinkTextWithDesc final : public HyperLinkText {
 public:
  using HyperLinkText::SetHyperLink;
  /// No description hides that child.
  void SetHyperLink(std::string textLabel, std::string urlLink, std::optional<std::string> description);
};

/// Makes the button on its object open a fixed address.
class URLButton final : public Component {
 public:
  void Inject(Device& device) { device_ = &device; }
  void OnCreated() override;

 private:
  friend void Describe(Fields& f, URLButton& button);
  Device* device_ = nullptr;
  std::string targetUrl_;
};

}  // namespace velkor::ui
