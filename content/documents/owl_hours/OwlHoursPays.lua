-- Made by tools/make-pay-table.
Pays = {
  ["Symbols/OwlTop"] = { 20, 10, 4 },
  ["Symbols/Mouse"] = { 15, 8, 3 },
  ["Symbols/Candle"] = { 12, 6, 3 },
  ["Symbols/Hourglass"] = { 10, 5, 2 },
  ["Symbols/Minor1"] = { 8, 4, 2 },
  ["Symbols/Minor2"] = { 8, 4, 2 },
  ["Symbols/Minor3"] = { 6, 3, 1 },
  ["Symbols/Minor4"] = { 6, 3, 1 },
  ["Features/Scatter"] = { 500, 100, 40 },
}
