/*
 * Builds the scene objects for a stage's options, turns button presses into option indices and
 * passes revealed choices on to the actions that show awards. options_ holds the current stage in
 * the order of its config, while built_ remembers the objects of earlier stages too, so that
 * CleanUp can destroy them. Buttons start disabled and are enabled through
 * SetPickerOptionsInteractive, which asks the model what is still hidden.
 */
#include "games/bonus/picker/basic_picker_view.h"

#include "engine/draw/renderer.h"
#include "engine/scene/game_object.h"
#include "games/bonus/picker/basic_picker_model.h"
#include "games/bonus/picker/picker_option_builders.h"
#include "sequencer/views/view_lookup.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::bonus {

Task<> BasicPickerView::CoBuildOptions() {
  options_.clear();
  // A copy, since the loop suspends while options are built and must not depend on the config
  // staying in place.
  const std::vector<PickerOptionConfig> configs = model_.GetStageConfig().pickerOptions;
  for (int index = 0; index < std::ssize(configs); ++index) {
    const PickerOptionConfig& config = configs[index];
    ReplaceEarlier(config);
    GameObject* parent = views_.GetView(config.parent);
    if (!parent) {
      throw ConfigException(
          fmt::format("Could not build picker option because parent '{}' was not found.", config.parent));
    }
    GameObject& object = *co_await builder_.CoBuild(config, index, parent);
    object.SetName(config.name);
    object.SetLocalPosition(config.offset);
    object.SetLocalScale(config.scale);
    object.SetActive(true);
    views_.AddById(config.name, object);
    built_.push_back({config.name, config.parent, object});

    PickerOptionView& option = options_.emplace_back(object, object.GetComponentInChildren<ui::BaseButton>(true));
    const bool hasArt = object.GetComponentInChildren<Renderer>(true);  // a button is as large as its art
    if (!option.button && hasArt) option.button = ui::GetOrAddButton(object);
    // An option with neither button nor art takes no taps, but keeps its entry so that indices
    // still match the model's.
    if (!option.button) continue;
    option.button->SetButtonEnabled(false);
    option.pressed = option.button->ButtonPressedEvent().AddListener([this, index] { picked_.Dispatch(index); });
  }
}

void BasicPickerView::ReplaceEarlier(const PickerOptionConfig& option) {
  for (const BuiltOption& earlier : built_) {
    if (earlier.name != option.name || !earlier.object) continue;
    // Entries of one name under different parents can both match, and the first has then freed the
    // name already.
    if (views_.GetById(earlier.name)) views_.RemoveById(earlier.name);
    // Under another parent the old object stays in the scene and only loses its id.
    if (earlier.parent == option.parent) earlier.object->Destroy();
  }
}

void BasicPickerView::CleanUp() {
  options_.clear();
  revealed_.clear();
  for (const BuiltOption& option : std::exchange(built_, {})) {
    if (option.object) option.object->Destroy();
  }
}

std::string BasicPickerView::GetPickerOptionName(int index) const {
  const Ref<GameObject>& object = options_.at(index).object;
  return object ? views_.GetFullNameOfObject(*object) : "";
}

std::optional<int> BasicPickerView::FindOption(const GameObject& object) const {
  for (int index = 0; index < std::ssize(options_); ++index) {
    if (options_[index].object.Get() == &object) return index;
  }
  return std::nullopt;
}

void BasicPickerView::SetPickerOptionsInteractive(bool isInteractive) {
  for (int index = 0; index < std::ssize(options_); ++index) {
    const Ref<ui::BaseButton>& button = options_[index].button;
    // The model is asked on each call, so a reveal shows on the button only with the next call.
    if (button) button->SetButtonEnabled(isInteractive && model_.IsValidUnrevealedPickerOptionModelIndex(index));
  }
}

BonusGameChoice BasicPickerView::TakeRevealedChoice() {
  if (revealed_.empty()) {
    throw ConfigException(
        "Could not find any revealed picker choices.  Did you call 'CreatedSelectedAward' or 'CreateUnselectedAward' "
        "too many times?");
  }
  BonusGameChoice choice = std::move(revealed_.front());
  revealed_.pop_front();
  return choice;
}

}  // namespace velkor::bonus
