#include "tools/content/slot_check.h"

#include "base/containers/collections.h"
#include "base/files.h"
#include "base/text/letter_case.h"
#include "base/text/nearest_name.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/templates/templates.h"
#include "games/slots/features/default_feature_definitions.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "games/slots/sidebar/text_icon_accumulator.h"
#include "sequencer/lua/lua_script_names.h"
#include "server/bonus/bonus_rules.h"
#include "server/slots/slot_rules.h"

#include <map>
#include <set>
#include <tuple>

using namespace velkor;

namespace {

class SlotChecker {
 public:
  SlotChecker(const devtools::Content& content, std::vector<devtools::ContentMistake>& mistakes)
      : content_(content), mistakes_(mistakes) {}

  void Check(const Json& game) {
    id_ = game["EventAction"]["ActionId"].AsText("");
    const auto* document = content_.documents.Find(id_);
    if (!document) return;
    files_ = document->files;
    try {
      const auto config = Read<slots::BasicSlotsConfig>(document->json);
      CheckPictures(config);
      CheckChoreography(config.featuresChoreography);
    } catch (const JsonError&) {
      return;
    }
    if (game["EventAction"]["SystemType"].AsText("") != "BasicSlots") return;
    rulesFile_ = fmt::format("rules/Slots/{}.json", game["ServerId"].AsText(""));
    const auto text = ReadFile(content_.folder / rulesFile_);
    if (!text) {
      return ReportInManifest(game, "ServerId", "there is no " + rulesFile_);
    }
    try {
      const server::SlotRules rules = server::SlotRules::Parse(Json::Parse(*text));
      Compare(Read<slots::BasicSlotsConfig>(document->json), rules);
      CheckModules(game, rules);
      CheckBonusGames(game, rules);
    } catch (const JsonError&) {
      return;
    }
  }

 private:
  using Handlers = std::map<std::string, std::set<std::string_view>>;  // by event: the actions of its sequences

  void Report(std::string file, std::string key, std::string message) {
    mistakes_.push_back({std::move(file), std::move(key), std::move(message)});
  }
  void ReportInDocument(std::string_view key, std::string message) {
    const std::string_view outer = key.substr(0, key.find_first_of(".["));
    Report(content_.NameFilesWith(outer, files_), std::string(key), std::move(message));
  }

  /// What all its parts together lack.
  void ReportMissing(std::string key, std::string message) {
    Report(files_.front(), std::move(key), std::move(message));
  }
  void ReportInManifest(const Json& game, std::string_view key, std::string message) {
    const std::string id(game["Id"].AsText(""));
    Report(content_.NameFilesWith(id, content_.documents.At("GameManifest").files),
           fmt::format("GameConfigs[{}].{}", id, key), std::move(message));
  }

  void Compare(const slots::BasicSlotsConfig& config, const server::SlotRules& rules) {
    if (std::ssize(config.reels) != rules.ReelCount()) {
      return ReportInDocument("Reels", fmt::format("there are {}, but {} has {} strips", config.reels.size(),
                                                   rulesFile_, rules.ReelCount()));
    }
    for (size_t reel = 0; reel < config.reels.size(); ++reel) {
      if (config.reels[reel].rows == rules.rows) continue;
      ReportInDocument(fmt::format("Reels[{}].Rows", reel), fmt::format("{} has {} rows", rulesFile_, rules.rows));
    }
    const int hidden = config.reels[0].symbolPadding;
    if (hidden > rules.padding)
      Report(rulesFile_, "Padding", fmt::format("the machine's reels need {} hidden symbols at each end", hidden));
    CompareSymbols(config, rules);
    CheckTallSymbols(config, rules);
    CheckReelsOfSymbols(config, rules);
    CheckGroups(config, rules);
    if (rules.payModel == server::PayModel::Lines) CompareLines(config, rules);
    CheckStripIds(config, rules);
    CheckPays(rules);
    CheckMechanisms(config, rules);
    CheckBets(rules);
    CheckJackpots(rules);
    if (config.freeSpinAccumulator) CheckMeter(rules);
    const Json* freeSpins = rules.mechanisms.Find("FreeSpins");
    const std::string mode = fmt::format("\"{}\"", freeSpins ? (*freeSpins)["Id"].AsText("") : "");
    if (mode.size() > 2 && content_.documents.At(id_).json.ToText().find(mode) == std::string::npos)
      Report(rulesFile_, "Mechanisms.FreeSpins.Id", fmt::format("{} knows no free spins {}", id_, mode));
    if (!config.spinButton || !config.popsicle)
      ReportMissing("SpinButton", "the player can't spin or bet: include Slots/Common/Controls");
  }

