#pragma once

#include "base/color.h"
#include "engine/scene/component.h"
#include "ui/forward.h"

#include <string>

namespace velkor::ui {

/// The row of dots below something with pages. Pages count from 1.
class CardSliderPageIndicator final : public Component {
 public:
  void Inject(config::IAssetBundleLoader& bundles, ConfigManager& config);

  /// With more pages than `maxPages`, a dot stands for several. Replaces earlier dots.
  void Build(int numPages, int startPage, int maxPages);
  void ChangePage(int pageDelta);
  int CurrentPage() const { return currentPage_; }
  bool AtMinPage() const { return currentPage_ == 1; }
  bool AtMaxPage() const { return currentPage_ == numPages_; }
  Vector3 GetOffsetForIndex(int index) const;

 private:
  friend void Describe(Fields& f, CardSliderPageIndicator& indicator);
  Task<> CoBuildDots();
  GameObject& AddDot(const GameObject& prefab, Color color);
  void SetActiveDot();

  config::IAssetBundleLoader* bundles_ = nullptr;
  std::string bundle_;
  float spacing_ = 50;
  Color activeDotColor_{1, 1, 1, 1}, inactiveDotColor_{1, 1, 1, 0.5f};
  int numPages_ = 0, currentPage_ = 0, pagesPerIndicator_ = 1, numberOfIndicators_ = 0;
  Ref<GameObject> dots_, activeDot_;
};

}  // namespace velkor::ui
