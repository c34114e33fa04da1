/*
 * Computes a rectangle from the parent's area, the anchors, the pivot and the size delta, and
 * hands it to the other components of the object. The setters of these values end in Update, which
 * moves the object with its anchor point, refills the components and goes down to the children if
 * the area has changed.
 */
#include "engine/gui/anchored_rectangle.h"

#include "engine/draw/clip_rectangle.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/input/box_collider.h"
#include "engine/templates/fields.h"
#include "engine/text/text.h"

namespace velkor {
namespace {

Vector2 Lerp(Vector2 a, Vector2 b, Vector2 t) { return a + Scale(b - a, t); }

}  // namespace

Rectangle AnchoredRectangle::AnchorArea() const {
  const GameObject* parent = Object().Parent();
  const auto* around = parent ? parent->GetComponent<AnchoredRectangle>() : nullptr;
  const Rectangle area = around ? around->Area() : Rectangle();
  // With a parent from -50 to 50, anchors 0 and 0.5 give -50 to 0. Without a rectangle on the
  // parent the area is empty at its origin.
  return Rectangle::FromCorners(Lerp(area.Low(), area.High(), anchorLow_), Lerp(area.Low(), area.High(), anchorHigh_));
}

Vector2 AnchoredRectangle::AnchorPoint() const {
  const Rectangle area = AnchorArea();
  return Lerp(area.Low(), area.High(), pivot_);
}

Rectangle AnchoredRectangle::Area() const {
  Vector2 size = sizeDelta_;
  // Between anchors 200 apart, a delta of -20 gives a size of 180. Equal anchors have nothing
  // between them, so the parent need not be asked.
  if (anchorLow_ != anchorHigh_) size += AnchorArea().Size();
  // The pivot lies at the object's origin: a width of 100 with pivot 0.5 starts at -50.
  return {-pivot_.x * size.x, -pivot_.y * size.y, size.x, size.y};
}

Vector2 AnchoredRectangle::AnchoredPosition() const { return Object().LocalPosition().XY() - anchorPoint_; }

void AnchoredRectangle::SetAnchoredPosition(Vector2 position) {
  const Vector2 place = anchorPoint_ + position;
  Object().SetLocalPosition({place, Object().LocalPosition().z});
}

void AnchoredRectangle::SetAnchors(Vector2 low, Vector2 high) {
  anchorLow_ = low;
  anchorHigh_ = high;
  Update();
}

void AnchoredRectangle::SetPivot(Vector2 pivot) {
  pivot_ = pivot;
  Update();
}

void AnchoredRectangle::SetSizeDelta(Vector2 delta) {
  sizeDelta_ = delta;
  Update();
}

// Reverses the sum in Area, so the size comes out as asked with stretched anchors too.
void AnchoredRectangle::SetSize(Vector2 size) { SetSizeDelta(size - AnchorArea().Size()); }

void AnchoredRectangle::Place(const Rectangle& area) {
  const Vector2 place = Lerp(area.Low(), area.High(), pivot_);
  if (Object().LocalPosition().XY() != place) Object().SetLocalPosition({place, Object().LocalPosition().z});
  if (Size() != area.Size()) SetSize(area.Size());
}

void AnchoredRectangle::Update() {
  // The object moves by as much as its anchor point, which keeps its offset. If the parent grows
  // from 100 to 200 about its middle, a child anchored at its right edge moves from 50 to 100, by
  // 50.
  const Vector2 before = std::exchange(anchorPoint_, AnchorPoint()), shift = anchorPoint_ - before;
  if (shift != Vector2()) Object().SetLocalPosition(Object().LocalPosition() + Vector3(shift));
  const Rectangle area = Area();
  // Areas are in the object's own space, so a mere move changes nothing for the components and
  // children, and the walk ends here.
  if (area == filled_) return;
  Fill();
  for (const GameObject* child : Object().Children()) {
    if (auto* rectangle = child->GetComponent<AnchoredRectangle>()) rectangle->Update();
  }
}

void AnchoredRectangle::Fill() {
  filled_ = Area();
  if (auto* sprite = GetComponent<SpriteRenderer>()) {
    sprite->SetSize(filled_.Size());
    sprite->SetPivot(pivot_);
  }
  if (auto* text = GetComponent<Text>()) text->SetArea(filled_);
  if (auto* clip = GetComponent<ClipRectangle>()) clip->SetArea(filled_);
  if (auto* collider = GetComponent<BoxCollider>()) {
    // The rectangle is flat; the collider keeps its own z and depth.
    collider->SetCenter({filled_.Center(), collider->Center().z});
    collider->SetSize({filled_.width, filled_.height, collider->Size().z});
  }
}

void Describe(Fields& f, AnchoredRectangle& r) {
  f("AnchorLow", r.anchorLow_)("AnchorHigh", r.anchorHigh_)("Pivot", r.pivot_)("Size", r.sizeDelta_);
  f("AnchorPoint", r.anchorPoint_);  // for copies of objects that have been placed
}

}  // namespace velkor
