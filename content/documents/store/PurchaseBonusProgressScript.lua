-- The stamp card after a purchase: it shows the earlier stamps, and presses the new one on.
local body = "Frame/Body"

local function stamp(number)
  return body .. "/Slot" .. number .. "/Stamp"
end

function EVENT_Init(event)
  local text = event.AvailableCount > 0 and "STORE/STAMPS_PROGRESS" or "STORE/STAMPS_FULL"
  Ombr.SetText(body .. "/Text", text, nil, { tostring(event.AvailableCount) })
  Ombr.TweenTextValue(body .. "/Amount", "STORE/CHIPS", event.Amount, event.Amount, 0)
  for number = 1, event.Count - 1 do
    Ombr.SetActive(stamp(number), true)
  end
end

function EVENT_Intro(event)
  Ombr.ScaleFrom(body, Params.ScaleProperty(0.6, 0.6, 1, TweenEaseType.BackOut), 260)
  Ombr.Sleep(260)
  Ombr.SetActive(stamp(event.Count), true)
  Ombr.ScaleFrom(stamp(event.Count), Params.ScaleProperty(2.4, 2.4, 1, TweenEaseType.BackOut), 300)
  Ombr.PlaySound({ ["audio/SFX_ui_clickping_05"] = "dunmarrow/common" })
end

function EVENT_Outro()
  Ombr.ScaleTo(body, Params.ScaleProperty(0, 0, 1, TweenEaseType.QuadIn), 140)
  Ombr.Sleep(140)
end
