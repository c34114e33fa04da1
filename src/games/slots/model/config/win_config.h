#pragma once

#include "base/color.h"
#include "base/containers/ordered_map.h"
#include "base/reflect/enum_names.h"
#include "config/asset_data.h"
#include "engine/math.h"
#include "engine/scene/anchor_location.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// How wins are shown. Times are milliseconds.
namespace velkor::slots {

enum class WinHighlightType { OneByOne, AllBlink };
ENUM_NAMES(WinHighlightType, OneByOne, AllBlink)

enum class PaylineType { LineMesh, LineSegment };
ENUM_NAMES(PaylineType, LineMesh, LineSegment)

/// The sorting layers of a win highlight; an empty name leaves the choice to the view.
struct SymbolHighlightLayerConfig {
  std::string sortingLayerWinBG, sortingLayerWinFG, sortingLayerBG, sortingLayerFG;
  std::string sortingLayerSymbol, sortingLayerSubSymbol, sortingLayerSubSymbolWin;
  bool setSymbolSortingLayers = true;
};
void Describe(Fields& f, SymbolHighlightLayerConfig& c);

/// A prefab and where it goes, relative to a symbol.
struct HighlightBoxInfo {
  std::optional<config::AssetData> prefab;
  Vector3 offset;
};
void Describe(Fields& f, HighlightBoxInfo& c);
using WinAmountConfig = HighlightBoxInfo;

struct WinningAmountTextInfo {
  std::optional<config::AssetData> prefab;
};
void Describe(Fields& f, WinningAmountTextInfo& c);

/// What the sections "Payline", "Win" and "ScatterWin" have in common.
struct WinDisplayConfig : SymbolHighlightLayerConfig {
  float cycleDisplayTime = 0, cycleNextDelay = 0;
  std::optional<HighlightBoxInfo> highlightBox;
  std::optional<OrderedMap<std::string, HighlightBoxInfo>> highlightBoxEffects;
  OrderedMap<std::string, SymbolHighlightLayerConfig> symbolLayers;

  /// The symbol's own entry, which replaces all layers, or else those of this section.
  const SymbolHighlightLayerConfig& GetLayers(std::string_view symbolId) const;
};

/// For ways, adjacent and tumble wins.
struct WinConfig : WinDisplayConfig {
  WinConfig() { setSymbolSortingLayers = false; }

  WinHighlightType winHighlightType = WinHighlightType::OneByOne;
  std::optional<WinAmountConfig> winAmount;
};
void Describe(Fields& f, WinConfig& c);
using ScatterWinConfig = WinConfig;

struct PaylineConfig {
  std::string id;
  std::vector<int> pos;  // the row on each reel
  std::optional<config::AssetData> material;
  std::string styleId;
};
void Describe(Fields& f, PaylineConfig& c);

struct LineStyle {
  std::string id;
  std::vector<Vector3> offsetPoints;
  std::optional<float> lineWidth, roundCornerRadius;
  std::optional<config::AssetData> material;
  std::optional<Color> color;
  std::vector<std::string> decorations;
};
void Describe(Fields& f, LineStyle& c);

struct SinglePaylineDecoration {
  std::string id, gameObjectName;
  int anchorToPoint = 0;  // a reel index
  Vector3 offset, scale{1, 1, 1}, rotation;
  std::optional<config::AssetData> prefab;
  bool hideInShowAll = false;
};
void Describe(Fields& f, SinglePaylineDecoration& c);

struct PaylineSegmentConfig {
  std::string bundleName;
  std::vector<std::string> segmentAssets;
};
void Describe(Fields& f, PaylineSegmentConfig& c);

struct PaylinesConfig : WinDisplayConfig {
  std::optional<std::vector<std::vector<int>>> lines;     // the short form: the row on each reel
  std::optional<std::vector<PaylineConfig>> lineConfigs;  // wins over `lines`
  std::vector<LineStyle> lineStyles;
  std::vector<SinglePaylineDecoration> decorations;
  std::optional<config::AssetData> blockingPanel, material;
  std::optional<WinningAmountTextInfo> winningAmountText;
  PaylineType paylineType = PaylineType::LineMesh;
  std::optional<PaylineSegmentConfig> paylineSegment;

  std::string parent;  // a view path; without one, `anchor` applies
  AnchorLocation anchor = AnchorLocation::UpperLeft;
  Vector3 offset, offsetIn, offsetOut;
  std::optional<Vector3> showAllOffset;
  float paylineOffsetModifier = 1;
  std::string sortingLayerBlocker, sortingLayerPayline;

  WinHighlightType paylineHighlightType = WinHighlightType::OneByOne;
  std::vector<float> symbolHighlightDelays;  // by position on the line
  bool showAllPaylineFirst = true, hideAmountForPayline = false;

  // Accepted only.
  float cycleMaskTime = 0;
  bool offsetPaylineInShowAll = true;
  Vector3 maskOffset;
  std::string defaultStyleId;

  /// The paylines from either form; absent when the document has neither.
  std::optional<std::vector<PaylineConfig>> PaylinesConfigs() const;
  int LineCount() const;
  /// The rows of one payline; null when there is no such line.
  const std::vector<int>* FindLine(int index) const;
};
void Describe(Fields& f, PaylinesConfig& c);

/// Celebrates a payline whose first `count` symbols all belong to the group.
struct FillPaylineCelebrationInfo {
  std::string id, group;
  std::vector<int> counts;
};
void Describe(Fields& f, FillPaylineCelebrationInfo& c);

}  // namespace velkor::slots
