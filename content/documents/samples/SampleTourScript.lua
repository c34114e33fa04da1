-- The tour dialog grows in and shrinks out.
local body = "Frame/Body"

function EVENT_Intro()
  Ombr.ScaleFrom(body, Params.ScaleProperty(0, 0, 1, TweenEaseType.BackOut), 300)
  Ombr.Sleep(300)
end

function EVENT_Outro()
  Ombr.ScaleTo(body, Params.ScaleProperty(0, 0, 1, TweenEaseType.BackIn), 200)
  Ombr.Sleep(200)
end
