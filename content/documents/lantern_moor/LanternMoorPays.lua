-- Made by tools/make-pay-table.
Pays = {
  ["Symbols/Fox"] = { 500, 125, 25 },
  ["Symbols/Owl"] = { 300, 100, 20 },
  ["Symbols/Toadstool"] = { 200, 60, 15 },
  ["Symbols/Bell"] = { 125, 40, 10 },
  ["Symbols/A"] = { 80, 25, 8 },
  ["Symbols/K"] = { 70, 20, 5 },
  ["Symbols/Q"] = { 60, 15, 4 },
  ["Symbols/J"] = { 50, 10, 4 },
  ["Features/Scatter"] = { 1000, 200, 40 },
}
