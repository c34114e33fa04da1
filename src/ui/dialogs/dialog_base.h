#pragma once

#include "base/text/format.h"
#include "engine/animation/ease.h"
#include "engine/scene/component.h"
#include "ui/forward.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::ui {

struct GenericDialog;

/// What dialogs and alerts share: a child "Body" with a title, a message and up to four buttons.
///
/// Parts that the template doesn't name in its fields are found below the body: "NP-titleText", "NP-messageText",
/// "NP-okButton" (or "Ok"), "NP-cancelButton", "NP-closeButton" and "NP-backButton". Each may be missing. A button that
/// is found by name calls its handler here, unless it has a message target of its own.
///
/// A derived hook calls its base's.
class DialogBase : public Component {
 public:
  using Dependencies = Uses<ConfigManager, DialogSignals, config::Localizer, SoundManager, ViewLockerManager>;

  void Inject(Dependencies services);

  // With `useKeys` the text is a localization key, and follows a change of language.
  virtual void SetTitle(bool useKeys, const std::string& titleOrKey);
  virtual void SetMessage(bool useKeys, const std::string& messageOrKey,
                          const std::vector<FormatArgument>& messageParams = {});
  /// Without a text the button is hidden, and the other one is centred.
  virtual void SetOkText(bool useKeys, const std::optional<std::string>& okTextOrKey);
  virtual void SetCancelText(bool useKeys, const std::optional<std::string>& cancelTextOrKey);
  /// As displayed; empty without such a text.
  std::string GetTitle() const;
  std::string GetMessage() const;
  /// Empty for a title that isn't localized.
  std::string GetTitleKey() const;

  // Null when the template has none.
  GameObject* BodyObject() const { return body_.Get(); }
  GameObject* OkButton() const { return okButton_.Get(); }
  GameObject* CloseButton() const { return closeButton_.Get(); }
  void SetBodyTransform(GameObject& body) { body_ = body; }

  /// Adds a handler to the close button.
  void SetOnCloseButtonPressedEvent(std::function<void()> handler);
  /// Removes those handlers and the default one, `OnClose`.
  void ClearAllCloseButtonPressedEvents() { closeHandlers_.Clear(); }

  // The buttons' handlers; templates can name them as messages.
  virtual void OnOk() = 0;
  virtual void OnCancel() = 0;
  virtual void OnBack() = 0;
  virtual void OnClose() = 0;
  /// Handles `DialogSignals::autoDismissDialog`.
  virtual void AutoDismissDialog() { OnOk(); }

  void OnCreated() override;
  void OnFirstFrame() override;

 protected:
  /// Texts and buttons; not the callbacks.
  void SetContent(const GenericDialog& content);
  bool IsCloseButtonAvailable() const { return closeButtonAvailable_; }
  bool HasCancelButton() const;
  bool IsOkButtonDismissing() const { return isOkButtonDismissing_; }
  /// Applies the template's "UseUILayer" or "UseMask".
  virtual void SetLayerForDialogItems(GameObject& object);
  /// Scale the body and fade a child "Shade", in real time.
  Task<> CoScaleIn();
  Task<> CoScaleOut(Ease ease);
  void PlayOpenSound() const;
  void PlayCloseButtonSound() const;

  /// By its path below the body; null when the template has none.
  GameObject* FindBodyPart(std::string_view path) const { return body_ ? body_->Find(path) : nullptr; }
  /// Formats the text key that the template gave that object, if there is one.
  void SetNumber(GameObject* object, FormatArgument number) const;

  const AppConfig& Config() const { return *config_; }
  config::Localizer& Texts() const { return *texts_; }
  SoundManager& Sounds() const { return *sounds_; }
  ViewLockerManager& Locker() const { return *locker_; }

 private:
  friend void Describe(Fields& f, DialogBase& dialog);
  /// Returns the subscription of `handler`, if it was connected.
  Subscription FindButton(Ref<GameObject>& button, GameObject* found, void (DialogBase::*handler)());
  void SetText(GameObject* object, bool useKeys, const std::string& textOrKey,
               const std::vector<FormatArgument>& arguments);

  Dependencies services_;
  const AppConfig* config_ = nullptr;
  config::Localizer* texts_ = nullptr;
  SoundManager* sounds_ = nullptr;
  ViewLockerManager* locker_ = nullptr;

  Ref<GameObject> body_, titleText_, messageText_, okButton_, cancelButton_, closeButton_, backButton_;
  bool useUILayer_ = false, useMask_ = false;
  bool closeButtonAvailable_ = true, isOkButtonDismissing_ = true;
  Subscriptions closeHandlers_;
};
void Describe(Fields& f, DialogBase& dialog);

}  // namespace velkor::ui
