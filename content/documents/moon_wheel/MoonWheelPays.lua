-- Made by tools/make-pay-table.
Pays = {
  ["Symbols/Hare"] = { 1000, 200, 40 },
  ["Symbols/Balloon"] = { 500, 125, 30 },
  ["Symbols/Apple"] = { 300, 80, 25 },
  ["Symbols/Ticket"] = { 200, 60, 20 },
  ["Symbols/Heart"] = { 100, 30, 10 },
  ["Symbols/Spade"] = { 80, 25, 10 },
  ["Symbols/Club"] = { 60, 20, 6 },
  ["Symbols/Diamond"] = { 60, 20, 6 },
  ["Features/Scatter"] = { 1500, 300, 90 },
}
