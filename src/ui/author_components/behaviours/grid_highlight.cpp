/*
 * Draws a temporary highlight around a rectangle from a template and the author's settings.
 * Enabling the component starts one coroutine, which waits for the delay, creates the effect while
 * inactive, sets up its four edges and its flash, then activates it and animates the flash.
 * Disabling stops that coroutine and destroys the effect, so each activation builds a new one. The
 * type chosen decides duration, sparkle speed, density and whether it all repeats.
 */
#include "engine/animation/particle_system.h"
#include "engine/animation/tween.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/templates/fields.h"
#include "engine/templates/templates.h"
#include "ui/author_components/behaviours/behaviours.h"

namespace velkor::ui {

namespace {

enum class GridType : uint8_t { Burst, Highlight };
ENUM_NAMES(GridType, Burst, Highlight)

/// Frames a rectangle with four sparkling edges and a flash while it is enabled: one burst, or an endless pulse. The
/// effect's template has the children "Flash", "Top", "Bot", "Left" and "Right"; each edge has a particle system below
/// its child "Sparkles". See "Widgets/GridHighlight".
class GridHighlightModule final : public Component {
 public:
  void OnEnabled() override { StartTask(CoRun()); }
  void OnDisabled() override {
    // The coroutine stops first, so it cannot go on to build or animate an effect that is being
    // destroyed.
    StopTasks();
    if (effect_) effect_->Destroy();
  }

  friend void Describe(Fields& f, GridHighlightModule& c) {
    f("Prefab", c.prefab_)("GridType", c.type_)("ActivationDelay", c.delay_)("PositionOffset", c.offset_);
    f("Width", c.size_.x)("Height", c.size_.y)("SparkleSizeMultiplier", c.sparkleScale_);
    f("SparkleSprite", c.sparkles_.sprite)("SparkleMaterial", c.sparkles_.material)("SparkleColor", c.sparkles_.color);
    f("SparkleSortingLayer", c.sparkles_.layer)("SparkleOrderInLayer", c.sparkles_.order);
    f("FlashSprite", c.flash_.sprite)("FlashMaterial", c.flash_.material)("FlashColor", c.flash_.color);
    f("FlashSortingLayer", c.flash_.layer)("FlashOrderInLayer", c.flash_.order);
  }

 private:
  static constexpr float kUnitSize = 128;  // of the template's edges and flash

  struct Look {
    template <class T>
    void ApplyTo(T& renderer) const {
      // An unset sprite or material leaves the template's own in place, while layer and order are
      // replaced in any case. The colour is left to the callers, since the flash must start
      // transparent and the sparkles take theirs as a start colour.
      if (sprite) renderer.SetSprite(sprite);
      if (material) renderer.SetSharedMaterial(material);
      renderer.SetSortingLayer(layer);
      renderer.SetSortingOrder(order);
    }
    Shared<Sprite> sprite;
    Shared<Material> material;
    Color color{1, 1, 1, 0.5f};
    SortingLayer layer = SortingLayer::Default;
    int order = 0;
  };

  bool IsBurst() const { return type_ == GridType::Burst; }

  Task<> CoRun() {
    if (delay_ > 0) co_await Seconds(delay_);
    if (!prefab_) co_return;
    // Created inactive, so that nothing is shown or emitted before the edges and the flash have
    // their settings.
    effect_ = GetScene().InstantiateInactive(*prefab_, &Object());
    effect_->SetLocalPosition(offset_);
    effect_->SetLocalScale({1, 1, 1});
    SetUpEdge("Top", {0, 1});
    SetUpEdge("Bot", {0, -1});
    SetUpEdge("Left", {-1, 0});
    SetUpEdge("Right", {1, 0});
    const Ref<SpriteRenderer> flash = SetUpFlash();
    effect_->SetActive(true);

    // A burst rises in 0.08 of its 0.8 seconds and fades for 0.72; a highlight takes 0.375 seconds
    // each way.
    const double duration = IsBurst() ? 0.8 : 0.75, rise = duration * (IsBurst() ? 0.1 : 0.5);
    co_await Seconds(0.01);
    // The reference is tested before each pulse. A burst leaves after one pass, but its effect
    // object stays until the component is disabled.
    while (flash) {
      const Color clear = flash->GetColor();
      Tween pulse(flash->Object(), rise, Ease::Linear);
      co_await pulse.ColorTo(*flash, flash_.color).Then(duration - rise, Ease::Linear).ColorTo(*flash, clear);
      if (IsBurst()) break;
    }
  }

  SpriteRenderer& SetUpFlash() {
    auto& flash = effect_->Require<SpriteRenderer>("Flash");
    // The longer side sets the scale, and the size is divided by it again. For 320 by 960 the
    // scale is 7.5 and the size 44.8 by 134.4, which gives 336 by 1008, 5% over the rectangle, if
    // the template's own scale is 1. The lower limit of 1 prevents a division by zero.
    const float thickness = std::max({size_.x, size_.y, 1.f}) / kUnitSize;
    flash_.ApplyTo(flash);
    flash.Object().SetLocalScale(Scale(flash.Object().LocalScale(), {thickness, thickness, 1}));
    flash.SetSize(size_ / thickness * 1.05f);
    // Only the alpha starts at zero, so the pulse changes the opacity and not the hue.
    flash.SetColor(flash_.color * Color{1, 1, 1, 0});
    return flash;
  }

  /// Sparkles drift mostly outwards and spread along the edge.
  void SetUpEdge(std::string_view name, Vector2 outwards) {
    GameObject& edge = effect_->Require(name);
    edge.SetLocalPosition(Scale(outwards, size_) * 0.475f);
    auto* particles = edge.Require("Sparkles").GetComponentInChildren<ParticleSystem>(true);
    if (!particles) return;
    // The axis of the edge itself: "Top" points to (0, 1) and so runs along (1, 0). For 320 by 960
    // its length is 320, and the sparkle size is 32 * (320 + 160) / 160 = 96 at a multiplier of 1.
    const Vector2 along(std::abs(outwards.y), std::abs(outwards.x));
    const float length = Dot(along, size_), size = sparkleScale_ * 32 * (std::min(size_.x, size_.y) + 160) / 160;
    const float speed = size * (IsBurst() ? 10 : 4);
    sparkles_.ApplyTo(*particles);
    ParticleSettings& settings = particles->Settings();
    settings.area = along * length;  // scaling the edge instead would stretch the sparkles
    settings.isLooping = !IsBurst();
    // Proportional to the length, so short and long edges look equally dense: in a burst, 80 for
    // an edge of 320 and 240 for one of 960.
    settings.emissionRate = length * (IsBurst() ? 0.25f : 0.0625f);
    // Two ends of a range, not a sorted minimum and maximum. "Top" goes from (-0.65, -0.15) to
    // (0.65, 1) times the speed, but for "Bot" the first y is 0.15 and the second -1.
    settings.startVelocity = {(outwards * -0.15f - along * 0.65f) * speed, (outwards + along * 0.65f) * speed};
    settings.startColor = sparkles_.color;
    settings.startSize = size;
  }

  Shared<Template> prefab_;
  GridType type_ = GridType::Burst;
  float delay_ = 0.01f, sparkleScale_ = 1;
  Vector3 offset_;
  Vector2 size_{320, 960};
  Look sparkles_, flash_;
  Ref<GameObject> effect_;
};

}  // namespace

void AddGridHighlight(Components& components) { components.Add<GridHighlightModule>("GridHighlightModule"); }

}  // namespace velkor::ui