  void CompareSymbols(const slots::BasicSlotsConfig& config, const server::SlotRules& rules) {
    std::set<std::string_view> named;  // by a mechanism, which can bring it
    for (const auto& [name, settings] : rules.mechanisms) {
      devtools::Walk(settings, [&](const devtools::JsonPlace& at) {
        if (at.value.IsText()) named.insert(at.value.AsText());
        if (at.value.IsObject()) {
          for (const auto& [key, value] : at.value.Members()) named.insert(key);
        }
      });
    }
    for (int id = 0; id < std::ssize(rules.symbols); ++id) {
      const std::string& symbol = rules.symbols[id];
      if (!config.slotsSymbols.Contains(symbol)) {
        Report(rulesFile_, "Symbols",
               fmt::format("the machine's document has no symbol \"{}\"{}", symbol,
                           SuggestKey(symbol, config.slotsSymbols)));
      }
      const bool isOnStrip = std::ranges::any_of(rules.strips, [id](const auto& strip) { return Contains(strip, id); });
      if (!isOnStrip && !named.contains(symbol))
        Report(rulesFile_, "Symbols", fmt::format("\"{}\" never appears: no strip has it", symbol));
      if (isOnStrip && rules.pays[id].empty() && id != rules.wild && id != rules.scatter && !named.contains(symbol))
        Report(rulesFile_, "Pays", fmt::format("\"{}\" pays nothing, and no mechanism needs it", symbol));
    }
  }

  /// The client finds a mechanism's symbols by their group.
  void CheckGroups(const slots::BasicSlotsConfig& config, const server::SlotRules& rules) {
    const auto require = [&](std::string_view group, const Json& settings) {
      const std::string symbol(settings["Symbol"].AsText(""));
      if (symbol.empty() || Contains(config.GetSymbolsForGroup(group), symbol)) return;
      ReportInDocument("SymbolGroupBindings",
                       fmt::format("the group \"{}\" lacks {} of {}", group, symbol, rulesFile_));
    };
    if (const Json* accumulator = rules.mechanisms.Find("Accumulator")) require("Accumulator", *accumulator);
    const Json* games = rules.mechanisms.Find("BonusGames");
    for (const auto& [id, game] : (games ? *games : Json::Object()).Members()) require("BonusGame", game);
  }

  /// Some symbols are only drawn on some reels.
  void CheckReelsOfSymbols(const slots::BasicSlotsConfig& config, const server::SlotRules& rules) {
    for (int reel = 0; reel < rules.ReelCount(); ++reel) {
      for (const int id : std::set<int>(rules.strips[reel].begin(), rules.strips[reel].end())) {
        const slots::SymbolConfig* symbol = config.slotsSymbols.Find(rules.symbols[id]);
        if (!symbol || !symbol->reels || Contains(*symbol->reels, reel)) continue;
        Report(rulesFile_, fmt::format("Strips[{}]", reel),
               fmt::format("the machine's document shows no \"{}\" on this reel", rules.symbols[id]));
      }
    }
  }

  /// The parts of a tall symbol lie below each other on some strip, and the client's strips have no others.
  void CheckTallSymbols(const slots::BasicSlotsConfig& config, const server::SlotRules& rules) {
    for (const slots::TallSymbolConfig& tall : config.tallSymbols) {
      const auto hasWhole = [&](const std::vector<int>& strip) {
        const auto isPart = [&](int symbol, const std::string& part) { return rules.symbols[symbol] == part; };
        return !std::ranges::search(strip, tall.symbols, isPart).empty();
      };
      if (tall.symbols.size() < 2 || std::ranges::none_of(rules.strips, hasWhole))
        ReportInDocument("TallSymbols", fmt::format("no strip of {} has {} below each other", rulesFile_,
                                                    fmt::join(tall.symbols, ", ")));
      for (const auto& [id, strip] : config.reelStrips) {
        if (const std::string part = FindSinglePart(tall.symbols, strip.symbols); !part.empty())
          ReportInDocument(
              fmt::format("ReelStrips[{}].Symbols", id),
              fmt::format("\"{}\" must be a part of {} below each other", part, fmt::join(tall.symbols, ", ")));
      }
    }
  }

