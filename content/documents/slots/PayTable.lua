-- Writes into a pay table what its symbols pay at the player's bet. The global table "Pays", from the slot's own
-- script, has the amounts for a bet multiplier of 1.
function EVENT_Init(event)
  for entry, pays in pairs(Pays) do
    local lines, amounts = {}, {}
    local isLong = pays[1] * event.BetCredit >= 100000
    for row, pay in ipairs(pays) do
      local chips = pay * event.BetCredit
      lines[row] = string.format(isLong and chips > 10000 and "{%d:S4}" or "{%d:L}", row - 1)
      amounts[row] = string.format("%d", chips)
    end
    Ombr.SetText("PayTable/Body/Pages/Content/" .. entry .. "/Pays", "", table.concat(lines, "\n"), amounts)
  end
end
