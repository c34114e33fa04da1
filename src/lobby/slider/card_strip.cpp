/*
 * Works out the strip's geometry in whole columns first and turns them into pixels last. The page
 * offset and the check for visible cards both rest on FirstColumn, so they agree on where a page
 * starts.
 */
#include "lobby/slider/card_strip.h"

#include <algorithm>
#include <cmath>

namespace velkor::lobby {

CardStrip CardStrip::ForScreen(float screenWidth) {
  constexpr int kColumnWidth = 610, kNarrowestColumn = 565, kRowHeight = 810;
  const int width = static_cast<int>(screenWidth);
  int columns = std::max(static_cast<int>(std::nearbyint(screenWidth / static_cast<float>(kColumnWidth))), 1);
  // Rounding can pick a column too many: a width of 1580 gives 2.59, so 3, but 3 * 565 = 1695
  // doesn't fit and 2 remain.
  if (columns > 1 && columns * kNarrowestColumn > width) --columns;
  return {.columnsPerPage = columns, .columnWidth = std::min(kColumnWidth, width / columns), .rowHeight = kRowHeight};
}

int CardStrip::Columns() const {
  // With 2 rows of 3 columns, 7 entries make 3 + min(1, 3) = 4 columns.
  return entries / CardsPerPage() * columnsPerPage + std::min(entries % CardsPerPage(), columnsPerPage);
}

int CardStrip::FirstColumn(int page) const {
  // With those 4 columns page 2 starts at column 1, not 3, so it has no gap at its end.
  return std::clamp((page - 1) * columnsPerPage, 0, std::max(Columns() - columnsPerPage, 0));
}

bool CardStrip::IsShownOn(int page, int index) const {
  const int place = ColumnOf(index) - FirstColumn(page);
  return 0 <= place && place < columnsPerPage;
}

Vector2 CardStrip::ContentSize() const {
  return {static_cast<float>(Columns() * columnWidth), static_cast<float>(rows * rowHeight)};
}

Vector3 CardStrip::CardPosition(int index) const {
  const int y = rows == 1 ? 0 : rowHeight / 2 - index % CardsPerPage() / columnsPerPage * rowHeight;
  return {static_cast<float>(ColumnOf(index) * columnWidth), static_cast<float>(y)};
}

int CardStrip::RecycledCards() const { return std::min(std::max(kMinCardsForRecycle, 3 * CardsPerPage()), entries); }

int CardStrip::FirstRecycledEntry(float contentOffset) const {
  const int firstVisible = static_cast<int>(std::lround(-contentOffset / static_cast<float>(columnWidth))) * rows;
  // The spare cards are split between both sides. RecycledCards is at most `entries`, so the upper
  // bound can't fall below 0, which std::clamp requires.
  return std::clamp(firstVisible - (RecycledCards() - CardsPerPage()) / 2, 0, entries - RecycledCards());
}

}  // namespace velkor::lobby