  /// One that lies on the strip, which has no end, without the others.
  static std::string FindSinglePart(const std::vector<std::string>& parts, const std::vector<std::string>& strip) {
    const size_t size = strip.size();
    std::vector<bool> isWhole(size);
    for (size_t top = 0; top < size; ++top) {
      size_t count = 0;
      while (count < parts.size() && strip[(top + count) % size] == parts[count]) ++count;
      for (size_t part = 0; count == parts.size() && part < count; ++part) isWhole[(top + part) % size] = true;
    }
    for (size_t index = 0; index < size; ++index) {
      if (!isWhole[index] && Contains(parts, strip[index])) return strip[index];
    }
    return "";
  }

  /// The strips that a mechanism has clients change to.
  void CheckStripIds(const slots::BasicSlotsConfig& config, const server::SlotRules& rules) {
    for (const auto& [name, settings] : rules.mechanisms) {
      devtools::Walk(settings, [&](const devtools::JsonPlace& at) {
        const std::string_view id = at.Is("StripIds") || at.Is("DefaultStripIds") ? at.value.AsText("") : "";
        if (id.empty() || config.reelStrips.Contains(id)) return;
        Report(rulesFile_, fmt::format("Mechanisms.{}.{}", name, at.path),
               fmt::format("the machine's document has no reel strip \"{}\"{}", id, SuggestKey(id, config.reelStrips)));
      });
    }
  }

  /// Its icons are as many as the symbols to collect.
  void CheckMeter(const server::SlotRules& rules) {
    constexpr int kPlaces = slots::TextIconAccumulator::kIconCount;
    const Json* accumulator = rules.mechanisms.Find("Accumulator");
    if (accumulator && (*accumulator)["Goal"].AsInt(kPlaces) != kPlaces)
      Report(rulesFile_, "Mechanisms.Accumulator.Goal", fmt::format("the machine's meter is full at {}", kPlaces));
  }

  /// A pay for each number of symbols that can be won.
  void CheckPays(const server::SlotRules& rules) {
    const bool isAdjacent = rules.payModel == server::PayModel::Adjacent;
    const int most = rules.ReelCount() * (isAdjacent ? rules.rows : 1);
    for (size_t id = 0; id < rules.pays.size(); ++id) {
      const auto count = std::ssize(rules.pays[id]);
      if (count == 0 || count == most || (isAdjacent && count < most)) continue;
      Report(rulesFile_, "Pays." + rules.symbols[id],
             fmt::format("there are {} pays, but up to {} symbols win", count, most));
    }
    if (const auto count = std::ssize(rules.scatterPays); count > 0 && count < rules.ReelCount())
      Report(rulesFile_, "ScatterPays", fmt::format("there are {} pays for {} reels", count, rules.ReelCount()));
  }

  /// Whether the machine shows what its rules do.
  void CheckMechanisms(const slots::BasicSlotsConfig& config, const server::SlotRules& rules) {
    using enum slots::SlotsFeatureType;
    struct Presentation {
      std::string_view mechanism;
      slots::SlotsFeatureType feature;
      std::string_view action = {};  // which changes the reels
    };
    static constexpr Presentation kPresentations[] = {
        {"Accumulator", Accumulator},
        {"ConnectSymbols", ConnectSymbol, "RemoveSymbolOverlay"},
        {"Counter", VelkorCounter},
        {"Counter", ReelStripSwapper, "SwapAllSymbols"},
        {"ExpandingWilds", ExpandingSymbol, "RemoveSymbolOverlay"},
        {"MysterySymbol", TransformSymbol, "RemoveSymbolOverlay"},
        {"Nudge", NudgingReel, "NudgeReel"},
        {"OverlayReel", OverlayingReel, "RemoveSymbolOverlay"},
        {"RandomWilds", RandomSymbol, "RemoveSymbolOverlay"},
        {"StickySymbols", StickySymbol, "CreateStickySymbol"},
        {"ScatterMultiplier", ScatterWinMultiplier},
        {"Tumble", TumblingReel},
        {"WildMultipliers", WinLineMultiplier},
    };
    const Handlers handlers = HandledEvents();
    for (const auto& [mechanism, feature, action] : kPresentations) {
      if (!rules.mechanisms.Contains(mechanism)) continue;
      const std::vector<std::string> events = slots::EventsOfFeature(config.featuresChoreography, feature);
      const auto isHandled = [&, action = action](const std::string& event) {
        const auto handler = handlers.find(event);
        return handler != handlers.end() && (action.empty() || handler->second.contains(action));
      };
      if (std::ranges::any_of(events, isHandled)) continue;
      const std::string missing = events.empty() ? "FeaturesChoreography has no step for it"
                                                 : fmt::format("{} needs a sequence{}{}", fmt::join(events, ", "),
                                                               action.empty() ? "" : " that calls ", action);
      ReportMissing("EventSequences", fmt::format("nothing shows the {} of {}: {}", mechanism, rulesFile_, missing));
    }
    for (const auto& [mechanism, event] :
         {std::pair<std::string_view, std::string>("FreeSpins", "TransitionToFreeSpinStarted"),
          {"FreeSpins", "InitialFreeSpinCelebration"},
          {"FreeSpins", "FinalFreeSpinCelebration"},
          {"BonusGames", "TransitionToBonusGameStarted"}}) {
      if (rules.mechanisms.Contains(mechanism) && !handlers.contains(event))
        ReportMissing("EventSequences",
                      fmt::format("nothing announces the {0} of {1}: include Slots/Common/{0}", mechanism, rulesFile_));
    }
  }

