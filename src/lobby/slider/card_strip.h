#pragma once

#include "engine/math.h"

namespace velkor::lobby {

/// The geometry of a strip of cards. Pages lie side by side, each filled row by row, and count from 1.
struct CardStrip {
  /// A strip with more cards than this recycles its card objects.
  static constexpr int kMinCardsForRecycle = 12;

  int entries = 0;
  int rows = 1, columnsPerPage = 1;
  int columnWidth = 0, rowHeight = 0;

  /// One row with as many columns as fit. The screen's edges cut none of their cards.
  static CardStrip ForScreen(float screenWidth);

  int CardsPerPage() const { return rows * columnsPerPage; }
  int Pages() const { return (entries + CardsPerPage() - 1) / CardsPerPage(); }
  int PageOf(int index) const { return index / CardsPerPage() + 1; }
  float PageWidth() const { return static_cast<float>(columnsPerPage * columnWidth); }
  Vector2 ContentSize() const;
  Vector3 CardPosition(int index) const;
  /// Where the content rests on that page.
  float PageOffset(int page) const { return -static_cast<float>(FirstColumn(page) * columnWidth); }
  /// The last page is filled up with cards of the one before.
  bool IsShownOn(int page, int index) const;

  /// How many card objects a recycling strip needs: the visible ones, and some on each side.
  int RecycledCards() const;
  /// The entry that the first of them shows while the content is at that offset.
  int FirstRecycledEntry(float contentOffset) const;

 private:
  int Columns() const;
  int ColumnOf(int index) const { return index / CardsPerPage() * columnsPerPage + index % columnsPerPage; }
  int FirstColumn(int page) const;
};

}  // namespace velkor::lobby
