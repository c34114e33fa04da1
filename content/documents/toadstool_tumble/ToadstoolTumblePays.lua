-- Made by tools/make-pay-table.
Pays = {
  ["Symbols/Toadstool"] = { 900, 200, 60 },
  ["Symbols/Frog"] = { 500, 120, 40 },
  ["Symbols/Snail"] = { 300, 80, 30 },
  ["Symbols/Chanterelle"] = { 200, 50, 20 },
  ["Symbols/Acorn"] = { 140, 40, 15 },
  ["Symbols/Bilberry"] = { 100, 30, 11 },
  ["Symbols/Leaf"] = { 80, 20, 8 },
}
