/*
 * Assembles a reel under a given root, from its scene object and symbol column to its first
 * symbols and resting place.
 */
#include "games/slots/reels/slots_reel_factory.h"

#include "framework/factory.h"
#include "games/slots/reels/reel_view.h"
#include "games/slots/reels/strips/reel_strips_model.h"
#include "games/slots/reels/symbols/slots_symbol_factory.h"

#include <fmt/format.h>

namespace velkor::slots {

std::unique_ptr<ReelView> SlotsReelFactory::BuildReel(GameObject& rootObject, int reelIndex) const {
  if (!symbolFactory_.IsLoaded()) throw std::logic_error("ISlotsSymbolFactory template is not ready.");
  GameObject& object = rootObject.GetScene().Create(fmt::format("reel{}", reelIndex), &rootObject);
  std::unique_ptr<ReelView> reel = makeReel_(makeColumn_(reelIndex, object));
  // Must precede the next line, which reads the strip.
  swapper_.InitReelStrips();
  reel->Init(strips_.GetReelStrip(reelIndex).symbols);
  // Symbols are placed relative to this object, so moving it places the whole column.
  object.SetLocalPosition(reel->Model().zeroPosition);
  return reel;
}

}  // namespace velkor::slots
