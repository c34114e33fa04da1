#pragma once

#include "base/async/signal.h"
#include "engine/draw/renderer.h"
#include "engine/text/glyph_atlas.h"
#include "engine/text/text_layout.h"

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor {

/// Colours of the corners of every line, which multiply the text's.
struct TextGradient {
  Color upperLeft, upperRight, lowerLeft, lowerRight;
  bool operator==(const TextGradient&) const = default;
};

/// As the upper and the lower colour, ["#FFE9A8FF", "#B8741FFF"], or as all four: upper left, upper right, lower left,
/// lower right.
template <>
struct JsonForm<TextGradient> {
  static void Read(FieldContext& context, const Json& json, TextGradient& gradient);
  static Json Write(FieldContext& context, const TextGradient& gradient);
};

struct TextOutline {
  Color color;
  float width = 0;  // units
  bool operator==(const TextOutline&) const = default;
};

/// Shows a text: at its object, or inside the rectangle that an `AnchoredRectangle` of the same object gives it.
/// Measures are right at once after every change. Letters are drawn for the pixels of the screen.
class Text final : public Renderer {
 public:
  const std::string& GetText() const { return text_; }
  void SetText(std::string text);
  /// Leaves out the end of a text that is larger, and shows "..." instead of the last two letters that fit.
  void SetBoundedText(std::string text, Vector2 size);
  /// After the text has changed.
  ReadOnlySignal<>& Changed() { return changed_; }

  const Shared<Font>& GetFont() const { return style_.font; }
  void SetFont(Shared<Font> font) { style_.font = std::move(font); }
  /// In units.
  float Size() const { return style_.size; }
  void SetSize(float size) { style_.size = size; }
  Color GetColor() const { return look_.color; }
  void SetColor(Color color) { look_.color = color; }
  const std::optional<TextGradient>& Gradient() const { return look_.gradient; }
  void SetGradient(std::optional<TextGradient> gradient) { look_.gradient = gradient; }
  const TextOutline& Outline() const { return look_.outline; }
  void SetOutline(const TextOutline& outline) { look_.outline = outline; }
  AnchorLocation Anchor() const { return style_.anchor; }
  void SetAnchor(AnchorLocation anchor) { style_.anchor = anchor; }
  /// In hundredths of the size.
  float LetterSpacing() const { return style_.letterSpacing; }
  void SetLetterSpacing(float spacing) { style_.letterSpacing = spacing; }
  float LineSpacing() const { return style_.lineSpacing; }
  void SetLineSpacing(float spacing) { style_.lineSpacing = spacing; }
  /// Whether it is broken into lines where it is wider than its rectangle or, without one, than the given width; 0 is
  /// no width.
  bool IsWrapped() const { return isWrapped_; }
  void SetWrapped(bool isWrapped) { isWrapped_ = isWrapped; }
  float WrapWidth() const { return wrapWidth_; }
  void SetWrapWidth(float width) { wrapWidth_ = width; }
  /// 0: all.
  int MostLines() const { return style_.mostLines; }
  void SetMostLines(int lines) { style_.mostLines = lines; }
  /// Shows only the first letters; where they are stays the same. Negative: all.
  int VisibleLetters() const { return look_.visibleLetters; }
  void SetVisibleLetters(int count) { look_.visibleLetters = count; }
  /// Keeps rolling numbers from jittering.
  bool HasEvenDigits() const { return style_.hasEvenDigits; }
  void SetEvenDigits(bool isEven) { style_.hasEvenDigits = isEven; }
  /// Whether it takes tags: see `MarkupReader`. Without it, names that players chose show as they are.
  bool HasMarkup() const { return style_.hasMarkup; }
  void SetMarkup(bool hasMarkup) { style_.hasMarkup = hasMarkup; }

  /// What it is aligned in, in the object's space.
  void SetArea(std::optional<Rectangle> area) { area_ = area; }

  const TextLayout& Layout() const;
  /// The width of the longest line and the height of all.
  Vector2 TextSize() const { return Layout().Size(); }
  /// What another text would take here.
  Vector2 Measure(std::string_view text) const;
  /// What it would take if only this width broke its lines; 0: if nothing did.
  Vector2 PreferredSize(float width = 0) const;
  /// The box of one character in its line, in the object's space.
  Rectangle LetterBox(size_t index) const;

  Bounds LocalBounds() const override;
  void Draw(DrawList& list, Paint& paint) override;
  void OnDisabled() override;

 private:
  friend void Describe(Fields& f, Text& text);

  struct Look {
    Color color;
    std::optional<TextGradient> gradient;
    TextOutline outline;
    int visibleLetters = -1;
    bool operator==(const Look&) const = default;
  };
  struct Corner {
    Vector2 place;  // in the object's space, from the text's anchor
    Vector2 uv;
    uint32_t color;
  };
  struct Quads {
    Shared<Texture> page;
    std::vector<Corner> corners;
  };
  /// What the quads were made for.
  struct Drawn {
    Look look;
    float pixelsPerUnit = 0;
    Color paintColor;
    Blend blend = Blend::Normal;
    uint32_t layout = 0;
    bool operator==(const Drawn&) const = default;
  };

  TextStyle StyleForLayout() const;
  Vector2 AnchorPlace() const;
  float ChoosePixelsPerUnit();
  void MakeQuads(const Paint& paint);
  void AddLetter(const PlacedLetter& letter, const TextLine& line, const Paint& paint, bool isOutline);
  Color ColorAt(Vector2 place, const TextLine& line) const;
  std::vector<Corner>& CornersOn(Texture* page);

  std::string text_;
  TextStyle style_;
  Look look_;
  bool isWrapped_ = true;
  float wrapWidth_ = 0;
  std::optional<Rectangle> area_;
  Signal<> changed_;

  // Remembered for as long as nothing changes.
  struct Laid {
    std::string text;
    TextStyle style;
    uint32_t fontVersion = 0, breaksVersion = 0;
    bool operator==(const Laid&) const = default;
  };
  mutable Laid laid_;
  mutable TextLayout layout_;
  mutable uint32_t layoutNumber_ = 0;
  struct Preferred {
    uint32_t layout = 0;
    float width = 0;
    Vector2 size;
  };
  mutable Preferred preferred_;
  Drawn drawn_;
  float lastPixelsPerUnit_ = 0;
  std::vector<Quads> quads_;  // outlines first, so that none covers a letter
  size_t firstOfLayer_ = 0;
};

}  // namespace velkor