  /// The moments and steps that the machine's document puts together.
  void CheckChoreography(const slots::SlotsFeaturesChoreographyConfig& choreography) {
    for (const auto& [moment, ids] : choreography.featureDefinitionIds) {
      const std::string key = "FeaturesChoreography.FeatureDefinitionIds." + moment;
      if (!ParseEnum<slots::SlotsMoment>(moment)) ReportInDocument(key, "there is no such moment");
      for (const std::string& id : ids) {
        if (choreography.featureDefinitions.Contains(id) || slots::HasDefaultFeatureDefinition(id)) continue;
        ReportInDocument(
            key, fmt::format("there is no feature \"{}\"{}", id, SuggestKey(id, choreography.featureDefinitions)));
      }
    }
    for (const auto& [id, definition] : choreography.featureDefinitions) {
      const auto isRun = [&id](const auto& moment) { return Contains(moment.second, id); };
      if (!slots::HasDefaultFeatureDefinition(id) && std::ranges::none_of(choreography.featureDefinitionIds, isRun))
        ReportInDocument("FeaturesChoreography.FeatureDefinitions." + id, "no moment of FeatureDefinitionIds has it");
    }
  }

  /// By sequences and scripts, also those of documents that are added to this one.
  Handlers HandledEvents() const {
    Handlers events;
    for (const std::string& id : content_.GroupOf(id_)) {
      const auto* document = content_.documents.Find(id);
      if (!document) continue;
      for (const Json& sequence : document->json["EventSequences"].Items()) {
        std::set<std::string_view>& actions = events[std::string(sequence["Id"].AsText(""))];
        for (const Json& item : sequence["Items"].Items()) actions.insert(item["Method"].AsText(""));
      }
      for (const Json& script : document->json["LuaScriptIds"].Items()) {
        const auto* lua = content_.documents.Find(script.AsText(""));
        if (!lua) continue;
        for (const auto& event : sequencer::FindNamesInLua(lua->json["Lua"].AsText("")).events) events[event.text];
      }
    }
    return events;
  }

  /// The modules that show the wins of the pay model and turn the reels.
  void CheckModules(const Json& game, const server::SlotRules& rules) {
    const JsonItems modules = game["EventAction"]["BindingModules"].Items();
    const auto isBoundHere = [&](std::string_view module) {
      return std::ranges::any_of(modules, [&](const Json& name) { return EqualIgnoringCase(name.AsText(""), module); });
    };
    for (const auto& [isNeeded, reason, module] :
         {std::tuple(rules.mechanisms.Contains("Tumble"), "Tumble of " + rulesFile_, "fallingreels"),
          {rules.mechanisms.Contains("Counter"), "Counter of " + rulesFile_, "dynamicreels"},
          {HandledEvents().contains("SymbolAppear"), "event SymbolAppear of " + id_, "configurableanimationreels"}}) {
      if (isNeeded && !isBoundHere(module))
        ReportInManifest(game, "EventAction.BindingModules", fmt::format("the {} needs \"{}\" here", reason, module));
    }
    for (const auto& [model, module] :
         {std::pair(server::PayModel::Ways, "ways"), {server::PayModel::Adjacent, "adjacent"}}) {
      const bool isBound = isBoundHere(module);
      if (isBound == (rules.payModel == model)) continue;
      ReportInManifest(game, "EventAction.BindingModules",
                       fmt::format("the PayModel of {} is {}, which needs {}\"{}\" here", rulesFile_,
                                   EnumName(rules.payModel), isBound ? "no " : "", module));
    }
  }

