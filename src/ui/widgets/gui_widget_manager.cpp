/*
 * Offers input to the registered widgets from the nearest to the farthest, once per update step.
 * The first that reports a press takes the frame, and those behind it are told that they are not
 * pressed. Since widgets may come and go in the middle of that pass, removal only empties an
 * entry, and the next Sort drops it and takes in the new ones.
 */
#include "ui/widgets/gui_widget_manager.h"

#include "base/log/static_logger.h"
#include "engine/input/input_gate.h"
#include "engine/scene/scene.h"
#include "ui/widgets/gui_widget_base.h"

#include <algorithm>

namespace velkor::ui {

GuiWidgetManager::GuiWidgetManager(Scene& scene)
    : gate_(scene.System<InputGate>()),
      frames_(scene.Frames().At(FrameStep::Update).AddListener([this] { Update(); })) {}

void GuiWidgetManager::EnableInput(bool enable) { gate_.SetOpen(enable); }
bool GuiWidgetManager::IsInputEnabled() const { return gate_.IsOpen(); }

// The 0 is a placeholder: Sort reads the real depth before it is used.
void GuiWidgetManager::AddGuiWidget(GuiWidgetBase& widget) { newWidgets_.push_back({0, widget}); }

void GuiWidgetManager::RemoveGuiWidget(GuiWidgetBase& widget) {
  for (std::vector<Entry>* entries : {&widgets_, &newWidgets_}) {
    for (Entry& entry : *entries) {
      if (entry.widget.Get() == &widget) entry.widget = nullptr;
    }
  }
}

void GuiWidgetManager::Update() {
  if (!IsInputEnabled()) return;
  Sort();
  bool isTaken = false;
  // Widgets may be added and removed meanwhile: new ones wait in a list of their own.
  for (const Entry& entry : widgets_) {
    if (!entry.widget) continue;
    try {
      if (isTaken) {
        entry.widget->NotBeingPressed();
      } else {
        isTaken = entry.widget->UpdateWidget();
      }
    } catch (const std::exception& error) {
      // A widget that throws hasn't taken the input, so the loop goes on and offers it to the next
      // one.
      QvLog::LogError(entry.widget.Get(), "{}", MessageOf(error));
    }
  }
}

void GuiWidgetManager::Sort() {
  widgets_.insert(widgets_.end(), newWidgets_.begin(), newWidgets_.end());
  newWidgets_.clear();
  std::erase_if(widgets_, [](const Entry& entry) { return !entry.widget; });
  for (Entry& entry : widgets_) entry.z = entry.widget->Object().Position().z;
  for (auto next = widgets_.begin(); next != widgets_.end(); ++next) {
    // An insertion sort: each entry moves behind the earlier ones of equal or smaller z, so equals
    // keep their order. Depths 1, 3, 2 become 1, 2, 3.
    std::rotate(std::ranges::upper_bound(widgets_.begin(), next, next->z, {}, &Entry::z), next, next + 1);
  }
}

}  // namespace velkor::ui
