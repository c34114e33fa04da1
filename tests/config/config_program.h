#pragma once

#include "base/async/workers.h"
#include "config/config_bindings.h"
#include "engine/draw/texture_loader.h"
#include "engine/resources.h"
#include "framework/context.h"

namespace velkor::config {

/// What the services of this module need of the program.
struct ConfigProgram {
  void AddTo(Context& root) {
    root.AddValueBinding(workers);
    root.AddValueBinding(resources);
    root.AddValueBinding(textures);
    root.AddModule<ConfigBindings>();
  }

  Workers workers{0};
  Resources resources;
  TextureLoader textures{workers};
};

}  // namespace velkor::config
