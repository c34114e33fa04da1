/*
 * Registers the widget component types by name, adds the module that keeps line breaking in step
 * with the language, and contributes button and sound actions to the sequencer's common ones.
 * AddWidgets is the single entry point and fills the registries through one helper per group.
 * LineBreakBindings works on its own afterwards: it sets a rule at initialization and again when
 * the localizer reports another language.
 */
#include "ui/widgets/widgets_feature.h"

#include "config/localizer.h"
#include "engine/resources.h"
#include "engine/scene/scene.h"
#include "engine/text/line_breaks.h"
#include "framework/feature_registry.h"
#include "sequencer/playback/common_actions.h"
#include "ui/sound/sound_actions.h"
#include "ui/widgets/blocked_by_ui_lock.h"
#include "ui/widgets/buttons/button_actions.h"
#include "ui/widgets/buttons/checkbox.h"
#include "ui/widgets/buttons/price_buttons.h"
#include "ui/widgets/buttons/spin_button.h"
#include "ui/widgets/buttons/tab_button.h"
#include "ui/widgets/progress_bar_controller.h"
#include "ui/widgets/renderer_sort_order.h"
#include "ui/widgets/scrolling/scroll_view_snap.h"
#include "ui/widgets/scrolling/scroll_view_snap_vertical.h"
#include "ui/widgets/scrolling/slider.h"
#include "ui/widgets/swappable_game_object.h"
#include "ui/widgets/text/hyper_link_text.h"
#include "ui/widgets/text/input_textfield.h"
#include "ui/widgets/text/shrink_to_fit.h"
#include "ui/widgets/text/text_wrap_config.h"
#include "ui/widgets/text/tooltip.h"

namespace velkor::ui {

namespace {

/// Makes texts break their lines by the rules of the player's language.
class LineBreakBindings final : public ContextBindingModule {
  void OnBind() override {}
  void OnInit() override {
    // The listener captures this module, which therefore keeps the subscription in a member next
    // to the state that the callback changes.
    languageChanged_ = GetInstance<config::Localizer>().LanguageChanged().AddListener([this] { SetRule(); });
    // The signal tells of changes only, so the language already in use needs this first call.
    SetRule();
  }
  void SetRule() {
    const std::string& language = GetInstance<config::Localizer>().CurrentLanguageCode();
    // Stores the new code and compares the old one in a single step. Going from "en" to "ja"
    // passes on and builds a rule; a further report of "ja" returns here and saves building the
    // same rule again.
    if (std::exchange(language_, language) == language) return;
    // The rule is made from the resources and the language code, and the scene's LineBreaks system
    // takes it for all texts, so single text components need no knowledge of the language.
    GetInstance<Scene>().System<LineBreaks>().SetRule(MakeLineBreakRule(GetInstance<Resources>(), language));
  }

  std::string language_;
  Subscription languageChanged_;
};

void AddButtons(Components& components) {
  components.Add<BaseButton>("BaseButton");
  components.Add<DrawButton>("DrawButton");
  components.Add<GameObjectButton>("GameObjectButton");
  components.Add<GameObjectCheckbox>("GameObjectCheckbox");
  components.Add<RollButton>("RollButton");
  components.Add<ScalingButton>("ScalingButton");
  components.Add<ScalingGameObjectButton>("ScalingGameObjectButton");
  components.Add<SpinButton>("SpinButton");
  components.Add<TabButton>("TabButton");
  components.Add<TabButtonGroup>("TabButtonGroup");
  components.Add<ToggleButton>("ToggleButton");
}

void AddScrolling(Components& components) {
  components.Add<GachaScrollViewSnap>("GachaScrollViewSnap");
  components.Add<ScrollViewSnap>("ScrollViewSnap");
  components.Add<ScrollViewSnapVertical>("ScrollViewSnapVertical");
  components.Add<Slider>("Slider");
}

void AddTexts(Components& components) {
  components.Add<HyperLinkText>("HyperLinkText");
  components.Add<HyperLinkTextWithDesc>("HyperLinkTextWithDesc");
  components.Add<InputTextfield>("InputTextfield");
  components.Add<ShrinkToFit>("ShrinkToFit");
  components.Add<Tooltip>("Tooltip");
  components.Add<URLButton>("URLButton");
}

}  // namespace

void AddWidgets(FeatureRegistry& features) {
  Components& components = features.GetComponents();
  AddButtons(components);
  AddScrolling(components);
  AddTexts(components);
  components.Add<BlockedByUiLock>("BlockedByUiLock");
  components.Add<GradientController>("GradientController");
  components.Add<ProgressBarController>("ProgressBarController");
  components.Add<RendererSortOrder>("RendererSortOrder");
  components.Add<SwappableGameObject>("SwappableGameObject");

  features.AddRootModule<LineBreakBindings>();
  // Hands over the functions themselves without calling them; whoever goes through the table
  // supplies the action map.
  features.Table<sequencer::CommonActions>().Add(&AddButtonActions);
  features.Table<sequencer::CommonActions>().Add(&AddSoundActions);
}

}  // namespace velkor::ui
