#pragma once

#include "base/color.h"
#include "base/reflect/enum_names.h"
#include "engine/scene/component.h"
#include "sequencer/actions/opacity.h"
#include "sequencer/forward.h"

#include <cstdint>
#include <string>
#include <vector>

namespace velkor::sequencer {

enum class PropType : int32_t { Color, Vector, Float, Range, TexEnv };
ENUM_NAMES(PropType, Color, Vector, Float, Range, TexEnv)

struct MaterialOverrideProperty {
  std::string name;
  PropType type = PropType::Color;
  float floatValue = 0;
  Color colorValue;
};
void Describe(Fields& f, MaterialOverrideProperty& p);

enum class MaterialOverrideRefreshMode : int32_t { OnStart, EveryFrame, ViaScripting };
ENUM_NAMES(MaterialOverrideRefreshMode, OnStart, EveryFrame, ViaScripting)

/// Overrides material properties of its object's renderers while it is enabled, without copying their materials.
class MaterialOverrideController final : public Component, public IAlphaModifiable {
 public:
  // Of the properties named like the default colour property. Changes show at the next refresh.
  float Alpha() const override;
  void SetAlpha(float alpha) override;
  Color GetColor() const;
  void SetColor(Color color);

  void Refresh();

  void OnEnabled() override { CollectAndRefresh(); }
  void OnFirstFrame() override { CollectAndRefresh(); }
  void OnUpdate() override;
  void OnDisabled() override;

 private:
  friend void Describe(Fields& f, MaterialOverrideController& c);
  void CollectRenderers();
  void CollectAndRefresh();
  void Override(Renderer& renderer) const;
  const MaterialOverrideProperty* FindColor() const;

  std::vector<MaterialOverrideProperty> properties_;
  MaterialOverrideRefreshMode refreshMode_ = MaterialOverrideRefreshMode::OnStart;
  std::string defaultColorPropertyName_ = "_Color";
  bool hasChildren_ = true;
  std::vector<Ref<Renderer>> renderers_;
  std::vector<GameObject*> children_;  // only compared, to notice changes
};
void Describe(Fields& f, MaterialOverrideController& c);

}  // namespace velkor::sequencer
