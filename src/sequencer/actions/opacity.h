#pragma once

#include "sequencer/forward.h"

namespace velkor::sequencer {

/// Components with an opacity of their own, besides sprites and texts.
class IAlphaModifiable {
 public:
  virtual ~IAlphaModifiable() = default;
  virtual float Alpha() const = 0;
  virtual void SetAlpha(float alpha) = 0;
};

// Of what the object itself shows, not those below it. An object that shows nothing reads as 0 and stays as it is.
float OpacityOf(const GameObject& object);
void SetOpacity(const GameObject& object, float alpha);
/// From what it is now. The tween must be one of this object.
void AddFade(Tween& tween, const GameObject& object, float alpha);

}  // namespace velkor::sequencer
