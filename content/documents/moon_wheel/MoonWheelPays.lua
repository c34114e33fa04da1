-- Made by tools/make-pay-table.
Pays = {
  ["Symbols/Hare"] = { 650, 130, 25 },
  ["Symbols/Balloon"] = { 350, 80, 20 },
  ["Symbols/Apple"] = { 200, 55, 16 },
  ["Symbols/Ticket"] = { 130, 40, 13 },
  ["Symbols/Heart"] = { 65, 20, 7 },
  ["Symbols/Spade"] = { 55, 16, 7 },
  ["Symbols/Club"] = { 40, 13, 4 },
  ["Symbols/Diamond"] = { 40, 13, 4 },
  ["Features/Scatter"] = { 1000, 200, 60 },
}
