-- Made by tools/make-pay-table.
Pays = {
  ["Symbols/Wild"] = { 120 },
  ["Symbols/Bell"] = { 55 },
  ["Symbols/Mouse"] = { 28 },
  ["Symbols/Rope"] = { 16 },
  ["Symbols/Candle"] = { 10 },
  ["Symbols/Feather"] = { 6 },
  ["Features/Scatter"] = { 20 },
}
