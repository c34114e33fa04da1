-- Belfry's own events. The win celebration and the free-spin banners are the sequences that all slots share.

local BUNDLE = "dunmarrow/belfry"
local ROWS = 3

local function Clip(name) return { ["audio/Belfry" .. name] = BUNDLE } end
local function Play(name) Ombr.PlaySound(Clip(name)) end
local function PlayMusic(name) Ombr.PlayMusic(Clip(name), 1, true) end
local function Trigger(path, name) Ombr.MecanimSetTrigger(path, Params.MecanimProperty(name)) end
local function Whole(number) return string.format("%d", tonumber(number)) end

-- The effects that lie over the event's cell.
local function Cell(event) return "Cabinet/Cell" .. Whole(event.ReelIndex) .. Whole(event.ReelStop) end
local function Strip(event) return "Cabinet/Strip" .. Whole(event.ReelIndex) end
local function IsVisible(event) return event.RowIndex >= 0 and event.RowIndex < ROWS end

-- An effect plays from its beginning when it is activated.
local function Restart(path)
  Ombr.SetActive(path, false)
  Ombr.SetActive(path, true)
end

local function ShowBanner(key, ...)
  Ombr.SetText("Cabinet/Banner/Text", key, nil, { ... })
  Restart("Cabinet/Banner")
end

local function ShowSeal(event)
  Ombr.SetText(Cell(event) .. "/Seal/Text", "BELFRY/TIMES", nil, { Whole(event.Multiplier) })
  Restart(Cell(event) .. "/Seal")
  Restart(Cell(event) .. "/Ring")
end

-- Scenery and music.

function EVENT_Intro_Instant(event)
  if not event.IsFreeSpin then PlayMusic("Music") end
end

local function SetFreeSpins(areOn)
  PlayMusic(areOn and "FreeSpinsMusic" or "Music")
  Ombr.SetActive("Backdrop/Bats", areOn)
end

function EVENT_TransitionToFreeSpinStarted_Instant() SetFreeSpins(true) end
function EVENT_TransitionFromFreeSpinStarted_Instant() SetFreeSpins(false) end

-- The reels: symbols turn away like louvres, a strip of symbols runs by, and the result turns into view.

local weathercocks = 0

function EVENT_SpinStart_Instant()
  weathercocks = 0
  Play("Start")
  Ombr.PlaySound(Clip("Turn"), nil, nil, nil, true)
  Trigger("Cabinet/GreatBell", "Swing")
  Ombr.SetActive("Cabinet/Banner", false)
end

function EVENT_SymbolSpinStart_Parallel(event) Ombr.SetActive(Cell(event) .. "/Seal", false) end

function EVENT_ReelDisappear(event)
  Ombr.Sleep(80)
  Ombr.SetActive(Strip(event), true)
end

function EVENT_SymbolDisappear_Instant(event)
  if IsVisible(event) then Ombr.ScaleTo(event.Target, Params.ScaleProperty(1, 0, 1, TweenEaseType.QuadIn), 80) end
end

function EVENT_SymbolAppear_Instant(event)
  if not IsVisible(event) then return end
  Ombr.SetActive(Strip(event), false)
  Ombr.ScaleTo(event.Target, Params.ScaleProperty(1, 0.4, 1))
  Ombr.ScaleTo(event.Target, Params.ScaleProperty(1, 1, 1, TweenEaseType.BackOut), 220)
  if event.Symbol ~= "Weathercock" then return end
  weathercocks = weathercocks + 1
  Play(weathercocks < 3 and "Weathercock" or "Weathercock3")  -- three win free spins
end

function EVENT_ReelAppear(event)
  Play("Landed" .. Whole(event.ReelIndex))
  Ombr.StopSound({ "BelfryTurn" })
  Ombr.Sleep(160)
end

-- Once all features have played, every bell on the reels answers.
function EVENT_EarlySymbolSpinStop_Parallel(event)
  if event.Symbol == "Bell" then Trigger(event.Target, "Ring") end
end

-- Leaves time to see a result that the next spin follows by itself.
function EVENT_SpinEnd(event)
  if event.IsFreeSpin or event.IsAutoPlay then Ombr.Sleep(400) end
end

-- Bats and ropes change symbols. Scripts have no reel actions, so the choreography runs each of the two features twice:
-- first with the events below, which cover the cells, and then with the sequence "RevealSymbol".

local covers = {}

local function Cover(event, path)
  Restart(path)
  table.insert(covers, { path = path, cell = Cell(event) })
end

function EVENT_RandomSymbolStart()
  Play("Bats")
  Trigger("Cabinet/GreatBell", "Peal")
  Ombr.Sleep(250)
end

EVENT_SymbolInteraction_ItertativeDelayMS = 160
function EVENT_SymbolInteraction_Iterative(event)
  Cover(event, Cell(event) .. "/Bat")
  Ombr.Sleep(680)
end

function EVENT_SymbolConnectSymbol_Parallel(event)
  if event.IsPrimaryTrigger then Play("Rope") end
  if event.Trigger == "Trigger" then
    Trigger(event.Target, "Ring")
  else
    Cover(event, "Cabinet/Cord" .. Whole(event.RowIndex))
  end
  Ombr.Sleep(650)
end

function EVENT_RevealEnd()
  Play("Reveal")
  for _, cover in ipairs(covers) do
    Ombr.SetActive(cover.path, false)
    Restart(cover.cell .. "/Ring")
  end
  covers = {}
  Ombr.Sleep(450)
end

-- Multipliers.

function EVENT_SymbolWinLineMultiplier_Sequential(event)
  Play("Multiplier")
  ShowSeal(event)
  Ombr.Sleep(450)
end

function EVENT_ScatterWinMultiplierStart_Instant() Play("Gust") end

function EVENT_SymbolScatterWinMultiplier_Parallel(event)
  Trigger(event.Target, "Ring")
  Ombr.Sleep(300)
  ShowSeal(event)
end

function EVENT_ScatterWinMultiplierEnd(event)
  ShowBanner("BELFRY/ALL_LINES", Whole(event.Multiplier))
  Ombr.Sleep(800)
end

-- A line of bells.

function EVENT_FillPaylineCelebrationStart_Instant()
  Play("Peal")
  Trigger("Cabinet/GreatBell", "Peal")
  ShowBanner("BELFRY/PEAL")
end

EVENT_SymbolFillPaylineCelebration_ItertativeDelayMS = 240
function EVENT_SymbolFillPaylineCelebration_Iterative(event)
  Trigger(event.Target, "Ring")
  Ombr.Sleep(900)
end
