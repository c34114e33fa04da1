/*
 * Builds the award for one choice from the format of its choice key: content, text and icon under
 * a given parent. Loading comes first and can take time; the scene is only touched afterwards, in
 * one go without further waits.
 */
#include "games/bonus/picker/basic_picker_award_builder.h"

#include "config/i_asset_bundle_loader.h"
#include "config/localizer.h"
#include "engine/scene/scene.h"
#include "engine/templates/templates.h"
#include "engine/text/text.h"
#include "games/bonus/engine/choice_key_map.h"

namespace velkor::bonus {

namespace {
// The format's own offset is added to this one.
constexpr Vector3 kInFrontOfOption{0, 0, -3};
}

Task<> BasicPickerAwardBuilder::CoCreateAward(Ref<GameObject> parent, BonusGameChoice choice, bool isSelected) {
  const PickerChoiceKeyFormatConfig format = services_.Get<ChoiceKeyMap>().GetFormatConfig(
      services_.Get<ISource<BasicPickerConfig>>().Get().choiceKeyFormats, choice.choiceId);
  const auto& look = isSelected ? format.selected : format.unselected;
  Shared<Template> content, icon;
  if (look.content) content = co_await bundles_.GetAssetFromBundle<Template>(look.content->prefab);
  if (look.icon) icon = co_await bundles_.GetAssetFromBundle<Template>(look.icon->prefab);
  // The parent may have been destroyed while the templates were loading.
  if (!parent) co_return;

  Scene& scene = parent->GetScene();
  // Without content, a plain object takes its place, so that the icon and the transform below
  // still have something to hang on.
  GameObject& award = content ? scene.InstantiateInactive(*content, parent.Get(), &services_.Container())
                              : scene.Create("Award", parent.Get(), &services_.Container());
  if (look.content && !look.content->gameObjectName.empty()) award.SetName(look.content->gameObjectName);
  if (const Text* text = award.GetComponentInChildren<Text>(true); text && !format.textKey.empty()) {
    services_.Get<config::Localizer>().SetLocalizeComponentAndKey(text->Object(), format.textKey, {choice.award.value});
  }
  if (icon) {
    // As a child of the award, the icon shares its offset and scale.
    GameObject& iconObject = scene.InstantiateInactive(*icon, &award, &services_.Container());
    iconObject.SetLocalPosition({});
    iconObject.SetActive(true);
  }
  award.SetLocalPosition(kInFrontOfOption + format.offset);
  award.SetLocalScale(format.scale);
  // Activated last, so that an award made from a template first appears with its text, icon and
  // place already set.
  award.SetActive(true);
}

}  // namespace velkor::bonus
