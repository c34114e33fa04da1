#pragma once

#include "ui/dialogs/dialog.h"

namespace velkor::meta {

/// Its OK button deletes the downloaded asset bundles and restarts the app, which downloads what it needs again.
class ClearCacheDialog final : public ui::Dialog {
 public:
  void OnCreated() override;
};

}  // namespace velkor::meta
