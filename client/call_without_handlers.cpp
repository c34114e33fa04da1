/*
 * Calls a function from a stack frame that no tail call removes.
 */
#include "client/call_without_handlers.h"

namespace velkor {

[[clang::disable_tail_calls]] void CallWithoutHandlers(void (*function)(void*), void* argument) { function(argument); }

}  // namespace velkor
