#pragma once

#include "base/async/task.h"
#include "base/reflect/inject.h"
#include "base/text/format.h"

#include <cstdint>
#include <string>

namespace velkor::ui {
class ILegacyDialogFactory;
}

namespace velkor::social {

/// What players are told once they have signed in.
class SignInMessages {
 public:
  INJECT(SignInMessages(ui::ILegacyDialogFactory& dialogs)) : dialogs_(dialogs) {}

  /// Ends when the player has closed all messages.
  Task<> CoShow(int64_t creditsAwarded) const;

 private:
  Task<> CoShow(std::string title, std::string message, FormatArgument argument) const;
  ui::ILegacyDialogFactory& dialogs_;
};

}  // namespace velkor::social