  /// The manifest and the rules have the same ones, and each document knows all prizes.
  void CheckBonusGames(const Json& game, const server::SlotRules& rules) {
    const Json* won = rules.mechanisms.Find("BonusGames");
    std::vector<std::string_view> shown;
    for (const Json& bonus : game["BonusGames"].Items()) shown.push_back(bonus["Id"].AsText(""));
    for (const auto& [id, bonus] : (won ? *won : Json::Object()).Members()) {
      if (!Contains(shown, id)) {
        ReportInManifest(game, "BonusGames",
                         fmt::format("{} has the bonus game \"{}\", which isn't listed here{}", rulesFile_, id,
                                     SuggestName(id, shown)));
        continue;
      }
      const Json& action =
          game["BonusGames"][static_cast<size_t>(std::ranges::find(shown, id) - shown.begin())]["EventAction"];
      CheckPrizes(std::string(action["ActionId"].AsText("")), id, bonus);
    }
  }

  /// A part of a combined game plays the stages of its key.
  void CheckStageKey(const Json& part, const std::string& documentId, const Json& bonus) {
    const std::string_view key = part["StageKey"].AsText("");
    std::vector<std::string_view> keys;
    for (const Json& stage : bonus["Stages"].Items()) keys.push_back(stage["Key"].AsText(""));
    if (key.empty() || Contains(keys, key)) return;
    Report(content_.NameFilesWith(key, content_.documents.At(documentId).files),
           fmt::format("PartialBonusGames[{}].StageKey", part["Id"].AsText("")),
           fmt::format("{} has no stage \"{}\"{}", rulesFile_, key, SuggestName(key, keys)));
  }

  const Json* FindDocument(const std::string& id) const {
    const auto* document = content_.documents.Find(id);
    return document ? &document->json : nullptr;
  }

  /// A casual game has a prize for each score that its player can reach.
  void CheckTiers(const std::string& documentId, const Json& scores, std::string_view bonusId, const Json& bonus) {
    const size_t prizes = bonus["Stages"][0]["Prizes"].Size();
    if (!scores.IsArray() || scores.Size() == prizes) return;
    Report(rulesFile_, fmt::format("Mechanisms.BonusGames.{}", bonusId),
           fmt::format("there are {} prizes for the {} scores of {}", prizes, scores.Size(), documentId));
  }

  /// A wheel has a level for each stage.
  void CheckLevels(const std::string& documentId, const Json& levels, std::string_view bonusId, const Json& bonus) {
    if (!levels.IsArray() || levels.Size() >= bonus["Stages"].Size()) return;
    Report(content_.NameFilesWith("Levels", content_.documents.At(documentId).files), "Levels",
           fmt::format("there are {} for the {} stages of {} in {}", levels.Size(), bonus["Stages"].Size(), bonusId,
                       rulesFile_));
  }

  /// With all further ones that its prizes can award.
  static size_t MostPicks(const server::BonusStageRules& stage) {
    size_t picks = stage.rounds;
    for (const server::BonusPrize& prize : stage.prizes) picks += prize.rounds;
    return stage.kind == server::StageKind::Pick ? std::min(picks, stage.prizes.size()) : picks;
  }

