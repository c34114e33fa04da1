-- Made by tools/make-pay-table.
Pays = {
  ["Symbols/Toadstool"] = { 900, 200, 60 },
  ["Symbols/Frog"] = { 500, 120, 44 },
  ["Symbols/Snail"] = { 300, 80, 30 },
  ["Symbols/Chanterelle"] = { 200, 50, 20 },
  ["Symbols/Acorn"] = { 130, 38, 14 },
  ["Symbols/Bilberry"] = { 90, 28, 10 },
  ["Symbols/Leaf"] = { 80, 20, 8 },
}
