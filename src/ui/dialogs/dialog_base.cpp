/*
 * Gives dialogs their common parts: it finds texts and buttons by the names of child objects,
 * fills them with content, and scales the body in and out. Inject() has to run first, since the
 * other methods use the pointers it sets. OnCreated() then looks up the parts, and the setters
 * skip those that were not found. Presses of the connected buttons end in OnOk(), OnCancel(),
 * OnClose() or OnBack(), which derived dialogs override.
 */
#include "ui/dialogs/dialog_base.h"

#include "config/localizer.h"
#include "engine/animation/tween.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/templates/fields.h"
#include "engine/text/text.h"
#include "framework/config_manager.h"
#include "ui/dialogs/dialog_signals.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/sound/sound_manager.h"
#include "ui/view_locker_manager.h"
#include "ui/widgets/buttons/base_button.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::ui {
namespace {

std::string TextOf(const GameObject* object) {
  const Text* text = ComponentOf<Text>(object);
  return text ? text->GetText() : std::string();
}

SpriteRenderer* ShadeOf(const GameObject& dialog) { return FindComponent<SpriteRenderer>(dialog, "Shade"); }

Color Transparent(Color color) {
  color.a = 0;
  return color;
}

// Without a text the button is hidden and the other one moves to the middle. With OK at x = -2 and
// cancel at x = 2, a missing cancel text puts OK at x = 0, with its height and depth unchanged.
void SetButtonText(GameObject* object, GameObject* other, bool useKeys, const std::optional<std::string>& text) {
  if (!text) {
    if (other) other->SetLocalPosition({0, other->LocalPosition().y, other->LocalPosition().z});
    if (object) object->SetActive(false);
  } else if (BaseButton* button = ComponentOf<BaseButton>(object)) {
    useKeys ? button->SetButtonTextKey(*text) : button->SetButtonText(*text);
  }
}

}  // namespace

void DialogBase::Inject(Dependencies services) {
  services_ = services;
  // These are borrowed pointers: the services, and the configuration current at this moment, have
  // to outlive the dialog.
  config_ = &services.Get<ConfigManager>().Config();
  texts_ = &services.Get<config::Localizer>();
  sounds_ = &services.Get<SoundManager>();
  locker_ = &services.Get<ViewLockerManager>();
}

void DialogBase::OnCreated() {
  body_ = Object().FindDeep("Body");
  // Without a body nothing is looked up, and both scale animations end at once.
  if (!body_) return;
  // A reference that the template has set wins over the lookup by name.
  if (!titleText_) titleText_ = body_->FindDeep("NP-titleText");
  if (!messageText_) messageText_ = body_->FindDeep("NP-messageText");
  GameObject* ok = body_->FindDeep("NP-okButton");
  Keep(FindButton(okButton_, ok ? ok : body_->FindDeep("Ok"), &DialogBase::OnOk));
  Keep(FindButton(cancelButton_, body_->FindDeep("NP-cancelButton"), &DialogBase::OnCancel));
  closeHandlers_ += FindButton(closeButton_, body_->FindDeep("NP-closeButton"), &DialogBase::OnClose);
  Keep(FindButton(backButton_, body_->FindDeep("NP-backButton"), &DialogBase::OnBack));
}

Subscription DialogBase::FindButton(Ref<GameObject>& button, GameObject* found, void (DialogBase::*handler)()) {
  // A button that the template has set is neither replaced nor given a listener here.
  if (button) return {};
  button = found;
  BaseButton* widget = ComponentOf<BaseButton>(found);
  // A button whose message already has a target is not connected as well, or one press could run
  // two handlers.
  if (!widget || widget->GetMessage().target) return {};
  return widget->ButtonPressedEvent().AddListener([this, handler] { (this->*handler)(); });
}

void DialogBase::OnFirstFrame() {
  Keep(services_.Get<DialogSignals>().autoDismissDialog.AddListener([this] { AutoDismissDialog(); }));
}

void DialogBase::SetContent(const GenericDialog& content) {
  SetTitle(content.useKeys, content.title);
  SetMessage(content.useKeys, content.message, content.messageParams);
  SetOkText(content.useKeys, content.ok);
  SetCancelText(content.useKeys, content.cancel);
  isOkButtonDismissing_ = content.isOkButtonDismissing;
  // With no close button there is nothing to hide, and closeButtonAvailable_ stays as it was.
  if (!closeButton_) return;
  closeButtonAvailable_ = !content.hideCloseButton;
  closeButton_->SetActive(closeButtonAvailable_);
}

void DialogBase::SetTitle(bool useKeys, const std::string& titleOrKey) {
  SetText(titleText_.Get(), useKeys, titleOrKey, {});
}

void DialogBase::SetMessage(bool useKeys, const std::string& messageOrKey,
                            const std::vector<FormatArgument>& messageParams) {
  SetText(messageText_.Get(), useKeys, messageOrKey, messageParams);
}

