#pragma once

#include "framework/context.h"
#include "ui/navigation/i_main_controller.h"
#include "ui/navigation/i_view_controller.h"

namespace velkor::ui {

/// The context of the open game or lobby; null between two screens, and for one without a context of its own.
inline Context* GetScreenContext(const IMainController& screens) {
  const ISubViewController* screen = screens.GetSubview();
  return screen ? screen->GetContext() : nullptr;
}

/// A service of the open game or lobby, for code that outlives it; null when it has none:
///
///   const auto* bets = ui::FindInScreen<games::IBetModel>(screens);
template <class T>
T* FindInScreen(const IMainController& screens) {
  Context* context = GetScreenContext(screens);
  return context ? context->TryGet<T>() : nullptr;
}

}  // namespace velkor::ui
