/*
 * Lays out a text, turns its letters into textured quads and draws them where the object is.
 * Layout keeps its result and raises layoutNumber_ with each new one. Draw compares that number,
 * the look, the scale and the paint's colour and blending with what it drew last, and calls
 * MakeQuads only when something differs. Corners are kept relative to the anchor, so moving the
 * object needs no new quads. The quads hold their pages, which keeps the atlas from freeing them.
 */
#include "engine/text/text.h"

#include "base/reflect/field_rules.h"
#include "base/text/utf8.h"
#include "engine/draw/drawing.h"
#include "engine/scene/scene.h"
#include "engine/templates/fields.h"

namespace velkor {
namespace {

/// Larger letters are drawn this large and stretched.
constexpr float kLargestLetter = 400;  // pixels

/// In quarters of a pixel: nearly equal letters are drawn once.
float RoundPixels(float size) { return std::round(size * 4) / 4; }

/// How many pixels one of the object's units has where it is seen now.
float PixelsPerUnitOf(const GameObject& object, const Drawing& drawing) {
  const Matrix& toWorld = object.ToWorld();
  const Screen screen = drawing.GetScreen();
  const Vector3 up = toWorld.Direction({0, 1, 0});
  if (drawing.List().Views().empty()) return Length(up) * screen.PixelsPerUnit();
  const Matrix& toClip = drawing.List().Views().back().worldToClip;
  const Vector3 clip = toClip.Direction(up), place = toWorld.Translation();
  // The last row of the matrix gives the w that perspective divides by. At 0 or less the place
  // isn't in front of the viewer, and the result is 0.
  const float distance = toClip.m[3] * place.x + toClip.m[7] * place.y + toClip.m[11] * place.z + toClip.m[15];
  const Vector2 pixels(clip.x * static_cast<float>(screen.width), clip.y * static_cast<float>(screen.height));
  // Clip space is 2 high, hence the half: at distance 1, 0.01 of it on a screen of 1080 pixels
  // makes 5.4.
  return distance > 0 ? Length(pixels) / 2 / distance : 0;
}

}  // namespace

void JsonForm<TextGradient>::Read(FieldContext& context, const Json& json, TextGradient& gradient) {
  if (!json.IsArray() || (json.Size() != 2 && json.Size() != 4)) throw JsonError("expected two or four colours");
  const size_t corners = json.Size();
  for (size_t i = 0; i < 4; ++i) {
    Color& color = *std::array{&gradient.upperLeft, &gradient.upperRight, &gradient.lowerLeft, &gradient.lowerRight}[i];
    // Two colours run from top to bottom: i / 2 gives 0, 0, 1, 1, so both upper corners get the
    // first.
    JsonForm<Color>::Read(context, json[corners == 4 ? i : i / 2], color);
  }
}

Json JsonForm<TextGradient>::Write(FieldContext& context, const TextGradient& gradient) {
  const auto write = [&context](const Color& color) { return JsonForm<Color>::Write(context, color); };
  return Json::Array(
      {write(gradient.upperLeft), write(gradient.upperRight), write(gradient.lowerLeft), write(gradient.lowerRight)});
}

void Text::SetText(std::string text) {
  if (text == text_) return;
  text_ = std::move(text);
  changed_.Dispatch();
}

// Cuts one character at a time and measures the rest anew. When only "Hello wo" fits, two more
// characters go and the text becomes "Hello ...".
void Text::SetBoundedText(std::string text, Vector2 size) {
  const auto isTooLarge = [this, size](std::string_view words) {
    const Vector2 needed = Measure(words);
    return needed.x > size.x || needed.y > size.y;
  };
  bool isCut = false;
  for (; !text.empty() && isTooLarge(text); isCut = true) DropLastCharacter(text);
  if (isCut && !text.empty()) {
    DropLastCharacter(text);
    DropLastCharacter(text);
    text += "...";
  }
  SetText(std::move(text));
}

TextStyle Text::StyleForLayout() const {
  TextStyle style = style_;
  // 0 means no wrapping, so an area without width counts as 1 wide.
  style.wrapWidth = !isWrapped_ ? 0 : area_ ? std::max(area_->width, 1.0f) : wrapWidth_;
  return style;
}

// The font and the break rule can change while text and style stay equal, so their versions are
// compared too. layoutNumber_ is 0 until the first layout.
const TextLayout& Text::Layout() const {
  const auto& breaks = GetScene().System<LineBreaks>();
  const uint32_t fontVersion = style_.font ? style_.font->Version() : 0;
  TextStyle style = StyleForLayout();
  if (layoutNumber_ > 0 && laid_.fontVersion == fontVersion && laid_.breaksVersion == breaks.Version() &&
      laid_.style == style && laid_.text == text_) {
    return layout_;
  }
  laid_ = {text_, std::move(style), fontVersion, breaks.Version()};
  layout_.Set(text_, laid_.style, breaks.Rule());
  ++layoutNumber_;
  return layout_;
}

Vector2 Text::Measure(std::string_view text) const {
  TextLayout layout;
  layout.Set(text, StyleForLayout(), GetScene().System<LineBreaks>().Rule());
  return layout.Size();
}

Vector2 Text::PreferredSize(float width) const {
  // Brings layout_ and its number up to date. The size for another width is kept for that number
  // only, one width at a time.
  Layout();
  if (laid_.style.wrapWidth == width) return layout_.Size();
  if (preferred_.layout != layoutNumber_ || preferred_.width != width) {
    TextStyle style = style_;
    style.wrapWidth = width;
    TextLayout layout;
    layout.Set(text_, style, GetScene().System<LineBreaks>().Rule());
    preferred_ = {layoutNumber_, width, layout.Size()};
  }
  return preferred_.size;
}

/// In the object's space.
Vector2 Text::AnchorPlace() const {
  return area_ ? area_->Low() + Scale(ToPoint(style_.anchor), area_->Size()) : Vector2();
}

Rectangle Text::LetterBox(size_t index) const {
  const PlacedLetter& letter = Layout().Letters()[index];
  const float size = layout_.StyleOf(letter).size, height = style_.font->LineHeight() * size;
  const Vector2 place = AnchorPlace() + letter.place;
  // Centres a box of the line's height on the capitals: at size 100, with heights of 1.2 and 0.7,
  // it runs from -25 to 95 around their middle at 35.
  return {place.x, place.y + (style_.font->CapitalHeight() * size - height) / 2, letter.width, height};
}

Bounds Text::LocalBounds() const {
  const Rectangle box = Layout().Box();
  const Vector2 place = AnchorPlace();
  return {place + box.Low(), place + box.High()};
}

void Text::OnDisabled() {
  quads_.clear();  // so that the atlas can free their pages
  // Otherwise an unchanged text would find nothing to do in the next Draw and stay without quads.
  drawn_ = {};
  Renderer::OnDisabled();
}

/// A text that grows or shrinks keeps its letters as long as they are large enough. At rest they are drawn for its
/// size.
float Text::ChoosePixelsPerUnit() {
  const auto& drawing = GetScene().System<Drawing>();
  const float needed = PixelsPerUnitOf(Object(), drawing);
  // The same scale twice in a row means that the text is at rest.
  if (std::exchange(lastPixelsPerUnit_, needed) == needed) return needed;
  // Letters drawn at 10 are kept while less than 13 is needed, however small the text becomes.
  if (needed < drawn_.pixelsPerUnit * 1.3f) return drawn_.pixelsPerUnit;
  return std::max(needed, drawing.GetScreen().PixelsPerUnit());  // what appears grows from nothing to its size
}

void Text::Draw(DrawList& list, Paint& paint) {
  Layout();
  const Drawn wanted{look_, ChoosePixelsPerUnit(), paint.color, paint.blend, layoutNumber_};
  if (wanted != drawn_) {
    // Has to be set before MakeQuads, since AddLetter reads the scale from it.
    drawn_ = wanted;
    MakeQuads(paint);
  }
  const Matrix& toWorld = Object().ToWorld();
  const Vector2 anchor = AnchorPlace();
  for (const Quads& quads : quads_) {
    paint.texture = quads.page.Get();
    Vertex* vertex = list.AddQuads(paint, quads.corners.size() / 4);
    for (const Corner& corner : quads.corners) {
      (vertex++)->Set(toWorld.Point(anchor + corner.place), corner.uv, corner.color);
    }
  }
}

void Text::MakeQuads(const Paint& paint) {
  quads_.clear();
  const std::span<const PlacedLetter> letters = layout_.Letters();
  const size_t shown = look_.visibleLetters < 0 ? letters.size() : static_cast<size_t>(look_.visibleLetters);
  // All outlines come before all fills, so that no outline covers a neighbouring letter.
  for (const bool isOutline : {true, false}) {
    if (isOutline && look_.outline.width <= 0) continue;
    firstOfLayer_ = quads_.size();
    for (const TextLine& line : layout_.Lines()) {
      for (size_t i = line.firstLetter; i < std::min<size_t>(line.endLetter, shown); ++i) {
        if (letters[i].glyph.file && letters[i].letter != ' ') AddLetter(letters[i], line, paint, isOutline);
      }
    }
  }
}

std::vector<Text::Corner>& Text::CornersOn(Texture* page) {
  // The search begins at the present layer: a fill put among the outlines on the same page would
  // be drawn too early.
  for (size_t i = firstOfLayer_; i < quads_.size(); ++i) {
    if (quads_[i].page.Get() == page) return quads_[i].corners;
  }
  return quads_.emplace_back(Shared<Texture>(page)).corners;
}

void Text::AddLetter(const PlacedLetter& letter, const TextLine& line, const Paint& paint, bool isOutline) {
  const LetterStyle& style = layout_.StyleOf(letter);
  // Size 500 at 2 pixels per unit would need 1000 pixels. It is drawn at 400, so a pixel is 1.25
  // units, and an outline of 10 units takes 8 pixels.
  const float pixels = std::clamp(RoundPixels(style.size * drawn_.pixelsPerUnit), 1.0f, kLargestLetter);
  const float unitsPerPixel = style.size / pixels;
  // At least a quarter of a pixel, as 0 would fetch the letter without its outline.
  const float outline = isOutline ? std::clamp(RoundPixels(look_.outline.width / unitsPerPixel), 0.25f, pixels / 2) : 0;
  const DrawnGlyph& glyph = GetScene().System<GlyphAtlas>().Get(letter.glyph, {pixels, outline, style.isBold});
  if (!glyph.page) return;

  const Vector2 low = letter.place + glyph.pixels.Low() * unitsPerPixel;
  const Vector2 high = letter.place + glyph.pixels.High() * unitsPerPixel;
  std::vector<Corner>& corners = CornersOn(glyph.page);
  const auto add = [&](float x, float y, float u, float v) {
    // A tag's colour replaces the text's colour and gradient but still fades with the text's
    // alpha. The outline takes over the letter's alpha, so both fade together.
    Color color = style.color ? *style.color : ColorAt({x, y}, line);
    if (style.color) color.a *= look_.color.a;
    if (isOutline) color = look_.outline.color * Color{1, 1, 1, color.a};
    corners.push_back({{x, y}, {u, v}, paint.Pack(color)});
  };
  // The rows of a page run from the top, so the lower corners take the larger v.
  add(low.x, low.y, glyph.uv.x, glyph.uv.Top());
  add(low.x, high.y, glyph.uv.x, glyph.uv.y);
  add(high.x, high.y, glyph.uv.Right(), glyph.uv.y);
  add(high.x, low.y, glyph.uv.Right(), glyph.uv.Top());
}

Color Text::ColorAt(Vector2 place, const TextLine& line) const {
  if (!look_.gradient) return look_.color;
  // From the lower end of letters like g to the upper end of capitals.
  constexpr float kBelow = 0.2f;
  // With capitals of 0.7 at size 100 this is 90: the baseline lies at 20 / 90 of the gradient, and
  // the tops of capitals at 1.
  const float height = (style_.font->CapitalHeight() + kBelow) * line.size;
  const float x = std::clamp((place.x - line.left) / std::max(line.width, 1.0f), 0.0f, 1.0f);
  const float y = std::clamp((place.y - line.baseline + kBelow * line.size) / height, 0.0f, 1.0f);
  const TextGradient& gradient = *look_.gradient;
  return look_.color *
         Lerp(Lerp(gradient.lowerLeft, gradient.lowerRight, x), Lerp(gradient.upperLeft, gradient.upperRight, x), y);
}

// Values set through these fields bypass SetText, so changed_ isn't dispatched; Layout and Draw
// notice them by comparing.
void Describe(Fields& f, Text& text) {
  Describe(f, static_cast<Renderer&>(text));
  f("Text", text.text_)("Font", text.style_.font)("Size", text.style_.size, Positive)("Color", text.look_.color);
  f("Gradient", text.look_.gradient);
  f("OutlineColor", text.look_.outline.color)("OutlineWidth", text.look_.outline.width);
  f("Anchor", text.style_.anchor)("Wrap", text.isWrapped_)("WrapWidth", text.wrapWidth_);
  f("MostLines", text.style_.mostLines)("VisibleLetters", text.look_.visibleLetters);
  f("LetterSpacing", text.style_.letterSpacing)("LineSpacing", text.style_.lineSpacing);
  f("EvenDigits", text.style_.hasEvenDigits)("Markup", text.style_.hasMarkup);
}

}  // namespace velkor
