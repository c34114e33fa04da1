#include "ui/widgets/widgets_feature.h"

#include "config/localizer.h"
#include "engine/scene/scene.h"
#include "engine/text/line_breaks.h"
#include "framework/feature_registry.h"
#include "sequencer/playback/common_actions.h"
#include "sequencer/playback/event_names.h"
#include "sequencer/playback/local_actions.h"
#include "ui/sound/sound_actions.h"
#include "ui/widgets/behaviours/behaviours.h"
#include "ui/widgets/blocked_by_ui_lock.h"
#include "ui/widgets/buttons/button_actions.h"
#include "ui/widgets/buttons/canvas_controls.h"
#include "ui/widgets/buttons/checkbox.h"
#include "ui/widgets/buttons/popsicle_button.h"
#include "ui/widgets/buttons/price_buttons.h"
#include "ui/widgets/buttons/spin_button.h"
#include "ui/widgets/buttons/tab_button.h"
#include "ui/widgets/progress_bar_controller.h"
#include "ui/widgets/scrolling/horizontal_slider.h"
#include "ui/widgets/scrolling/pop_slide_item.h"
#include "ui/widgets/scrolling/scroll_view_snap.h"
#include "ui/widgets/scrolling/table_controller.h"
#include "ui/widgets/scrolling/timeline_module.h"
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
    languageChanged_ = GetInstance<config::Localizer>().LanguageChanged().AddListener([this] { SetRule(); });
    SetRule();
  }
  void SetRule() const {
    const std::string& language = GetInstance<config::Localizer>().CurrentLanguageCode();
    auto& breaks = GetInstance<Scene>().System<LineBreaks>();
    if (language == "ja") return breaks.SetRule(MayBreakJapaneseLine);
    breaks.SetRule(std::bind_front(&TextWrapConfig::MayBreakLine, TextWrapConfig::GetTextWrapConfig(language)));
  }

  Subscription languageChanged_;
};

void AddButtons(Components& components) {
  components.Add<BaseButton>("BaseButton");
  components.Add<DrawButton>("DrawButton");
  components.Add<GameObjectButton>("GameObjectButton");
  components.Add<GameObjectCheckbox>("GameObjectCheckbox");
  components.Add<PopsicleButton>("PopsicleButton");
  components.Add<RollButton>("RollButton");
  components.Add<ScalingButton>("ScalingButton");
  components.Add<ScalingGameObjectButton>("ScalingGameObjectButton");
  components.Add<SpinButton>("SpinButton");
  components.Add<TabButton>("TabButton");
  components.Add<TabButtonGroup>("TabButtonGroup");
  components.Add<ToggleButton>("ToggleButton");
  components.Add<UIButton>("UIButton");
  components.Add<UIToggleSwap>("UIToggleSwap");
}

void AddScrolling(Components& components) {
  components.Add<GachaScrollViewSnap>("GachaScrollViewSnap");
  components.Add<HorizontalSlider>("HorizontalSlider");
  components.Add<PopSlideItem>("PopSlideItem");
  components.Add<ScrollViewSnap>("ScrollViewSnap");
  components.Add<ScrollViewSnapVertical>("ScrollViewSnapVertical");
  components.Add<Slider>("Slider");
  components.Add<TableController>("TableController");
  components.Add<TableRow>("TableRow");
  components.Add<TableTitleRow>("TableTitleRow");
  components.Add<TimelineController>("TimelineController");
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
  features.Table<sequencer::EventNames>().Add({"OnSnapIndexChanged"});
  Components& components = features.GetComponents();
  AddButtons(components);
  AddScrolling(components);
  AddTexts(components);
  AddAnimatorBehaviours(components);
  AddGridHighlight(components);
  AddLayoutBehaviours(components);
  AddPickerBehaviours(components);
  AddRenderBehaviours(components);
  AddScrollBehaviours(components);
  AddSecretButton(components);
  components.Add<BlockedByUiLock>("BlockedByUiLock");
  components.Add<GradientController>("GradientController");
  components.Add<ProgressBarController>("ProgressBarController");

  features.AddRootModule<LineBreakBindings>();
  features.AddModule<TimelineBindingModule>("timeline");
  features.Table<sequencer::LocalActions>().AddNames({"StartTimelineLogic", "PrevPage", "NextPage", "ChangePage",
                                                      "DirectorPlay", "DirectorStop", "DirectorPause", "DirectorResume",
                                                      "DirectorSetTime"});
  features.Table<sequencer::CommonActions>().Add(&AddButtonActions);
  features.Table<sequencer::CommonActions>().Add(&AddSoundActions);
}

}  // namespace velkor::ui