  /// A picker has something to tap for each pick, and for each prize that the player chooses.
  void CheckOptions(const std::string& documentId, std::string_view stageKey, const server::BonusRules& bonus) {
    const Json* document = FindDocument(documentId);
    const Json& shown = document ? (*document)["Stages"] : Json();
    size_t next = 0;
    for (const server::BonusStageRules& stage : bonus.stages) {
      if (!stageKey.empty() && stage.key != stageKey) continue;
      const bool isMissing = next >= shown.Size();  // the last one serves it, too
      const size_t index = isMissing ? std::max<size_t>(shown.Size(), 1) - 1 : next;
      ++next;
      const Json& options = shown[index]["PickerOptions"];
      if (!options.IsArray()) continue;
      const size_t count = options.Size(), prizes = stage.prizes.size();
      const bool isChosen = stage.kind == server::StageKind::Choose;
      const size_t least = isChosen ? prizes : MostPicks(stage);
      const bool canBeMore = !isMissing && (!isChosen || (*document)["TotalScoreThresholds"]);
      const bool isTooFew = count < least;
      const bool isTooMany = count > prizes && !canBeMore;
      if (!isTooFew && !isTooMany) continue;
      Report(content_.NameFilesWith("PickerOptions", content_.documents.At(documentId).files),
             fmt::format("Stages[{}].PickerOptions", index),
             fmt::format("there are {} for {} {} of the stage {} in {}", count, isTooFew ? least : prizes,
                         isTooFew && !isChosen ? "picks" : "prizes", stage.key, rulesFile_));
    }
  }

  void CheckPrizes(const std::string& documentId, std::string_view bonusId, const Json& bonus) {
    std::set<int> known;
    const auto rules = Read<server::BonusRules>(bonus);
    const auto collect = [&](const auto& self, const std::string& id) -> void {
      const auto* document = content_.documents.Find(id);
      if (!document) return;
      for (const Json& key : document->json["ChoiceKeyMap"]["ChoiceKeys"].Items()) {
        for (const Json& choice : key["ChoiceIds"].Items()) known.insert(choice.AsInt(0));
      }
      for (const Json& part : document->json["PartialBonusGames"].Items()) {
        CheckStageKey(part, id, bonus);
        const std::string partId(part["ConfigId"].AsText(""));
        if (const std::string_view key = part["StageKey"].AsText(""); !key.empty()) CheckOptions(partId, key, rules);
        self(self, partId);
      }
    };
    collect(collect, documentId);
    if (const Json* document = FindDocument(documentId)) {
      CheckTiers(documentId, (*document)["TotalScoreThresholds"], bonusId, bonus);
      CheckLevels(documentId, (*document)["Levels"], bonusId, bonus);
      CheckOptions(documentId, "", rules);
    }
    if (known.empty()) return;  // it shows them in another way
    std::set<int> unused = known;
    for (const Json& stage : bonus["Stages"].Items()) {
      for (const Json& prize : stage["Prizes"].Items()) {
        unused.erase(prize["Id"].AsInt(0));
        if (known.contains(prize["Id"].AsInt(0))) continue;
        Report(rulesFile_, fmt::format("Mechanisms.BonusGames.{}", bonusId),
               fmt::format("the document {} has no choice {}", documentId, prize["Id"].AsInt(0)));
      }
    }
    if (!unused.empty())
      Report(rulesFile_, fmt::format("Mechanisms.BonusGames.{}", bonusId),
             fmt::format("no stage has a prize {}, which the document {} shows", fmt::join(unused, ", "), documentId));
  }

  static void IncludeSprites(const GameObject& object, Bounds& drawn) {
    const auto* sprite = object.GetComponent<SpriteRenderer>();
    if (sprite && sprite->GetColor().a > 0) drawn.Include(sprite->WorldBounds());
    for (const GameObject* child : object.Children()) {
      if (child->IsActive()) IncludeSprites(*child, drawn);
    }
  }

  /// Something that isn't a sprite, such as a text.
  static bool HasOtherPicture(const GameObject& root) {
    const auto renderers = root.GetComponentsInChildren<Renderer>();
    return std::ranges::any_of(renderers,
                               [](const Renderer* renderer) { return !dynamic_cast<const SpriteRenderer*>(renderer); });
  }

