Pays = {
  ["Symbols/Teapot"] = { 20, 8 },
  ["Symbols/Boot"] = { 15, 6 },
  ["Symbols/Key"] = { 12, 5 },
  ["Symbols/Spool"] = { 8, 3 },
  ["Symbols/Button"] = { 6, 2 },
}
