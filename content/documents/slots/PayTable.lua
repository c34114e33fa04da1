-- Writes into a pay table what its symbols pay at the player's bet. The global table "Pays", from the slot's own
-- script, has the amounts for a bet multiplier of 1, the highest of each symbol first.
function EVENT_Init(event)
  local least = math.huge
  for _, pays in pairs(Pays) do least = math.min(least, pays[#pays]) end
  -- All amounts look alike: either all in full or, once none loses digits, all short.
  local form = least * event.BetCredit > 10000 and "{%d:S4}" or "{%d:L}"
  for entry, pays in pairs(Pays) do
    local lines, amounts = {}, {}
    for row, pay in ipairs(pays) do
      lines[row] = string.format(form, row - 1)
      amounts[row] = string.format("%d", pay * event.BetCredit)
    end
    Ombr.SetText("PayTable/Body/Pages/Content/" .. entry .. "/Pays", "", table.concat(lines, "\n"), amounts)
  end
end