void DialogBase::SetText(GameObject* object, bool useKeys, const std::string& textOrKey,
                         const std::vector<FormatArgument>& arguments) {
  auto* text = ComponentOf<Text>(object);
  if (!text) return;
  // The key is reset before the plain text is written; in the other order the localizer could
  // overwrite that text.
  texts_->SetLocalizeComponentAndKey(*object, useKeys ? textOrKey : std::string(), arguments);
  if (!useKeys) text->SetText(textOrKey);
}

void DialogBase::SetOkText(bool useKeys, const std::optional<std::string>& okTextOrKey) {
  SetButtonText(okButton_.Get(), cancelButton_.Get(), useKeys, okTextOrKey);
}

void DialogBase::SetCancelText(bool useKeys, const std::optional<std::string>& cancelTextOrKey) {
  SetButtonText(cancelButton_.Get(), okButton_.Get(), useKeys, cancelTextOrKey);
}

// A cancel button that SetCancelText() has hidden does not count. Dialog relies on this when the
// back button has to choose between closing and OK.
bool DialogBase::HasCancelButton() const { return cancelButton_ && cancelButton_->IsActive(); }

std::string DialogBase::GetTitle() const { return TextOf(titleText_.Get()); }

std::string DialogBase::GetMessage() const { return TextOf(messageText_.Get()); }

std::string DialogBase::GetTitleKey() const {
  return titleText_ ? texts_->GetLocalizeComponentKey(*titleText_) : std::string();
}

void DialogBase::SetOnCloseButtonPressedEvent(std::function<void()> handler) {
  BaseButton* button = ComponentOf<BaseButton>(closeButton_.Get());
  if (!button) return;
  // Adds a listener and leaves those already there, so OnClose() still runs if it was connected.
  closeHandlers_ += button->ButtonPressedEvent().AddListener(std::move(handler));
}

// useUILayer_ moves the whole tree to one layer and takes precedence. With useMask_ alone the tree
// is walked object by object: those on DialogMask or Main keep their layer, but their children are
// still visited.
void DialogBase::SetLayerForDialogItems(GameObject& object) {
  if (useUILayer_) return object.SetLayerRecursively(RenderLayer::TopUI);
  if (!useMask_) return;
  if (object.Layer() != RenderLayer::DialogMask && object.Layer() != RenderLayer::Main) {
    object.SetLayer(RenderLayer::Dialog);
  }
  for (GameObject* child : object.Children()) SetLayerForDialogItems(*child);
}

Task<> DialogBase::CoScaleIn() {
  if (!body_) co_return;
  const float seconds = config_->dialogScaleInterval;
  if (SpriteRenderer* shade = ShadeOf(Object())) {
    // Read before the shade is made transparent, as this is where the fade has to end: an alpha of
    // 0.6 drops to 0 and climbs back to 0.6.
    const Color color = shade->GetColor();
    shade->SetColor(Transparent(color));
    Tween(Object(), seconds).ColorTo(*shade, color).Unscaled().Start();
  }
  // SwapEnds() turns the tween around, so the body grows from 0 to the scale it has now.
  Tween growing = Tween(*body_, seconds, Ease::BackOut).ScaleTo(0).SwapEnds().Unscaled();
  // Puts the body at its starting scale right away, or it could appear at full size for one frame.
  growing.Advance(0);  // the tweens of this frame may have run
  co_await growing.Start();
}

Task<> DialogBase::CoScaleOut(Ease ease) {
  if (!body_) co_return;
  const float seconds = config_->dialogScaleInterval;
  if (SpriteRenderer* shade = ShadeOf(Object())) {
    // Not awaited: it runs beside the body's tween, which takes equally long and is the one the
    // caller waits for.
    Tween(Object(), seconds, Ease::QuadIn).ColorTo(*shade, Transparent(shade->GetColor())).Unscaled().Start();
  }
  co_await Tween(*body_, seconds, ease).ScaleTo(0).Unscaled();
}

void DialogBase::PlayOpenSound() const {
  sounds_->PlaySoundEffect({"main", SoundList::SFX_ui_coin_rollover}, {.volume = 0.5f});
}

void DialogBase::PlayCloseButtonSound() const {
  sounds_->PlaySoundEffect({"main", SoundList::SFX_message_click_vanish_generic}, {.volume = 0.5f});
}

void DialogBase::SetNumber(GameObject* object, FormatArgument number) const {
  // The text keeps its current key, and the number replaces all arguments it had before.
  if (object)
    texts_->SetLocalizeComponentAndKey(*object, texts_->GetLocalizeComponentKey(*object), {std::move(number)});
}

void Describe(Fields& f, DialogBase& dialog) {
  f("TitleText", dialog.titleText_)("MessageText", dialog.messageText_);
  f("OkButton", dialog.okButton_)("CancelButton", dialog.cancelButton_);
  f("CloseButton", dialog.closeButton_)("BackButton", dialog.backButton_);
  f("UseUILayer", dialog.useUILayer_)("UseMask", dialog.useMask_);
  f.Message("OnOk", &DialogBase::OnOk).Message("OnCancel", &DialogBase::OnCancel);
  f.Message("OnBack", &DialogBase::OnBack).Message("OnClose", &DialogBase::OnClose);
}

}  // namespace velkor::ui
