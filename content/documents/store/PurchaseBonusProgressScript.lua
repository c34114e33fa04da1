-- The stamp card after a purchase: it shows the earlier stamps, and presses the new one on.
local body = "Frame/Body"

local function stamp(number)
  return body .. "/Slot" .. number .. "/Stamp"
end

function EVENT_Init(event)
  Ombr.SetText(body .. "/Text", "STORE/STAMPS_PROGRESS", nil, { tostring(event.AvailableCount) })
  Ombr.SetText(body .. "/Amount", "STORE/STAMPS_MULTIPLIER", nil, { string.format("%g", event.Multiplier) })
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