  /// A symbol may reach over its neighbours, but not hide them, nor be too small to be seen.
  void CheckPictures(const slots::BasicSlotsConfig& config) {
    constexpr float kLargest = 1.5f, kSmallest = 0.4f;
    if (config.reels.size() < 2) return;
    const Vector2 cell{std::abs(config.reels[1].zeroPosition.x - config.reels[0].zeroPosition.x),
                       std::abs(config.reels[0].symbolOffset.y)};
    std::vector<std::string> empty;
    for (const auto& [id, symbol] : config.slotsSymbols) {
      const auto original =
          symbol.prefab ? content_.resources.Load<Template>(symbol.prefab->asset) : Shared<Template>();
      if (!original) continue;
      Bounds drawn;
      IncludeSprites(original->Root(), drawn);
      if (drawn == Bounds()) {
        if (!HasOtherPicture(original->Root())) empty.push_back(id);
        continue;
      }
      const float width = drawn.Size().x / cell.x, height = drawn.Size().y / cell.y;
      const float reach =
          2 * std::max({drawn.high.x / cell.x, -drawn.low.x / cell.x, drawn.high.y / cell.y, -drawn.low.y / cell.y});
      if (std::max(width, height) >= kSmallest && reach <= kLargest) continue;
      ReportInDocument(
          fmt::format("Symbols[{}]", id),
          fmt::format(
              "\"{}\" doesn't fit its place of {} × {} on the reels: it is drawn {:.0f} × {:.0f} around {:.0f}, {:.0f}",
              symbol.prefab->asset, cell.x, cell.y, drawn.Size().x, drawn.Size().y, drawn.Center().x,
              drawn.Center().y));
    }
    const bool areDrawingsBuilt = empty.size() < config.slotsSymbols.Size();
    for (const std::string& id : areDrawingsBuilt ? empty : std::vector<std::string>()) {
      ReportInDocument(fmt::format("Symbols[{}]", id),
                       fmt::format("\"{}\" shows no picture", config.slotsSymbols.At(id).prefab->asset));
    }
  }

  /// Clients offer the tiers of a document that all machines share.
  void CheckBets(const server::SlotRules& rules) {
    constexpr std::string_view kKeys[] = {"LineBetCredits", "WaysBetMultiplier", "AdjacentBetMultiplier"};
    const std::string_view key = kKeys[static_cast<size_t>(rules.payModel)];
    const auto* tiers = content_.documents.Find("BettingTiers");
    if (!tiers) return;
    for (const Decimal& bet : rules.betMultipliers) {
      const auto isBet = [&](const Json& tier) { return tier[key].AsDecimal(0) == bet; };
      if (std::ranges::any_of(tiers->json["BettingTiers"].Items(), isBet)) continue;
      Report(rulesFile_, "BetMultipliers",
             fmt::format("the document BettingTiers has no {} of {}", key, Json(bet).ToText()));
    }
  }

  void CheckJackpots(const server::SlotRules& rules) {
    const Json* won = rules.mechanisms.Find("Jackpots");
    if (!won) return;
    const Json pools = Json::Parse(ReadFile(content_.folder / "rules/Jackpots.json").value_or("{}"));
    std::vector<std::string_view> ids;
    for (const auto& [id, pool] : pools.Members()) ids.push_back(id);
    for (const auto& [id, pool] : won->Members()) {
      const JsonItems chances = pool["Chances"].Items();
      const auto isCertain = [](const Json& chance) { return chance.AsDouble(0) == 1; };
      if (!std::ranges::empty(chances) && std::ranges::all_of(chances, isCertain))
        Report(rulesFile_, fmt::format("Mechanisms.Jackpots.{}.Chances", id), "each spin wins this jackpot");
      if (pools[id]) continue;
      Report(rulesFile_, "Mechanisms.Jackpots",
             fmt::format("rules/Jackpots.json has no pool \"{}\"{}", id, SuggestName(id, ids)));
    }
  }

  void CompareLines(const slots::BasicSlotsConfig& config, const server::SlotRules& rules) {
    for (int line = 0; line < std::ssize(rules.lines); ++line) {
      const std::vector<int>* shown = config.payline ? config.payline->FindLine(line) : nullptr;
      if (shown && *shown == rules.lines[line]) continue;
      return ReportInDocument("Payline", fmt::format("line {} isn't [{}], as in {}", line + 1,
                                                     fmt::join(rules.lines[line], ", "), rulesFile_));
    }
  }

  const devtools::Content& content_;
  std::vector<devtools::ContentMistake>& mistakes_;
  std::string id_, rulesFile_;
  std::vector<std::string> files_;  // of the machine's document
};

}  // namespace

std::vector<devtools::ContentMistake> CheckSlotsAgainstRules(const devtools::Content& content) {
  std::vector<devtools::ContentMistake> mistakes;
  const auto* manifest = content.documents.Find("GameManifest");
  for (const Json& game : (manifest ? manifest->json["GameConfigs"] : Json()).Items()) {
    const std::string_view type = game["EventAction"]["SystemType"].AsText("");
    if (type == "BasicSlots" || type == "LocalSlots") SlotChecker(content, mistakes).Check(game);
  }
  return mistakes;
}
